/*
 * Checks that a follower catches a target that moves meanwhile, and that it reports the end once,
 * even if the target is destroyed first.
 */
#include "game/ui/FollowTarget.h"
#include "tests/game/core/GameTest.h"

using FollowTargetTest = GameTest;

TEST_F(FollowTargetTest, ReachesWhatMovesAndTellsOnce) {
    SceneObject &cat = world->root.AddChild("Cat"), &mouse = world->root.AddChild("Mouse");
    mouse.position = {3, 0};
    int reached = 0;
    cat.Add<FollowTarget>().Play(mouse, 2, {&cat, [&] { ++reached; }});
    Frames(1);
    EXPECT_NEAR(cat.position.x, 2, 0.1);
    mouse.position = {2, 1};
    Frames(1);
    EXPECT_EQ(reached, 1);
    mouse.position = {9, 9};
    // At speed 0 the cat never arrives, so only the loss of the mouse can raise the count to 2.
    cat.Get<FollowTarget>()->Play(mouse, 0, {&cat, [&] { ++reached; }});
    Frames(1);
    EXPECT_EQ(reached, 1);
    mouse.DestroyNow();
    Frames(1);
    EXPECT_EQ(reached, 2) << "nobody waits for what has gone";
}
