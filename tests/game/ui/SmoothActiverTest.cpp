/*
 * Checks how a SmoothActiver fades the alpha of an object's CanvasGroup, how it weighs requests
 * from several callers, and which event icons count as active after saving and loading. The tests
 * act on one object, Mark, and let time pass with Frames between a request and the look at its
 * alpha.
 */
#include "engine/ui/Groups.h"
#include "game/core/SaveDataManager.h"
#include "game/ui/EventIconActiveStore.h"
#include "game/ui/SmoothActiver.h"
#include "tests/game/core/GameTest.h"

namespace {

class SmoothActiverTest : public GameTest {
protected:
    SceneObject& object = world->root.AddChild("Mark");
    float Alpha() { return object.Get<CanvasGroup>()->alpha; }
};

TEST_F(SmoothActiverTest, FadesInAQuarterOfASecondAndSleeps) {
    auto& activer = object.Add<SmoothActiver>();
    activer.SetSmoothActive(false);
    Frames(0.125);
    EXPECT_NEAR(Alpha(), 0.5, 0.05);
    Frames(0.2);
    EXPECT_EQ(Alpha(), 0);
    EXPECT_FALSE(activer.IsEnabled());
    activer.SetActiveAlpha(0.5);
    activer.SetSmoothActive(true);
    Frames(0.3);
    EXPECT_EQ(Alpha(), 0.5);
    activer.SetForcedActive(false);
    EXPECT_EQ(Alpha(), 0);
    activer.SetForcedActive(true);
    EXPECT_EQ(Alpha(), 1);
}

TEST_F(SmoothActiverTest, CountsWhoWantsIt) {
    auto& activer = object.Add<SmoothActiver>();
    // The last request is for off, yet two requests for on came before it, so in count mode it
    // stays active. Without that mode the last call alone decides.
    for (bool active : {false, true, true, false}) activer.SetSmoothActive(active);
    EXPECT_TRUE(activer.IsActive());
    activer.isActiveCountMode = false;
    activer.SetSmoothActive(true);
    activer.SetSmoothActive(false);
    EXPECT_FALSE(activer.IsActive());

    auto& timer = world->root.AddChild("Timer").Add<BlockUI>();
    EXPECT_EQ(timer.object->Get<CanvasGroup>()->alpha, 0);
    timer.Off();
    timer.On();
    // It starts hidden and Off lowers it further, so the first On just makes up for that and the
    // second one shows it.
    EXPECT_FALSE(timer.IsActive());
    timer.On();
    EXPECT_TRUE(timer.IsActive());
}

TEST_F(SmoothActiverTest, EventIconsAreOnUntilSwitchedOff) {
    auto& icons = EventIconActiveStore::Instance();
    icons.Load();
    icons.SetActive("Weekend", false);
    icons.Save();
    EXPECT_EQ(SaveDataManager::Instance().GetString("Main_InGameEventIconActive"), R"({"Weekend":false})");
    icons.SetActive("Weekend", true);
    // Loading drops the true that was never saved, so the stored false returns.
    icons.Load();
    EXPECT_FALSE(icons.IsActive("Weekend"));
    EXPECT_TRUE(icons.IsActive("Pass"));
}

} // namespace
