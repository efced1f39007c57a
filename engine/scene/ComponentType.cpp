/*
 * Keeps the kinds of component by name and turns attribute texts into field values, references and
 * actions. Lookups of members climb from a kind to its base. The ReadField overloads each parse
 * one type and report a bad text through Attribute::Fail. References are put off through the
 * builder, and an action's name is checked when read, but the component to carry it out is sought
 * only when the event fires.
 */
#include "engine/scene/ComponentType.h"

#include "engine/base/Content.h"
#include "engine/draw/Colors.h"
#include "engine/scene/Layout.h"
#include "engine/scene/World.h"

#include <charconv>

namespace {

using Registry = std::map<std::string_view, const ComponentType& (*)()>;
// Made on first use, so kinds can register while the program's statics are still being set up, in
// whatever order that happens.
Registry& All() {
    static Registry all;
    return all;
}

// As many numbers as there are places for, parted by spaces.
bool ReadNumbers(std::string_view text, std::span<float> numbers) {
    for (float& number : numbers) {
        // With nothing but spaces left, find_first_not_of gives npos; the minimum then removes
        // just what is there.
        text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // std::from_chars also accepts "inf" and "nan", which no field should get. Numbers read
        // before a bad one have already been written.
        if (error != std::errc() || !std::isfinite(number)) return false;
        text.remove_prefix(size_t(end - text.data()));
    }
    // Anything left over is an error: for two places "1 2" passes, while "1 2 3" and "1 2px" fail,
    // and so does "1 2" with a space behind it.
    return text.empty();
}

// The object itself comes first, then those above it from near to far, and only then the whole
// world, where the first match wins. A kind derived from the wanted one fits too.
Component* FindNear(SceneObject& object, const ComponentType& type) {
    for (SceneObject* above = &object; above; above = above->Parent())
        for (const auto& component : above->Components())
            if (component->Type().Is(type)) return component.get();
    for (Component* component : World::Current().root.AllBelow<Component>())
        if (component->Type().Is(type)) return component;
    return nullptr;
}

} // namespace

bool ComponentType::Register(std::string_view name, const ComponentType& (*type)()) {
    // A name registered again replaces the earlier entry. The map keeps only a view of the name,
    // so its characters must live as long as the program.
    All()[name] = type;
    return true;
}

const ComponentType* ComponentType::Named(std::string_view name) {
    auto found = All().find(name);
    return found == All().end() ? nullptr : &found->second();
}

std::vector<std::string> ComponentType::Names() {
    std::vector<std::string> names;
    for (const auto& [name, type] : All()) names.emplace_back(name);
    return names;
}

// Compares addresses, so a kind must hand out the same ComponentType object each time, as a static
// in its function does.
bool ComponentType::Is(const ComponentType& other) const { return this == &other || (base && base->Is(other)); }

// Its own members come first, so one with the same name as a base's hides that one.
const ComponentType::Member* ComponentType::Find(std::string_view member) const {
    auto found = std::ranges::find(members, member, &Member::name);
    if (found != members.end()) return &*found;
    return base ? base->Find(member) : nullptr;
}

// The base's names come first. The flag picks either the members that can be called or the plain
// fields.
std::vector<std::string> ComponentType::MemberNames(bool actions) const {
    std::vector<std::string> names = base ? base->MemberNames(actions) : std::vector<std::string>();
    for (const auto& member : members)
        if (bool(member.call) == actions) names.emplace_back(member.name);
    return names;
}

// Callers go on as if this doesn't return: the Color reader takes *color and the Event reader uses
// type right after it. It has to leave by an exception.
void Attribute::Fail(const std::string& problem) const {
    builder.Fail(fmt::format("{}=\"{}\": {}", name, text, problem));
}

void ReadField(const Attribute& attribute, SceneObject&, float& value) {
    if (!ReadNumbers(Styles::Value(attribute.text), {&value, 1})) attribute.Fail("a number belongs here");
}

void ReadField(const Attribute& attribute, SceneObject& object, int& value) {
    float number = 0;
    ReadField(attribute, object, number);
    // Read as a float first, so "3.0" passes and "3.5" doesn't. The limit of 1e9 keeps the cast
    // below within a 32-bit int, which ends near 2.1e9.
    if (number != std::floor(number) || std::abs(number) > 1e9f) attribute.Fail("a whole number belongs here");
    value = int(number);
}

void ReadField(const Attribute& attribute, SceneObject&, bool& value) {
    if (attribute.text != "true" && attribute.text != "false") attribute.Fail("true or false belongs here");
    value = attribute.text == "true";
}

void ReadField(const Attribute& attribute, SceneObject&, std::string& value) { value = attribute.text; }

void ReadField(const Attribute& attribute, SceneObject&, Vec2& value) {
    float numbers[2];
    if (!ReadNumbers(Styles::Value(attribute.text), numbers))
        attribute.Fail("two numbers or a named value belong here");
    value = {numbers[0], numbers[1]};
}

void ReadField(const Attribute& attribute, SceneObject&, Color& value) {
    auto color = ParseColor(attribute.text);
    if (!color)
        attribute.Fail("#RRGGBB, #RRGGBBAA or a name belongs here, such as " + Closest(attribute.text, ColorNames()));
    value = *color;
}

void ReadField(const Attribute& attribute, SceneObject& object, Event<>& value) {
    if (attribute.text.empty()) return;
    auto dot = attribute.text.find('.');
    const ComponentType* type = ComponentType::Named(std::string_view(attribute.text).substr(0, dot));
    // Without a dot the whole text was looked up as a kind, so a kind's bare name needs the second
    // test.
    if (!type || dot == std::string::npos)
        attribute.Fail("\"Component.Action\" belongs here; near are " +
                       Closest(attribute.text.substr(0, dot), ComponentType::Names()));
    auto action = type->Find(std::string_view(attribute.text).substr(dot + 1));
    if (!action || !action->call)
        attribute.Fail(fmt::format("{} has the actions {}", type->name, fmt::join(type->MemberNames(true), ", ")));
    // Takes a copy of the text, which CallAction looks up anew at each firing.
    value.Add(&object, [&object, text = attribute.text] { CallAction(object, text); });
}

void CallAction(SceneObject& object, std::string_view name) {
    // Without a dot the last letter is cut off: "Open" looks for a kind "Ope" and an empty action,
    // and normally ends at the error below.
    size_t dot = std::min(name.find('.'), name.size() - 1);
    const ComponentType* type = ComponentType::Named(name.substr(0, dot));
    auto action = type ? type->Find(name.substr(dot + 1)) : nullptr;
    Component* component = action && action->call ? FindNear(object, *type) : nullptr;
    if (component)
        action->call(*component);
    else
        LogError("{}: nobody here to do {}", object.Path(), name);
}

void ReadReference(const Attribute& attribute, SceneObject& object, std::function<bool(SceneObject&)> take) {
    if (attribute.text.empty()) return;
    // Paths start at the object itself, or at one above it up to the layout's top.
    attribute.builder.Later([attribute, &object, take = std::move(take)] {
        // An object that is found but refused by take doesn't end the search; it goes on one step
        // higher. The object is held by reference and must still exist when the builder runs this.
        for (SceneObject* from = &object; from; from = from->Parent())
            if (SceneObject* found = from->Find(attribute.text); found && take(*found)) return;
        attribute.Fail("nothing fitting there; near are " +
                       Closest(attribute.text, attribute.builder.Top()->PathsBelow()));
    });
}

// "a, b ,c" gives "a", "b" and "c". An empty place between two commas stays as an empty part, but
// a comma at the very end adds none.
std::vector<std::string> SplitList(std::string_view text) {
    std::vector<std::string> parts;
    while (!text.empty()) {
        std::string_view part = text.substr(0, text.find(','));
        // Removes the comma too; the last part has none, hence the minimum.
        text.remove_prefix(std::min(part.size() + 1, text.size()));
        part.remove_prefix(std::min(part.find_first_not_of(' '), part.size()));
        // For a part of nothing but spaces npos + 1 wraps to 0, which gives an empty string.
        parts.emplace_back(part.substr(0, part.find_last_not_of(' ') + 1));
    }
    return parts;
}

void FailEnum(const Attribute& attribute, const EnumNames& names) {
    std::vector<std::string> list;
    for (const auto& [name, value] : names.values) list.push_back(name);
    attribute.Fail(fmt::format("none of {}", fmt::join(list, ", ")));
}

// Hands out the address of the part itself, so the value must stay in place as long as the Number
// is used. An unknown part gives an empty one.
Number NumberIn(Vec2& value, std::string_view part) {
    if (part == "x") return &value.x;
    if (part == "y") return &value.y;
    return {};
}

Number NumberIn(Color& value, std::string_view part) {
    if (part == "r") return &value.r;
    if (part == "g") return &value.g;
    if (part == "b") return &value.b;
    if (part == "a") return &value.a;
    return {};
}
