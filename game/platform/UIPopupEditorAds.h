#pragma once

#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

// What stands in for the films of others: the neighbours' own advertising. It can be left after a moment.
class UIPopupEditorAds : public UIPopupBase {
    COMPONENT(UIPopupEditorAds, UIPopupBase)

    void Initialization() override;
    Routine Play();

    Ref<SceneObject> closeButton;
    Ref<ObjectGroupActivate> films;
};
