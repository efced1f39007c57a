/*
 * Runs coroutines across frames. `Start` resumes a routine at once; each wait it reaches is stored
 * in its `RunningRoutine` with the innermost handle, and `Run` or `RunEndOfFrame` later resumes
 * that handle directly. An awaited routine shares the `RunningRoutine` of the one that awaits it
 * and hands control back when it ends. `ended` marks what has finished or been stopped, and `Run`
 * sweeps it out after its loop.
 */
#include "engine/scene/Routine.h"

#include "engine/scene/Component.h"
#include "engine/scene/Time.h"

struct RunningRoutine {
    explicit RunningRoutine(Routine routine) : routine(std::move(routine)) {}

    Routine routine;
    std::coroutine_handle<> waiting; // the innermost one
    Wait wait{Wait::Kind::Frame, 0};
    uint64_t frame = 0, order = 0; // when the wait began
    Component* owner = nullptr;
    bool resumed = false; // its code is on the call stack
    bool ended = false;

    bool Ready() const {
        constexpr double tolerance = 1e-6; // sums of frame times
        // A wait that began in this frame isn't looked at yet, so a condition that holds already
        // still costs one frame.
        if (frame == Time::frame) return false;
        switch (wait.kind) {
            case Wait::Kind::Frame:
                return true;
            case Wait::Kind::EndOfFrame:
                return false;
            case Wait::Kind::Seconds:
                return Time::now >= wait.seconds - tolerance;
            case Wait::Kind::RealSeconds:
                return Time::realNow >= wait.seconds - tolerance;
            case Wait::Kind::Until:
                return wait.condition();
        }
        return true;
    }

    // Emptying `routine` first means that a second call, even from a destructor in the dying
    // frame, finds nothing left to destroy.
    void End() {
        ended = true;
        owner = nullptr;
        // A frame on the call stack can't go yet; the scheduler lets go of it when it comes back.
        if (resumed) return;
        Routine gone = std::move(routine);
        wait.condition = nullptr; // with what it holds
    }
};

void Routine::ForWait::await_suspend(std::coroutine_handle<> waiting) {
    static uint64_t count = 0;
    running->waiting = waiting;
    running->frame = Time::frame;
    running->order = ++count;
    // A span becomes a point in time: two seconds awaited at 10 are over at 12.
    if (wait.kind == Wait::Kind::Seconds) wait.seconds += Time::now;
    if (wait.kind == Wait::Kind::RealSeconds) wait.seconds += Time::realNow;
    running->wait = std::move(wait);
}

std::coroutine_handle<> Routine::ForRoutine::await_suspend(std::coroutine_handle<> waiting) {
    auto& promise = inner.promise();
    // The inner routine's own waits register with the same `RunningRoutine`, so the scheduler
    // resumes it without passing through the outer ones.
    promise.running = running;
    promise.outer = waiting;
    return inner;
}

void Routine::ForRoutine::await_resume() const {
    if (inner && inner.promise().error) std::rethrow_exception(inner.promise().error);
}

std::coroutine_handle<> Routine::AtEnd::await_suspend(Handle ended) const noexcept {
    auto& promise = ended.promise();
    // Only the outermost routine has no `outer`; its end is the end of the whole, and control
    // returns to `Resume`.
    if (promise.outer) return promise.outer;
    promise.running->ended = true;
    return std::noop_coroutine();
}

Routine Contain(std::string who, Routine routine) {
    try {
        co_await std::move(routine);
    } catch (...) {
        LogFault(who);
    }
}

bool RoutineHandle::Done() const { return !running || running->ended; }

void RoutineHandle::Stop() {
    if (running) running->End();
}

RoutineHandle Routines::Start(Component& owner, Routine routine) {
    auto running = std::make_shared<RunningRoutine>(std::move(routine));
    running->owner = &owner;
    // Sweeping only when the vector is full keeps ended ones from piling up without a search at
    // each start.
    if (owner.routines.size() == owner.routines.capacity())
        std::erase_if(owner.routines, [](const auto& old) { return old->ended; });
    owner.routines.push_back(running);
    // Must come before the first resume, since the promise passes this pointer to whatever the
    // routine awaits.
    running->routine.handle.promise().running = running.get();
    all.push_back(running);
    Resume(running, running->routine.handle);
    return RoutineHandle(running);
}

void Routines::Resume(const std::shared_ptr<RunningRoutine>& running, std::coroutine_handle<> at) {
    running->resumed = true;
    at.resume();
    running->resumed = false;
    if (!running->ended) return;
    // The error is copied out before `End` destroys the promise that holds it.
    if (std::exception_ptr error = running->routine.handle.promise().error)
        Contain([&] { return "A routine of " + Object::Describe(running->owner); },
                [&] { std::rethrow_exception(error); });
    running->End();
}

void Routines::Run() {
    // Those that start meanwhile have run already and wait for a later frame.
    for (size_t i = 0, count = all.size(); i < count; ++i) {
        // A copy, because a resumed routine may start others and make `all` move its elements.
        const auto running = all[i];
        if (running->ended) continue;
        bool isReady = false;
        auto who = [&] { return "What a routine waits for, of " + Object::Describe(running->owner); };
        if (!Contain(who, [&] { isReady = running->Ready(); })) running->End();
        if (isReady && !running->ended) Resume(running, running->waiting);
    }
    std::erase_if(all, [](const auto& running) { return running->ended; });
}

void Routines::RunEndOfFrame() {
    // Gathered first, so one that waits for the end of the frame again isn't resumed twice in this
    // call.
    std::vector<std::shared_ptr<RunningRoutine>> waiting;
    for (const auto& running : all)
        if (!running->ended && running->wait.kind == Wait::Kind::EndOfFrame) waiting.push_back(running);
    std::ranges::sort(waiting, {}, [](const auto& running) { return running->order; });
    for (const auto& running : waiting)
        if (!running->ended) Resume(running, running->waiting);
}

Routines::~Routines() {
    for (size_t i = 0; i < all.size(); ++i) all[i]->End();
}
