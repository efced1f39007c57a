#include "game/ui/UIPopupController.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Graphic.h"
#include "game/platform/SoundManager.h"

REGISTER(UIPopupController, title, closeSoundEffect, DestroyPopup)

void UIPopupController::Close() {
    if (CloseBan()) return;
    SoundManager::PlayEffect(closeSoundEffect);
    auto animator = object->Get<Animator>();
    if (!animator) return DestroyPopup();
    animator->SetTrigger("CloseTrigger");
    if (std::exchange(isClosing, true)) return;
    // A second tap on what has just closed it would do its work again.
    SceneObject& cover = object->AddChild("Closing");
    cover.anchorMin = {0, 0};
    cover.anchorMax = {1, 1};
    cover.Add<TouchArea>();
}
