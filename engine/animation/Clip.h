#pragma once

#include "engine/animation/Curve.h"
#include "engine/base/Json.h"
#include "engine/scene/Time.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

ENUM(ClipMode, Once, Loop, PingPong)

// A movement of content/clips: keys on fields of the objects below the one that plays it.
//
//   {
//     "keys": {
//       "*scale":           [[0, 0.7], [0.15, 1.05], [0.25, 1]],
//       "Icon turn":        [[0, -8], [0.25, 8, "OutBack"]],
//       "Icon Image.tint":  [[0, "#FFFFFF00"], [0.1, "#FFFFFF"]]
//     },
//     "events": [[0.25, "UIPopupController.DestroyPopup"]]
//   }
//
// A field stands behind the path of its object. `+` adds to what it was before, `*` multiplies it. A key is its time,
// its value, and perhaps how it is reached; without that, the movement is smooth.
struct Clip {
    RECORD(Clip)
    ClipMode mode = ClipMode::Once;
    float length = 0; // to the last key or event, unless it says more
    OrderedMap<std::string, Json> keys;
    std::vector<Json> events;

    struct Track {
        std::string path, field;
        char how;                  // '+', '*' or neither
        std::vector<Curve> curves; // for each of the field's numbers, or one for all
    };
    std::vector<Track> tracks;
    struct Moment {
        float time;
        std::string event; // "Component.Action" is done, any other text is told to whoever listens
    };
    std::vector<Moment> moments; // in the order of their times

    static const Clip& Find(std::string_view name);
    void Prepare();
    static std::vector<Moment> ReadEvents(const std::vector<Json>& events);
    // Which of its own times is shown after so many seconds.
    float TimeAfter(double seconds, ClipMode mode) const;
};

// Something that is being played. It is done when it has run out or was stopped, or when its player is gone.
class Playing {
public:
    Playing() = default;
    explicit Playing(const std::shared_ptr<void>& play) : play(play) {}
    bool Done() const { return play.expired(); }

private:
    std::weak_ptr<void> play;
};

// A clip that is being played, as long as this lives.
class Playhead {
public:
    explicit Playhead(const Clip& clip) : Playhead(clip, clip.mode) {}
    Playhead(const Clip& clip, ClipMode mode) : clip(&clip), mode(clip.length > 0 ? mode : ClipMode::Once) {}
    Playhead(Playhead&&) = default;
    Playhead& operator=(Playhead&&) = default;

    const Clip* clip;
    ClipMode mode;
    double time = 0;              // since its beginning, all rounds together
    uint64_t frame = Time::frame; // that shows its first pose

    // The events on the way, in their order, however long it was.
    std::vector<std::string> AdvanceTo(double seconds);
    bool Ended() const { return mode == ClipMode::Once && time >= clip->length; }
    float ClipTime() const { return clip->TimeAfter(time, mode); }
    double Rounds() const { return clip->length > 0 ? time / clip->length : 1; }
    int WholeRounds() const { return int(Rounds() + 1e-6); }
    Playing Handle() const { return Playing(play); }
    // Those who wait for it go on, though its pose is still needed.
    void Release() { play.reset(); }

private:
    bool begun = false;
    std::shared_ptr<void> play = std::make_shared<char>();
};
