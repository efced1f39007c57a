/*
 * Runs cutscenes: reads tracks of registered kinds from content, gives each an object and shows
 * them frame by frame. Play makes fresh tracks and begins them, Animate moves the time on and
 * halts at each event on the way, and Evaluate weighs and shows the tracks at the present time.
 * Tracks and events may stop or restart the play in the middle of this, so loops compare the play
 * counter before going on.
 */
#include "engine/animation/TimeLine.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Library.h"
#include "engine/scene/World.h"

#include <set>

MEMBERS(TimeClip, start, duration, easeIn, easeOut)
MEMBERS(Cutscene, duration, tracks, events)

REGISTER(TimeLine, cutscene, speed, playOnStart, Play, Stop, Pause, Resume)

float TimeClip::Rise(float time) const {
    return easeIn > 0 ? Eased(Ease::InOutSine, std::clamp((time - start) / easeIn, 0.f, 1.f)) : 1;
}

void TimeClip::Weigh(float time, bool last) {
    // What reaches to the very end stays there.
    bool inside = time >= start && (time < End() || (last && time <= End()));
    float fall = easeOut > 0 ? Eased(Ease::InOutSine, std::clamp((End() - time) / easeOut, 0.f, 1.f)) : 1;
    // Of two long clips that overlap by 2 seconds and ease over just those, each weighs 0.5
    // halfway through the overlap.
    weight = inside ? std::min(Rise(time), fall) : 0;
}

// A static inside the function exists from the first call on, so kinds can register during static
// initialization in any order. The keys are views, so the names must live on, as literals do.
std::map<std::string_view, std::unique_ptr<TimeTrack> (*)()>& TimeTrack::Kinds() {
    static std::map<std::string_view, std::unique_ptr<TimeTrack> (*)()> kinds;
    return kinds;
}

std::unique_ptr<TimeTrack> TimeTrack::Read(const Json& json) {
    auto kind = Kinds().find(json.value("kind", ""));
    if (kind == Kinds().end()) {
        std::vector<std::string> names;
        for (const auto& [name, make] : Kinds()) names.emplace_back(name);
        throw RecordError(fmt::format("its kind is none of {}", fmt::join(names, ", ")));
    }
    auto track = kind->second();
    ReadExactly([&] { ReadMembers(json, track->Members()); });
    track->Prepare();
    return track;
}

const Cutscene& Cutscene::Find(std::string_view name) { return Library<Cutscene>::Find("cutscenes", name); }

void Cutscene::Prepare() {
    // Builds the tracks just to measure them. A duration from content is a minimum: 2 with a clip
    // ending at 4 becomes 4.
    for (const auto& track : MakeTracks()) duration = std::max(duration, track->Duration());
    moments = Clip::ReadEvents(events);
    if (!moments.empty()) duration = std::max(duration, moments.back().time);
}

std::vector<std::shared_ptr<TimeTrack>> Cutscene::MakeTracks() const {
    std::vector<std::shared_ptr<TimeTrack>> made;
    for (const Json& json : tracks) {
        try {
            made.push_back(TimeTrack::Read(json));
        } catch (RecordError& error) {
            throw error.Under(fmt::format(".tracks[{}]", made.size()));
        }
    }
    return made;
}

SceneObject* TimeLine::Find(std::string_view name) const {
    auto found = bound.find(name);
    // A name bound to nothing, or to an object now gone, gives null and is not searched for.
    return found == bound.end() ? Search(name) : found->second.Get();
}

SceneObject* TimeLine::Search(std::string_view name) const {
    if (name.empty()) return nullptr;
    SceneObject* below = object->Find(name);
    return below ? below : World::Current().root.FindActive(name);
}

void TimeLine::Play() {
    Stop();
    const Cutscene& data = Cutscene::Find(cutscene);
    tracks = data.MakeTracks();
    std::set<std::string> names;
    for (const auto& track : tracks) {
        track->line = this;
        bool first = names.insert(track->name).second;
        if (first && bound.contains(track->name))
            track->object = bound[track->name];
        else
            track->object = track->target.empty() ? Search(track->name) : Find(track->target);
        track->Begin();
    }
    playing = true;
    paused = false;
    frame = Time::frame;
    ++plays;
    SetTime(0);
    Evaluate();
}

void TimeLine::Stop() {
    // Cleared before anything is told, so a Stop from a track's End returns at once and the play
    // ends a single time.
    if (!std::exchange(playing, false)) return;
    ++plays;
    for (const auto& track : std::exchange(tracks, {})) track->End();
    ended();
}

void TimeLine::SetTime(float to) {
    time = to;
    const auto& moments = Cutscene::Find(cutscene).moments;
    // Picks the first moment at or after the time: with events at 1 and 3.5, a jump to 3.5 still
    // leaves the second to be told.
    next = size_t(std::ranges::lower_bound(moments, to, {}, &Clip::Moment::time) - moments.begin());
}

void TimeLine::Evaluate() {
    // One of them may end the play. Nobody would end what others began after that.
    const auto all = tracks;
    const uint64_t play = plays;
    for (const auto& track : all) {
        if (plays != play) return;
        track->Weigh(time, time >= Duration());
        track->Show();
    }
}

void TimeLine::Enabled() {
    if (playOnStart) Play();
}

void TimeLine::Animate() {
    if (!playing || paused || frame == Time::frame) return;
    const Cutscene& data = Cutscene::Find(cutscene);
    float to = std::min(time + Time::delta * speed, data.duration);
    Ref<TimeLine> self = this;
    const uint64_t play = plays;
    // Each event finds everything as it is at its moment, and may pause or end the play right there.
    while (next < data.moments.size() && data.moments[next].time <= to) {
        // Counted on before it is told, so an event that pauses the play is not told again after
        // Resume.
        const Clip::Moment& moment = data.moments[next++];
        time = moment.time;
        Evaluate();
        TellEvent(*object, moment.event, told);
        if (!self || plays != play || paused) return;
    }
    time = to;
    Evaluate();
    // The final weights have been shown by now. A play that was ended or restarted in Evaluate has
    // another counter and is left alone.
    if (plays == play && time >= data.duration) Stop();
}
