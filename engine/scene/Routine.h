#pragma once

#include "engine/scene/Ref.h"

#include <concepts>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class Component;

// What a routine waits for. It goes on in the first frame in which that has come true, the next one at the earliest.
class Wait {
public:
    enum class Kind { Frame, EndOfFrame, Seconds, RealSeconds, Until };
    Wait(Kind kind, double seconds, std::function<bool()> condition = {})
        : kind(kind), seconds(seconds), condition(std::move(condition)) {}

    Kind kind;
    double seconds;
    std::function<bool()> condition;
};

inline Wait NextFrame() { return {Wait::Kind::Frame, 0}; }
// After drawing; those who wait go on in the order in which they began to.
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0}; }
inline Wait Seconds(double seconds) { return {Wait::Kind::Seconds, seconds}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::RealSeconds, seconds}; }
// A condition that holds more than plain values needs a name first: GCC 12 destroys what a nameless one holds twice.
//
//   auto landed = [flight] { return flight->completed; };
//   co_await Until(landed);
template <class Condition>
Wait Until(Condition&& condition) {
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_copyable_v<Condition>,
                  "give this condition a name before you wait for it");
    return {Wait::Kind::Until, 0, std::forward<Condition>(condition)};
}

// Things that end and can be awaited: tweens, played clips, started routines, answers from outside. A plain struct that
// one is asked for with needs a name first too, or a constructor.
template <class T>
concept Endable = requires(const T& t) {
    { t.Done() } -> std::convertible_to<bool>;
};

struct RunningRoutine;

// Anything that takes time: a function that waits with `co_await`. Nothing happens until a component starts it or
// another routine awaits it; then it runs at once up to its first wait. What it throws reaches the routine that awaits
// it; without one it ends there.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    explicit Routine(Handle handle) : handle(handle) {}
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }

    struct ForWait {
        ForWait(Wait wait, RunningRoutine* running, bool ready)
            : wait(std::move(wait)), running(running), ready(ready) {}
        bool await_ready() const { return ready; }
        void await_suspend(std::coroutine_handle<> waiting);
        void await_resume() const {}

        Wait wait;
        RunningRoutine* running;
        bool ready;
    };

    // Gives back what it waited for: an answer is looked into then.
    template <class T>
    struct ForThing : ForWait {
        ForThing(ForWait wait, T thing) : ForWait(std::move(wait)), thing(std::move(thing)) {}
        T await_resume() { return std::move(thing); }

        T thing;
    };

    struct ForRoutine {
        ForRoutine(Routine routine, RunningRoutine* running)
            : inner(std::exchange(routine.handle, {})), running(running) {}
        ForRoutine(const ForRoutine&) = delete;
        ~ForRoutine() {
            if (inner) inner.destroy();
        }
        bool await_ready() const { return !inner; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<> waiting);
        void await_resume() const;

        Handle inner;
        RunningRoutine* running;
    };

    struct AtEnd {
        bool await_ready() const noexcept { return false; }
        std::coroutine_handle<> await_suspend(Handle ended) const noexcept;
        void await_resume() const noexcept {}
    };

    struct promise_type {
        Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        AtEnd final_suspend() const noexcept { return {}; }
        void return_void() const {}
        void unhandled_exception() { error = std::current_exception(); }

        ForWait await_transform(Wait wait) { return {std::move(wait), running, false}; }
        ForRoutine await_transform(Routine inner) { return {std::move(inner), running}; }
        template <Endable T>
        ForThing<T> await_transform(T thing) {
            return {{Wait(Wait::Kind::Until, 0, [thing] { return thing.Done(); }), running, thing.Done()}, thing};
        }

        RunningRoutine* running = nullptr;
        std::coroutine_handle<> outer; // who awaits this one
        std::exception_ptr error;
    };

private:
    friend class Routines;
    Handle handle;
};

// Awaits a routine and outlives what it throws.
Routine Contain(std::string who, Routine routine);

// A routine that a component has started.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RunningRoutine> running) : running(std::move(running)) {}

    // Ended by itself, stopped, or gone with its component.
    bool Done() const;
    // Also from inside itself: it then still runs up to its next wait.
    void Stop();

private:
    std::shared_ptr<RunningRoutine> running;
};

// Runs the routines of all components.
class Routines {
public:
    RoutineHandle Start(Component& owner, Routine routine);

    void Run();
    void RunEndOfFrame();
    ~Routines();

private:
    void Resume(const std::shared_ptr<RunningRoutine>& running, std::coroutine_handle<> at);

    std::vector<std::shared_ptr<RunningRoutine>> all;
};
