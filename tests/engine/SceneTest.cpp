/*
 * Checks the life of scene objects: the order of their components' hooks, and what happens when
 * objects, routines, listeners and answers end, move or throw in the middle of a frame. Tests
 * steer a Teller through its callbacks, while its hooks write to the shared list told, which is
 * cleared before the part to be compared. World.Frame moves time on; Destroy marks an object for
 * later, DestroyNow acts inside the call. Callbacks and routines hold references to locals, so
 * these must outlive the last frame that runs them.
 */
#include "engine/scene/Answer.h"
#include "engine/scene/World.h"
#include "tests/HeardLog.h"

#include <gmock/gmock.h>

#include <thread>

using testing::ElementsAre;

namespace {

// Global, so it outlives the worlds and still takes what hooks say while a world ends.
std::vector<std::string> told;

// Tells of its life, and does what a test asks for on the way.
class Teller : public Component {
    COMPONENT(Teller, Component)

public:
    std::function<void()> onCreated, onStarted, onUpdate, onLateUpdate, onDestroyed;

    void Created() override { Tell("created", onCreated); }
    void Enabled() override { Tell("enabled", {}); }
    void Started() override { Tell("started", onStarted); }
    // Writes nothing to told itself, so a list compared after a frame has no line for it unless
    // the test's callback adds one.
    void Update() override {
        if (onUpdate) onUpdate();
    }
    void LateUpdate() override {
        if (onLateUpdate) onLateUpdate();
    }
    void Disabled() override { Tell("disabled", {}); }
    void Destroyed() override { Tell("destroyed", onDestroyed); }

private:
    // Writes first and then runs the callback, so whatever the callback sets off stands after the
    // hook's own line, as in "ending destroyed", "saved enabled".
    void Tell(const char* what, const std::function<void()>& then) {
        told.push_back(object->name + " " + what);
        if (then) then();
    }
};
REGISTER(Teller)

class SceneTest : public testing::Test {
protected:
    SceneTest() { told.clear(); }
    Teller& AddTeller(const char* name) { return world.root.AddChild(name).Add<Teller>(); }
    void Frame(double seconds = 1 / 60.) { world.Frame(seconds); }

    // Ends after the test body, when the locals of the test are already gone, so a callback left
    // in onDestroyed must not need them.
    World world;
};

TEST_F(SceneTest, HooksComeInOrderAndOnce) {
    // Built outside the world, so no hook runs until AddChild. Then both are created before either
    // is enabled, the parent first.
    auto tree = std::make_unique<SceneObject>("a");
    tree->Add<Teller>();
    tree->AddChild("b").Add<Teller>();
    SceneObject& a = world.root.AddChild(std::move(tree));
    EXPECT_THAT(told, ElementsAre("a created", "b created", "a enabled", "b enabled"));
    told.clear();
    Frame();
    EXPECT_THAT(told, ElementsAre("a started", "b started"));
    told.clear();
    a.SetActive(false);
    a.SetActive(true);
    Frame();
    EXPECT_THAT(told, ElementsAre("a disabled", "b disabled", "a enabled", "b enabled"));
    told.clear();
    // Just a mark: told stays empty until the frame, in which the whole tree is disabled before
    // the first of it is destroyed.
    a.Destroy();
    EXPECT_TRUE(told.empty());
    Frame();
    EXPECT_THAT(told, ElementsAre("a disabled", "b disabled", "a destroyed", "b destroyed"));
}

TEST_F(SceneTest, AnObjectNeverActiveIsNeverCreatedNorDestroyed) {
    SceneObject& object = world.root.AddChild("a");
    object.SetActive(false);
    object.Add<Teller>();
    object.DestroyNow();
    EXPECT_TRUE(told.empty());
}

TEST_F(SceneTest, WhatIsDestroyedReadsAsNone) {
    SceneObject& parent = world.root.AddChild("parent");
    Ref<SceneObject> first = &parent.AddChild("first"), second = &parent.AddChild("second");
    Ref<Teller> teller = &first->Add<Teller>();
    first->Destroy();
    EXPECT_TRUE(teller) << "it lives to the end of the frame's work";
    EXPECT_EQ(parent.ChildCount(), 1) << "but no longer counts as a child";
    // The second moves up to index 0 as soon as the first is marked, not when it is removed.
    EXPECT_EQ(second->SiblingIndex(), 0);
    Frame();
    EXPECT_FALSE(first);
    EXPECT_FALSE(teller);
    second->DestroyNow();
    EXPECT_FALSE(second);
    EXPECT_EQ(parent.AddChild("third").SiblingIndex(), 0);
}

// The frame's steps, each told by something that takes part in it.
TEST_F(SceneTest, AFrameHasItsOrder) {
    Teller& teller = AddTeller("a");
    Frame();
    // The frame before took "a started" out of the way, so the list below holds one frame and
    // nothing else.
    told.clear();
    // The inner lambda copies the pointer, because it runs long after say has returned; the
    // literals it points to stay valid.
    auto say = [](const char* what) { return [what] { told.push_back(what); }; };
    world.readActions.Add(say("actions"));
    world.sendUiEvents.Add(say("ui events"));
    world.animate.Add(say("animations"));
    world.beforeDraw.Add(say("before drawing"));
    teller.onUpdate = say("update");
    teller.onLateUpdate = [&] {
        told.push_back("late update");
        AddTeller("new"); // must be ready before the end of the frame
        teller.onLateUpdate = {};
        world.root.FindActive("old")->Destroy();
    };
    world.root.AddChild("old");
    struct Steps {
        static Routine Run(SceneObject& late) {
            co_await NextFrame();
            told.push_back("routine");
            co_await EndOfFrame();
            told.push_back("end of frame");
            late.Destroy(); // which must not live through another frame
        }
    };
    Ref<SceneObject> late = &world.root.AddChild("late");
    // Runs at once to its first wait, still outside the frame, so "routine" is told in the frame
    // below, between the updates and the animations.
    teller.StartRoutine(Steps::Run(*late));
    Frame();
    EXPECT_FALSE(late);
    EXPECT_THAT(told, ElementsAre("actions", "ui events", "update", "routine", "animations", "late update",
                                  "new created", "new enabled", "new started", "before drawing", "end of frame"));
    EXPECT_FALSE(world.root.FindActive("old"));
}

TEST_F(SceneTest, ObjectsMayEndThemselvesAnywhere) {
    for (bool now : {false, true}) {
        // Both ways are called from inside the callback of the very component that ends, so its
        // memory has to last until that callback returns.
        auto end = [now](Component& component) { now ? component.object->DestroyNow() : component.object->Destroy(); };
        Teller& inUpdate = AddTeller("a");
        inUpdate.onUpdate = [&] { end(inUpdate); };
        Teller& inStart = AddTeller("b");
        inStart.onStarted = [&] { end(inStart); };
        Teller& inListener = AddTeller("c");
        Event<> event;
        event.Add(&inListener, [&] { end(inListener); });
        event();
        Frame();
        Frame();
        EXPECT_EQ(world.root.ChildCount(), 0);
    }
}

TEST(WorldTest, ItsEndIsHeardByAll) {
    told.clear();
    {
        World world;
        // No frame runs in this block: the object is still waiting when the world ends. Its last
        // hook then adds another one, which must also be disabled and destroyed before the world
        // is gone.
        Teller& marked = world.root.AddChild("a").Add<Teller>();
        marked.object->Destroy();
        marked.onDestroyed = [&world] { world.root.AddChild("b").Add<Teller>(); };
    }
    EXPECT_THAT(told, ElementsAre("a created", "a enabled", "a disabled", "a destroyed", "b created", "b enabled",
                                  "b disabled", "b destroyed"));
}

TEST_F(SceneTest, ObjectsMayMoveWhileTheyAreDestroyed) {
    SceneObject& home = world.root.AddChild("home");
    Teller& marked = AddTeller("marked");
    marked.object->Destroy();
    // A marked object can still be moved, but the new parent doesn't count it.
    marked.object->SetParent(&home);
    EXPECT_EQ(home.ChildCount(), 0);
    Frame();

    Teller& ending = AddTeller("ending");
    SceneObject& saved = ending.object->AddChild("saved");
    saved.Add<Teller>();
    // When this runs, the child has been disabled with its parent but not destroyed. Moving it out
    // enables it again, without a second "created".
    ending.onDestroyed = [&] { saved.SetParent(&home); };
    told.clear();
    ending.object->DestroyNow();
    EXPECT_THAT(told, ElementsAre("ending disabled", "saved disabled", "ending destroyed", "saved enabled"));
    Frame();
    EXPECT_EQ(home.ChildCount(), 1) << "what a hook takes out lives on";
}

// Reference parameters stay references inside a coroutine, so the counters, logs and handles
// passed in must live for as long as the routine can be resumed.
struct Coroutines {
    static Routine Count(int& count) {
        for (;;) {
            ++count;
            co_await NextFrame();
        }
    }
    // The owner's end doesn't cut the routine off in the middle: it goes on to its next wait and
    // is not resumed from there. The log is therefore "before after " for both values of now.
    static Routine EndOwner(Component& owner, bool now, std::string& log) {
        co_await NextFrame();
        log += "before ";
        now ? owner.object->DestroyNow() : owner.object->Destroy();
        log += "after "; // its memory must still be there
        owner.object->name = "gone";
        co_await NextFrame();
        log += "never";
    }
    static Routine Immediate(int& count) {
        ++count;
        co_return;
    }
    static Routine Nested(int& count) {
        // Awaiting a routine that ends without a wait goes straight on, so both additions happen
        // within the call that starts this one.
        co_await Immediate(count);
        co_await Immediate(count);
        co_await Seconds(0.025);
        ++count;
    }
    static Routine Restart(Component& owner, RoutineHandle& running, int& count) {
        running.Stop();
        running = owner.StartRoutine(Count(count));
        count += 10; // stopped from inside, it runs on to its next wait
        co_await NextFrame();
        count += 100;
    }
    static Routine Fail() {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    static Routine Catch(std::string& caught) {
        try {
            // What the inner routine throws a frame later comes out of this co_await, as if it
            // were a plain call.
            co_await Fail();
        } catch (const std::exception& error) {
            caught = error.what();
        }
    }
};

TEST_F(SceneTest, RoutinesEndWithTheirOwner) {
    int count = 0;
    Teller& teller = AddTeller("a");
    RoutineHandle handle = teller.StartRoutine(Coroutines::Count(count));
    EXPECT_EQ(count, 1) << "it runs at once up to its first wait";
    Frame();
    EXPECT_EQ(count, 2);
    teller.object->SetActive(false);
    EXPECT_TRUE(handle.Done());
    teller.object->SetActive(true);
    Frame();
    EXPECT_EQ(count, 2) << "and doesn't come back";

    for (bool now : {false, true}) {
        std::string log;
        Teller& ending = AddTeller("b");
        RoutineHandle last = ending.StartRoutine(Coroutines::EndOwner(ending, now, log));
        Frame();
        Frame();
        EXPECT_EQ(log, "before after ");
        EXPECT_TRUE(last.Done());
    }
}

// A popup's button may close it and then go on as if nothing had happened.
TEST_F(SceneTest, NothingLivesInWhatIsGone) {
    SceneObject& popup = world.root.AddChild("popup");
    SceneObject& panel = popup.AddChild("panel");
    Teller& button = panel.AddChild("button").Add<Teller>();
    int count = 0;
    button.onUpdate = [&] {
        told.clear();
        popup.DestroyNow();
        // The button's object is gone by now, so the routine doesn't even run to its first wait
        // and count stays 0.
        button.StartRoutine(Coroutines::Count(count));
        // What is made inside the gone panel tells nothing at all, while the guest, already alive
        // in the world, is disabled and destroyed for moving there.
        panel.AddChild("slot").Add<Teller>();
        AddTeller("guest").object->SetParent(&panel);
        button.object->SetParent(nullptr);
    };
    Frame();
    EXPECT_THAT(told, ElementsAre("button disabled", "button destroyed", "guest created", "guest enabled",
                                  "guest disabled", "guest destroyed"));
    Frame();
    EXPECT_EQ(count, 0);
    EXPECT_EQ(world.root.ChildCount(), 0);

    Teller& last = AddTeller("last");
    // Here the component is still in its last hook, so the routine gets its first step and count
    // becomes 1, but the frame that follows doesn't resume it.
    last.onDestroyed = [&] { last.StartRoutine(Coroutines::Count(count)); };
    last.DestroyNow();
    Frame();
    EXPECT_EQ(count, 1) << "it doesn't outlive its component";
}

TEST_F(SceneTest, RoutinesNestStopAndFail) {
    Teller& teller = AddTeller("a");
    int count = 0;
    EXPECT_TRUE(teller.StartRoutine(Coroutines::Immediate(count)).Done()) << "it may end inside the starting call";
    RoutineHandle nested = teller.StartRoutine(Coroutines::Nested(count));
    EXPECT_EQ(count, 3);
    Frame();
    EXPECT_EQ(count, 3);
    Frame(); // 0.025 seconds are two frames
    EXPECT_EQ(count, 4);
    EXPECT_TRUE(nested.Done());

    count = 0;
    RoutineHandle running;
    running = teller.StartRoutine(Coroutines::Count(count));
    // The first counter made count 1. Restart stops it, starts another (2) and adds 10 (12). In
    // the frame the new counter adds 1 and Restart 100, which makes 113; had the first one gone
    // on, it would be 114.
    teller.StartRoutine(Coroutines::Restart(teller, running, count));
    Frame();
    EXPECT_EQ(count, 113);

    std::string caught;
    teller.StartRoutine(Coroutines::Catch(caught));
    Frame();
    EXPECT_EQ(caught, "broken");
}

// Each hook in turn, once and for good: the neighbour never misses a frame.
TEST_F(SceneTest, AFaultEndsOnlyWhatThrew) {
    HeardLog log;
    auto fail = [] { throw std::runtime_error("broken"); };
    Teller& neighbour = AddTeller("neighbour");
    int frames = 0, tries = 0;
    neighbour.onUpdate = [&] { ++frames; };

    std::unique_ptr<SceneObject> tree = std::make_unique<SceneObject>("a");
    tree->Add<Teller>().onCreated = fail;
    Teller& unborn = *world.root.AddChild(std::move(tree)).Get<Teller>();
    Teller& unstarted = AddTeller("b");
    unstarted.onStarted = fail;
    Teller& broken = AddTeller("c");
    // Counts before it throws. Three failing updates in a row switch the component off, so ten
    // frames give three tries.
    broken.onUpdate = [&] { ++tries, fail(); };
    broken.onDestroyed = fail;
    for (int i = 0; i < 10; ++i) Frame();
    EXPECT_FALSE(unborn.Working() || unstarted.Working() || broken.Working());
    EXPECT_EQ(tries, 3) << "it could have been well again";
    EXPECT_EQ(log.errors[0], "Teller on a failed: broken");
    Teller& moody = AddTeller("d");
    // tries is 3 at this point, so the first update passes with 4, the next fails with 5, and so
    // on. No two failures follow each other, and the component keeps working.
    moody.onUpdate = [&] { ++tries % 2 ? fail() : void(); };
    for (int i = 0; i < 10; ++i) Frame();
    EXPECT_TRUE(moody.Working()) << "now and then isn't again and again";
    // The broken one has stopped working, but its Destroyed hook still runs in the next frame, and
    // its fault is the last in the list below.
    for (Teller* each : {&unborn, &unstarted, &broken, &moody}) each->object->Destroy();

    log.errors.clear();
    neighbour.StartRoutine(Coroutines::Fail());
    Event<> event;
    event.Add(&neighbour, fail);
    event.Add(&neighbour, [&] { frames += 100; });
    event();
    Frame();
    // Twenty frames so far, 100 from the listener behind the one that threw, and the last frame.
    EXPECT_EQ(frames, 121);
    EXPECT_EQ(world.root.ChildCount(), 1);
    EXPECT_THAT(log.errors,
                ElementsAre("A listener of Teller on neighbour failed: broken",
                            "A routine of Teller on neighbour failed: broken", "Teller on c failed: broken"));
}

struct Asking {
    // Takes the answers by value: copies share one result, so the routine hears what is given
    // through another copy. The first must succeed, as it is read unchecked; the second may fail.
    static Routine Add(Answer<int> a, Answer<int> b, std::string& log) {
        auto first = co_await a;
        auto second = co_await b;
        log += fmt::format("{} {} ", *first, second ? "" : second.Error());
    }
};

TEST_F(SceneTest, AnswersCanBeAwaited) {
    Teller& teller = AddTeller("a");
    Answer<int> number, none, never;
    std::string log;
    teller.StartRoutine(Asking::Add(number, none, log));
    teller.StartRoutine(Asking::Add(number, never, log));
    number.Then(&teller, [&](auto& answer) { log += fmt::format("then{} ", *answer); });
    Ref<Teller> gone = &AddTeller("b");
    // The owner is destroyed before the number arrives, so this must not be called.
    number.Then(gone, [&](auto&) { log += "never"; });
    Answer<std::string> text = number.Read([](int n) { return std::to_string(n); });
    // A reader that throws turns the answer it was to make into a failed one, with the exception's
    // message as the error.
    Answer<int> wrong = text.Read([](auto&) -> int { throw std::runtime_error("no number"); });
    gone->DestroyNow();

    // The thread gets copies and is joined before the checks, so that Done is still false has
    // nothing to do with timing: results are handed over on the main thread. The second Give comes
    // too late and changes nothing.
    std::thread([=] {
        none.Fail("nobody there");
        number.Give(1);
        number.Give(2);
    }).join();
    EXPECT_FALSE(number.Done()) << "not before a later frame";
    // Several rounds, so that what hangs on an answer, such as the routine and the two chained
    // Reads, can follow it.
    for (int i = 0; i < 4; ++i) {
        RunMainThreadWork();
        Frame();
    }
    EXPECT_EQ(log, "then1 1 nobody there ");
    number.Then(&teller, [&](auto&) { log += "late"; });
    RunMainThreadWork();
    EXPECT_EQ(log, "then1 1 nobody there late");
    EXPECT_EQ(*text, "1");
    EXPECT_EQ(wrong.Error(), "no number");
}

TEST_F(SceneTest, EventsRunOverASnapshot) {
    Event<int> event;
    Teller& owner = AddTeller("a");
    std::string log;
    // The first call goes through both listeners, though this one removes them, and not yet
    // through the one it adds. The second call finds that one alone, hence "late2".
    event.Add(&owner, [&](int n) {
        log += fmt::format("first{} ", n);
        event.Remove(&owner);
        event.Add([&](int m) { log += fmt::format("late{} ", m); });
    });
    event.Add(&owner, [&](int n) { log += fmt::format("second{} ", n); });
    event(1);
    event(2);
    EXPECT_EQ(log, "first1 second1 late2 ");

    // An event that lives long doesn't collect all who ever listened.
    auto held = std::make_shared<int>();
    // Each listener holds another copy of held. If those of dead owners stayed, the count would
    // reach 101; a limit of 10 lets the event clear them a little late.
    for (int i = 0; i < 100; ++i) {
        Teller& listener = AddTeller("b");
        event.Add(&listener, [held](int) {});
        listener.object->DestroyNow();
    }
    EXPECT_LT(held.use_count(), 10);
}

TEST_F(SceneTest, PlacesFollowAnchorsAndSurviveNewParents) {
    SceneObject& panel = world.root.AddChild("panel");
    panel.size = {200, 100};
    panel.position = {10, 20};
    panel.scale = {0.01f, 0.01f};
    SceneObject& corner = panel.AddChild("corner");
    corner.anchorMin = corner.anchorMax = {1, 1};
    // The corner is half the panel's size from its middle, (100, 50), which the scale makes (1,
    // 0.5), added to (10, 20).
    EXPECT_EQ(corner.WorldPosition(), (Vec2{11, 20.5f}));
    SceneObject& filling = panel.AddChild("filling");
    filling.anchorMin = {0, 0};
    filling.anchorMax = {1, 1};
    filling.size = {-20, -20};
    // The anchors span the whole panel and size is added to that: 200 - 20 and 100 - 20.
    EXPECT_EQ(filling.RectSize(), (Vec2{180, 80}));

    SceneObject& turned = world.root.AddChild("turned");
    turned.turn = 90;
    turned.scale = {2, 2};
    Vec2 before = corner.WorldPosition();
    // To stay where it is, the object must undo its new parent: it turns by -90, and its scale
    // becomes 0.01 / 2.
    corner.SetParent(&turned, SceneObject::Keep::World);
    EXPECT_NEAR((corner.WorldPosition() - before).Length(), 0, 1e-4);
    EXPECT_NEAR(corner.turn, -90, 1e-3);
    EXPECT_NEAR(corner.scale.x, 0.005, 1e-6);
}

} // namespace
