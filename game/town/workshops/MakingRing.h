#pragma once

#include "engine/ui/Image.h"

// Closes around a thing with the time that has passed of its making.
class MakingRing : public Component {
    COMPONENT(MakingRing, Component)

public:
    void Show(float share) {
        share = std::clamp(share, 0.f, 1.f);
        ring->fillAmount = share;
        bead->turn = -360 * share;
    }

private:
    Ref<Image> ring;
    Ref<SceneObject> bead; // turns around the middle, at the ring's head
};
