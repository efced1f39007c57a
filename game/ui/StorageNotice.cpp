#include "game/core/IntroScene.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/UIManager.h"

// Tells the player when his device no longer keeps what he plays, such as for want of room, and when it does again.
// Once he has time for it: a scene that is about to go would take the message along.
static Routine Tell(GameManager* scene) {
    static PerRun<bool> isTold;
    co_await Until([scene] {
        return scene->Scheduler().IsIdle() && !scene->IsSceneChanging() && !SceneManager::Instance()->IsSceneLoading();
    });
    const bool keeps = LocalPreferences::Instance().Keeps();
    auto ui = UIManager::Instance();
    if (!ui || keeps != *isTold) co_return;
    isTold = !keeps;
    if (keeps)
        ui->ToastMessage(TextHelper::GetText("storage_works"));
    else
        ui->ShowMessage(TextHelper::GetText("storage_fails"));
}

static void TellSoon() {
    auto scene = GameManager::GetManager();
    if (scene && !GameManager::GetManager<IntroGameManager>()) scene->StartRoutine(Tell(scene));
}

static const bool connected = [] {
    LocalPreferences::keepsChanged.Add(TellSoon);
    GameManager::sceneStarted.Add([](GameManager&) { TellSoon(); });
    return true;
}();
