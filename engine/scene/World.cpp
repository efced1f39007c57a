#include "engine/scene/World.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

namespace {
World* current = nullptr;
}

World::World() {
    current = this;
    root.RefreshActive();
}

World::~World() {
    do {
        while (!root.children.empty()) root.children[0]->DestroyNow();
        FreeGone();
    } while (!root.children.empty()); // those that go may leave others
    current = nullptr;
}

World& World::Current() { return *current; }

void World::Frame(double seconds, Painter* painter) {
    FreeGone(); // nothing of them is on the call stack here
    Time::Advance(seconds);

    readActions();
    sendUiEvents();

    StartNew();
    Run(Update, &Component::Update);

    routines.Run();
    animate();
    Run(Animate, &Component::Animate);
    Run(LateUpdate, &Component::LateUpdate);

    DestroyMarked();
    StartNew();

    Arrange(root);
    beforeDraw();
    Run(BeforeDraw, &Component::BeforeDraw);
    if (painter) Draw(*painter);

    routines.RunEndOfFrame();
    DestroyMarked();
}

void World::FreeGone() {
    while (!gone.empty()) auto freed = std::exchange(gone, {}); // which may destroy others
}

void World::Join(Component& component) {
    const auto& steps = component.Type().steps;
    component.working = true;
    component.object->CountArranging(steps.arrange);
    component.Changed();
    if (steps.update) working[Update].push_back(&component);
    if (steps.animate) working[Animate].push_back(&component);
    if (steps.lateUpdate) working[LateUpdate].push_back(&component);
    if (steps.beforeDraw) working[BeforeDraw].push_back(&component);
    if (!component.started) starting.push_back(&component);
    component.Enabled();
}

void World::Leave(Component& component) {
    component.working = false;
    component.object->CountArranging(-int(component.Type().steps.arrange));
    component.Changed();
    // The places are closed up after the next run, since one may be under way.
    for (auto& list : working) std::ranges::replace(list, &component, nullptr);
    component.Disabled();
}

void World::StartNew() {
    // What a hook creates starts in the same go.
    for (size_t i = 0; i < starting.size(); ++i) {
        Ref<Component> component = starting[i];
        if (!component || !component->working || component->started) continue;
        component->started = true;
        component->Started();
    }
    starting.clear();
}

template <class Hook>
void World::Run(Step step, Hook hook) {
    auto& list = working[step];
    for (size_t i = 0, count = list.size(); i < count; ++i)
        if (Component* component = list[i]; component && component->started) (component->*hook)();
    std::erase(list, nullptr);
}

void World::DestroyMarked() {
    for (size_t i = 0; i < marked.size(); ++i) {
        if (auto object = dynamic_cast<SceneObject*>(marked[i].Get()))
            object->DestroyNow();
        else if (auto component = dynamic_cast<Component*>(marked[i].Get()))
            component->DestroyNow();
    }
    marked.clear();
}

void World::Arrange(SceneObject& from) {
    if (!from.active || !from.arranging) return;
    for (size_t i = 0; i < from.components.size(); ++i)
        if (Component& component = *from.components[i]; component.working && component.Type().steps.arrange)
            component.Arrange();
    for (size_t i = 0; i < from.living; ++i) Arrange(*from.children[i]);
}

void World::Draw(Painter& painter, SceneObject& from, const Matrix& view) {
    painter.state = {};
    DrawTree(painter, from, from.parent ? view * from.parent->WorldPlace() : view,
             from.parent ? from.parent->RectSize() : Vec2{});
}

void World::DrawChild(Painter& painter, SceneObject& child) {
    const Matrix place = painter.state.place;
    painter.state.below = true;
    DrawTree(painter, child, place, child.parent->RectSize());
}

void World::Draw(Painter& painter) {
    painter.Clear(Screen::size);
    Draw(painter, root, Camera::MainView());
    painter.Sort();
    drawn(painter);
}

void World::DrawTree(Painter& painter, SceneObject& object, const Matrix& outer, Vec2 outerSize) {
    if (!object.active) return;
    Vec2 size = object.size, anchor{};
    if (object.parent) {
        size += outerSize * (object.anchorMax - object.anchorMin);
        anchor = outerSize *
                 (object.anchorMin + (object.anchorMax - object.anchorMin) * object.pivot - object.parent->pivot);
    }
    const Painter::State state = painter.state;
    const size_t groups = painter.GroupDepth();
    painter.state.place = outer * Matrix::Place(anchor + object.position, object.turn, object.scale);
    if (std::exchange(painter.state.byFoot, false)) painter.state.order = -int(painter.state.place.move.y);
    for (const auto& component : object.components)
        if (component->working && component->Type().steps.beginDraw) component->BeginDraw(painter);
    const Matrix place = painter.state.place;
    for (const auto& component : object.components)
        if (component->working && component->Type().steps.draw) component->Draw(painter);
    if (painter.state.below)
        for (SceneObject* child : object.Children()) DrawTree(painter, *child, place, size);
    while (painter.GroupDepth() > groups) painter.EndGroup();
    painter.state = state;
}
