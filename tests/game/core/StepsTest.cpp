/*
 * Checks three ways of running steps in order: a queue with priorities, calls put off to the next
 * frame, and schedules played by name. Each step adds its letter to one string, so the string
 * shows the order in which they ran. Say adds it at once, Later only after a frame has passed.
 */
#include "game/core/NextFrameInvoker.h"
#include "game/core/PriorityStepQueue.h"
#include "game/core/SceneScheduler.h"
#include "tests/game/core/GameTest.h"

namespace {

struct Owner : Component {
    COMPONENT(Owner, Component)
};
REGISTER(Owner)

class StepsTest : public GameTest {
protected:
    auto Say(const std::string& what) {
        return [this, what] { said += what; };
    }
    // Takes what by value, since a coroutine keeps copies of its parameters while it waits; said
    // is a reference to the fixture's member, which outlives the wait.
    static Routine SayLater(std::string& said, std::string what) {
        co_await NextFrame();
        said += what;
    }
    auto Later(const std::string& what) {
        return [this, what] { return SayLater(said, what); };
    }

    std::string said;
    // Declared before the queue, which is built from it.
    Owner& owner = world->root.AddChild("owner").Add<Owner>();
    PriorityStepQueue queue{owner};
};

TEST_F(StepsTest, HigherPrioritiesComeFirstButNeverInterrupt) {
    // Starts at once and isn't interrupted. Then e goes first with 10, c and d follow with 5 in
    // order of arrival, then b with 0; f takes over b's 0 and so comes after it.
    queue.Enqueue(Later("a"), "");
    queue.Enqueue(Say("b"), "", 0);
    queue.Enqueue(Say("c"), "", 5);
    queue.Enqueue(Say("d"), "", 5);
    queue.Enqueue(Later("e"), "", 10);
    queue.Enqueue(Say("f"), ""); // like the last one in the queue
    Frames(1 / 60.);
    EXPECT_EQ(said, "a");
    Frames(1 / 60.);
    EXPECT_EQ(said, "aecdbf") << "actions take no time";
    EXPECT_TRUE(queue.IsIdle());
}

TEST_F(StepsTest, StepsMayAddSteps) {
    // The inner step waits until the running one has ended, or the text would be "ba".
    queue.Enqueue([&] { queue.Enqueue(Say("b"), ""), said += "a"; }, "");
    EXPECT_EQ(said, "ab");
    queue.Enqueue(Say("c"), "");
    EXPECT_EQ(said, "abc") << "a queue that ran dry at once starts again";
    queue.Enqueue(Later("d"), "");
    owner.object->DestroyNow();
    Frames(0.1);
    EXPECT_EQ(said, "abc");
}

TEST_F(StepsTest, TheInvokerWaitsForTheNextFrame) {
    auto& invoker = NextFrameInvoker::Make(*owner.object);
    world->readActions.Add(&invoker, [&] {
        // Without this the action would run in each frame and add its letters again.
        world->readActions.Clear();
        invoker.Invoke(Say("a"));
        invoker.Invoke(Say("b"));
    });
    Frames(1 / 60.);
    EXPECT_EQ(said, "");
    Frames(0.1);
    EXPECT_EQ(said, "ab");
}

TEST_F(StepsTest, SchedulesPlayTheLowestFirst) {
    auto& scheduler = *SceneScheduler::Instance();
    scheduler.Play("Town");
    scheduler.AddSceneSchedule("Town", Later("c"));
    scheduler.AddSceneSchedule("Town", Later("a"), 1);
    scheduler.AddSceneSchedule("Town", Later("b"), 1);
    scheduler.AddSceneSchedule("Board", Later("x"));
    scheduler.Play("Town");
    // Asked for while the town's steps are under way, the board gets no turn: x is missing below.
    scheduler.Play("Board");
    Frames(0.1);
    EXPECT_EQ(said, "abc");
    scheduler.Play("Board");
    // Ends what was begun before its frame comes, and the next Play doesn't bring x back.
    scheduler.Stop();
    scheduler.Play("Board");
    Frames(0.1);
    EXPECT_EQ(said, "abc");
}

} // namespace
