/*
 * Turns a clip's JSON into tracks of curves and a sorted list of events, and finds what a playhead
 * passes. Prepare runs before the library hands a clip out: it splits the name of each key, reads
 * one curve for each number of the value and stretches `length` to cover them all. A playhead
 * counts its seconds over all rounds without wrapping; TimeAfter folds that count into the clip's
 * own time, and AdvanceTo collects the events between two counts.
 */
#include "engine/animation/Clip.h"

#include "engine/animation/Library.h"
#include "engine/draw/Colors.h"

#include <ranges>

MEMBERS(Clip, mode, length, keys, events)

// A number, a list of them, true or false, or a colour.
static std::vector<float> ReadKeyValue(const Json& json) {
    if (json.is_number()) return {json.get<float>()};
    if (json.is_boolean()) return {json.get<bool>() ? 1.f : 0.f};
    if (json.is_array()) return json.get<std::vector<float>>();
    auto color = json.is_string() ? ParseColor(json.get<std::string>()) : std::nullopt;
    if (!color) throw RecordError(json.dump() + ": a number, a list of them, true, false or a colour belongs here");
    return {color->r, color->g, color->b, color->a};
}

static std::vector<Curve> ReadCurves(const Json& keys) {
    std::vector<Curve> curves;
    for (const Json& row : keys) {
        auto fail = [&](const char* problem) { throw RecordError(row.dump() + ": " + problem); };
        if (!row.is_array() || row.size() < 2 || row.size() > 3 || !row[0].is_number())
            fail("a key is [time, value] or [time, value, ease]");
        CurveKey key{row[0].get<float>()};
        if (row.size() == 3) ReadValue(row[2], key.ease);
        auto values = ReadKeyValue(row[1]);
        if (values.empty()) fail("it has no value");
        // The first key decides how many numbers there are: a colour makes four curves, and all
        // four get keys at the same times.
        if (curves.empty()) curves.resize(values.size());
        if (curves.size() != values.size()) fail("the key before has more or fewer numbers");
        // Times must rise strictly, since Curve divides by the time between two keys. The first
        // curve can speak for all.
        if (key.time <= curves[0].End() && !curves[0].keys.empty()) fail("it comes before the key above");
        for (size_t i = 0; i < values.size(); ++i) {
            key.value = values[i];
            curves[i].keys.push_back(key);
        }
    }
    if (curves.empty()) throw RecordError("a field needs a list of keys");
    for (Curve& curve : curves) curve.Smooth();
    return curves;
}

const Clip& Clip::Find(std::string_view name) { return Library<Clip>::Find("clips", name); }

void Clip::Prepare() {
    for (const auto& [name, rows] : keys) {
        // "Icon Image.tint" gives the path "Icon" and the field "Image.tint". Without a space the
        // path is empty, and npos + 1 wraps to 0, so the field is the whole name.
        size_t space = name.rfind(' ');
        Track track{name.substr(0, space == name.npos ? 0 : space), name.substr(space + 1), 0, {}};
        if (track.field.starts_with('+') || track.field.starts_with('*')) {
            track.how = track.field[0];
            track.field.erase(0, 1);
        }
        try {
            track.curves = ReadCurves(rows);
        } catch (RecordError& error) {
            throw error.Under(".keys." + name);
        }
        // It only grows, so a longer length from the file stays and the last pose is held until
        // then.
        length = std::max(length, track.curves[0].End());
        tracks.push_back(std::move(track));
    }
    moments = ReadEvents(events);
    if (!moments.empty()) length = std::max(length, moments.back().time);
    // Repeating divides by the length.
    if (mode != ClipMode::Once && length <= 0) throw RecordError("a clip without length can't repeat");
}

std::vector<Clip::Moment> Clip::ReadEvents(const std::vector<Json>& events) {
    std::vector<Moment> moments;
    for (const Json& row : events) {
        if (!row.is_array() || row.size() != 2 || !row[0].is_number() || !row[1].is_string())
            throw RecordError(row.dump() + ": an event is [time, name]").Under(".events");
        moments.push_back({row[0].get<float>(), row[1].get<std::string>()});
    }
    // Stable, so events at the same time keep the order of the file.
    std::ranges::stable_sort(moments, {}, &Moment::time);
    return moments;
}

float Clip::TimeAfter(double seconds, ClipMode how) const {
    if (how == ClipMode::Once || length <= 0) return std::min(float(seconds), length);
    // With length 2, 3.5 seconds are 1.75 rounds: Loop shows 1.5, while PingPong is on its way
    // back and shows 0.5.
    double round = std::floor(seconds / length), share = seconds / length - round;
    if (how == ClipMode::PingPong && int(round) % 2) share = 1 - share;
    return float(share) * length;
}

std::vector<std::string> Playhead::AdvanceTo(double seconds) {
    std::vector<std::string> passed;
    double from = std::exchange(time, seconds);
    auto take = [&](const Clip::Moment& moment, double at) {
        // Takes what lies after `from`, up to and including `time`, so steps that meet don't tell
        // an event twice. Only the first call also takes what stands exactly at its start.
        if (at <= time && (at > from || (!begun && at == from))) passed.push_back(moment.event);
    };
    // One round more on both sides, since a division may err by a hair; `take` is exact.
    int round = mode == ClipMode::Once ? 0 : std::max(0, int(from / clip->length) - 1);
    int last = mode == ClipMode::Once ? 0 : int(time / clip->length) + 1;
    for (; round <= last && !clip->moments.empty(); ++round) {
        double start = round * double(clip->length);
        // Odd rounds run backwards: with length 2, an event at 0.5 comes at 0.5, 3.5 and 4.5
        // seconds.
        if (mode == ClipMode::PingPong && round % 2) {
            // What stands at the turn has been taken on the way there.
            for (const auto& moment : clip->moments | std::views::reverse)
                if (moment.time < clip->length) take(moment, start + clip->length - moment.time);
        } else {
            // An event at 0 was already taken at the end of the way back, so later PingPong rounds
            // leave it out.
            for (const auto& moment : clip->moments)
                if (mode != ClipMode::PingPong || round == 0 || moment.time > 0) take(moment, start + moment.time);
        }
    }
    // Set only now, because `take` reads it during the loop.
    begun = true;
    return passed;
}
