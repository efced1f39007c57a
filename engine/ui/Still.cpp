#include "engine/ui/Still.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Time.h"
#include "engine/scene/World.h"

REGISTER(Still)

// Or keeps its own parts.
static bool MovesByItself(const SceneObject& object) {
    if (!object.Active()) return false;
    if (object.Get<Still>()) return true;
    for (const auto& component : object.Components()) {
        const auto& steps = component->Type().steps;
        if (component->Type().Is(ClipPlayer::StaticType())) continue; // clips tell of what they move
        if (component->Working() && (steps.update || steps.animate || steps.lateUpdate || steps.beforeDraw))
            return true;
    }
    return std::ranges::any_of(object.Children(), [](SceneObject* child) { return MovesByItself(*child); });
}

// What decides how things look, but not where they are.
static Painter::State LookOf(Painter::State state) {
    state.place = {};
    state.clip = Rect::All();
    state.order = 0;
    return state;
}

void Still::Draw(Painter& painter) {
    if (look != LookOf(painter.state) || size != object->RectSize()) kept.clear();
    look = LookOf(painter.state);
    size = object->RectSize();
    size_t place = 0;
    for (int i = 0; i < object->ChildCount(); ++i) {
        SceneObject& child = *object->Child(i);
        if (!child.Active()) continue;
        if (!DrawAgain(painter, child, place++)) World::Current().DrawChild(painter, child);
    }
    kept.resize(place);
    painter.state.below = false; // all is drawn
}

// Children change their places one by one, if at all.
Still::Kept& Still::Find(SceneObject& child, size_t place) {
    auto its =
        std::find_if(kept.begin() + ptrdiff_t(place), kept.end(), [&](Kept& each) { return each.child == &child; });
    if (its == kept.end()) return *kept.insert(kept.begin() + ptrdiff_t(place), Kept{&child});
    std::swap(*its, kept[place]);
    return kept[place];
}

bool Still::DrawAgain(Painter& painter, SceneObject& child, size_t place) {
    Kept& its = Find(child, place);
    if (std::exchange(its.changes, child.Changes()) != child.Changes()) {
        // Whatever has changed may go on to do so, so it isn't kept before it has been still for a frame.
        its.drawn.reset();
        its.until = 0;
        its.moves = false;
        return false;
    }
    if (its.moves) return false;
    auto fromKept = [&] { return Matrix::Place({}, 0, Vec2{1, 1} / its.scale); };
    if (its.until >= Time::frame && !painter.Sees(fromKept().Around(its.drawn->Bounds()))) return true;

    // A picture that was drawn a little larger or smaller looks the same. Each has another limit, and another time at
    // which it is looked at again, or all would be drawn anew in the same frame.
    const int patience = int(place * 37 % 60);
    const float scale = painter.state.place.Scale(), zoom = scale / its.scale, most = 1.15f + 0.002f * float(patience);
    if (its.until < Time::frame || !its.drawn->Finished() || zoom > most || zoom < 1 / most) {
        its.moves = MovesByItself(child);
        if (its.moves) return its.drawn.reset(), false;
        static Painter fresh;
        const Painter empty;
        fresh = empty; // which keeps its memory
        fresh.state = look;
        fresh.state.place = Matrix::Place({}, 0, {scale, scale});
        World::Current().DrawChild(fresh, child);
        its.drawn = std::make_unique<Painter>(fresh); // a copy takes no more memory than it needs
        its.scale = scale;
        its.until = Time::frame + 60 + uint64_t(patience);
    }
    return painter.DrawAgain(*its.drawn, painter.state.place * fromKept());
}
