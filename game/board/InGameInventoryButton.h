#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/board/InGameInventory.h"

// The round button that opens the bag. It says how much is in it, how many slots wait there to be accepted, and when
// further ones cost less.
class InGameInventoryButton : public Component {
    COMPONENT(InGameInventoryButton, Component)

private:
    void Enabled() override;
    void Started() override;
    void Refresh();
    void OpenPopupInventory();

    Ref<InGameInventory> bag;
    Ref<Image> picture;
    Ref<SceneObject> discount, news;
    Ref<Label> countText, newsText;
    size_t blocks = 0;
};
