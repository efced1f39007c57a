#include "game/ui/UIPopupController.h"

#include "engine/animation/Animator.h"
#include "game/platform/SoundManager.h"

REGISTER(UIPopupController, title, closeSoundEffect, DestroyPopup)

void UIPopupController::Created() {
    if (!object->Get<Animator>()) return;
    cover = &object->AddChild("Cover");
    cover->anchorMin = {0, 0};
    cover->anchorMax = {1, 1};
    cover->Add<TouchArea>();
}

void UIPopupController::Update() {
    if (cover) cover->SetActive(isClosing || object->Get<Animator>()->StateTime() < 1);
}

void UIPopupController::Close() {
    SoundManager::PlayEffect(closeSoundEffect);
    isClosing = true;
    if (!cover) return DestroyPopup();
    cover->SetActive(true);
    object->Get<Animator>()->SetTrigger("CloseTrigger");
}
