/*
 * Keeps a scene's modules and takes them through making, loading, beginning and saving. Created
 * enters the manager under its game name, has the module lists registered, then goes through the
 * modules type by type. Load and Save later go over the same entries, tied together by isLoaded:
 * what didn't load isn't saved. Changes of scene share the isSceneChanging flag, which refuses a
 * second one.
 */
#include "game/core/GameManager.h"

#include "game/core/ApplicationSettings.h"
#include "game/core/LocalizationManager.h"
#include "game/core/ModuleLists.h"
#include "game/core/PlayTimer.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/TimeManager.h"

REGISTER(GameManager, gameName, textInfoFileKeys, blockInfoFileKeys)

// By game name. The newest of a name takes the place of the one before.
static PerRun<OrderedMap<std::string, Ref<GameManager>>> gameManagers;

// The map is made at the first call, because MODULE lines in other source files fill it during
// static initialization, in no fixed order among them.
std::map<std::string, std::function<void(GameManager&)>>& KnownModules() {
    static std::map<std::string, std::function<void(GameManager&)>> modules;
    return modules;
}

std::vector<GameManager*> GameManager::GetAllGameManagers() {
    std::vector<GameManager*> all;
    for (auto& [name, manager] : *gameManagers)
        if (manager) all.push_back(manager);
    return all;
}

void GameManager::Created() {
    // Checked at each level up to the root: with three children, index 2 passes (2 + 1 < 3 is
    // false) and index 1 throws.
    for (SceneObject* each = object; each->Parent(); each = each->Parent())
        if (each->SiblingIndex() + 1 < each->Parent()->ChildCount())
            throw ContentError(object->Path(), "", "a scene's manager must stand last in its layout");
    gameManagers->erase(gameName);
    (*gameManagers)[gameName] = this;
    ApplicationSettings::Instance().Apply();
    for (auto& table : textInfoFileKeys) // without one its keys are shown
        Contain("Reading texts", [&] { LocalizationManager::Instance().LoadTextTables({table}); });
    RegisterModules();
    for (auto& [type, list] : modules) {
        // Modules of one type all load before the first of them begins, but those of a later type
        // aren't loaded yet by then.
        if (!gameName.empty()) Load(list);
        for (auto& module : list) CallHook(module, "Beginning", &IInitialization::Initialization);
    }
}

void GameManager::Started() {
    sceneStarted(*this);
    PlayTimer::Instance();
    StartRoutine(WatchDay());
}

Routine GameManager::WatchDay() {
    for (;; co_await Seconds(1)) TimeManager::Instance().LookForNewDay();
}

void GameManager::Destroyed() {
    // A newer manager may already hold the name, and then its entry must stay.
    if ((*gameManagers)[gameName] == this) gameManagers->erase(gameName);
}

void GameManager::RegisterModules() { RegisterList(ModuleLists::everyScene); }

void GameManager::RegisterList(const std::vector<std::string>& names) {
    for (auto& name : names)
        Contain("Making " + name, [&] {
            // An unknown name throws inside Contain, so the names after it still get their turn.
            auto module = KnownModules().find(name);
            if (module == KnownModules().end()) throw std::runtime_error("ModuleLists.h names it, but no MODULE does");
            module->second(*this);
        });
}

void GameManager::RegisterObject(IManagerModule* module, std::type_index type) {
    if (!module) return;
    // A scene object is held by Ref and may go earlier; anything else is kept as a bare pointer
    // and must outlive this manager.
    if (dynamic_cast<Object*>(module))
        modules[type].push_back({[object = Ref(module)] { return object.Get(); }});
    else
        modules[type].push_back({[module] { return module; }});
}

void GameManager::RegisterObject(std::unique_ptr<IManagerModule> module) {
    // Read before the move empties the pointer. It is shared afterwards because std::function
    // needs a target that can be copied.
    std::type_index type = typeid(*module);
    modules[type].push_back({[owned = std::shared_ptr(std::move(module))] { return owned.get(); }});
}

template <class Kind>
bool GameManager::CallHook(const Module& module, const char* what, void (Kind::*hook)()) {
    auto found = dynamic_cast<Kind*>(module.Get());
    return found &&
           Contain([&] { return fmt::format("{} {}", what, ClassName(typeid(*found))); }, [&] { (found->*hook)(); });
}

void GameManager::Load(std::vector<Module>& list) {
    for (auto& module : list) module.isLoaded = CallHook(module, "Loading", &ISaveLoad::Load);
}

void GameManager::Load() {
    if (gameName.empty()) return;
    // All flags fall first, so a Save in the midst of loading passes over modules whose turn
    // hasn't come.
    for (auto& [type, list] : modules)
        for (auto& module : list) module.isLoaded = false;
    for (auto& [type, list] : modules) Load(list);
}

void GameManager::Save() {
    for (auto& [type, list] : modules)
        for (auto& module : list)
            if (module.isLoaded) CallHook(module, "Saving", &ISaveLoad::Save);
}

bool GameManager::CanChangeScene() const { return !isSceneChanging && !SceneManager::Instance()->IsSceneLoading(); }

void GameManager::GoIntro(bool saveFirst) {
    if (saveFirst) return SaveAndGo("IntroScene");
    if (!CanChangeScene()) return;
    SetSceneChanging(true);
    SceneManager::Instance()->SceneLoad("IntroScene");
}

void GameManager::GoOutGame() { SaveAndGo("OutGame", true); }

void GameManager::SaveAndGo(const std::string& scene, bool isWait) {
    // A refused change doesn't save either.
    if (!CanChangeScene()) return;
    SetSceneChanging(true);
    SaveDataManager::Instance().SaveAllAndSync();
    SceneManager::Instance()->isWait = isWait;
    SceneManager::Instance()->SceneLoad(scene);
}
