#include "game/core/GameManager.h"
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
    auto& device = LocalPreferences::Instance();
    auto ui = UIManager::Instance();
    if (ui && device.Keeps() == *isTold) {
        isTold = !device.Keeps();
        if (device.Keeps())
            ui->ToastMessage(TextHelper::GetText("storage_works"));
        else
            ui->ShowMessage(TextHelper::GetText("storage_fails"));
    }
    // He has made room elsewhere and comes back to see whether it helps.
    for (; !device.Keeps(); device.Commit()) co_await Seconds(5);
}

static void TellSoon() {
    if (auto scene = GameManager::GetManager()) scene->StartRoutine(Tell(scene));
}

static const bool connected = [] {
    LocalPreferences::keepsChanged.Add(TellSoon);
    GameManager::sceneStarted.Add([](GameManager&) { TellSoon(); });
    return true;
}();
