/*
 * Turns a frame's touches, keys and wheel turns into actions that begin and end. Send walks the
 * news in order, and Tell passes each piece to the Hear for its type, where the action's kind
 * decides whether it counts. All sets share one list of enabled actions, which Disable only blanks
 * and Send tidies before it tells anything.
 */
#include "engine/input/InputActions.h"

#include "engine/scene/Time.h"

using Phase = Input::Touch::Phase;

static bool IsEnd(const Input::Touch& touch) { return touch.phase == Phase::Up || touch.phase == Phase::Cancel; }

// Listeners may end the set that the action belongs to, so nothing here touches it after telling them.

void InputAction::Begin(Vec2 where) {
    inProgress = true;
    at = where;
    since = Time::realNow;
    if (kind != Kind::Tap) performed(where);
}

void InputAction::End(Vec2 where) {
    // Cleared before any listener runs, so an End that comes again from inside one tells nobody
    // twice.
    if (!std::exchange(inProgress, false)) return;
    // Pressed at 10.0, a release at 10.3 performs the tap and one at 10.5 cancels it. A since of
    // -1 puts the span past tapTime.
    bool tapped = kind == Kind::Tap && Time::realNow - since <= tapTime;
    (tapped ? performed : canceled)(where);
}

void InputAction::Hear(const Input::Touch& touch) {
    const bool second = kind == Kind::SecondPress && touch.finger == 1;
    if (kind != Kind::Press && !second) return;
    at = touch.at;
    if (touch.phase == Phase::Down && !inProgress) return Begin(touch.at);
    if (IsEnd(touch) && (second || Input::Fingers().empty())) End(touch.at);
}

void InputAction::Hear(const Lead& lead) {
    if (kind != Kind::Point && kind != Kind::Tap) return;
    at = lead.at;
    if (lead.phase == Phase::Down) return Begin(lead.at);
    if (lead.phase == Phase::Cancel) since = -1; // no tap
    if (IsEnd(lead)) End(lead.at);
}

void InputAction::Hear(const Input::Wheel& wheel) {
    if (kind == Kind::Wheel) performed({0, wheel.notches * 120});
}

void InputAction::Hear(const Input::Key& pressed) {
    // Drops a repeated press while the key is held, and a release whose press it never heard.
    if (kind != Kind::Key || pressed.name != key || pressed.down == inProgress) return;
    pressed.down ? Begin({}) : End({});
}

void InputActions::Enable() {
    for (InputAction& action : actions)
        if (std::ranges::find(enabled, &action) == enabled.end()) enabled.push_back(&action);
}

void InputActions::Disable() {
    for (InputAction& action : actions) {
        // Blanked, not erased: a listener may call this while Tell walks the list by index.
        std::ranges::replace(enabled, &action, nullptr);
        action.since = -1; // no tap
    }
    for (InputAction& action : actions) action.End(action.at);
}

template <class News>
void InputActions::Tell(const News& news) {
    // The count is taken first, so what a listener enables meanwhile hears only the next piece of
    // news.
    for (size_t i = 0, count = enabled.size(); i < count; ++i)
        if (enabled[i]) enabled[i]->Hear(news);
}

void InputActions::Send() {
    std::erase(enabled, nullptr);
    // Each finds the fingers as they lay then: in a long frame they have gone further since.
    for (const Input::Touch& touch : Input::New().touches) {
        if (touch.phase == Phase::Down && Input::LeaderRests())
            Tell(InputAction::Lead{{Phase::Cancel, Input::leader, Input::pointer}}); // it gives way
        const bool leads = Input::Follow(touch);
        Tell(touch);
        if (leads) Tell(InputAction::Lead{touch});
    }
    for (auto& key : Input::New().keys) Tell(key);
    for (auto& wheel : Input::New().wheel) Tell(wheel);
}
