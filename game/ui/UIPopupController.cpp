/*
 * Closing runs through the animator where there is one and destroys the object at once otherwise;
 * cover is made only beside an animator and so tells the two cases apart. Each frame dim moves
 * towards one, or towards zero under another popup.
 */
#include "game/ui/UIPopupController.h"

#include "engine/animation/Animator.h"
#include "engine/scene/Time.h"
#include "game/platform/SoundManager.h"

REGISTER(UIPopupController, title, dim, closeSoundEffect, DestroyPopup)

const SoundId UIPopupController::openSound = SoundId::EFFECT_popup_open;
const SoundId UIPopupController::closeSound = SoundId::EFFECT_popup_close;

void UIPopupController::Created() {
    if (!object->Get<Animator>()) return;
    cover = &object->AddChild("Cover");
    cover->anchorMin = {0, 0};
    cover->anchorMax = {1, 1};
    cover->Add<TouchArea>();
}

void UIPopupController::Update() {
    if (cover) cover->SetActive(isClosing || object->Get<Animator>()->StateTime() < 1);
    if (!dim) return;
    const float step = Time::delta / 0.15f; // the other one comes and goes as quickly
    // A step is the frame's share of 0.15 seconds: after 0.03 seconds alpha moves by at most 0.2,
    // and the clamp lets it stop exactly at its goal.
    dim->alpha += std::clamp((IsUnderAnother() ? 0 : 1) - dim->alpha, -step, step);
}

bool UIPopupController::IsUnderAnother() const {
    for (int i = object->SiblingIndex() + 1; i < object->Parent()->ChildCount(); ++i) {
        auto other = object->Parent()->Child(i)->Get<UIPopupController>();
        if (other && other->dim && !other->isClosing) return true;
    }
    return false;
}

void UIPopupController::Close() {
    SoundManager::PlayEffect(closeSoundEffect);
    isClosing = true;
    if (!cover) return DestroyPopup();
    cover->SetActive(true);
    object->Get<Animator>()->SetTrigger("CloseTrigger");
}
