#include "game/core/IntroScene.h"
#include "game/core/LocalPreferences.h"
#include "game/core/TextHelper.h"
#include "game/ui/UIManager.h"

// Tells the player when his device no longer keeps what he plays, such as for want of room, and when it does again.
static void Tell() {
    static PerRun<bool> isTold;
    auto ui = UIManager::Instance();
    const bool keeps = LocalPreferences::Instance().Keeps();
    if (!ui || keeps != *isTold || GameManager::GetManager<IntroGameManager>()) return; // the title is gone too soon
    isTold = !keeps;
    if (keeps)
        ui->ToastMessage(TextHelper::GetText("storage_works"));
    else
        ui->ShowMessage(TextHelper::GetText("storage_fails"));
}

static const bool connected = [] {
    LocalPreferences::keepsChanged.Add(Tell);
    GameManager::sceneStarted.Add([](GameManager&) { Tell(); });
    return true;
}();
