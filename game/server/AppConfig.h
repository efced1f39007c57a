#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Singleton.h"
#include "game/economy/Rewards.h"
#include "game/server/Protocol.h"

// What the makers can switch and date without a new version. Times are the player's own.

struct AppInfoConfig {
    RECORD(AppInfoConfig)
    std::string version = "0.0.1", forceVersion = "0.0.1"; // the newest, and the oldest that may still play
};
struct AppEtcInfoConfig {
    RECORD(AppEtcInfoConfig)
    bool OtherGamePopup = false;
    int NewIndex = 0;
    bool PresentsForLooking = true; // at other games and pages of friends, unless the store forbids them
};
struct SecondBagDiscountConfig {
    RECORD(SecondBagDiscountConfig)
    DateTime startDate, endDate;
    float discount = 0; // in percent
    bool use = false;
    bool IsDiscountValid() const;
};
struct TrainingEventConfig {
    RECORD(TrainingEventConfig)
    bool use = false;
};
struct GambleEventConfig {
    RECORD(GambleEventConfig)
    std::map<std::string, int> Custom; // the chance of each event's points, in percent
};
struct ShopDiscountConfig {
    RECORD(ShopDiscountConfig)
    DateTime startDate, endDate;
    bool use = true;            // unless it has to end before its time
    std::vector<int> shopInfos; // what it is about
    int resetNumber = 0;
    bool IsInPeriod() const;
};
struct GridRowDiscountConfig {
    RECORD(GridRowDiscountConfig)
    DateTime Start, End;
    int Discount = 0; // above 0 it is on; how much less a row costs its prices say
};

struct PlatformAppConfig {
    RECORD(PlatformAppConfig)
    AppInfoConfig AppInfo;
    AppEtcInfoConfig AppEtcInfo;
};
struct CommonAppConfig {
    RECORD(CommonAppConfig)
    SecondBagDiscountConfig BagDiscount;
    TrainingEventConfig TrainingEvent;
    GambleEventConfig GambleEvent;
    ShopDiscountConfig ShopDiscount;
    GridRowDiscountConfig GridRowDiscount;
};

// What the server says of them. The last answer stays on the device.
class AppConfig : public Singleton<AppConfig> {
public:
    // False if there is no answer. Then all stays as it was.
    Answer<bool> RequestAppConfigAsync();

    const AppInfoConfig& GetAppInfoConfig() const { return platform.AppInfo; }
    const AppEtcInfoConfig& GetAppEtcInfoConfig() const { return platform.AppEtcInfo; }
    const SecondBagDiscountConfig& GetSecondBagDiscountConfig() const { return common.BagDiscount; }
    const TrainingEventConfig& GetTrainingEventConfig() const { return common.TrainingEvent; }
    const GambleEventConfig& GetGambleEventConfig() const { return common.GambleEvent; }
    const ShopDiscountConfig& GetShopDiscountConfig() const { return common.ShopDiscount; }
    const GridRowDiscountConfig& GetGridRowDiscountConfig() const { return common.GridRowDiscount; }

private:
    void Init() override;
    void Apply(const std::string& set, const AppConfigData& data);

    PlatformAppConfig platform;
    CommonAppConfig common;
    std::map<std::string, int> versions{{"AOS", 0}, {"COMMON", 0}}; // of the sets that are here
};
