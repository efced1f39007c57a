/*
 * Waits until the scene has loaded, then marks the board as ready and sets the cover that keeps
 * touches off. The cover is looked up by its tag on each call and its active state is the ban
 * itself, so no second flag can disagree with it.
 */
#include "game/board/InGameManager.h"

#include "game/core/ModuleLists.h"
#include "game/core/SceneManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/TagRegistry.h"

REGISTER(InGameManagerBase, GoOutGame)
REGISTER(InGameManagerMain)

static SceneObject* Cover() { return TagRegistry::Get<SceneObject>("InGameInputBan"); }

void InGameManagerBase::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::board);
}

void InGameManagerBase::Started() {
    GameManager::Started();
    StartRoutine(BecomeReady());
    PlayBGM();
}

Routine InGameManagerBase::BecomeReady() {
    co_await Until([] { return !SceneManager::Instance()->IsSceneLoading(); });
    isReady = true;
    SetInputBan(IsSceneChanging()); // the player may be on his way out again
    // Last, so that an override finds IsReady true and can still change the ban.
    OnBoardReady();
}

// Without a cover in the scene nothing counts as banned, and SetInputBan does nothing.
bool InGameManagerBase::InputBan() const { return Cover() && Cover()->Active(); }

void InGameManagerBase::SetInputBan(bool ban) {
    if (Cover()) Cover()->SetActive(ban);
}

bool InGameManagerBase::PlayBGM() {
    SoundManager::PlayBgm(BgmId::BGM_puzzle);
    return true;
}

void InGameManagerMain::RegisterModules() {
    InGameManagerBase::RegisterModules();
    RegisterList(ModuleLists::mainBoard);
}

// Nothing moves on the board once it has been saved.
void InGameManagerMain::SetSceneChanging(bool changing) {
    InGameManagerBase::SetSceneChanging(changing);
    SetInputBan(changing);
}
