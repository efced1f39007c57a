#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Event.h"

#include <deque>
#include <string>

// One thing that the player can do. It is performed, and canceled when it ends or comes to nothing.
class InputAction {
public:
    enum class Kind {
        Press,       // from the first finger down to the last one up
        SecondPress, // the second finger's
        Point,       // the leading finger's, see `Input::Leader`
        Tap,         // the leading finger down and up again within `tapTime`; a longer one is canceled
        Wheel,
        Key
    };
    static constexpr double tapTime = 0.4; // many thumbs rest a while

    InputAction(Kind kind, std::string key) : kind(kind), key(std::move(key)) {}

    // Where the finger is on the screen, or how far the wheel turned: 120 a notch.
    Event<Vec2> performed, canceled;

private:
    friend class InputActions;
    struct Lead : Input::Touch {}; // what the leading finger does
    void Hear(const Input::Touch& touch);
    void Hear(const Lead& lead);
    void Hear(const Input::Wheel& wheel);
    void Hear(const Input::Key& key);
    void Begin(Vec2 at);
    void End(Vec2 at);

    Kind kind;
    std::string key;
    double since = 0;
    bool inProgress = false;
    Vec2 at;
};

// A set of actions. Whoever needs input owns one, listens to its actions and enables it while active; all enabled sets
// hear the same input, whatever the UI makes of it. MainControls names the game's actions.
class InputActions {
public:
    InputActions() = default;
    InputActions(const InputActions&) = delete;
    ~InputActions() { Disable(); }

    void Enable();
    // Cancels what is in progress.
    void Disable();

    // Tells all enabled sets what this frame brought.
    static void Send();

protected:
    InputAction& Add(InputAction::Kind kind, std::string key = {}) {
        return actions.emplace_back(kind, std::move(key));
    }

private:
    template <class News>
    static void Tell(const News& news);

    std::deque<InputAction> actions;
    inline static std::vector<InputAction*> enabled; // none in the places of those disabled meanwhile
};
