#pragma once

#include "game/core/Singleton.h"

#include <map>
#include <string>
#include <vector>

// Single takes the place of everything but what survives scenes; additive stands beside it.
enum class SceneLoadMode { Single, Additive };

// Loads the scenes of content/layouts/scenes: covers the screen, changes the scene behind the cover, and uncovers it.
class SceneManager : public AutoCreatedComponentSingleton<SceneManager> {
    COMPONENT(SceneManager, AutoCreatedComponentSingleton<SceneManager>)

public:
    inline static const std::string title = "IntroScene";

    // Does nothing while another load is running. A scene that can't be made leaves the player where he was; one that
    // fails while it comes to life leads to the title. Either way he is told.
    void SceneLoad(const std::string& scene, SceneLoadMode mode = SceneLoadMode::Single);
    void SceneUnload(const std::string& scene);
    void SceneAllUnload();

    const std::string& CurrentScene() const { return current; }
    // From the first moment of covering until the new scene may be seen.
    bool IsSceneLoading() const { return isSceneLoading; }
    // Set before a load, it keeps the cover closed until the new scene clears it.
    bool isWait = false;
    // The player reads that a scene has failed.
    bool IsTelling() const { return isTelling; }
    // Until the cover has gone, which takes a moment longer.
    bool IsCovered() const { return latestCover; }

    // A load begins; a scene has gone.
    inline static Event<const std::string&> sceneLoading, sceneUnloaded;

private:
    Routine Load(std::string scene, SceneLoadMode mode);
    // False if it failed.
    bool Change(const std::string& scene, SceneLoadMode mode);
    void Recover(const std::string& failed);
    static bool ManagersWork();
    void Unload(const std::string& scene);

    std::string current;
    std::map<std::string, std::vector<Ref<SceneObject>>> additiveScenes;
    bool isSceneLoading = false, isTelling = false;
    Ref<SceneObject> latestCover;
};
