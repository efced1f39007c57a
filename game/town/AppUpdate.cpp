#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/platform/OutsideSettings.h"
#include "game/server/AppConfig.h"
#include "game/ui/UIManager.h"

// Offers each newer version once. Those that are too old can't go on to the town.
VISIT_STEP(AppUpdate) {
    auto& newest = AppConfig::Instance().GetAppInfoConfig();
    auto& setting = SystemUserSetting::Instance();
    const bool isTooOld = SystemUserSetting::IsVersionLower(Device::Version(), newest.forceVersion);
    if (!isTooOld && !setting.IsAppVersionOlderThan(newest.version)) co_return;

    SceneManager::Instance()->isWait = false; // or he wouldn't see the question
    auto ui = UIManager::Instance();
    while (isTooOld) {
        Question question(TextHelper::GetText("app_update_force"), "notice_type_update");
        question.no = "not_now";
        if (co_await ui->Ask(question))
            OutsideSettings::Open("store");
        else if (co_await ui->Ask(TextHelper::GetText("exit_game")))
            App::Current().Quit();
        co_await Seconds(1);
    }
    setting.SetUserAppVersion(newest.version);
    setting.Save();
    if (co_await ui->Ask(TextHelper::GetText("app_update"))) OutsideSettings::Open("store");
}
