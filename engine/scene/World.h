#pragma once

#include "engine/scene/SceneObject.h"

#include <array>
#include <memory>
#include <vector>

class Painter;

// Everything that lives in the scene, and the steps of a frame over it. There is one at a time; tests make their own.
class World {
public:
    World();
    ~World();
    static World& Current();

    // The top of the tree: what hangs below is alive.
    SceneObject root{"World"};

    // One frame, in the order on which the game's rules lean.
    void Frame(double seconds, Painter* painter = nullptr);
    // The first two steps of a frame's input: actions hear of a press before the UI does.
    Event<> readActions, sendUiEvents;
    // Drives what moves by itself outside components, such as tweens.
    Event<> animate;
    // After the layout of the UI, before drawing.
    Event<> beforeDraw;
    Event<const Painter&> drawn;

    // Gives the UI below an object its places at once, for those who need a size before the next frame.
    void Arrange(SceneObject& from);
    void Draw(Painter& painter, SceneObject& from, const Matrix& view);
    // For its parent, as whose the painter's state stands.
    void DrawChild(Painter& painter, SceneObject& child);
    // All that the main camera sees.
    void Draw(Painter& painter);

    Routines routines;

private:
    friend class SceneObject;
    friend class Component;
    enum Step { Update, Animate, LateUpdate, BeforeDraw, StepCount };

    static bool TakesPart(const Component& component, Step step);
    void Join(Component& component);
    void Leave(Component& component);
    void StartNew();
    template <class Hook>
    void Run(Step step, Hook hook);
    void DestroyMarked();
    void FreeGone();
    void DrawTree(Painter& painter, SceneObject& object, const Matrix& place, Vec2 parentSize);

    std::array<std::vector<Component*>, StepCount> working; // none in the places of those that have left
    std::array<bool, StepCount> hasGaps{};
    std::vector<Ref<Component>> starting;
    std::vector<Ref<Object>> marked;
    std::vector<std::unique_ptr<Object>> gone; // destroyed, but perhaps still on the call stack
};
