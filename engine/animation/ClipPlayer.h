#pragma once

#include "engine/animation/Clip.h"
#include "engine/animation/Pose.h"
#include "engine/scene/Component.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Does what an event of a clip names, or tells those who listen.
void TellEvent(SceneObject& object, const std::string& event, const Event<const std::string&>& listeners);

// What all have in common that play clips on the objects below them.
class ClipPlayer : public Component {
    COMPONENT(ClipPlayer, Component)

public:
    float speed = 1;
    // The clips' events that are no actions.
    Event<const std::string&> told;

protected:
    // Goes on by a time, shows where it came to and tells the events on the way, which may end the play.
    void Advance(Playhead& head, double seconds);
    void Tell(const std::vector<std::string>& events, Playing play);

    Pose pose;
};

// Plays single clips by name, and one of them by itself each time its object appears.
//
//   co_await player->Play("PopupOpen");
class AnimationPlayer : public ClipPlayer {
    COMPONENT(AnimationPlayer, ClipPlayer)

public:
    std::string clip;
    bool playOnStart = true;

    void Play() { Play(clip); }
    Playing Play(std::string_view name);
    void Stop() { head.reset(); }
    // Back to the first pose, and stops there.
    void Rewind();
    bool IsPlaying() const { return head.has_value(); }

private:
    void Enabled() override;
    void Animate() override;
    void Disabled() override { Stop(); }

    std::optional<Playhead> head;
    std::string last; // played
};
