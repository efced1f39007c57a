#pragma once

#include "engine/scene/Component.h"

// Has the figure beside it appear with one movement and go on with another one.
class UISkeletonStartAnimation : public Component {
    COMPONENT(UISkeletonStartAnimation, Component)

public:
    std::string startAnimation, endAnimation;

private:
    void Started() override;
};
