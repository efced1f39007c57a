/*
 * Plays finger and wheel input into a small town scene and checks where its camera comes to rest.
 * The fixture builds the scene for each test; a test then queues touches in Input, lets frames run
 * so that they are taken up, and reads the controller's position and zoom or asks which world
 * point lies under a pixel. Input and the screen size are static, so what one test leaves there
 * reaches the next unless it is put back.
 */
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiEvents.h"
#include "game/town/CameraController.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "tests/game/core/GameTest.h"

namespace {

using Phase = Input::Touch::Phase;

// A land of grass with a border of 4 x 4 around its middle, and a wider one that opens later.
class CameraTest : public GameTest {
protected:
    CameraTest() {
        Screen::SetSize({720, 1560});
        Layouts::Add("Look", R"(<object>
          <object><Camera/><CameraRig/></object>
          <object name="Borders">
            <object><BoundaryInfo points="-2 -2, 2 -2, 2 2, -2 2"/></object>
            <object><BoundaryInfo receiveQuestID="Q_001_02" points="-6 -6, 6 -6, 6 6, -6 6"/></object>
          </object>
          <object name="Eye"><VirtualCamera style="TownView"/><Glide/><CameraController eye="." glide="." borders="Borders"/></object>
        </object>)");
        Layouts::Create("Look");
        Frames(0.1);
    }
    // Some tests end with fingers still down, and these would go on pressing in the next one.
    ~CameraTest() override { Input::Reset(); }

    void Touch(Phase phase, int finger, Vec2 at) { Input::Add(Input::Touch{phase, finger, at}); }
    // What lies there must stay there.
    static Vec2 Under(Vec2 screen) { return Camera::Main()->ToWorld(screen); }

    UiEvents events{*world};
    CameraController& eye() { return *CameraController::Instance(); }
};

void ExpectNear(Vec2 a, Vec2 b, float by = 0.01f) { EXPECT_LT((a - b).Length(), by) << a.x << " " << a.y; }

TEST_F(CameraTest, WhatLiesUnderTheFingersStaysThere) {
    const Vec2 first{300, 700}, second{500, 900}, aside{40, -30};
    const Vec2 held = Under(first);
    Touch(Phase::Down, 0, first);
    Frames(1 / 60.);
    ExpectNear(Under(first), held); // a press alone moves nothing
    EXPECT_FALSE(eye().IsPulled());
    Touch(Phase::Move, 0, first + aside);
    Frames(1 / 60.);
    ExpectNear(Under(first + aside), held);
    EXPECT_TRUE(eye().IsPulled());

    const Vec2 alsoHeld = Under(second);
    Touch(Phase::Down, 1, second);
    Frames(1 / 60.);
    ExpectNear(Under(second), alsoHeld); // nor does the second finger, or one that leaves
    Touch(Phase::Move, 0, first - Vec2{20, 20});
    Touch(Phase::Move, 1, second + Vec2{20, 20});
    Frames(1 / 60.);
    // The gap between the fingers grows from about 280 to 339 pixels, which is 1.21 times as wide,
    // so the zoom has to pass 1.1.
    EXPECT_GT(eye().CurrentZoom(), 1.1f);
    ExpectNear(Under(first - Vec2{20, 20}), held, 0.3f); // the fingers have turned a little
    const Vec2 before = eye().Position();
    Touch(Phase::Up, 0, first - Vec2{20, 20});
    Frames(1 / 60.);
    ExpectNear(eye().Position(), before);
}

TEST_F(CameraTest, AtTheNearestTwoFingersStillMoveIt) {
    eye().Zoom(9, {});
    EXPECT_EQ(eye().CurrentZoom(), eye().maxZoomIn);
    Touch(Phase::Down, 0, {200, 800});
    Touch(Phase::Down, 1, {400, 800});
    Frames(1 / 60.);
    // Both move 50 pixels to the right and stay 200 apart, so this asks for no zoom. The land
    // follows the fingers, which takes the camera to the left.
    Touch(Phase::Move, 0, {250, 800});
    Touch(Phase::Move, 1, {450, 800});
    Frames(1 / 60.);
    EXPECT_LT(eye().Position().x, -0.2f);
}

TEST_F(CameraTest, LetGoWhileMovingItGlidesOnAndComesBackToTheBorder) {
    // Pulls 90 pixels to the left in six frames, waits for rest seconds with the finger down, lets
    // go and returns the camera's x just after.
    auto drag = [&](double rest) {
        Touch(Phase::Down, 0, {500, 800});
        for (int i = 1; i <= 6; ++i) {
            Touch(Phase::Move, 0, {500 - float(i) * 15, 800});
            Frames(1 / 60.);
        }
        Frames(rest);
        Touch(Phase::Up, 0, {410, 800});
        Frames(1 / 60.);
        return eye().Position().x;
    };
    // A finger that has rested has no speed left to hand on.
    const float still = drag(0.3);
    Frames(1);
    EXPECT_NEAR(eye().Position().x, still, 0.01);

    const float flung = drag(0);
    Frames(1);
    EXPECT_GT(eye().Position().x, flung + 0.2f);

    // Five pulls without a rest outrun the border at x = 2; the spare 0.1 shows that it gives way
    // before it draws the camera back.
    for (int i = 0; i < 5; ++i) drag(0);
    EXPECT_GT(eye().Position().x, 2.1f);
    Frames(2);
    EXPECT_NEAR(eye().Position().x, 2, 0.02);
}

TEST_F(CameraTest, NobodyWaitsForItWhereItIs) {
    auto looks = [&](Vec2 place) { return eye().StartRoutine(eye().LookAt(place, 1.5f)); };
    const RoutineHandle way = looks({1, 1});
    EXPECT_FALSE(way.Done());
    Frames(0.7);
    EXPECT_TRUE(way.Done());
    // No frame runs between start and check, so the routine must end within its first step.
    EXPECT_TRUE(looks({1, 1}).Done());
}

TEST_F(CameraTest, SignsInTheTownWantTapsAlone) {
    Layouts::Add("Signs", R"(<object><Canvas/><OutGameObjectUIRoot/>
      <object size="300 300"><TouchArea/><Button/></object>
    </object>)");
    int taps = 0;
    Layouts::Create("Signs").GetBelow<Button>()->click.Add([&] { ++taps; });
    Painter painter;
    const Vec2 middle = Screen::size / 2, aside{60, 0};
    auto touch = [&](Phase phase, Vec2 at) {
        Touch(phase, 0, at);
        world->Frame(1 / 60., &painter);
    };
    world->Frame(1 / 60., &painter);
    touch(Phase::Down, middle);
    touch(Phase::Up, middle);
    EXPECT_EQ(taps, 1);

    const Vec2 held = Under(middle);
    touch(Phase::Down, middle);
    touch(Phase::Move, middle + aside);
    ExpectNear(Under(middle + aside), held);
    touch(Phase::Up, middle + aside);
    // The press began on the button, but it became a pull, so letting go isn't a tap.
    EXPECT_EQ(taps, 1);

    Input::AddWheel(middle, 2);
    Frames(1);
    EXPECT_GT(eye().CurrentZoom(), 1.3f);
}

TEST_F(CameraTest, TheBorderGrowsWithTheStory) {
    QuestManager::Instance().JumpTo("Q_001_03");
    eye().Move({5, 0});
    // Being let go is what sends a camera outside its border back, so the narrow border would show
    // here as x = 2.
    Touch(Phase::Down, 0, {300, 700});
    Frames(0.2);
    Touch(Phase::Up, 0, {300, 700});
    Frames(1);
    EXPECT_NEAR(eye().Position().x, 5, 0.01);
}

TEST_F(CameraTest, NoWindowShowsTheEndOfTheLand) {
    const Rect land{{-16.5f, -24}, {16.5f, 24}};
    for (Vec2 window : {Vec2{720, 1560}, Vec2{1536, 2048}, Vec2{2560, 1080}, Vec2{3840, 1080}}) {
        Screen::SetSize(window);
        for (Vec2 corner : {Vec2{-99, -99}, Vec2{99, 99}}) {
            eye().Zoom(0.1f, {});
            eye().Move(corner);
            Frames(1 / 60.);
            // The view is an upright rectangle, so two opposite corners of the window stand for
            // all four.
            EXPECT_TRUE(land.Grown(0.01f).Contains(Under({}))) << window.x;
            EXPECT_TRUE(land.Grown(0.01f).Contains(Under(window))) << window.x;
        }
    }
    Screen::SetSize({720, 1560});
}

} // namespace
