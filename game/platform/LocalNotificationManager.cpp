#include "game/platform/LocalNotificationManager.h"

#include "engine/app/App.h"
#include "game/core/IntroGameManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/AppServicesManager.h"
#include "game/platform/OutsideServices.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(LocalNotificationManager)
MODULE(LocalNotificationManager)

static void CancelAll() { OutsideServices::call("Notifications.cancelAll", {}); }

void LocalNotificationManager::InstanceCreated() {
    CancelAll(); // also those that came while the game was closed
    App::paused.Add(this, &LocalNotificationManager::RegistLocalNotification);
    App::resumed.Add(this, CancelAll);
    GoodsManager::Instance().AddNotEnoughListener(UserGoodsKind::Energy, this, [this] {
        if (asking.Done()) asking = StartRoutine(AskToRemind());
    });
}

// When he has to wait and knows what it is good for.
Routine LocalNotificationManager::AskToRemind() {
    auto& setting = SystemUserSetting::Instance();
    PlayersAnswer wantsIt;
    Ref<UIManager> ui; // of the scene in which he is asked
    const std::function<UIPopupBase*()> ask = [&]() -> UIPopupBase* {
        if (EnergyManager::HasEnergy() || !setting.ShouldAskToRemind()) return nullptr;
        Question question(TextHelper::GetText("reminders_ask"));
        question.no = "not_now";
        ui = UIManager::Instance();
        wantsIt = ui->Ask(question);
        return ui->GetTopPopup();
    };
    if (!setting.ShouldAskToRemind()) co_return;
    co_await NextFrame(); // first he hears how to get some, and may do so
    co_await Unasked::Show(ask);
    if (!ui) co_return; // a scene that ends takes the question along
    Enable(bool(wantsIt));
    setting.SetAskedToRemind(!wantsIt);
    setting.Save();
}

void LocalNotificationManager::Enable(bool on) {
    auto& setting = SystemUserSetting::Instance();
    setting.SetNotification(on);
    setting.SetAskedToRemind(); // he has said so by himself
    setting.Save();
    AppServicesManager::Instance()->SetEnableNotification(on);
    if (on) OutsideServices::call("Notifications.requestPermission", {});
}

// Noon, so many days from now. In the afternoon that is a day more. It is the device's clock that rings.
static int64_t SecondsToNoon(int days) {
    const DateTime now = DateTime::Now();
    const DateTime then = now.Date().AddDays(days + (now.Hour() > 12)) + TimeSpan::FromHours(12);
    return (then.ToUtc() - now.ToUtc()).ticks / TimeSpan::second;
}

void LocalNotificationManager::RegistLocalNotification() {
    if (!SystemUserSetting::Instance().GetNotification()) return;
    id = 0;
    times.clear();
    // The title doesn't know yet whose town comes next, if there is one at all.
    const bool isInTitle = GameManager::GetManager<IntroGameManager>() != nullptr;
    if (isInTitle && UserInfoSaveData::Instance().GetRetentionDay() == 0) return;
    if (!isInTitle) RemindOfWork();
    Remind(TextHelper::GetFormatText("push_3", "🐕", "⛺"), SecondsToNoon(3));
    Remind(TextHelper::GetFormatText("push_7", "👧", "⛺"), SecondsToNoon(7));
    Remind(TextHelper::GetFormatText("push_15", "📢", "😢", "🐶"), SecondsToNoon(15));
}

void LocalNotificationManager::RemindOfWork() {
    for (auto& [area, seconds] : explorations())
        if (seconds > 0)
            Remind(TextHelper::GetFormatText("push_exploring_complete_desc", "📡", area, "✅", "😎"), int64_t(seconds));
    if (const int seconds = EnergyManager::Instance()->GetFullChargeLeftSeconds(); seconds > 0)
        Remind(TextHelper::GetFormatText("push_energycharge_complete", "⚡", "⚡", "♻"), seconds);
    for (auto [key, blocks] : {std::pair{"push_block_creater_complete", blockCreations()},
                               std::pair{"push_block_changing_complete", blockChanges()}})
        for (auto& [block, seconds] : blocks)
            if (const int64_t whole = std::llrint(seconds); whole > 0)
                Remind(TextHelper::GetFormatText(key, "📡", "🛠", TextHelper::GetText("block_name_" + block), "😁"),
                       whole);
}

void LocalNotificationManager::Remind(const std::string& text, int64_t seconds) {
    ++id;
    if (seconds < 1) return;
    // Local days may have an hour more or less.
    DateTime at = (DateTime::UtcNow() + TimeSpan{seconds * TimeSpan::second}).ToLocal();
    const int hour = at.Hour();
    if (hour < 8 || hour >= 21) at = at.Date().AddDays(hour >= 21) + TimeSpan::FromHours(8);
    if (!times.insert(at.Text()).second) return; // in the morning the first one calls him for all
    OutsideServices::call("Notifications.schedule", {{"id", id},
                                                     {"title", TextHelper::GetText("game_title")},
                                                     {"text", text},
                                                     {"at", at.Text()},
                                                     {"icon", "iclauncher"}});
}
