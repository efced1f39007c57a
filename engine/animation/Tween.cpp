/*
 * Lets values glide to a goal, a step per frame. Each kind of tween comes down to a function of a
 * share, held in a State that the handle and the list of running tweens own together, so a tween
 * goes on when its handle is dropped. The world's animate calls RunAll, which runs the States in
 * the list and drops those that have ended. With, Delay, Loop, Yoyo and Then only set fields
 * there, so they belong right after the making.
 */
#include "engine/animation/Tween.h"

#include "engine/scene/Time.h"
#include "engine/scene/World.h"
#include "engine/ui/Groups.h"

struct Tween::State {
    Ref<Object> owner;
    float seconds;
    std::function<void(float share)> apply;
    double start = 0;
    Ease ease = Ease::OutQuad;
    int times = 1;
    bool yoyo = false, ended = false;
    std::function<void()> then;

    void Run() {
        if (!owner) ended = true;
        double passed = Time::now - start;
        if (ended || passed < 0) return;
        // With 2 times of 0.5 seconds, 0.6 seconds passed make 1.2 passes: pass 1, share 0.2, or
        // 0.8 in a yoyo, which is then on its way back. The last step gets a share of exactly 1,
        // however late its frame is, and a yoyo of 2 ends where it began.
        double passes = seconds > 0 ? passed / seconds : times;
        bool last = times != endless && passes >= times - 1e-6;
        int pass = last ? times - 1 : int(passes);
        float share = last ? 1 : float(passes - pass);
        if (yoyo && pass % 2) share = 1 - share;
        apply(Eased(ease, share));
        if (owner) owner->Changed();
        // What apply did may have stopped the tween or destroyed its owner; then nothing follows.
        if (!last || ended || !owner) return;
        ended = true;
        if (then) then();
    }
};

static std::vector<std::shared_ptr<void>> running;

Tween::Tween(Object& owner, float seconds, std::function<void(float)> apply)
    : state(std::make_shared<State>(State{&owner, seconds, std::move(apply), Time::now})) {
    static Ref<SceneObject> root; // of the world whose frames run the tweens
    World& world = World::Current();
    // In another world the list starts empty, and RunAll joins that world's frames.
    if (root != &world.root) {
        root = &world.root;
        running.clear();
        world.animate.Add(root.Get(), RunAll);
    }
    running.push_back(state);
}

void Tween::RunAll() {
    // Those that begin meanwhile have their first step in the next frame.
    for (size_t i = 0, count = running.size(); i < count; ++i) {
        // Held by a copy, since a step may begin a tween and so move the list's contents.
        auto tween = std::static_pointer_cast<State>(running[i]);
        if (!Contain([&] { return "A tween of " + Object::Describe(tween->owner); }, [&] { tween->Run(); }))
            tween->ended = true;
    }
    std::erase_if(running, [](const auto& tween) { return static_cast<State*>(tween.get())->ended; });
}

Tween Tween::Move(SceneObject& object, Vec2 to, float seconds) { return To(object, object.position, to, seconds); }

Tween Tween::Fly(SceneObject& object, std::vector<Vec2> points, float seconds) {
    return {
        object, seconds, [&object, points = std::move(points), begun = false](float share) mutable {
            // Read at the first step, after any delay. With 4 points in all, a share of 0.5 lies
            // at 1.5: halfway from point 1 to point 2.
            if (!std::exchange(begun, true)) points.insert(points.begin(), object.WorldPosition());
            int last = int(points.size()) - 1, i = std::clamp(int(share * float(last)), 0, std::max(0, last - 1));
            auto at = [&](int index) { return points[size_t(std::clamp(index, 0, last))]; };
            object.SetWorldPosition(OnCurve(at(i - 1), at(i), at(i + 1), at(i + 2), share * float(last) - float(i)));
        }};
}

Tween Tween::Scale(SceneObject& object, float to, float seconds) { return To(object, object.scale, {to, to}, seconds); }

Tween Tween::Turn(SceneObject& object, float degrees, float seconds) {
    return To(object, object.turn, degrees, seconds);
}

Tween Tween::Fade(SceneObject& object, float to, float seconds) {
    auto& group = object.GetOrAdd<CanvasGroup>();
    return To(group, group.alpha, to, seconds);
}

Tween Tween::Value(Object& owner, float from, float to, float seconds, std::function<void(float)> take) {
    return {owner, seconds, [=, take = std::move(take)](float share) { take(Mix(from, to, share)); }};
}

Tween& Tween::With(Ease ease) {
    state->ease = ease;
    return *this;
}

Tween& Tween::Delay(float seconds) {
    // Run returns before apply until then, so To reads its first value only after the delay.
    // Several delays add up.
    state->start += seconds;
    return *this;
}

Tween& Tween::Loop(int times) {
    state->times = times;
    return *this;
}

Tween& Tween::Yoyo(int times) {
    state->yoyo = true;
    return Loop(times);
}

Tween& Tween::Then(std::function<void()> end) {
    state->then = std::move(end);
    return *this;
}

void Tween::Stop() { state->ended = true; }

bool Tween::Done() const { return state->ended || !state->owner; }
