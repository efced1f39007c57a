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
    EXPECT_EQ(Log(), "press -press -tap ") << "too long for a tap";
    Press({});
    Press({50, 0}, 1);
    EXPECT_EQ(Log(), "press second ");
    LetGo({}, 0);
    EXPECT_EQ(Log(), "") << "a finger still presses";
    LetGo({50, 0}, 1);
    EXPECT_EQ(Log(), "-press -second tap ");
    Input::AddWheel({}, -2);
    Input::Add(Input::Key{"Escape", true});
    Frame();
    EXPECT_EQ(Log(), "cancel wheel-240 ");
}

TEST_F(InputTest, SetsStandSideBySide) {
    std::string otherLog;
    Controls controls(log), other(otherLog);
    Press({});
    other.Disable();
    EXPECT_EQ(otherLog, "press -press -tap ");
    other.Enable();
    LetGo({});
    EXPECT_EQ(otherLog, "press -press -tap ") << "it hasn't seen this finger come down";
    EXPECT_EQ(Log(), "press -press tap ");

    // One may go while it is being told.
    auto third = std::make_unique<Controls>(otherLog);
    third->press.performed.Add([&](Vec2) { third.reset(); });
    Tap({});
    EXPECT_EQ(Log(), "press -press tap ");
}

} // namespace
