#include "game/core/SceneManager.h"

#include "engine/base/Heap.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Layout.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/Hold.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/ui/ScreenTransitionect.h"
#include "game/ui/UIManager.h"

REGISTER(SceneManager)

void SceneManager::SceneLoad(const std::string& scene, SceneLoadMode mode) {
    if (!isSceneLoading) StartRoutine(Load(scene, mode));
}

Routine SceneManager::Load(std::string scene, SceneLoadMode mode) {
    std::optional<Hold> loading(std::in_place, isSceneLoading);
    Features::muteEffects(true);
    Ref<ScreenTransitionect> cover;
    // At the game's start there is nothing to hide.
    if (!current.empty()) Contain("Covering the screen", [&] { cover = &ScreenTransitionect::Make(); });
    latestCover = cover ? cover->object : nullptr;
    if (cover) co_await cover->In();

    sceneLoading(scene);
    LogInfo("SceneLoad {}", scene);
    const uint64_t changed = Time::frame;
    if (!Change(scene, mode)) Recover(scene);
    // What only the old scene has shown leaves memory, once the new one has said what it needs.
    if (cover && mode == SceneLoadMode::Single) {
        for (int frame = 0; frame < 2; ++frame) co_await NextFrame();
        Pictures::Images().Tidy(changed);
        TrimHeap();
    }
    // Who has failed on the way doesn't lift the cover any more.
    co_await Until([this] { return !isWait || !ManagersWork(); });
    if (isWait) Recover(scene);
    // Pictures would pop up one by one. But those that never come don't keep the player waiting.
    const double latest = Time::realNow + 3;
    while (cover && !Pictures::AllRead() && Time::realNow < latest) co_await NextFrame();

    loading.reset();
    if (cover) co_await cover->Out();
    // Another load may have begun while the cover was lifting.
    if (!isSceneLoading) Features::muteEffects(false);
}

bool SceneManager::ManagersWork() {
    return std::ranges::all_of(GameManager::GetAllGameManagers(), &GameManager::IsEnabled);
}

bool SceneManager::Change(const std::string& scene, SceneLoadMode mode) {
    // The new scene is made asleep, so that a broken one does no harm to the one that is there.
    SceneObject& asleep = object->AddChild("Loading");
    asleep.SetActive(false);
    Ref<SceneObject> made;
    Contain("The scene " + scene, [&] { made = &Layouts::Create("scenes/" + scene, &asleep); });
    if (made) {
        // The new scene's modules load what is saved, and since the last save more may have happened.
        for (GameManager* manager : GameManager::GetAllGameManagers()) manager->Save();
        if (mode == SceneLoadMode::Single) {
            Run::DestroyScene();
            additiveScenes.clear();
            sceneUnloaded(current);
            current = scene;
            TimeManager::Instance().CorrectTimers();
        } else {
            additiveScenes[scene].push_back(made);
        }
        made->SetParent(nullptr);
    }
    asleep.DestroyNow();
    auto manager = made ? made->GetBelow<GameManager>(true) : nullptr;
    return made && (!manager || manager->IsEnabled());
}

void SceneManager::Recover(const std::string& scene) {
    isWait = false;
    SceneUnload(scene);
    if (current == scene && scene != title) Change(title, SceneLoadMode::Single); // half a scene is no place to be in
    for (GameManager* manager : GameManager::GetAllGameManagers()) manager->SetSceneChanging(false);
    if (auto ui = UIManager::Instance())
        isTelling = !ui->ShowMessage(TextHelper::GetText("scene_failed"), {this, [this] { isTelling = false; }}).Done();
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
