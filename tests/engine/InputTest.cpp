/*
 * Plays fingers, a key and the wheel to sets of input actions and reads back as text what they
 * report. Controls writes a word when an action is performed and the same word with a minus when
 * it is canceled, so one string shows both the events and their order. Log() empties that string,
 * so a check covers only what came since the last one.
 */
#include "engine/input/InputActions.h"
#include "tests/engine/UiFixture.h"

namespace {

struct Controls : InputActions {
    InputAction& press = Add(InputAction::Kind::Press);
    InputAction& second = Add(InputAction::Kind::SecondPress);
    InputAction& tap = Add(InputAction::Kind::Tap);
    InputAction& wheel = Add(InputAction::Kind::Wheel);
    InputAction& cancel = Add(InputAction::Kind::Key, "Escape");

    explicit Controls(std::string& log) {
        // The handlers hold on to the log by reference, so it must outlive the set.
        auto tell = [&log](InputAction& action, const std::string& name) {
            action.performed.Add([&log, name](Vec2) { log += name + " "; });
            action.canceled.Add([&log, name](Vec2) { log += "-" + name + " "; });
        };
        tell(press, "press");
        tell(second, "second");
        tell(tap, "tap");
        tell(cancel, "cancel");
        wheel.performed.Add([&log](Vec2 way) { log += fmt::format("wheel{} ", way.y); });
        Enable();
    }
};

class InputTest : public UiFixture {
protected:
    std::string Log() { return std::exchange(log, ""); }
    std::string log;
};

TEST_F(InputTest, ActionsHaveTheirPhases) {
    Controls controls(log);
    Tap({});
    EXPECT_EQ(Log(), "press -press tap ");
    Press({});
    Frame(20);
    LetGo({});
    EXPECT_EQ(Log(), "press -press tap ") << "a thumb rests a while";
    Press({});
    // The tap's limit lies between the 20 above and these 30. Its cancel is told when the finger
    // lifts, after that of the press.
    Frame(30);
    LetGo({});
    EXPECT_EQ(Log(), "press -press -tap ") << "too long for a tap";
    Press({});
    Press({50, 0}, 1);
    EXPECT_EQ(Log(), "press second ");
    // Press lasts until the last finger has gone, so finger 0 yields a tap but no "-press".
    LetGo({}, 0);
    EXPECT_EQ(Log(), "tap ") << "a finger still presses";
    LetGo({50, 0}, 1);
    EXPECT_EQ(Log(), "-press -second ");
    Input::AddWheel({}, -2);
    Input::Add(Input::Key{"Escape", true});
    Frame();
    // A wheel step counts 120: -2 becomes -240.
    EXPECT_EQ(Log(), "cancel wheel-240 ");
}

// As a thumb does that holds the phone.
TEST_F(InputTest, AFingerThatRestsGivesWay) {
    struct : InputActions {
        InputAction& point = Add(InputAction::Kind::Point);
        InputAction& tap = Add(InputAction::Kind::Tap);
    } controls;
    // Positions are played from the middle but arrive 360 further right; taking that off gives the
    // played numbers again.
    controls.point.performed.Add([&](Vec2 at) { log += fmt::format("down{} ", at.x - 360); });
    controls.point.canceled.Add([&](Vec2 at) { log += fmt::format("up{} ", at.x - 360); });
    controls.tap.performed.Add([&](Vec2) { log += "tap "; });
    controls.Enable();
    Press({-300, 0}, 0);
    MoveTo({-290, 0}, 0);
    Frame(20);
    EXPECT_EQ(Log(), "down-300 ");
    // Finger 0 moved only 10 and rested, so the new one takes over: up where the old one is now,
    // then down at 100.
    Press({100, 0}, 1);
    EXPECT_EQ(Log(), "up-290 down100 ");
    MoveTo({-280, 0}, 0);
    LetGo({100, 0}, 1);
    EXPECT_EQ(Log(), "up100 tap ");

    Press({100, 0}, 1);
    MoveTo({200, 0}, 1);
    Frame(20);
    Press({0, 0}, 2);
    MoveTo({10, 0}, 2);
    // Finger 1 has moved by 100 and keeps the lead against finger 2: 200 + 360 = 560.
    EXPECT_EQ(Input::Pointer().x, 560) << "one that carries something doesn't";
    LetGo({10, 0}, 2);
    LetGo({200, 0}, 1);
    EXPECT_EQ(Log(), "down100 up200 ");
    // Finger 0 is still down, but having given way it doesn't lead again.
    EXPECT_LT(Input::Leader(), 0);
}

TEST_F(InputTest, SetsStandSideBySide) {
    std::string otherLog;
    Controls controls(log), other(otherLog);
    Press({});
    // Disabling in mid-press cancels at once what is under way, without waiting for the finger.
    other.Disable();
    EXPECT_EQ(otherLog, "press -press -tap ");
    other.Enable();
    LetGo({});
    EXPECT_EQ(otherLog, "press -press -tap ") << "it hasn't seen this finger come down";
    EXPECT_EQ(Log(), "press -press tap ");

    // One may go while it is being told.
    auto third = std::make_unique<Controls>(otherLog);
    // Destroys the set, and this handler with it, during the call; the first set must still hear
    // the whole tap.
    third->press.performed.Add([&](Vec2) { third.reset(); });
    Tap({});
    EXPECT_EQ(Log(), "press -press tap ");
}

} // namespace
