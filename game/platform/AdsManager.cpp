#include "game/platform/AdsManager.h"

#include "engine/scene/UntilDone.h"
#include "game/core/AppEventLog.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TimeManager.h"
#include "game/core/UserInfoSaveData.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"

MEMBERS(AdsViewData, dateTimeTicks, count)
MEMBERS(AdsData, removeAdsEndDateTicks, serverRemoveAdsEndDateTicks, adsReduceBlockCreateLastTicks,
        adsReduceBlockCreateCount, adsReduceCheck, adsViewDict)

REGISTER(AdsManager)
MODULE(AdsManager)

static AdsManager& Ads() { return *AdsManager::Instance(); }
static const bool connected =
    RewardVideo::isReady.Set([] { return Ads().IsLoadRewardVideo(); }) &&
    RewardVideo::show.Set([](auto& placement) { return Ads().ShowRewardVideo(placement); }) &&
    RewardVideo::canHurry.Set([](auto& workshopID) { return Ads().CanAdsReduceBlockCreate(workshopID); }) &&
    RewardVideo::hasHurried.Set([](auto& workshopID) { Ads().AddAdsReduceBlockCreate(workshopID); });

// Seconds to wait for machines, and for a film, during which the game stands still on a phone.
static constexpr double patience = 8, filmLength = 60;

static Json Unit() { return {{"unit", OutsideSettings::Instance().rewardedUnit}}; }

RoutineHandle AdsManager::InitAds() {
    if (!begun) begun = StartRoutine(Begin());
    return *begun;
}

Routine AdsManager::Begin() {
    const auto consent = OutsideServices::call("Consent.update", {}).Read([](const Json& answer) {
        return std::pair(answer.value("required", false), answer.value("form", false));
    });
    co_await UntilDone(consent, patience);
    if (consent) {
        const auto [isRequired, hasForm] = *consent;
        isConsentRequired = isRequired;
        if (hasForm) co_await ShowPrivacyOptionsForm();
    } else {
        LogWarning("[AdsManager] ConsentInformation.Update Error : {}", consent.Error());
    }
    Json account = {{"sdk_key", OutsideSettings::Instance().adsKey},
                    {"user", SystemUserSetting::Instance().GetGameId()}};
    co_await UntilDone(OutsideServices::call("Ads.initialize", account), patience);
    fetching = StartRoutine(FetchFilm(0));
}

Answer<Json> AdsManager::ShowPrivacyOptionsForm() { return OutsideServices::call("Consent.showForm", {}); }

Routine AdsManager::FetchFilm(double delay) {
    for (int failures = 1; !isThere; ++failures) {
        if (delay > 0) co_await RealSeconds(delay);
        const auto film = OutsideServices::call("Ads.load", Unit());
        co_await UntilDone(film, filmLength);
        isThere = bool(film);
        delay = std::exp2(std::min(failures, 7));
    }
}

bool AdsManager::IsLoadRewardVideo() {
    InitAds();
    return IsRemovedAds() || isThere;
}

Answer<bool> AdsManager::ShowRewardVideo(const std::string& placement) {
    Answer<bool> watched;
    if (IsRemovedAds() || !isThere)
        watched.Give(IsRemovedAds());
    else
        StartRoutine(Show(placement, watched));
    return watched;
}

Routine AdsManager::Show(std::string placement, Answer<bool> watched) {
    isThere = false;
    SoundManager::SetIsSoundMute(true);
    const DateTime start = DateTime::UtcNow();
    auto reward = OutsideServices::call("Ads.reward", Unit());
    const auto shown = OutsideServices::call("Ads.show", Unit());
    co_await UntilDone(shown, filmLength);
    SoundManager::SetIsSoundMute(false);
    if (shown) OutsideServices::call("Analytics.event", {{"event", "ad_impression"}, {"parameters", *shown}});
    // It may come a little after the film has gone.
    for (int tries = 0; tries < 10 && !reward.Done(); ++tries) co_await RealSeconds(0.1);
    // One that breaks off so late was as good as watched.
    const bool isEarned = reward || (!shown && DateTime::UtcNow() - start >= TimeSpan::FromSeconds(20));
    if (isEarned)
        CountFilm();
    else
        AppEventLog::SendEventAction(AppEventName::ADS_REWARD_FAIL, placement,
                                     {{"adsId", Unit()["unit"]}, {"reward", "False"}, {"code", shown.Error()}});
    watched.Give(isEarned);
    fetching = StartRoutine(FetchFilm(1));
}

void AdsManager::CountFilm() {
    auto& user = UserInfoSaveData::Instance();
    user.SetAdWatchedCount(user.GetAdWatchedCount() + 1);
    if (user.GetAdWatchedCount() == 3) AppEventLog::SendEventAction(AppEventName::AD_WATCHED_3);
    if (user.GetAdWatchedCount() == 6) AppEventLog::SendEventAction(AppEventName::AD_WATCHED_6);
}

static DateTime Now() { return TimeManager::Instance().GetNow(); }

bool AdsManager::IsRemovedAds() const {
    return Now().ticks < std::max(data->removeAdsEndDateTicks, data->serverRemoveAdsEndDateTicks);
}

void AdsManager::SetRemoveAdsEndDate(DateTime end) {
    data->removeAdsEndDateTicks = end.ticks;
    SaveDataManager::Instance().SaveAll();
}

static bool IsToday(int64_t ticks) { return DateTime{ticks}.Date() == Now().Date(); }

bool AdsManager::CanAdsView(AdsViewKind kind) const {
    auto view = data->adsViewDict.find(NameOf(kind));
    return view == data->adsViewDict.end() || !IsToday(view->second.dateTimeTicks);
}

void AdsManager::AddAdsView(AdsViewKind kind) {
    auto& view = data->adsViewDict[NameOf(kind)];
    view = {Now().ticks, IsToday(view.dateTimeTicks) ? view.count + 1 : 1};
}

bool AdsManager::CanAdsReduceBlockCreate(const std::string& workshopID) {
    if (!IsToday(data->adsReduceBlockCreateLastTicks)) {
        data->adsReduceBlockCreateLastTicks = Now().Date().ticks;
        data->adsReduceBlockCreateCount = 0;
        data->adsReduceCheck.clear();
    }
    return data->adsReduceBlockCreateCount < 3 && !data->adsReduceCheck.contains(workshopID);
}

void AdsManager::AddAdsReduceBlockCreate(const std::string& workshopID) {
    data->adsReduceCheck.insert(workshopID);
    ++data->adsReduceBlockCreateCount;
    SaveDataManager::Instance().SaveAll();
}
