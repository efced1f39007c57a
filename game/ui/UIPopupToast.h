#pragma once

#include "engine/ui/Groups.h"
#include "game/ui/UIPopupBase.h"

enum class ToastPosition;

// A short notice that goes by itself. The player can play on meanwhile.
class UIPopupToast : public UIPopupBase {
    COMPONENT(UIPopupToast, UIPopupBase)

public:
    void On(const std::string& text, ToastPosition position, float offsetY);
    void ForceClose();

private:
    Routine Show();

    Ref<SceneObject> root;
    Ref<Label> message;
    Ref<CanvasGroup> group;
    float maximalWidth = 560;
    float alphaDuration = 0.25f, waitTime = 2; // seconds
    RoutineHandle showing;
};
