// The kinds of tracks that any cutscene can use.
#include "engine/animation/Pose.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TimeLine.h"

namespace {

// Its object is there only during the clips.
class ActiveTrack : public TrackOf<TimeClip> {
    void Show() override {
        if (object) object->SetActive(std::ranges::any_of(clips, [](const auto& clip) { return clip.weight > 0; }));
    }
};

struct MoveClip : TimeClip {
    EXTENDED_RECORD(MoveClip, TimeClip, clip, keys)
    std::string clip;                   // one of content/clips
    OrderedMap<std::string, Json> keys; // or one that stands here

    Clip own;
    const Clip& Played() const { return clip.empty() ? own : Clip::Find(clip); }
};

// Plays clips on its object, without their events. It stays in the last pose of each until the next one begins.
class MoveTrack : public TrackOf<MoveClip> {
    void Prepare() override {
        for (MoveClip& clip : clips) {
            clip.own.keys = clip.keys;
            clip.own.Prepare();
            if (clip.duration == 0) clip.duration = clip.Played().length;
        }
        TrackOf::Prepare();
    }

    void Begin() override {
        if (!object) return;
        for (const MoveClip& clip : clips) pose.Begin(*object, clip.Played());
    }

    void Show() override {
        float time = line->GetTime();
        if (!object || clips.empty() || time < clips[0].start) return;
        auto shown = pose.Resting();
        for (const MoveClip& clip : clips) {
            if (time < clip.start) break;
            const Clip& played = clip.Played();
            auto next = shown;
            pose.Sample(played, played.TimeAfter(std::min(time, clip.End()) - clip.start, played.mode), next);
            for (size_t i = 0; i < next.size(); ++i) shown[i] = Mix(shown[i], next[i], clip.Rise(time));
        }
        pose.Write(shown);
    }

    Pose pose;
};

struct FigureClip : TimeClip {
    EXTENDED_RECORD(FigureClip, TimeClip, animation, loop)
    std::string animation;
    bool loop = true;
};

// Has a figure play its animations.
class FigureTrack : public TrackOf<FigureClip> {
    void Show() override {
        const FigureClip* now = nullptr;
        for (const FigureClip& clip : clips)
            if (line->GetTime() >= clip.start) now = &clip;
        if (!now || now == std::exchange(current, now)) return;
        if (auto skeleton = object ? object->GetBelow<Skeleton>() : nullptr)
            skeleton->Play(now->animation, now->loop ? Skeleton::Loop : Skeleton::Once);
    }

    const FigureClip* current = nullptr;
};

[[maybe_unused]] const bool known = TimeTrack::Register<ActiveTrack>("Active") &&
                                    TimeTrack::Register<MoveTrack>("Move") &&
                                    TimeTrack::Register<FigureTrack>("Figure");

} // namespace
