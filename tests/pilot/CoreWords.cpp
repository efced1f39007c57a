/*
 * Lets a play ask for the current scene, or "loading" until it is there, and for a saved text by
 * key.
 */
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "tests/pilot/Words.h"

static const Query scene("scene", [](Words&) {
    return SceneManager::Instance()->IsSceneLoading() ? "loading" : SceneManager::Instance()->CurrentScene();
});

static const Query saved("saved", [](Words& words) {
    return SaveDataManager::Instance().GetString(Next<std::string>(words)).value_or("none");
});
