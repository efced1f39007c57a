#include "game/core/IntroScene.h"

#include "engine/base/Device.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"

REGISTER(IntroScene)
REGISTER(IntroGameManager)

void IntroScene::Started() {
    auto& setting = SystemUserSetting::Instance();
    SecurePreferences::Register(setting);
    if (setting.IsAppVersionOlderThan(Device::Version())) {
        setting.SetUserAppVersion(Device::Version());
        setting.Save();
    }
    StartRoutine(StartUp());
}

Routine IntroScene::StartUp() {
    co_await Seconds(1.5);
    co_await Until([] { return !SceneManager::Instance()->IsTelling(); });
    UserInfoSaveData::Instance().CheckRetention();
    GameManager::GetManager()->GoOutGame();
}
