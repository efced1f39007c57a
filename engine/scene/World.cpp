/*
 * Runs the scene frame by frame: input, hooks, routines, arranging and drawing, in a fixed order.
 * Join enters a component in the working list of each step it takes part in and queues it for
 * Started; Leave only blanks those entries, and Run closes the gaps after its pass. What is marked
 * gets destroyed at two points of the frame, and what lies in gone is freed at the start of the
 * next. Drawing walks the tree and hands the painter's state down from parent to child.
 */
#include "engine/scene/World.h"

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

namespace {
World* current = nullptr;
}

World::World() {
    current = this;
    Time::delta = Time::realDelta = 0; // whatever the world before has left
    root.RefreshActive();
}

World::~World() {
    do {
        while (!root.children.empty()) root.children[0]->DestroyNow();
        FreeGone();
    } while (!root.children.empty()); // those that go may leave others
    // Cleared last, so that whatever runs while the tree is torn down can still call Current().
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
    // What has joined during the frame gets Started here, before it is first arranged and drawn.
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

bool World::TakesPart(const Component& component, Step step) {
    const auto& steps = component.Type().steps;
    // The array must keep the order of the enum Step, which indexes it.
    return std::array{steps.update, steps.animate, steps.lateUpdate, steps.beforeDraw}[step];
}

void World::Join(Component& component) {
    component.working = true;
    component.object->CountArranging(component.Type().steps.arrange);
    component.Changed();
    for (int step = 0; step < StepCount; ++step) {
        if (!TakesPart(component, Step(step))) continue;
        component.places[step] = uint32_t(working[step].size());
        working[step].push_back(&component);
    }
    if (!component.started) starting.push_back(&component);
    // Enabled comes last, so that a Leave that it causes finds the places filled in. Started
    // follows later, from StartNew.
    if (!component.CallHook(&Component::Enabled)) component.SetEnabled(false);
}

void World::Leave(Component& component) {
    component.working = false;
    component.object->CountArranging(-int(component.Type().steps.arrange));
    component.Changed();
    // The places are closed up after the next run, since one may be under way.
    for (int step = 0; step < StepCount; ++step) {
        if (!TakesPart(component, Step(step))) continue;
        working[step][component.places[step]] = nullptr;
        hasGaps[step] = true;
    }
    component.CallHook(&Component::Disabled);
}

void World::StartNew() {
    // What a hook creates starts in the same go.
    for (size_t i = 0; i < starting.size(); ++i) {
        // A copy, since the hook may add to starting and so move its storage. A component that
        // left and joined again before its start is queued twice; started stops the second go.
        Ref<Component> component = starting[i];
        if (!component || !component->working || component->started) continue;
        // Set before the hook, so that leaving and joining again within it queues no second start.
        component->started = true;
        if (!component->CallHook(&Component::Started)) component->SetEnabled(false);
    }
    starting.clear();
}

template <class Hook>
void World::Run(Step step, Hook hook) {
    auto& list = working[step];
    // The count is fixed beforehand: what joins during the pass goes to the end and waits for the
    // next one.
    for (size_t i = 0, count = list.size(); i < count; ++i)
        if (Component* component = list[i]; component && component->started) component->CallFrameHook(hook);
    if (!std::exchange(hasGaps[step], false)) return;
    std::erase(list, nullptr);
    // In {a, null, c}, c moves from place 2 to 1. With the old number, Leave would blank a wrong
    // entry.
    for (size_t i = 0; i < list.size(); ++i) list[i]->places[step] = uint32_t(i);
}

void World::DestroyMarked() {
    // By index and up to the current size, so that what gets marked while others are destroyed
    // still goes in this pass.
    for (size_t i = 0; i < marked.size(); ++i) {
        if (auto object = dynamic_cast<SceneObject*>(marked[i].Get()))
            object->DestroyNow();
        else if (auto component = dynamic_cast<Component*>(marked[i].Get()))
            component->DestroyNow();
    }
    marked.clear();
}

void World::Arrange(SceneObject& from) {
    // An arranging count of zero skips the whole subtree. Parents are arranged before their
    // children.
    if (!from.active || !from.arranging) return;
    for (size_t i = 0; i < from.components.size(); ++i)
        if (Component& component = *from.components[i]; component.working && component.Type().steps.arrange)
            component.CallFrameHook(&Component::Arrange);
    for (size_t i = 0; i < from.living; ++i) Arrange(*from.children[i]);
}

void World::Draw(Painter& painter, SceneObject& from, const Matrix& view) {
    painter.state = {};
    // DrawTree adds only the object's own place, so the parent's place and size have to come in
    // here.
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
        // A parent 200 wide, anchors at 0.25 and 0.75 and an own size of 10 give 200 * 0.5 + 10 =
        // 110.
        size += outerSize * (object.anchorMax - object.anchorMin);
        anchor = outerSize *
                 (object.anchorMin + (object.anchorMax - object.anchorMin) * object.pivot - object.parent->pivot);
    }
    const Painter::State state = painter.state;
    const size_t groups = painter.GroupDepth();
    painter.state.place = outer * Matrix::Place(anchor + object.position, object.turn, object.scale);
    // The flag is taken down for the subtree, which inherits this order, such as -120 at y = 120.
    // Restoring the state at the end raises it again for the next sibling.
    if (std::exchange(painter.state.byFoot, false)) painter.state.order = -int(painter.state.place.move.y);
    // By index, since one that is switched off may change the tree.
    for (size_t i = 0; i < object.components.size(); ++i)
        if (Component& component = *object.components[i]; component.working && component.Type().steps.beginDraw)
            component.CallFrameHook(&Component::BeginDraw, painter);
    // Kept between the two passes: children follow what BeginDraw does to the place, but not what
    // Draw does.
    const Matrix place = painter.state.place;
    for (size_t i = 0; i < object.components.size(); ++i)
        if (Component& component = *object.components[i]; component.working && component.Type().steps.draw)
            component.CallFrameHook(&Component::Draw, painter);
    if (painter.state.below)
        for (size_t i = 0; i < object.living; ++i) DrawTree(painter, *object.children[i], place, size);
    while (painter.GroupDepth() > groups) painter.EndGroup();
    painter.state = state;
}
