/*
 * Turns layouts written in XML into trees of scene objects with their components. Parsed files are
 * kept by key, and a source joins one of them with an element and the parameter values that hold
 * there. The builder walks from a source downwards: it fills an object from the layout named in
 * `use` first, then from its own attributes, then from its child elements, and replaces braces in
 * the texts on the way. Texts end up in setters of the object or in the registered fields of
 * components. Work queued in `later` runs once the tree is complete, and only then is the tree
 * hung below its parent.
 */
#include "engine/scene/Layout.h"

#include "engine/base/Content.h"
#include "engine/scene/Steps.h"
#include "engine/scene/World.h"

#include <fmt/ranges.h>

#include <charconv>

namespace {

using AttributeList = std::vector<std::pair<std::string, std::string>>;

// The order is the order of search, so a file in an earlier folder hides one of the same key in a
// later folder.
std::vector<std::filesystem::path>& Folders() {
    static std::vector<std::filesystem::path> folders{Content::Path("layouts")};
    return folders;
}

std::filesystem::path FileOf(std::string_view key) {
    for (const auto& folder : Folders())
        if (auto path = folder / (std::string(key) + ".xml"); std::filesystem::exists(path)) return path;
    // With no such file anywhere this still gives a path, which callers use in messages and for
    // layouts added as text. Whoever needs the file must check that it exists.
    return Folders().front() / (std::string(key) + ".xml");
}

// By key: what has been read once asks nothing more of the disk.
std::map<std::string, std::shared_ptr<const LayoutFile>, std::less<>>& Files() {
    // Sources share ownership of their file, so replacing an entry here leaves the elements that
    // older objects point to alive.
    static std::map<std::string, std::shared_ptr<const LayoutFile>, std::less<>> files;
    return files;
}

// Reads only the file and the element, so callers may leave the parameters null. pugixml gives -1
// for an offset it doesn't know, which becomes the start of the text.
std::string PlaceOf(const LayoutSource& source) {
    return LineAndColumn(source.file->text, size_t(std::max<ptrdiff_t>(0, source.element.offset_debug())));
}

// The text stays next to the document because offsets of elements are turned into line and column
// only when something fails.
std::shared_ptr<const LayoutFile> Parse(std::string_view key, const std::filesystem::path& path, std::string text) {
    auto file = std::make_shared<LayoutFile>();
    file->key = key;
    file->path = path;
    file->text = std::move(text);
    if (auto result = file->document.load_string(file->text.c_str()); !result)
        throw ContentError(path, LineAndColumn(file->text, size_t(result.offset)), result.description());
    // pugixml accepts several elements at the top, but only the first would be built. Comments
    // after it are no elements and may stay.
    for (auto next = file->document.document_element().next_sibling(); next; next = next.next_sibling())
        if (next.type() == pugi::node_element)
            throw ContentError(path, PlaceOf({file, next, {}}), "everything belongs into the one element at the top");
    return file;
}

std::shared_ptr<const LayoutFile> Load(std::string_view key) {
    if (auto known = Files().find(key); known != Files().end()) return known->second;
    auto path = FileOf(key);
    // The right side is worked out before the left, so a file that fails to read or parse leaves
    // no null entry behind for the next call.
    return Files()[std::string(key)] = Parse(key, path, Content::ReadText(path));
}

// Styles are stored flat: each list already holds what its base contributes, so nobody has to
// follow bases later.
struct StyleTable {
    std::map<std::string, AttributeList, std::less<>> styles;
    std::map<std::string, std::string, std::less<>> values;

    StyleTable() {
        auto file = Load("Styles");
        for (pugi::xml_node element : file->document.document_element().children()) {
            if (std::string_view(element.name()) == "values")
                for (auto attribute : element.attributes()) values[attribute.name()] = attribute.value();
            else if (std::string_view(element.name()) == "style")
                AddStyle(file, element);
        }
    }

    // A style may build on one that stands above it.
    void AddStyle(const std::shared_ptr<const LayoutFile>& file, pugi::xml_node element) {
        AttributeList list;
        for (auto attribute : element.attributes()) {
            std::string_view name = attribute.name();
            if (name == "style") {
                // Only styles already stored can be found, which also rules out circles among
                // them.
                auto base = styles.find(attribute.value());
                if (base == styles.end())
                    throw ContentError(file->path, PlaceOf({file, element, {}}),
                                       fmt::format("no style \"{}\" above", attribute.value()));
                // The base goes to the front wherever `style` stands among the attributes. Lists
                // are applied from front to back, so the style's own values overwrite those of its
                // base.
                list.insert(list.begin(), base->second.begin(), base->second.end());
            } else if (name != "name") {
                list.emplace_back(name, attribute.value());
            }
        }
        styles[element.attribute("name").value()] = std::move(list);
    }

    // Read at the first use and then fixed. Styles given through `Layouts::Add` count only if they
    // come before that.
    static const StyleTable& Get() {
        static const StyleTable table;
        return table;
    }
};

template <class Map>
std::vector<std::string> KeysOf(const Map& map) {
    std::vector<std::string> keys;
    for (const auto& [key, value] : map) keys.emplace_back(key);
    return keys;
}

// Each name gives the lower and the upper anchor, with y growing upwards. Equal ones pin to a
// point; different ones span a range, as "topWide" runs from (0, 1) to (1, 1), the whole upper
// edge. `pivot` uses only the first of the two.
const std::map<std::string_view, std::pair<Vec2, Vec2>> anchors{
    {"centre", {{0.5f, 0.5f}, {0.5f, 0.5f}}},
    {"left", {{0, 0.5f}, {0, 0.5f}}},
    {"right", {{1, 0.5f}, {1, 0.5f}}},
    {"top", {{0.5f, 1}, {0.5f, 1}}},
    {"bottom", {{0.5f, 0}, {0.5f, 0}}},
    {"topLeft", {{0, 1}, {0, 1}}},
    {"topRight", {{1, 1}, {1, 1}}},
    {"bottomLeft", {{0, 0}, {0, 0}}},
    {"bottomRight", {{1, 0}, {1, 0}}},
    {"fill", {{0, 0}, {1, 1}}},
    {"wide", {{0, 0.5f}, {1, 0.5f}}},
    {"tall", {{0.5f, 0}, {0.5f, 1}}},
    {"topWide", {{0, 1}, {1, 1}}},
    {"bottomWide", {{0, 0}, {1, 0}}},
    {"leftTall", {{0, 0}, {0, 1}}},
    {"rightTall", {{1, 0}, {1, 1}}},
};

// Works out {width/2 + 4}: sums and products of numbers and parameters.
struct Formula {
    // Each method cuts what it has used off the front. What remains after `Sum` is something the
    // grammar has no place for.
    std::string_view left; // to be read
    const std::function<float(std::string_view parameter)>& valueOf;

    // With width = 10, "width/2 + 4" goes like this: `Product` reads 10, takes the "/" and
    // multiplies by 1/2, which makes 5; then "+" is taken here and the next `Product` gives 4, so
    // the sum is 9.
    float Sum() {
        float sum = Product();
        while (char sign = Take("+-")) sum += sign == '+' ? Product() : -Product();
        return sum;
    }
    // Works from left to right, so 8/4/2 is 1. `Sum` gets its terms from here, which is what makes
    // products bind more tightly.
    float Product() {
        float product = Value();
        while (char sign = Take("*/")) product *= sign == '*' ? Value() : 1 / Value();
        return product;
    }
    float Value() {
        // A sign belongs to the value right after it, so it binds more tightly than "*" and may
        // stand before a bracket.
        if (Take("-")) return -Value();
        if (Take("(")) {
            float sum = Sum();
            Take(")");
            return sum;
        }
        // A word ends at a blank, sign or bracket, so a parameter whose name has a "-" in it can't
        // be used in a formula. `valueOf` also decides about the empty word that a missing operand
        // leaves.
        std::string_view word = left.substr(0, left.find_first_of(" +-*/()"));
        left.remove_prefix(word.size());
        return valueOf(word);
    }
    // Gives 0 if none of the signs comes next, which ends the loops above. Blanks are dropped even
    // then: `Value` relies on this to have its word start at once, and blanks at the end of a
    // formula vanish the same way.
    char Take(std::string_view signs) {
        left.remove_prefix(std::min(left.find_first_not_of(' '), left.size()));
        if (left.empty() || signs.find(left[0]) == signs.npos) return 0;
        char taken = left[0];
        left.remove_prefix(1);
        return taken;
    }
};

// The attributes of scene objects themselves. `in`, `use`, `repeat`, `steps` and `style` are the builder's.
const std::map<std::string_view, void (*)(const Attribute&, SceneObject&)> objectAttributes{
    {"name", [](const Attribute& a, SceneObject& o) { o.name = a.text; }},
    {"at", [](const Attribute& a, SceneObject& o) { ReadField(a, o, o.position); }},
    {"size", [](const Attribute& a, SceneObject& o) { ReadField(a, o, o.size); }},
    {"turn", [](const Attribute& a, SceneObject& o) { ReadField(a, o, o.turn); }},
    {"scale",
     [](const Attribute& a, SceneObject& o) {
         // A blank means two numbers, one for each axis. A single number is read into x and copied
         // to y.
         if (a.text.find(' ') != a.text.npos) return ReadField(a, o, o.scale);
         ReadField(a, o, o.scale.x);
         o.scale.y = o.scale.x;
     }},
    {"active",
     [](const Attribute& a, SceneObject& o) {
         bool active = true;
         ReadField(a, o, active);
         o.SetActive(active);
     }},
    {"pivot",
     [](const Attribute& a, SceneObject& o) {
         if (auto named = anchors.find(a.text); named != anchors.end())
             o.pivot = named->second.first;
         else
             ReadField(a, o, o.pivot);
     }},
    {"anchor",
     [](const Attribute& a, SceneObject& o) {
         // Unlike `pivot`, this takes names only, as it has to set two corners at once.
         auto named = anchors.find(a.text);
         if (named == anchors.end()) a.Fail("none of " + fmt::format("{}", fmt::join(KeysOf(anchors), ", ")));
         std::tie(o.anchorMin, o.anchorMax) = named->second;
     }},
};

// The layout's root with the values that its <parameters> have by themselves.
LayoutSource RootOf(std::string_view key) {
    // The map of parameters is made anew for each call, so the values of one use never reach
    // another. Without a <parameters> element it is empty.
    auto file = Load(key);
    const pugi::xml_node root = file->document.document_element();
    auto parameters = std::make_shared<LayoutParameters>();
    for (auto parameter : root.child("parameters").attributes()) (*parameters)[parameter.name()] = parameter.value();
    return {file, root, parameters};
}

} // namespace

// Sources share their parameters, so a change goes into a copy. Objects built in earlier rounds of
// a loop thus keep their own "i".
void LayoutSource::Set(const std::string& parameter, const std::string& value) {
    auto changed = std::make_shared<LayoutParameters>(*parameters);
    (*changed)[parameter] = value;
    parameters = std::move(changed);
}

// Looks for the name near this layout first and then further out. For key "menu/shop/Item" and
// name "Button" it tries "menu/shop/Button", then "menu/Button", and settles for "Button" without
// checking that. The answer is remembered, so a nearer layout added later isn't noticed.
const std::string& LayoutFile::KeyOf(const std::string& name) const {
    std::string& known = keys[name];
    for (size_t folder = key.rfind('/'); known.empty() && folder != key.npos; folder = key.rfind('/', folder - 1)) {
        std::string near = key.substr(0, folder + 1) + name;
        // A layout never finds itself, so "shop/Button" can build on a "Button" further out.
        if (near != key && Layouts::Exists(near)) known = near;
        // Below 0 the position would wrap round, and the search would begin again at the end of
        // the key.
        if (folder == 0) break;
    }
    return known.empty() ? known = name : known;
}

// Null if there is none. The pointer stays valid, since the table doesn't change once it is built.
const AttributeList* Styles::Find(std::string_view name) {
    const auto& styles = StyleTable::Get().styles;
    auto found = styles.find(name);
    return found == styles.end() ? nullptr : &found->second;
}

std::vector<std::string> Styles::Names() { return KeysOf(StyleTable::Get().styles); }

// For styles that code asks for by name. An unknown one is logged instead of thrown, and fields
// that the component lacks are passed over, whereas `AddComponent` stops at them. The texts are
// used as written, without replacing braces.
void Styles::Apply(Component& component, std::string_view name) {
    const AttributeList* fields = Find(name);
    if (!fields) return LogError("No style \"{}\"; there are {}", name, Closest(name, Names()));
    LayoutBuilder builder;
    for (const auto& [field, text] : *fields)
        if (auto member = component.Type().Find(field)) member->set(component, {field, text, builder});
}

// A name that isn't listed comes back unchanged, which lets plain numbers through. The result may
// therefore point into the argument and must not outlive it.
std::string_view Styles::Value(std::string_view name) {
    const auto& values = StyleTable::Get().values;
    auto found = values.find(name);
    return found == values.end() ? name : found->second;
}

SceneObject& Layouts::Create(std::string_view key, SceneObject* parent, const LayoutParameters& values) {
    if (!Exists(key))
        throw ContentError(FileOf(key), "", fmt::format("no such layout; there are {}", Closest(key, Keys())));
    LayoutSource source = RootOf(key);
    // Given values go over the layout's defaults, and must be in place before anything is built.
    for (const auto& [name, value] : values) source.Set(name, value);
    auto made = LayoutBuilder().Build(source);
    // Without a name of its own the root gets the last part of the key: "menu/Shop" becomes
    // "Shop". A key without a slash is used whole, as `npos + 1` is 0.
    if (!source.element.attribute("name")) made->name = key.substr(key.rfind('/') + 1);
    return (parent ? *parent : World::Current().root).AddChild(std::move(made));
}

// Builds anew from the element and parameters the original was made of; what changed on the object
// afterwards doesn't come along. The original must come from a layout, and must have a parent if
// none is given.
SceneObject& Layouts::Copy(SceneObject& original, SceneObject* parent) {
    auto made = LayoutBuilder().Build(*original.source);
    return (parent ? *parent : *original.Parent()).AddChild(std::move(made));
}

// Layouts added as text need no file, so the known ones are asked first.
bool Layouts::Exists(std::string_view key) { return Files().contains(key) || std::filesystem::exists(FileOf(key)); }

// Keys are paths relative to their folder without the extension. They are sorted because
// directories are listed in no certain order. The styles are left out, since they describe no
// object.
std::vector<std::string> Layouts::Keys() {
    std::vector<std::string> keys;
    for (const auto& folder : Folders())
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".xml" && entry.path().filename() != "Styles.xml")
                keys.push_back(entry.path().lexically_relative(folder).replace_extension());
    std::ranges::sort(keys);
    return keys;
}

void Layouts::AddFolder(const std::filesystem::path& folder) {
    if (std::ranges::find(Folders(), folder) == Folders().end()) Folders().push_back(folder);
}

// Replaces a layout already known by this key, for objects built from now on. Text that doesn't
// parse throws before the old one is touched.
void Layouts::Add(const std::string& key, const std::string& text) { Files()[key] = Parse(key, FileOf(key), text); }

// `top` must be set before the queued steps run. The queue isn't emptied, so each build takes a
// new builder.
std::unique_ptr<SceneObject> LayoutBuilder::Build(const LayoutSource& source) {
    auto object = BuildObject(source);
    top = object.get();
    for (auto& step : later) step();
    return object;
}

void LayoutBuilder::Fail(const std::string& problem) const {
    if (!at.file) throw ContentError(FileOf("Styles"), "", problem); // in what code asked for
    std::string uses;
    // From the innermost use outwards, so the message leads from the faulty element to the layout
    // that was asked for.
    for (auto& use : std::views::reverse(inside)) uses += fmt::format(", used in {}:{}", use.file->path, PlaceOf(use));
    throw ContentError(at.file->path, PlaceOf(at), problem + uses);
}

std::unique_ptr<SceneObject> LayoutBuilder::BuildObject(const LayoutSource& source) {
    auto object = std::make_unique<SceneObject>();
    Fill(*object, source);
    // A copy of its own, because in a loop the caller's source changes with the next round.
    object->source = std::make_shared<LayoutSource>(source);
    return object;
}

// With what the layout has that it starts from, if any, and then with its own.
void LayoutBuilder::Fill(SceneObject& object, const LayoutSource& source) {
    at = source;
    // Grows by the attributes that go to the used layout as parameters. If that layout declares a
    // parameter "size", then `size` on this element feeds the parameter and no longer sets the
    // object's size directly.
    std::vector<std::string_view> taken{"in", "repeat", "steps", "use"}; // these say nothing about the object itself
    if (auto use = source.element.attribute("use")) {
        const std::string& key = source.file->KeyOf(Substitute(use.value(), source));
        if (!Layouts::Exists(key))
            Fail(fmt::format("no layout \"{}\"; there are {}", key, Closest(key, Layouts::Keys())));
        LayoutSource inner = RootOf(key);
        auto parameters = std::make_shared<LayoutParameters>(*inner.parameters);
        for (auto& [name, value] : *parameters)
            if (auto given = source.element.attribute(name.c_str())) {
                // Replaced with the values of this layout, not of the used one, so the inner
                // layout gets finished text.
                value = Substitute(given.value(), source);
                taken.push_back(given.name());
            }
        inner.parameters = std::move(parameters);
        // Compares elements, not keys: the same layout may be used many times side by side, but
        // meeting an element again while it is still being filled would never end.
        if (std::ranges::count(inside, source.element, &LayoutSource::element))
            Fail(fmt::format("the layout \"{}\" contains itself", key));
        inside.push_back(source);
        // Fills the same object, so what follows here adds to the used layout or overwrites it.
        Fill(object, inner);
        inside.pop_back();
        // The inner call has moved `at`; later messages must point to this element again.
        at = source;
    }
    for (const auto& [name, text] : Attributes(source)) {
        if (std::ranges::count(taken, name)) continue;
        auto known = objectAttributes.find(name);
        if (known == objectAttributes.end()) {
            const std::string own = fmt::format("{}", fmt::join(KeysOf(objectAttributes), ", "));
            auto use = source.element.attribute("use");
            if (!use) Fail(fmt::format("an object has no \"{}\"; it has {}", name, own));
            const std::string key = source.file->KeyOf(Substitute(use.value(), source));
            Fail(fmt::format("{} takes no \"{}\"; it takes {}, and what all objects have: {}", key, name,
                             fmt::join(KeysOf(*RootOf(key).parameters), ", "), own));
        }
        // Commas in `at` part several places, of which this object takes the one with its number.
        // With three places `AddChildren` makes three objects, and the one with i = 1 gets the
        // second place.
        if (name != "at" || text.find(',') == text.npos) {
            known->second({name, text, *this}, object);
            continue;
        }
        const auto places = SplitList(text);
        const size_t i = std::stoul(source.parameters->at("i"));
        // Happens if `repeat` asks for more objects than there are places: a count of 4 with three
        // places fails at i = 3.
        if (i >= places.size())
            Fail(fmt::format("there are only {} places for all that is repeated here", places.size()));
        known->second({name, places[i], *this}, object);
    }
    // Goes in the order of the file, so `in` reaches only objects that stand above it or came with
    // the used layout.
    for (pugi::xml_node element : source.element.children()) {
        LayoutSource inner{source.file, element, source.parameters};
        at = inner;
        if (std::string_view(element.name()) == "parameters") continue;
        if (std::string_view(element.name()) != "object") {
            AddComponent(object, inner);
        } else if (auto in = element.attribute("in")) {
            SceneObject* target = object.Find(Substitute(in.value(), inner));
            if (!target)
                Fail(fmt::format("nothing at \"{}\"; there are {}", in.value(),
                                 Closest(in.value(), object.PathsBelow())));
            // Lays the element over an object that exists already. That object keeps its own
            // source.
            Fill(*target, inner);
        } else {
            AddChildren(object, inner);
        }
    }
}

// One child, as many as `repeat` says, or one at each of several places.
void LayoutBuilder::AddChildren(SceneObject& object, LayoutSource source) {
    // The source comes by value, since each round sets "i" in it. In `repeat` itself "i" still
    // means that of an enclosing loop.
    const auto repeat = source.element.attribute("repeat"), steps = source.element.attribute("steps");
    // A fraction is cut off, so 3.8 makes three; nought or less makes none.
    float count = 1; // as many whole ones as fit
    if (repeat)
        ReadField({"repeat", Substitute(repeat.value(), source), *this}, object, count);
    else
        count += float(std::ranges::count(Substitute(source.element.attribute("at").value(), source), ','));
    for (int i = 0; i < int(count); ++i) {
        // A single child without `repeat` leaves "i" alone, so that it can still use the number of
        // the loop around it.
        if (repeat || count > 1) source.Set("i", std::to_string(i));
        // Nothing is built here in this case: the `Steps` component of the parent receives the
        // source, with the "i" of this round.
        if (steps)
            object.GetOrAdd<Steps>().Add(Substitute(steps.value(), source), source);
        else
            object.AddChild(BuildObject(source));
    }
}

// Sets fields of the component that the object has already from the layout it starts from, or adds one.
void LayoutBuilder::AddComponent(SceneObject& object, const LayoutSource& source) {
    std::string_view name = source.element.name();
    const ComponentType* type = ComponentType::Named(name);
    if (!type) Fail(fmt::format("no component <{}>; there are {}", name, Closest(name, ComponentType::Names())));
    Component* component = nullptr;
    // Only the very same type counts, not one derived from it. Naming a component twice in an
    // object therefore sets fields of one component and doesn't add a second.
    for (const auto& present : object.Components())
        if (&present->Type() == type) component = present.get();
    if (!component) {
        if (!type->create) Fail(fmt::format("<{}> is only a base for others", name));
        component = &object.Add(*type);
    }
    for (const auto& [field, text] : Attributes(source)) {
        auto member = type->Find(field);
        // `Find` also gives actions, which have no `set` and can't be assigned.
        if (!member || !member->set)
            Fail(fmt::format("{} has no field \"{}\"; it has {}", name, field,
                             fmt::join(type->MemberNames(false), ", ")));
        // Passes the registered name, which lasts as long as the program, while `field` goes away
        // with the list.
        member->set(*component, {member->name, text, *this});
    }
}

// The element's own attributes after those of its style, so that they win.
AttributeList LayoutBuilder::Attributes(const LayoutSource& source) {
    AttributeList list;
    // Next to `use`, `style` is an ordinary attribute: it goes to the used layout if that declares
    // such a parameter, and otherwise `Fill` rejects it.
    if (auto style = source.element.attribute("style"); style && !source.element.attribute("use")) {
        std::string name = Substitute(style.value(), source);
        // An empty name means no style, so a parameter can switch the style off.
        auto found = name.empty() ? &list : Styles::Find(name);
        if (!found) Fail(fmt::format("no style \"{}\"; there are {}", name, Closest(name, Styles::Names())));
        list = AttributeList(*found);
    }
    for (auto attribute : source.element.attributes())
        if (std::string_view(attribute.name()) != "style" || source.element.attribute("use"))
            list.emplace_back(attribute.name(), Substitute(attribute.value(), source));
    return list;
}

// With i = 2, "row{i}" becomes "row2". What is put in isn't searched again, and an opening brace
// without a closing one stays as it is.
std::string LayoutBuilder::Substitute(std::string_view text, const LayoutSource& source) {
    std::string result;
    for (;;) {
        size_t open = text.find('{'), close = text.find('}', open);
        if (close == text.npos) return result.append(text);
        result.append(text.substr(0, open));
        result += ValueOf(text.substr(open + 1, close - open - 1), source);
        text.remove_prefix(close + 1);
    }
}

// What stands for {words}: a parameter, a formula, or in a loop one of several values after the other. Braces round
// a plain number stay, since texts have placeholders of their own.
std::string LayoutBuilder::ValueOf(std::string_view words, const LayoutSource& source) {
    auto known = [&](std::string_view name) { return source.parameters->find(name); };
    const auto none = source.parameters->end();
    // The whole text is tried as a parameter first, so plain text values come through without
    // being taken for a formula.
    if (auto value = known(words); value != none) return value->second;
    if (std::ranges::count(words, '|')) {
        std::vector<std::string> values;
        for (auto value : std::views::split(words, '|')) values.emplace_back(value.begin(), value.end());
        auto i = known("i");
        // Starts over when the values run out: "{red|blue}" with i = 3 picks 3 % 2 = 1, "blue".
        // Outside a loop it is the first. The pick may itself name a parameter.
        const std::string& picked = values[i == none ? 0 : std::stoul(i->second) % values.size()];
        auto value = known(picked);
        return value == none ? picked : value->second;
    }
    // This also holds for "{}", since nothing in it is other than a digit.
    if (words.find_first_not_of("0123456789") == words.npos) return fmt::format("{{{}}}", words);
    // A word is a parameter, a value from the styles or a number; a parameter may in turn name
    // such a value. The braces of this initialisation matter: they keep the temporary function
    // alive as long as `formula`, which only refers to it.
    Formula formula{words, [&](std::string_view word) {
                        auto value = known(word);
                        std::string_view text = Styles::Value(value == none ? word : value->second);
                        float number;
                        if (auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
                            error != std::errc() || end != text.data() + text.size())
                            Fail(fmt::format("no number or parameter \"{}\" here; there are {}", word,
                                             fmt::join(KeysOf(*source.parameters), ", ")));
                        return number;
                    }};
    float result = formula.Sum();
    // "2 3" ends up here: after the 2 comes no sign, so the 3 is left.
    if (!formula.left.empty()) Fail(fmt::format("{{{}}} can't be worked out", words));
    // Five significant digits: 100/3 gives "33.333", and 123456 becomes "1.2346e+05".
    return fmt::format("{:.5g}", result);
}
