#pragma once

#include "engine/scene/Answer.h"
#include "game/core/DayMark.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"

#include <set>

struct AdsViewData {
    RECORD(AdsViewData)
    int64_t dateTimeTicks = 0; // of the last one
    int count = 0;             // on that day
    Since since;               // the same time, whatever becomes of the clock
};

struct AdsData {
    RECORD(AdsData)
    int64_t removeAdsEndDateTicks = 0, serverRemoveAdsEndDateTicks = 0;
    int64_t adsReduceBlockCreateLastTicks = 0; // the midnight with which the day of the two below began
    int adsReduceBlockCreateCount = 0;
    std::set<std::string> adsReduceCheck;
    Since adsReduceSince;
    std::map<std::string, AdsViewData> adsViewDict; // by AdsViewKind
};

ENUM(AdsViewKind, SHOP_BLOCK_RESET)

// Films that players watch for something, one at a time. It answers `RewardVideo`, by which most features ask for them.
class AdsManager : public AutoCreatedComponentSingleton<AdsManager>, public ISaveLoad {
    COMPONENT(AdsManager, AutoCreatedComponentSingleton<AdsManager>)

public:
    // Asks for the player's consent where the law wants it, then fetches the first film. The title waits for it. Again
    // it does nothing, unless something on the way has never answered.
    RoutineHandle InitAds();
    // Whether he may change his mind about his consent, and the form for it.
    bool IsConsentGDPR() const { return isConsentRequired; }
    Answer<bool> ShowPrivacyOptionsForm();
    // Whether services outside the program may know who he is and what he does. There is no answer before he could say
    // no. He may change his mind at any time.
    static std::optional<bool> Consent() { return Instance() ? Instance()->consent : std::nullopt; }
    inline static Event<bool> consentChanged;

    // If there is none the next attempt to get one begins at once.
    bool IsLoadRewardVideo();
    // Whether he has earned what it was for. The placement says in the statistics what that was.
    Answer<bool> ShowRewardVideo(const std::string& placement);

    // He has paid for having the rewards without the films.
    bool IsRemovedAds() const;
    void SetRemoveAdsEndDate(DateTime end);

    // Some films are for once a day.
    bool CanAdsView(AdsViewKind kind) const;
    void AddAdsView(AdsViewKind kind);
    // Others make a workshop faster: three a day, each for another one.
    bool CanAdsReduceBlockCreate(const std::string& workshopID);
    void AddAdsReduceBlockCreate(const std::string& workshopID);

private:
    void Loaded() override { InitAds(); }
    Routine Begin();
    Routine AskForConsent();
    void SetConsent(bool given);
    Routine FetchFilm(double delay);
    Routine Show(std::string placement, Answer<bool> watched);
    void KeepLate(const Answer<Json>& reward);
    void CountFilm();

    bool isConsentRequired = true;
    std::optional<bool> consent;
    RoutineHandle beginning, fetching;
    bool hasBegun = false;
    bool isThere = false;  // a film that can be shown
    bool isWanted = false; // and somebody has asked for it in vain
    bool isOwed = false;   // what he has earned came too late, so the next one is watched already

    Saved<AdsData> data{*this, "AdsData"};
};
