/*
 * Gets rewarded films from the outside service and settles whether the player has earned something
 * by them. Begin asks for consent, starts the service and then keeps one film in store through
 * FetchFilm. ShowRewardVideo uses that film up, hands back an answer at once and lets Show fill it
 * in later, after which the next film is fetched. A reward that is told too late is owed and pays
 * for the next request. The rest keeps the days on which ads are bought off, and the daily limits,
 * in the saved data.
 */
#include "game/platform/AdsManager.h"

#include "engine/scene/UntilDone.h"
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/core/UserInfoSaveData.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"
#include "game/ui/UIManager.h"

MEMBERS(AdsViewData, dateTimeTicks, count, since)
MEMBERS(AdsData, removeAdsEndDateTicks, serverRemoveAdsEndDateTicks, adsReduceBlockCreateLastTicks,
        adsReduceBlockCreateCount, adsReduceCheck, adsReduceSince, adsViewDict)

REGISTER(AdsManager)
MODULE(AdsManager)

static AdsManager& Ads() { return *AdsManager::Instance(); }
// The manager is looked up when a hook is called, not here, where statics are still being set up.
static const bool connected =
    RewardVideo::isReady.Set([] { return Ads().IsLoadRewardVideo(); }) &&
    RewardVideo::show.Set([](auto& placement) { return Ads().ShowRewardVideo(placement); }) &&
    RewardVideo::sign.Set([] { return Ads().IsRemovedAds() ? "" : "<sprite name=Ad> "; }) &&
    RewardVideo::canHurry.Set([](auto& workshopID) { return Ads().CanAdsReduceBlockCreate(workshopID); }) &&
    RewardVideo::hasHurried.Set([](auto& workshopID) { Ads().AddAdsReduceBlockCreate(workshopID); });

// Seconds to wait for machines, for a film that is on its way, and for its end. On a phone the game stands still
// meanwhile.
static constexpr double patience = 8, loadingPatience = 60, longestFilm = 90;

static Json Unit() { return {{"unit", OutsideSettings::Instance().rewardedUnit}}; }

RoutineHandle AdsManager::InitAds() {
    // May be called again, for instance when no network was there the first time. As long as no
    // consent is held it asks anew, and stopping the former routine keeps two from asking at once.
    if (!hasBegun || !consent) {
        beginning.Stop();
        beginning = StartRoutine(Begin());
    }
    return beginning;
}

Routine AdsManager::Begin() {
    if (!consent) co_await AskForConsent();
    // A second round was for the consent alone; the service is started just once.
    if (hasBegun) co_return;
    const Json account = {{"sdk_key", OutsideSettings::Instance().adsKey}};
    co_await UntilDone(OutsideServices::call("Ads.initialize", account), patience);
    // Counts as begun even if the service hasn't answered within the eight seconds. Loading then
    // fails and is tried again by FetchFilm.
    hasBegun = true;
    fetching = StartRoutine(FetchFilm(0));
}

// What the consent service knows: whether the law asks for a consent, whether he still has to say something, and what
// he has said before.
struct ConsentState {
    RECORD(ConsentState, required, form, given)
    bool required = false, form = false, given = false;
};

static constexpr const char* lastWord = "Consent";

Routine AdsManager::AskForConsent() {
    const auto state = OutsideServices::call("Consent.update", {}).Read([](const Json& json) {
        ConsentState state;
        ReadValue(json, state);
        return state;
    });
    co_await UntilDone(state, patience);
    if (state) {
        isConsentRequired = state->required;
        // Waits without a limit, since a person is reading.
        if (state->form) co_await ShowPrivacyOptionsForm();
        // The form has set the consent if he answered it. Otherwise it follows from the state: yes
        // where none is required, else what he said before.
        if (!consent) SetConsent(!state->required || state->given);
        co_return;
    }
    LogWarning("[AdsManager] ConsentInformation.Update Error : {}", state.Error());
    // There may be no network. What he has said before holds, and without that nobody is told anything yet.
    if (auto& local = LocalPreferences::Instance(); !consent && local.Has(lastWord)) SetConsent(local.GetInt(lastWord));
}

void AdsManager::SetConsent(bool given) {
    LocalPreferences::Instance().SetInt(lastWord, given);
    // The new value is in place before the listeners hear of it, and they hear of it only when it
    // differs from the old one.
    if (std::exchange(consent, given) != given) consentChanged(given);
}

Answer<bool> AdsManager::ShowPrivacyOptionsForm() {
    const auto given = OutsideServices::call("Consent.showForm", {}).Read([](const Json& json) {
        return json.at("given").get<bool>();
    });
    // Hooked on before the answer is handed out, since AskForConsent looks at the consent as soon
    // as its wait is over.
    given.Then(this, [this](auto& given) {
        if (given)
            SetConsent(*given);
        else
            LogWarning("[AdsManager] LoadAndShowConsentFormIfRequired Error : {}", given.Error());
    });
    return given;
}

Routine AdsManager::FetchFilm(double delay) {
    for (int failures = 1; !isThere; ++failures) {
        // A wish cuts one wait short, not all that follow, so a service that keeps failing isn't
        // called without a pause.
        isWanted = false;
        auto isTime = [=, this, at = Time::realNow + delay] { return isWanted || Time::realNow >= at; };
        co_await Until(isTime);
        const auto film = OutsideServices::call("Ads.load", Unit());
        co_await UntilDone(film, loadingPatience);
        isThere = bool(film);
        // Waits 2 seconds after the first failure, then 4, 8 and so on up to 128, where it stays.
        delay = std::exp2(std::min(failures, 7));
    }
}

bool AdsManager::IsLoadRewardVideo() {
    // Asking is also a wish: with no film there, it ends the pause in FetchFilm.
    isWanted |= !isThere;
    return IsRemovedAds() || isOwed || isThere;
}

static void SayItIsntReady() {
    if (auto ui = UIManager::Instance()) ui->ShowMessage(TextHelper::GetText("ads_not_ready"));
}

Answer<bool> AdsManager::ShowRewardVideo(const std::string& placement) {
    Answer<bool> watched;
    // While ads are removed, the second half isn't reached, so an owed reward is kept for later.
    const bool hasEarned = IsRemovedAds() || std::exchange(isOwed, false);
    // Neither removed ads nor a debt can make this true any more, so there is a film to show.
    if (!hasEarned && IsLoadRewardVideo()) {
        // The routine and the caller hold the same answer; Show gives it when the film is over.
        StartRoutine(Show(placement, watched));
        return watched;
    }
    if (!hasEarned) SayItIsntReady();
    watched.Give(hasEarned);
    return watched;
}

Routine AdsManager::Show(std::string placement, Answer<bool> watched) {
    // Used up from here on, whether it plays or not. This also keeps a second request from showing
    // the same film.
    isThere = false;
    SoundManager::SetIsSoundMute(true);
    const auto begun = OutsideServices::call("Ads.show", Unit());
    {
        const ProgressCover cover;
        co_await UntilDone(begun, patience);
    }
    // The service hasn't said anything in time, and the player gets a no below. Should the film
    // start after all, its reward is owed to him.
    if (!begun.Done())
        begun.Then(this, [this](auto& begun) {
            if (begun) KeepLate(OutsideServices::call("Ads.reward", Unit()));
        });
    bool isEarned = false;
    std::string problem = begun.Error();
    if (begun) {
        const DateTime start = DateTime::UtcNow();
        // Both are asked for before any waiting, because the reward may come before the end or
        // after it.
        const auto end = OutsideServices::call("Ads.end", Unit()), reward = OutsideServices::call("Ads.reward", Unit());
        auto isOver = [=, latest = Time::realNow + longestFilm]() mutable {
            // The first look after the reward sets the limit, and min keeps later looks from
            // moving it. A reward at 40 seconds ends the wait at 70 at the latest, one at 75
            // leaves it at 90.
            if (reward.Done()) latest = std::min(latest, Time::realNow + 30); // he looks for the way out
            return end.Done() || Time::realNow >= latest;
        };
        co_await Until(isOver);
        const ProgressCover cover; // he may be out before it is said that he has earned it
        co_await UntilDone(reward, 1);
        // One that breaks off so late was as good as watched.
        isEarned = reward || (end.Done() && !end && DateTime::UtcNow() - start >= TimeSpan::FromSeconds(20));
        // It may still come, and then counts for the next request.
        if (!isEarned) KeepLate(reward);
        problem = end.Error();
        if (end && consent == true)
            OutsideServices::call("Analytics.event", {{"event", "ad_impression"}, {"parameters", *end}});
    }
    // Stands outside the branches, so that sound comes back however the film went.
    SoundManager::SetIsSoundMute(false);
    if (isEarned)
        CountFilm();
    else
        AppEventLog::SendEventAction(AppEventName::ADS_REWARD_FAIL, placement,
                                     {{"adsId", Unit()["unit"]}, {"reward", "False"}, {"code", problem}});
    if (!begun) SayItIsntReady();
    // Reached by failures as well, since somebody is waiting for this answer.
    watched.Give(isEarned);
    fetching = StartRoutine(FetchFilm(1));
}

void AdsManager::KeepLate(const Answer<Json>& reward) {
    reward.Then(this, [this](auto& reward) {
        if (!reward) return;
        // ShowRewardVideo takes this mark away and pays without a film. It doesn't count one
        // either, so that is done here.
        isOwed = true;
        CountFilm();
    });
}

void AdsManager::CountFilm() {
    auto& user = UserInfoSaveData::Instance();
    user.SetAdWatchedCount(user.GetAdWatchedCount() + 1);
    // Equality, not "at least", so that the fourth or seventh film doesn't send the event again.
    if (user.GetAdWatchedCount() == 3) AppEventLog::SendEventAction(AppEventName::AD_WATCHED_3);
    if (user.GetAdWatchedCount() == 6) AppEventLog::SendEventAction(AppEventName::AD_WATCHED_6);
}

static DateTime Now() { return TimeManager::Instance().GetNow(); }

bool AdsManager::IsRemovedAds() const {
    // The later of the two dates holds, so one that is past doesn't cut the other short.
    return Now().ticks < std::max(data->removeAdsEndDateTicks, data->serverRemoveAdsEndDateTicks);
}

void AdsManager::SetRemoveAdsEndDate(DateTime end) {
    data->removeAdsEndDateTicks = end.ticks;
    SaveDataManager::Instance().SaveAll();
}

static bool IsToday(int64_t ticks, Since since) { return !DayMark{{ticks}, since}.IsOver(); }

bool AdsManager::CanAdsView(AdsViewKind kind) const {
    // One view a day for each kind; a kind that was never seen has no entry.
    auto view = data->adsViewDict.find(NameOf(kind));
    return view == data->adsViewDict.end() || !IsToday(view->second.dateTimeTicks, view->second.since);
}

void AdsManager::AddAdsView(AdsViewKind kind) {
    auto& view = data->adsViewDict[NameOf(kind)];
    // The old entry is read in full before the new one replaces it. Two views on one day count 1
    // and 2, and the first of another day is 1 again.
    view = {Now().ticks, IsToday(view.dateTimeTicks, view.since) ? view.count + 1 : 1, Instant::Now()};
}

bool AdsManager::CanAdsReduceBlockCreate(const std::string& workshopID) {
    // More than a question: the first call on a new day also clears the count and the workshops of
    // the last one.
    if (!IsToday(data->adsReduceBlockCreateLastTicks, data->adsReduceSince)) {
        data->adsReduceBlockCreateLastTicks = Now().Date().ticks;
        // The same midnight as the ticks above, as an instant: at 15:30 it lies fifteen and a half
        // hours back.
        data->adsReduceSince = Instant::Now() - Now().TimeOfDay();
        data->adsReduceBlockCreateCount = 0;
        data->adsReduceCheck.clear();
    }
    // Three a day in all, and one for each workshop.
    return data->adsReduceBlockCreateCount < 3 && !data->adsReduceCheck.contains(workshopID);
}

void AdsManager::AddAdsReduceBlockCreate(const std::string& workshopID) {
    // Doesn't look at the limit or the day. CanAdsReduceBlockCreate has to be asked before, or
    // this is added to the count of an earlier day.
    data->adsReduceCheck.insert(workshopID);
    ++data->adsReduceBlockCreateCount;
    SaveDataManager::Instance().SaveAll();
}
