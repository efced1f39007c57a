#include "game/events/dinner/UIPopupAnniversaryEnd.h"

#include "game/core/TextHelper.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/RewardDisplayUtility.h"

REGISTER(UIPopupAnniversaryEnd, words, prizes)

void UIPopupAnniversaryEnd::Init(bool allHaveEaten, const Rewards& won) {
    words->text = TextHelper::GetText(allHaveEaten ? "dinner_bye" : "dinner_bye_early");
    prizes->Show(won);
    prizes->object->SetActive(!prizes->Views().empty());
}

// It has been counted already; here he sees it.
void UIPopupAnniversaryEnd::Close() {
    if (!IsClosing()) FlyingRewardManager::Instance()->Flying(RewardDisplayUtility::ToFlyingRewards(prizes->Views()));
    UIPopupBase::Close();
}
