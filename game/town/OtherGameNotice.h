#pragma once

#include "engine/scene/Component.h"

// Over a thing in the town: there are other games to see. It has a mark until the player has looked at the newest ones,
// and steps aside where somebody has a wish.
class OtherGameNotice : public Component {
    COMPONENT(OtherGameNotice, Component)

private:
    void Started() override;
    void BeforeDraw() override;
    void OnClick();

    Ref<SceneObject> firstIcon;
};
