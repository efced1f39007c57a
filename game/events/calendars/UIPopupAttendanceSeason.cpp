/*
 * Adds to the calendar an offer of coins for a film. Refresh, which the base class also calls
 * after each gift, shows or hides the offer; a click starts Watch, which plays the film, collects
 * the coins and refreshes.
 */
#include "game/events/calendars/UIPopupAttendanceSeason.h"

#include "game/events/calendars/AttendanceEventManager.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"

REGISTER(UIPopupAttendanceSeason, ads, squirrel, OnClickAds)

static AttendanceEventManager& Calendar() { return AttendanceEventManager::Instance(); }

void UIPopupAttendanceSeason::Refresh() {
    UIPopupAttendance::Refresh();
    const bool hasCoins = Calendar().ReceivedCount() > 0 && Calendar().CanShowAds();
    // Asked before SetActive, so the sound comes only when the squirrel appears, not at every
    // refresh.
    if (hasCoins && !squirrel->Active()) SoundManager::PlayEffect(SoundId::EFFECT_season_adspop);
    squirrel->SetActive(hasCoins);
    ads->object->SetActive(hasCoins);
    ads->SetText(RewardVideo::Offer(fmt::format("+{} <sprite name=Coin>", Calendar().adsRewardCount)));
}

void UIPopupAttendanceSeason::OnClickAds() {
    if (IsCloseBanned() || !watching.Done()) return;
    watching = StartRoutine(Watch());
}

Routine UIPopupAttendanceSeason::Watch() {
    // Optional, so that the ban can end with the film, before the coins fly.
    std::optional<CloseBan> ban(*this);
    const auto watched = co_await RewardVideo::show("ATTENDANCE_SEASON");
    ban.reset();
    if (!*watched) co_return;
    const Earned won = Calendar().ReceiveAdsReward();
    // Taken before Refresh, which hides the squirrel once the coins are had.
    const Vec2 from = squirrel->WorldCentre();
    Refresh();
    co_await won.Fly(from);
}
