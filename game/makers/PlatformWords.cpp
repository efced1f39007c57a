#include "engine/base/Device.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/events/UIPopupShare.h"
#include "game/makers/Words.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"

static const Cheat commands[]{
    // How a stand-in goes about its next calls: order Kestrune.purchase {"seen": true}
    {"order",
     [](Words& words) {
         auto function = Next<std::string>(words);
         StandIns::Order(function) = FromText<StandInOrder>(Rest(words));
     }},
    // "network off" until it is "on" again, or the game starts anew.
    {"network", [](Words& words) { Device::SetOffline(Next<std::string>(words) == "off"); }},
    // Pays for a product by the platform, without the shop: nobody gets anything for it.
    {"purchase",
     [](Words& words) {
         auto& zelk = ZelkManager::Instance();
         zelk.Purchase(Next<std::string>(words), "test").Then(nullptr, [&zelk](auto& bought) {
             if (bought) zelk.FinishPurchase(bought->value.transaction_id, bought->value.pay_id);
             if (auto ui = UIManager::Instance()) ui->ShowMessage(bought ? "It is paid for." : bought.Error());
         });
     }},
    {"spendings",
     [](Words&) {
         auto& shop = ShopInfoManager::Instance();
         UIManager::Instance()->ShowMessage(
             fmt::format("{} won, {} of them in 7 days, {} in 30 days", shop.GetTotalPurchasePrice(),
                         shop.GetAccumulatedPurchasePrice(7), shop.GetAccumulatedPurchasePrice(30)));
     }},
    // What the player would read if he were away: it comes in the background, after 5 and 10 seconds.
    {"remind",
     [](Words&) {
         auto& reminders = *LocalNotificationManager::Instance();
         reminders.Remind(TextHelper::GetFormatText("push_exploring_complete_desc", "📡", "TEST", "✅", "😎"), 5);
         reminders.Remind(TextHelper::GetFormatText("push_block_changing_complete", "📡", "🛠", "TEST", "😁"), 10);
     }},
    // An event's picture, without its prize: "share UIPopupWeekendShare".
    {"share",
     [](Words& words) {
         UIPopupShare::Open(Next<std::string>(words), {.text = "share test", .shared = [](auto&) { return Earned(); }});
     }},
    // What the publisher says: "page terms", "page privacy", "page help".
    {"page",
     [](Words& words) {
         auto& zelk = ZelkManager::Instance();
         const std::string which = Next<std::string>(words), country = SystemUserSetting::Instance().countryCode;
         which == "terms"     ? zelk.OpenTermsAndPolicy(country)
         : which == "privacy" ? zelk.OpenPrivacyPolicy(country)
                              : zelk.OpenCustomerCenter(country, "m");
     }},
};
