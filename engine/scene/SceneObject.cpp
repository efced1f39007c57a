/*
 * Keeps the tree of objects and passes its changes on to their components. In `children` the
 * living stand first and those marked for destruction last, with `living` as the border between
 * them. Adding, moving and activating lead to `RefreshActive`, which sets the flags of the whole
 * subtree before it calls into any component. `DestroyNow` repeats the ending hooks until nothing
 * is left to end, then expires all references and leaves the memory to the `World`.
 */
#include "engine/scene/SceneObject.h"

#include "engine/scene/World.h"

SceneObject::SceneObject(std::string name) : name(std::move(name)) {}

SceneObject::~SceneObject() = default;

Vec2 SceneObject::RectSize() const {
    if (anchorMin == anchorMax || !parent) return size;
    return size + parent->RectSize() * (anchorMax - anchorMin);
}

// The pivot is the origin: 100 wide with a pivot of 0.25 reaches from -25 to 75.
Rect SceneObject::LocalRect() const {
    Vec2 own = RectSize();
    return {-(own * pivot), own * (Vec2{1, 1} - pivot)};
}

Matrix SceneObject::Place() const {
    Vec2 anchor;
    // Between anchors that stand apart, the pivot picks the point: anchors 0 and 1 with a pivot of
    // 0.5 give the parent's middle.
    if (parent) anchor = parent->LocalRect().At(anchorMin + (anchorMax - anchorMin) * pivot);
    return Matrix::Place(anchor + position, turn, scale);
}

Matrix SceneObject::WorldPlace() const { return parent ? parent->WorldPlace() * Place() : Place(); }

void SceneObject::SetWorldPosition(Vec2 world) {
    Vec2 local = parent ? parent->WorldPlace().Inverse() * world : world;
    // The anchor is part of `Place().move`, so adding the difference moves the object without
    // working the anchor out.
    position += local - Place().move;
}

void SceneObject::SetRectSize(Vec2 wanted) { size += wanted - RectSize(); }

void SceneObject::SetParent(SceneObject* to, Keep keep) {
    if (to == parent || !parent || ending || !Ref(this)) return; // it goes where it is
    SceneObject& target = to ? *to : World::Current().root;
    if (!Ref(&target)) return DestroyNow(); // it would go unheard with its new parent
    // Has to be read before `Detach` cuts the link to the old parents.
    Matrix world = WorldPlace();
    target.AddChild(Detach());
    if (keep == Keep::Local) return;
    Matrix local = target.WorldPlace().Inverse() * world;
    position += local.move - Place().move;
    turn = std::atan2(local.right.y, local.right.x) * 180 / 3.14159265f;
    scale = {local.right.Length(), local.up.Length()};
    // Lengths lose the sign of a mirrored place. A right axis of (1, 0) and an up axis of (0, -1)
    // give a turn of 0 and a scale of (1, -1).
    if (local.right.x * local.up.y < local.right.y * local.up.x) scale.y = -scale.y;
}

int SceneObject::SiblingIndex() const {
    if (!parent) return 0;
    const auto& siblings = parent->children;
    // `place` is only a guess that is checked here, so whoever reorders siblings needn't keep it
    // right.
    if (place >= siblings.size() || siblings[place].get() != this) // others have come or gone before it
        place = size_t(std::ranges::find(siblings, this, &std::unique_ptr<SceneObject>::get) - siblings.begin());
    return int(place);
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent || ending) return;
    Changed();
    auto first = parent->children.begin();
    // The limit is the last living place, so nothing gets among those marked for destruction.
    // Moving A to 2 in A B C D gives B C A D.
    int from = SiblingIndex(), to = std::clamp(index, 0, int(parent->living) - 1);
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
}

SceneObject& SceneObject::AddChild(std::string childName) {
    return AddChild(std::make_unique<SceneObject>(std::move(childName)));
}

SceneObject& SceneObject::AddChild(std::unique_ptr<SceneObject> child) {
    SceneObject& added = *child;
    added.parent = this;
    added.place = living;
    // Goes in at the border, after the last living child and before those that are ending.
    children.insert(children.begin() + ptrdiff_t(living), std::move(child));
    ++living;
    added.Changed();
    CountArranging(added.arranging);
    // Comes last because it may call hooks, which must find the tree and its counts complete.
    added.RefreshActive();
    return added;
}

// Takes it out of the tree without ending anything.
std::unique_ptr<SceneObject> SceneObject::Detach() {
    // While the parent is still linked, so that the objects above count the change too.
    Changed();
    auto& siblings = parent->children;
    auto at = siblings.begin() + SiblingIndex();
    auto self = std::move(*at);
    if (ending) { // nobody minds the order of those
        // `*at` has just been emptied. If it stood last, `back()` is that empty pointer, hence the
        // check. `living` was already lowered when the object was marked.
        if (siblings.back()) siblings.back()->place = place;
        *at = std::move(siblings.back());
        siblings.pop_back();
    } else {
        siblings.erase(at);
        --parent->living;
    }
    parent->CountArranging(-arranging);
    parent = nullptr;
    return self;
}

void SceneObject::CountArranging(int change) {
    for (SceneObject* object = this; object && change; object = object->parent) object->arranging += change;
}

SceneObject* SceneObject::Find(std::string_view path) {
    if (path.empty() || path == ".") return this;
    auto slash = path.find('/');
    std::string_view first = path.substr(0, slash), rest = slash == path.npos ? "" : path.substr(slash + 1);
    if (first == "..") return parent ? parent->Find(rest) : nullptr;
    // Goes on to the next child of the same name if the rest of the path isn't found below the
    // first.
    for (SceneObject* child : Children())
        if (child->name == first)
            if (SceneObject* found = child->Find(rest)) return found;
    return nullptr;
}

SceneObject* SceneObject::FindActive(std::string_view wanted) {
    for (SceneObject* child : Children()) {
        if (!child->active) continue;
        if (child->name == wanted) return child;
        if (SceneObject* found = child->FindActive(wanted)) return found;
    }
    return nullptr;
}

// Leaves out the topmost object: a child of the root is called by its own name alone.
std::string SceneObject::Path() const { return parent && parent->parent ? parent->Path() + "/" + name : name; }

std::vector<std::string> SceneObject::PathsBelow() const {
    std::vector<std::string> paths;
    for (SceneObject* child : Children()) {
        paths.push_back(child->name);
        for (const auto& path : child->PathsBelow()) paths.push_back(child->name + "/" + path);
    }
    return paths;
}

void SceneObject::SetActive(bool activate) {
    if (active == activate) return;
    active = activate;
    Changed();
    RefreshActive();
}

void SceneObject::Changed() {
    for (SceneObject* object = this; object; object = object->parent) ++object->changes;
}

void SceneObject::RefreshActive() {
    // A tree without a parent counts as inactive unless it is the root, so nothing in it wakes
    // until it is attached.
    bool above = parent ? parent->activeInTree : this == &World::Current().root;
    if (activeInTree == (active && above) || (ending && !activeInTree)) return; // what is going doesn't wake again
    ComponentList waking, resting;
    RefreshActive(above, waking, resting);
    for (const auto& component : resting) {
        // An earlier call may have destroyed the component or made its object active again.
        // `Leave` may destroy it too, so it is checked once more before its routines stop.
        if (!component || component->object->activeInTree) continue;
        if (component->working) World::Current().Leave(*component);
        if (component) component->StopRoutines();
    }
    Wake(waking);
}

void SceneObject::RefreshActive(bool above, ComponentList& waking, ComponentList& resting) {
    bool now = active && above;
    // Stops where nothing changes: a child that is switched off itself stays asleep, with all
    // below it, when its parent wakes.
    if (activeInTree == now) return;
    activeInTree = now;
    for (const auto& component : components) (now ? waking : resting).push_back(component.get());
    for (SceneObject* child : Children()) child->RefreshActive(now, waking, resting);
}

// Hooks may change anything, so each is called only if it still applies.
void SceneObject::Wake(const ComponentList& list) {
    // Two passes, so every component in the list has had its turn at `Created` before the first
    // one joins the world. `created` is set before the hook, which keeps a nested wake from
    // calling it again.
    for (const auto& component : list) {
        if (!component || component->created || component->ending || !component->object->activeInTree) continue;
        component->created = true;
        if (!component->CallHook(&Component::Created)) component->enabled = false;
    }
    for (const auto& component : list)
        if (component && component->enabled && !component->working && !component->ending &&
            component->object->activeInTree)
            World::Current().Join(*component);
}

Component& SceneObject::Add(const ComponentType& type) {
    components.push_back(type.create());
    Component& component = *components.back();
    component.object = this;
    // On an inactive object the component waits until `RefreshActive` collects it.
    if (activeInTree) Wake({&component});
    return component;
}

void SceneObject::Destroy() {
    if (ending || !parent) return;
    // Before `ending` is set, since `SetSiblingIndex` does nothing after that. Destroying A in A B
    // C gives B C A with `living` at 2.
    SetLastSibling();
    ending = true;
    --parent->living;
    World::Current().marked.push_back(this);
}

void SceneObject::DestroyChildren() {
    Changed();
    for (SceneObject* child : Children()) {
        child->ending = true;
        World::Current().marked.push_back(child);
    }
    // The children stand before any that were marked earlier, so moving the border is enough.
    living = 0;
}

void SceneObject::DestroyNow() {
    if (!parent) return;
    if (!ending) {
        SetLastSibling();
        ending = true;
        --parent->living;
    }
    // Hooks may add to what is going, which then ends too, or take something out of it, which then lives on.
    auto rests = [this](const Ref<Component>& component) {
        return component && (component->object->IsIn(*this) || !component->object->activeInTree);
    };
    for (;;) {
        ComponentList list;
        CollectUnended(list);
        if (list.empty()) break;
        // All of them leave the world before the first `Destroyed` is called.
        for (const auto& component : list)
            if (rests(component) && component->working) World::Current().Leave(*component);
        for (const auto& component : list) {
            if (rests(component)) component->StopRoutines();
            // Clearing `created` before the call ensures one `Destroyed` for each `Created`, even
            // if the hook ends this object again.
            if (component && component->object->IsIn(*this) && std::exchange(component->created, false))
                component->CallHook(&Component::Destroyed);
        }
    }
    if (!parent) return; // a hook has done it
    // Only after the hooks, which can thus still reach the objects through their `Ref`s.
    ExpireAll();
    World::Current().gone.push_back(Detach());
}

bool SceneObject::IsIn(const SceneObject& tree) const { return this == &tree || (parent && parent->IsIn(tree)); }

// None of it is active any more.
void SceneObject::CollectUnended(ComponentList& list) {
    activeInTree = false;
    for (const auto& component : components)
        if (component->created || !component->routines.empty()) list.push_back(component.get());
    // Goes through `children` rather than `Children()`, so that those already marked are ended
    // too.
    for (const auto& child : children) child->CollectUnended(list);
}

// The destructors call `Expire` again later, which then does nothing because the slot has moved
// on.
void SceneObject::ExpireAll() {
    Expire();
    for (const auto& component : components) component->Expire();
    for (const auto& child : children) child->ExpireAll();
}
