#include "engine/input/InputActions.h"

#include "engine/scene/Time.h"

// Listeners may end the set that the action belongs to, so nothing here touches it after telling them.

void InputAction::Begin(Vec2 where) {
    inProgress = true;
    at = where;
    since = Time::realNow;
    if (kind != Kind::Tap) performed(where);
}

void InputAction::End(Vec2 where) {
    if (!std::exchange(inProgress, false)) return;
    bool tapped = kind == Kind::Tap && Time::realNow - since <= tapTime;
    (tapped ? performed : canceled)(where);
}

void InputAction::Hear(const Input::Touch& touch) {
    using Phase = Input::Touch::Phase;
    if (kind == Kind::Wheel || kind == Kind::Key || (kind == Kind::SecondPress && touch.finger != 1)) return;
    at = touch.at;
    if (touch.phase == Phase::Down && fingers++ == 0) return Begin(touch.at);
    if (touch.phase == Phase::Cancel) since = -1; // no tap
    // The finger may have come down before the set was enabled.
    if ((touch.phase == Phase::Up || touch.phase == Phase::Cancel) && fingers > 0 && --fingers == 0) End(touch.at);
}

void InputAction::Hear(const Input::Wheel& wheel) {
    if (kind == Kind::Wheel) performed({0, wheel.notches * 120});
}

void InputAction::Hear(const Input::Key& pressed) {
    if (kind != Kind::Key || pressed.name != key || pressed.down == inProgress) return;
    pressed.down ? Begin({}) : End({});
}

void InputActions::Enable() {
    for (InputAction& action : actions)
        if (std::ranges::find(enabled, &action) == enabled.end()) enabled.push_back(&action);
}

void InputActions::Disable() {
    for (InputAction& action : actions) {
        std::ranges::replace(enabled, &action, nullptr);
        action.fingers = 0;
        action.since = -1; // no tap
    }
    for (InputAction& action : actions) action.End(action.at);
}

template <class News>
void InputActions::Tell(const News& news) {
    for (size_t i = 0, count = enabled.size(); i < count; ++i)
        if (enabled[i]) enabled[i]->Hear(news);
}

void InputActions::Send() {
    std::erase(enabled, nullptr);
    for (auto& touch : Input::New().touches) {
        if (touch.finger == 0) Input::pointer = touch.at; // in a long frame it has gone further since
        Tell(touch);
    }
    for (auto& key : Input::New().keys) Tell(key);
    for (auto& wheel : Input::New().wheel) Tell(wheel);
}
