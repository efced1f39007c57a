#pragma once

#include "engine/animation/Ease.h"
#include "engine/scene/Component.h"

#include <functional>

// One of the small pictures of goods that pop out of something and fly to where they are counted.
class InGameGoodsIcon : public Component {
    COMPONENT(InGameGoodsIcon, Component)

public:
    // To a place in the world, or in its parent's space. With twice the speed it takes half the time.
    void Move(Vec2 target, float speed, std::function<void()> arrived = {});
    void MoveByLocalPosition(Vec2 target, float speed, std::function<void()> arrived = {});

private:
    void Enabled() override;

    Ease ease = Ease::InQuad;
    float secondsPerUnit = 0.08f; // at speed 1
};
