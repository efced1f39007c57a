/*
 * Keeps what the server switches and dates in two sets, "AOS" for platform and "COMMON" for
 * common, and tells whether a discount is running. Init applies the copies saved on the device. A
 * request then sends the versions held, and each set that comes back goes through Apply and is
 * saved for the next start. A set arrives as names with JSON texts, which Read puts into the
 * members one by one.
 */
#include "game/server/AppConfig.h"

#include "game/board/InventorySlotShop.h"
#include "game/core/DateHelper.h"
#include "game/core/LocalPreferences.h"
#include "game/core/TimeManager.h"
#include "game/core/VisitSteps.h"
#include "game/server/NetworkManager.h"

MEMBERS(AppInfoConfig, version, forceVersion)
MEMBERS(AppEtcInfoConfig, OtherGamePopup, NewIndex, PresentsForLooking)
MEMBERS(SecondBagDiscountConfig, startDate, endDate, discount, use)
MEMBERS(TrainingEventConfig, use)
MEMBERS(GambleEventConfig, Custom)
MEMBERS(ShopDiscountConfig, startDate, endDate, use, shopInfos, resetNumber)
MEMBERS(GridRowDiscountConfig, Start, End, Discount)
MEMBERS(PlatformAppConfig, AppInfo, AppEtcInfo)
MEMBERS(CommonAppConfig, BagDiscount, TrainingEvent, GambleEvent, ShopDiscount, GridRowDiscount)

SINGLETON(AppConfig)

bool SecondBagDiscountConfig::IsDiscountValid() const {
    const DateTime now = TimeManager::Instance().GetNow();
    // The start belongs to the period and the end doesn't: with an end at 12:00:00 it is over at
    // 12:00:00.
    return use && startDate <= now && now < endDate;
}

bool ShopDiscountConfig::IsInPeriod() const {
    return use && DateHelper::IsBetween(TimeManager::Instance().GetNow(), startDate, endDate);
}

static std::string SavedAs(const std::string& set) { return "APP_CONFIG_" + set; }

void AppConfig::Init() {
    for (auto& set : {"AOS", "COMMON"})
        if (LocalPreferences::Instance().Has(SavedAs(set)))
            Apply(set, LocalPreferences::Instance().Read<AppConfigData>(SavedAs(set)));
}

// The server sends a set as a whole: what isn't in it is over. What this version can't read of it it does without.
template <class Set>
static void Read(Set& set, const AppConfigData& data) {
    // What the server leaves out falls back to the header's defaults, so a missing ShopDiscount
    // has use = true again.
    set = {};
    for (auto& [name, text] : data.Data)
        if (auto problem = ReadWhatFits([&] { SetMember(set, name, ParseJson(text)); }); !problem.empty())
            LogInfo("The server's {} can't be read: {}", name, problem);
}

void AppConfig::Apply(const std::string& set, const AppConfigData& data) {
    if (!versions.contains(set)) return;
    // Goes along with the next request. A set that has never come stays at 0.
    versions[set] = data.SID;
    set == "AOS" ? Read(platform, data) : Read(common, data);
}

Answer<bool> AppConfig::RequestAppConfigAsync() {
    auto network = NetworkManager::Instance();
    Answer<bool> done;
    network->ApiAppConfigAsync(versions).Then(network, [this, done](auto& answer) {
        if (answer->notify) {
            for (auto& [set, data] : answer->notify->Config) {
                Apply(set, data);
                LocalPreferences::Instance().SetString(SavedAs(set), ToText(data));
            }
            LocalPreferences::Instance().Commit();
        }
        done.Give(answer->notify.has_value());
    });
    return done;
}

// The town doesn't wait for it: the title has asked already.
VISIT_STEP(AppConfig) {
    AppConfig::Instance().RequestAppConfigAsync();
    co_return;
}

static const bool connected = InventorySlotShop::discount.Set([] {
    auto& bag = AppConfig::Instance().GetSecondBagDiscountConfig();
    // Switched off it is 0, whatever the dates say. Switched on, int cuts 12.5 down to 12.
    return Discount{bag.use ? int(bag.discount) : 0, bag.startDate, bag.endDate};
});
