#include "game/core/Run.h"

#include "engine/scene/World.h"

static std::vector<std::function<void()>> ends;
static bool ending = false;

// The object below which everything stands that survives a change of scene.
static Ref<SceneObject> kept;

// The newest first. What their hooks bring to life goes as well.
static void DestroyChildren(SceneObject& parent, const SceneObject* except) {
    for (int i = parent.ChildCount() - 1; i >= 0; i = parent.ChildCount() - 1) {
        if (parent.Child(i) == except && --i < 0) return;
        parent.Child(i)->DestroyNow();
    }
}

void Run::KeepAcrossScenes(SceneObject& object) {
    if (!kept) kept = &World::Current().root.AddChild("Kept");
    object.SetParent(kept, SceneObject::Keep::World);
}

void Run::DestroyScene() { DestroyChildren(World::Current().root, kept); }

void Run::AtEnd(std::function<void()> end) { ends.push_back(std::move(end)); }

bool Run::Ending() { return ending; }

void Run::End() {
    ending = true;
    if (kept) {
        DestroyScene();
        DestroyChildren(*kept, nullptr);
        kept->DestroyNow();
    }
    // Those that end may ask for others, which then end too.
    while (!ends.empty()) {
        auto end = std::move(ends.back());
        ends.pop_back();
        Contain("The end of a service", end);
    }
    ending = false;
}
