#pragma once

#include "engine/animation/Clip.h"
#include "engine/scene/Component.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class TimeLine;

// A stretch of a track. Kinds of tracks add members of their own.
struct TimeClip {
    RECORD(TimeClip)
    float start = 0, duration = 0;
    float easeIn = 0, easeOut = 0; // seconds in which its weight rises and falls; overlapping clips blend by themselves
    float weight = 0;              // at present, 0 to 1

    float End() const { return start + duration; }
    float Rise(float time) const;
    void Weigh(float time, bool last);
};

// What acts on one object while a cutscene runs. A kind of track is a class that registers itself:
//
//   struct ZoomClip : TimeClip {
//       EXTENDED_RECORD(ZoomClip, TimeClip, zoom)
//       float zoom = 1;
//   };
//   class ZoomTrack : public TrackOf<ZoomClip> {
//       void Show() override { for (const ZoomClip& clip : clips) ... clip.weight ... }
//   };
//   static const bool known = TimeTrack::Register<ZoomTrack>("Zoom");
class TimeTrack {
public:
    virtual ~TimeTrack() = default;

    std::string kind;
    std::string name;   // for those who bind it
    std::string target; // what it acts on otherwise, looked up like `TimeLine::Find`; by default what has its name
    Ref<SceneObject> object;
    TimeLine* line = nullptr;

    virtual std::vector<RecordMember> Members() = 0;
    virtual void Prepare() {} // checks and completes what was read
    virtual void Begin() {}   // once its object is known
    virtual void Show() = 0;  // each frame, after the clips were weighed
    virtual void End() {}     // once, however the play ends
    virtual float Duration() const = 0;
    virtual void Weigh(float time, bool last) = 0;

    template <class Track>
    static bool Register(std::string_view kind) {
        Kinds()[kind] = [] { return std::unique_ptr<TimeTrack>(std::make_unique<Track>()); };
        return true;
    }
    static std::unique_ptr<TimeTrack> Read(const Json& json);

private:
    static std::map<std::string_view, std::unique_ptr<TimeTrack> (*)()>& Kinds();
};

template <class Clip>
class TrackOf : public TimeTrack {
public:
    RECORD(TrackOf, kind, name, target, clips)
    std::vector<Clip> clips;

    void Prepare() override {
        std::ranges::stable_sort(clips, {}, &Clip::start);
        for (size_t i = 1; i < clips.size(); ++i) {
            float overlap = clips[i - 1].End() - clips[i].start;
            clips[i - 1].easeOut = std::max(clips[i - 1].easeOut, overlap);
            clips[i].easeIn = std::max(clips[i].easeIn, overlap);
        }
    }
    float Duration() const override {
        float end = 0;
        for (const Clip& clip : clips) end = std::max(end, clip.End());
        return end;
    }
    void Weigh(float time, bool last) override {
        for (Clip& clip : clips) clip.Weigh(time, last);
    }
};

// A cutscene of content/cutscenes. Its events are like those of clips.
//
//   {
//     "tracks": [
//       {"kind": "Move", "name": "Farmer", "clips": [{"start": 1, "keys": {"position": [[0, [-4, 0]], [2, [0, 0]]]}}]},
//       {"kind": "Figure", "name": "Farmer", "clips": [{"animation": "idle"}, {"start": 1, "animation": "walk"}]},
//       {"kind": "Active", "name": "Broom", "clips": [{"start": 0, "duration": 3}]}
//     ],
//     "events": [[3.5, "Dialogue Day1Morning"]]
//   }
struct Cutscene {
    RECORD(Cutscene)
    float duration = 0; // to the end of the last clip or event, unless it says more
    std::vector<Json> tracks;
    std::vector<Json> events;

    std::vector<Clip::Moment> moments;

    static const Cutscene& Find(std::string_view name);
    void Prepare();
    std::vector<std::shared_ptr<TimeTrack>> MakeTracks() const;
};

// Plays a cutscene.
class TimeLine : public Component {
    COMPONENT(TimeLine, Component)

public:
    std::string cutscene;
    float speed = 1;
    bool playOnStart = false;

    // What a track acts on from the next play on. Of several tracks with one name the first is meant.
    void Bind(std::string_view track, SceneObject* object) { bound[std::string(track)] = object; }
    // What is bound to a name, or else the object of that name below this one, or anywhere in the scene.
    SceneObject* Find(std::string_view name) const;

    void Play();
    void Stop();
    void Pause() { paused = true; }
    void Resume() { paused = false; }
    bool IsPlaying() const { return playing; } // also while it is paused
    float Duration() const { return Cutscene::Find(cutscene).duration; }
    float GetTime() const { return time; }
    // Jumps there without telling the events on the way; `Evaluate` then shows it at once.
    void SetTime(float to);
    void Evaluate();

    Event<> ended;                  // once for each play, however it ended
    Event<const std::string&> told; // events that are no actions

private:
    void Enabled() override;
    void Animate() override;
    void Disabled() override { Stop(); }
    SceneObject* Search(std::string_view name) const;

    std::map<std::string, Ref<SceneObject>, std::less<>> bound;
    std::vector<std::shared_ptr<TimeTrack>> tracks;
    size_t next = 0; // of its moments
    float time = 0;
    bool playing = false, paused = false;
    uint64_t plays = 0, frame = 0; // the frame in which it began shows its start
};
