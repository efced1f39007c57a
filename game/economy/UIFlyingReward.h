#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Particles.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Callback.h"
#include "engine/ui/Image.h"

// Where a picture flies, and how large it is at both ends. Places are the world's, sizes the UI's.
struct RewardFlight {
    std::string picture;
    Vec2 from, to, fromSize, toSize;
    Callback<> landed;
};

// A picture that flies from where a reward is shown to where it is counted. It lives for one flight.
class UIFlyingReward : public Component {
    COMPONENT(UIFlyingReward, Component)

public:
    // By way of the middle of the screen, where it may rest to be looked at.
    void Flying(RewardFlight flight, bool waitAtCenter = false, bool flip = false);
    // Straight there.
    void FlyingPass(RewardFlight flight, float delay = 0);

private:
    Routine FlyByCenter(RewardFlight flight, bool waitAtCenter);
    Routine FlyStraight(RewardFlight flight, float delay);
    void Begin(const RewardFlight& flight);
    Tween FlyTo(Vec2 to, float seconds);
    void Resize(Vec2 to, float seconds);
    void Land(const RewardFlight& flight);

    Ref<Image> image;
    Ref<AnimationPlayer> centerWaitAni;
    Ref<Particles> centerParticle;
};
