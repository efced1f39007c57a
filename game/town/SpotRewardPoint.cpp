/*
 * Shows the gifts of SpotRewardInfoManager at their places and hands them over when the player
 * touches them. The manager component passes on the names of the places that are open by now, then
 * has each point draw what lies there. A normal gift is received at once, while a special one goes
 * through a popup with a film, whose callback leads back to the same GetReward.
 */
#include "game/town/SpotRewardPoint.h"

#include "game/core/Features.h"
#include "game/core/TextHelper.h"
#include "game/platform/AdsManager.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

REGISTER(SpotRewardPoint, day, normalSpotIcon, specialSpotIcon)
REGISTER(SpotRewardPointManager, unlockQuest)
REGISTER(UIPopupSpecialSpotReward, rewardRoot, OnClickGet)

void SpotRewardPoint::RefreshView() {
    auto spot = SpotRewardInfoManager::Instance().Find(object->name);
    normalSpotIcon->SetActive(spot && !spot->isSpecial);
    specialSpotIcon->SetActive(spot && spot->isSpecial);
}

Routine SpotRewardPoint::React() {
    auto spot = SpotRewardInfoManager::Instance().Find(object->name);
    if (!spot) co_return;
    // A special gift comes without popup or film for those who have removed the ads.
    const bool needsNoFilm = !spot->isSpecial || AdsManager::Instance()->IsRemovedAds();
    if (needsNoFilm) {
        GetReward();
        co_return;
    }
    auto ui = UIManager::Instance();
    // Asked before the popup opens: without a film the gift stays where it is, for another try.
    if (!RewardVideo::isReady()) {
        ui->ShowMessage(TextHelper::GetText("ads_not_ready"));
        co_return;
    }
    auto open = [&](auto& popup) { popup.SetPopup(spot->spotRewardInfo.jsonRewards, {this, [this] { GetReward(); }}); };
    Ref<UIPopupBase> popup = ui->OpenPopup<UIPopupSpecialSpotReward>(open);
    if (!popup) co_return;
    co_await WaitForPopupClose(popup);
    // Runs however the popup was closed. After a film the gift has been received already, and this
    // changes nothing; otherwise it is lost here.
    SpotRewardInfoManager::Instance().GiveAway(object->name);
    RefreshView();
}

void SpotRewardPoint::GetReward() {
    const Earned won = SpotRewardInfoManager::Instance().Receive(object->name);
    if (!won) return;
    RefreshView();
    const Vec2 at = object->WorldPosition() + Vec2{0, 0.2f};
    ShowEffect("fx_TownStars", at);
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    won.Fly(at);
}

void SpotRewardPointManager::Refresh() {
    if (!Features::isQuestCleared(unlockQuest)) return;
    const auto points = object->AllBelow<SpotRewardPoint>();
    std::vector<std::string> places;
    for (SpotRewardPoint* point : points)
        if (point->day <= Features::currentDayNumber()) places.push_back(point->object->name);
    SpotRewardInfoManager::Instance().Refresh(places);
    // All the points, not just the open ones, so that an icon vanishes where no gift lies.
    for (SpotRewardPoint* point : points) point->RefreshView();
}

void UIPopupSpecialSpotReward::SetPopup(const Rewards& rewards, Callback<> watched) {
    rewardRoot->Show(rewards);
    onWatched = std::move(watched);
}

void UIPopupSpecialSpotReward::OnClickGet() {
    // Further clicks do nothing while a film is still being asked for or shown.
    if (watching.Done()) watching = StartRoutine(Watch());
}

Routine UIPopupSpecialSpotReward::Watch() {
    {
        CloseBan ban(*this);
        // If the film brings no reward the popup stays open, and the button works again.
        if (!*co_await RewardVideo::show("SPOT_REWARD")) co_return;
        // Has to come before Close: React waits for the closing and then gives the gift away, so
        // there would be nothing left to receive. The inner block ends the ban on closing first.
        onWatched();
    }
    Close();
}
