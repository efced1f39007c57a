#pragma once

#include "engine/scene/World.h"
#include "game/core/Modules.h"
#include "game/core/PriorityStepQueue.h"

#include <string>
#include <typeindex>
#include <vector>

// The root of a scene's services. Each scene has one, which stands last in its layout, since it builds on all other
// objects there. It keeps the scene's modules, lets them load, begin and save, and leads to other scenes.
class GameManager : public Component {
    COMPONENT(GameManager, Component)

public:
    // The scene's manager if it is a `T`, or none.
    template <class T = GameManager>
    static T* GetManager();
    template <class T = GameManager>
    static T* GetManager(const std::string& gameName);
    static std::vector<GameManager*> GetAllGameManagers();

    // Whose progress the scene plays on. It begins the keys of what its modules save.
    std::string gameName = "Main";
    std::vector<std::string> textInfoFileKeys, blockInfoFileKeys;

    // The scene's steps that come one after another, such as its popups and cutscenes.
    PriorityStepQueue& Scheduler() { return scheduler; }

    // The first module, or all, that are registered as exactly a `T`.
    template <class T>
    T* GetObject() const;
    template <class T>
    std::vector<T*> GetObjects() const;

    // Modules are found by the class as which they are registered, by themselves their own.
    void RegisterObject(IManagerModule* module) {
        if (module) RegisterObject(module, typeid(*module));
    }
    void RegisterObject(IManagerModule* module, std::type_index type);
    void RegisterObject(std::unique_ptr<IManagerModule> module); // ends with the scene
    void UnregisterObject(const IManagerModule& module) { modules.erase(typeid(module)); }

    // Without a game name nothing is loaded or saved.
    void Load();
    void Save();

    // Changes of scene. They are refused while another one is under way.
    void GoIntro(bool saveFirst);
    virtual void GoOutGame();
    bool IsSceneChanging() const { return isSceneChanging; }
    // Also when nothing comes of it and the player stays.
    virtual void SetSceneChanging(bool changing) { isSceneChanging = changing; }

    // There the back key leads out of the game.
    virtual bool IsHome() const { return false; }

    // Starts the scene's music; false if it has none.
    virtual bool PlayBGM() = 0;

    // A scene has begun: for features that take part in every one.
    inline static Event<GameManager&> sceneStarted;

protected:
    // Those that take part in every scene. Others register theirs after them.
    virtual void RegisterModules();
    // One of the ModuleLists.
    void RegisterList(const std::vector<std::string>& names);

    void Started() override;
    void Destroyed() override;

    bool CanChangeScene() const;
    // Leaves without waiting for the server. The cover may stay until the scene lifts it (`SceneManager::isWait`).
    void SaveAndGo(const std::string& scene, bool isWait = false);

private:
    struct Module {
        std::function<IManagerModule*()> Get; // none if it was a scene object that is gone
        bool isLoaded = false;                // or it would save over what it hasn't read
    };
    // A module's hook, if it has it. What fails there ends there; false then.
    template <class Kind>
    static bool CallHook(const Module& module, const char* what, void (Kind::*hook)());
    static void Load(std::vector<Module>& list);

    void Created() final;
    Routine WatchDay();

    bool isSceneChanging = false;
    OrderedMap<std::type_index, std::vector<Module>> modules;
    PriorityStepQueue scheduler{*this};
};

template <class T>
T* GameManager::GetManager() {
    for (GameManager* manager : GetAllGameManagers())
        if (auto found = dynamic_cast<T*>(manager)) return found;
    return nullptr;
}

template <class T>
T* GameManager::GetManager(const std::string& gameName) {
    for (GameManager* manager : GetAllGameManagers())
        if (manager->gameName == gameName) return dynamic_cast<T*>(manager);
    return nullptr;
}

template <class T>
std::vector<T*> GameManager::GetObjects() const {
    std::vector<T*> found;
    if (auto list = modules.find(typeid(T)); list != modules.end())
        for (auto& module : list->second)
            if (auto object = dynamic_cast<T*>(module.Get())) found.push_back(object);
    return found;
}

template <class T>
T* GameManager::GetObject() const {
    auto all = GetObjects<T>();
    return all.empty() ? nullptr : all[0];
}

// A module takes part in the scenes whose list in ModuleLists.h names it. One line in its own source file joins it:
//
//   MODULE(GoodsManager)   // the run's own instance, or a new object for each scene if it is no singleton
//
// Others say themselves what they register:
//
//   MODULE_BY(RewardBlockBox, scene) {
//       scene.RegisterObject(&RewardBlockBox::GetInstance("Main"));
//   }
#define MODULE(Type) \
    SINGLETON(Type)  \
    MODULE_BY(Type, scene) { RegisterModule<Type>(scene); }

#define MODULE_BY(Type, scene)                                                        \
    static void Register##Type(GameManager& scene);                                   \
    static const bool Type##IsKnown = (KnownModules()[#Type] = Register##Type, true); \
    static void Register##Type(GameManager& scene)

std::map<std::string, std::function<void(GameManager&)>>& KnownModules();

template <class T>
void RegisterModule(GameManager& scene) {
    if constexpr (requires { *T::Instance(); }) {
        // Those that otherwise stand in scenes.
        if (!T::Instance()) World::Current().root.AddChild(std::string(T::StaticType().name)).template Add<T>();
        scene.RegisterObject(T::Instance());
    } else if constexpr (requires { T::Instance(); }) {
        scene.RegisterObject(&T::Instance());
    } else {
        scene.RegisterObject(std::make_unique<T>());
    }
}
