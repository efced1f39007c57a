/*
 * Shows root once the explore menu is open, and newObject while a finished trip waits.
 * ButtonDirection tells the manager first, so that later calls of Refresh keep root visible.
 */
#include "game/explore/OutgameExploreButton.h"

#include "engine/animation/Tween.h"
#include "game/explore/UIPopupExplore.h"
#include "game/platform/SoundId.h"
#include "game/ui/UIManager.h"

REGISTER(OutgameExploreButton, root, newObject, OnClick)

static auto& Explore() { return ExploreInfoManager::Instance(); }

void OutgameExploreButton::Refresh() {
    root->SetActive(Explore().IsOpenExploreMenu());
    newObject->SetActive(Explore().GetExistCompleteExplore());
}

void OutgameExploreButton::ButtonDirection() {
    Explore().SetExploreMenuOpen();
    root->SetActive(true);
    // Drops it to -500 and keeps its old height as the goal, so it lands where it stood before.
    const float there = std::exchange(root->position.y, -500.f);
    Tween::To(*root, root->position.y, there, 0.4f).With(Ease::OutBack);
}

void OutgameExploreButton::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupExplore>({}, SoundId::EFFECT_popup_explore_open);
}
