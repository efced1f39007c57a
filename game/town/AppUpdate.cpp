#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/platform/OutsideSettings.h"
#include "game/server/AppConfig.h"
#include "game/ui/UIManager.h"

// There's no way past it, also while the store opens.
static Routine InsistOnUpdate() {
    const InputBan ban;
    auto ui = UIManager::Instance();
    for (;;) {
        Question question(TextHelper::GetText("app_update_force"), "notice_type_update");
        question.no = "not_now";
        if (co_await ui->Ask(question))
            OutsideSettings::Open("store");
        else if (co_await ui->Ask(TextHelper::GetText("exit_game")))
            App::Current().Quit();
        co_await Seconds(1);
    }
}

// Offers each newer version once. Those that are too old can't go on to the town.
VISIT_STEP(AppUpdate) {
    auto& newest = AppConfig::Instance().GetAppInfoConfig();
    auto& setting = SystemUserSetting::Instance();
    const bool isTooOld = SystemUserSetting::IsVersionLower(Device::Version(), newest.forceVersion);
    if (!isTooOld && !setting.IsAppVersionOlderThan(newest.version)) co_return;

    SceneManager::Instance()->isWait = false; // or he wouldn't see the question
    if (isTooOld) co_await InsistOnUpdate();
    setting.SetUserAppVersion(newest.version);
    setting.Save();
    if (co_await UIManager::Instance()->Ask(TextHelper::GetText("app_update"))) OutsideSettings::Open("store");
}
