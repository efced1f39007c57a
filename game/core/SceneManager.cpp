#include "game/core/SceneManager.h"

#include "engine/draw/Picture.h"
#include "engine/scene/Layout.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/ScreenTransitionect.h"
#include "game/ui/UIManager.h"

REGISTER(SceneManager)

void SceneManager::SceneLoad(const std::string& scene, SceneLoadMode mode) {
    if (!isSceneLoading) StartRoutine(Load(scene, mode));
}

Routine SceneManager::Load(std::string scene, SceneLoadMode mode) {
    isSceneLoading = true;
    Features::muteEffects(true);
    // At the game's start there is nothing to hide.
    Ref<ScreenTransitionect> cover = current.empty() ? nullptr : &ScreenTransitionect::Make();
    latestCover = cover ? cover->object : nullptr;
    if (cover) co_await cover->In();

    sceneLoading(scene);
    LogInfo("SceneLoad {}", scene);
    Change(scene, mode);
    co_await Until([this] { return !isWait; });

    isSceneLoading = false;
    if (cover) {
        while (!Pictures::AllRead()) co_await NextFrame(); // or they would pop up one by one
        co_await cover->Out();
    }
    // Another load may have begun while the cover was lifting.
    if (!isSceneLoading) Features::muteEffects(false);
}

void SceneManager::Change(const std::string& scene, SceneLoadMode mode) {
    // The new scene is made asleep, so that a broken one does no harm to the one that is there.
    SceneObject& asleep = object->AddChild("Loading");
    asleep.SetActive(false);
    Ref<SceneObject> made;
    try {
        made = &Layouts::Create("scenes/" + scene, &asleep);
    } catch (const ContentError& error) {
        asleep.DestroyNow();
        if (current.empty()) throw;
        LogError("The scene can't be loaded: {}", error.what());
        if (auto ui = UIManager::Instance()) ui->ToastMessage(TextHelper::GetText("scene_failed"));
        isWait = false;
        for (GameManager* manager : GameManager::GetAllGameManagers()) manager->SetSceneChanging(false);
        return;
    }
    if (mode == SceneLoadMode::Single) {
        // The new scene's modules load what is saved, and since the last save more may have happened.
        for (GameManager* manager : GameManager::GetAllGameManagers()) manager->Save();
        Run::DestroyScene();
        additiveScenes.clear();
        if (!current.empty()) sceneUnloaded(current);
        current = scene;
    } else {
        additiveScenes[scene].push_back(made);
    }
    made->SetParent(nullptr);
    asleep.DestroyNow();
}

void SceneManager::Unload(const std::string& scene) {
    for (auto& loaded : additiveScenes[scene])
        if (loaded) loaded->DestroyNow();
    sceneUnloaded(scene);
}

void SceneManager::SceneUnload(const std::string& scene) {
    if (!additiveScenes.contains(scene)) return;
    Unload(scene);
    additiveScenes.erase(scene);
}

void SceneManager::SceneAllUnload() {
    while (!additiveScenes.empty()) SceneUnload(std::string(additiveScenes.begin()->first));
}
