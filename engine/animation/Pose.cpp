/*
 * Turns the field names of clips into addresses of numbers in live objects and moves those
 * numbers. Begin has to come first for a clip: it looks the fields up once and keeps bindings from
 * field index to curve. Apply then writes one clip directly, while Resting, Sample and Write let a
 * caller mix several in a vector indexed like the fields. All share one list of fields, whose last
 * written value tells a clip's change from somebody else's.
 */
#include "engine/animation/Pose.h"

#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/scene/Component.h"

#include <fmt/ranges.h>

using namespace std::string_view_literals;

namespace {

using PlaceField = std::pair<std::string_view, Number (*)(SceneObject&, std::string_view part)>;
const PlaceField placeFields[] = {
    {"position", [](SceneObject& o, std::string_view part) { return NumberIn(o.position, part); }},
    {"scale", [](SceneObject& o, std::string_view part) { return NumberIn(o.scale, part); }},
    {"turn", [](SceneObject& o, std::string_view part) { return NumberIn(o.turn, part); }},
    {"size", [](SceneObject& o, std::string_view part) { return NumberIn(o.size, part); }},
    {"pivot", [](SceneObject& o, std::string_view part) { return NumberIn(o.pivot, part); }},
    {"active", [](SceneObject&, std::string_view) { return Number(); }},
};

struct Found {
    Object* owner = nullptr;
    std::vector<Number> numbers;
    std::vector<std::string> others; // that would have fitted
};

// "turn", "position.y", "Image.tint", "Image.tint.a"
Found FindNumbers(SceneObject& object, std::string_view name) {
    Found found;
    auto cut = [&] {
        std::string_view first = name.substr(0, name.find('.'));
        // Without a further dot, first is all of name and size + 1 would go past its end, so min
        // leaves name empty.
        name.remove_prefix(std::min(name.size(), first.size() + 1));
        return first;
    };
    std::function<Number(std::string_view part)> numberIn;
    std::string_view first = cut();
    for (const auto& [field, number] : placeFields) {
        found.others.emplace_back(field);
        if (field != first) continue;
        found.owner = &object;
        if (field == "active") return found.numbers = {Number()}, found;
        numberIn = [&object, number = number](std::string_view part) { return number(object, part); };
    }
    for (const auto& component : object.Components()) {
        found.others.emplace_back(component->Type().name);
        if (component->Type().name != first) continue;
        std::string_view field = cut();
        found.others = component->Type().MemberNames(false);
        auto member = component->Type().Find(field);
        if (!member || !member->number) return found;
        found.owner = component.get();
        numberIn = [&component, member](std::string_view part) { return member->number(*component, part); };
        break;
    }
    if (!numberIn) return found;
    // The one number that is named, or all that the field has.
    std::vector<std::string_view> parts{name};
    // An empty name suits a field that is a single number. "position" needs a part, so x and y are
    // taken; a color has no x either and gives r, g, b and a.
    if (!numberIn(name).index())
        parts = numberIn("x").index() ? std::vector{"x"sv, "y"sv} : std::vector{"r"sv, "g"sv, "b"sv, "a"sv};
    // A part that was named but does not exist, as in "position.q", ends with no numbers instead
    // of moving the whole field.
    if (!name.empty() && parts.size() > 1) return found;
    for (std::string_view part : parts)
        if (Number number = numberIn(part); number.index()) found.numbers.push_back(number);
    return found;
}

} // namespace

float Pose::Field::Read() const {
    if (auto real = std::get_if<float*>(&number)) return **real;
    if (auto whole = std::get_if<int*>(&number)) return float(**whole);
    if (auto flag = std::get_if<bool*>(&number)) return **flag;
    return static_cast<const SceneObject*>(owner.Get())->Active();
}

void Pose::Field::Write(float value) {
    if (value != Read()) owner->Changed();
    if (auto real = std::get_if<float*>(&number))
        **real = value;
    else if (auto whole = std::get_if<int*>(&number))
        **whole = int(std::lround(value));
    else if (auto flag = std::get_if<bool*>(&number))
        **flag = value > 0.5f;
    else
        static_cast<SceneObject*>(owner.Get())->SetActive(value > 0.5f);
    // SetActive may run code that destroys the owner, hence the check. Reading back keeps what the
    // field really holds: 2.6 written to an int is 3, and remembering 2.6 would look like a
    // foreign change.
    if (owner) written = Read();
}

float Pose::Binding::At(float time, float resting) const {
    float value = curve->At(time);
    // With a resting value of 10 and a curve at 2, '+' gives 12, '*' gives 20 and anything else 2.
    return how == '+' ? resting + value : how == '*' ? resting * value : value;
}

void Pose::Begin(SceneObject& root, const Clip& clip) {
    if (!Ref(&root)) return; // ended by the very code that has this played
    auto [place, isNew] = bindings.try_emplace(&clip);
    if (isNew)
        for (const auto& track : clip.tracks) Bind(root, track, place->second);
    for (const Binding& binding : place->second) {
        Field& field = fields[binding.field];
        if (!field.owner) continue;
        // If a clip wrote 14 over a resting 10, finding 14 keeps the 10, but a 20 came from
        // elsewhere and becomes the new resting value.
        if (float now = field.Read(); now != field.written) field.resting = field.written = now;
    }
}

void Pose::Bind(SceneObject& root, const Clip::Track& track, std::vector<Binding>& to) {
    auto fail = [&](const std::string& problem) {
        LogError("A clip moves \"{}\" of \"{}\" below {}: {}", track.field, track.path, root.Path(), problem);
    };
    SceneObject* object = root.Find(track.path);
    if (!object) return fail("nothing there; near are " + Closest(track.path, root.PathsBelow()));
    Found found = FindNumbers(*object, track.field);
    if (found.numbers.empty()) return fail(fmt::format("no such number; there are {}", fmt::join(found.others, ", ")));
    if (track.curves.size() > 1 && track.curves.size() != found.numbers.size())
        return fail(fmt::format("it has {} numbers, its keys {}", found.numbers.size(), track.curves.size()));
    // A single curve serves all numbers, so one on "scale" moves x and y alike; otherwise they
    // pair up by position. Bindings point into the clip, which must outlive them.
    for (size_t i = 0; i < found.numbers.size(); ++i)
        to.push_back({FieldFor(*found.owner, found.numbers[i]), &track.curves[i % track.curves.size()], track.how});
}

// Clips that move the same number share one field. A second field could take a value already moved
// by another clip as its resting one.
size_t Pose::FieldFor(Object& owner, Number number) {
    for (size_t i = 0; i < fields.size(); ++i)
        if (fields[i].owner == &owner && fields[i].number == number) return i;
    Field& field = fields.emplace_back(Field{&owner, number});
    field.resting = field.written = field.Read();
    return fields.size() - 1;
}

// Mixes from the resting value, not from what is there, so a second clip on the same field
// replaces the first.
void Pose::Apply(const Clip& clip, float time, float weight) {
    for (const Binding& binding : bindings[&clip]) {
        Field& field = fields[binding.field];
        if (field.owner) field.Write(Mix(field.resting, binding.At(time, field.resting), weight));
    }
}

void Pose::Reset() {
    for (Field& field : fields)
        if (field.owner && field.Read() == field.written) field.Write(field.resting);
}

std::vector<float> Pose::Resting() const {
    std::vector<float> pose;
    for (const Field& field : fields) pose.push_back(field.resting);
    return pose;
}

// Overwrites just the entries this clip moves. Throws if Begin has not seen the clip, and pose
// needs the length that Resting gives.
void Pose::Sample(const Clip& clip, float time, std::vector<float>& pose) const {
    for (const Binding& binding : bindings.at(&clip))
        pose[binding.field] = binding.At(time, fields[binding.field].resting);
}

void Pose::Write(const std::vector<float>& pose) {
    for (size_t i = 0; i < fields.size(); ++i)
        if (fields[i].owner) fields[i].Write(pose[i]);
}
