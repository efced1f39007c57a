/*
 * Plays the title through: Started notes a newer app version and starts StartUp, which shows the
 * film if it is due, pauses, waits until SceneManager has nothing more to tell and then leaves for
 * the town.
 */
#include "game/core/IntroScene.h"

#include "engine/base/Device.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"

REGISTER(IntroScene, film)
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

// Once, at the very first start.
Routine IntroScene::ShowFilm() {
    constexpr const char* key = "_PlayedIntroVideo";
    auto& local = LocalPreferences::Instance();
    if (!film || local.GetInt(key)) co_return;
    film->SetActive(true);
    co_await Until([this] { return !film; });
    // Noted after the film has gone, so one broken off by closing the game is shown again.
    local.SetInt(key, 1);
    local.Commit();
}

Routine IntroScene::StartUp() {
    co_await ShowFilm();
    co_await Seconds(1.5);
    co_await Until([] { return !SceneManager::Instance()->IsTelling(); });
    UserInfoSaveData::Instance().CheckRetention();
    GameManager::GetManager()->GoOutGame();
}
