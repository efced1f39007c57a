/*
 * Runs a countdown as a routine that asks the derived class for the seconds left, reports them and
 * waits for the interval. The settings are kept in a function that can start the routine again
 * when the component is enabled.
 */
#include "game/core/UITimeText.h"

REGISTER(UITimeTextBase)
REGISTER(UITimeText_LeftSeconds)
REGISTER(UITimeText_LeftSeconds_UTC)
REGISTER(UITimeText_PauseTimer)

void UITimeTextBase::Init(Object* owner, OnUpdate update, OnEnd end, float interval) {
    // Raises the run number before it is captured below, so an earlier routine finds itself
    // outdated and ends.
    Stop();
    begin = [=, this, its = run, owner = Ref(owner)] { return Tick(its, owner, update, end, interval); };
    if (Working()) StartRoutine(begin());
}

Routine UITimeTextBase::Tick(int itsRun, Ref<Object> owner, OnUpdate update, OnEnd end, float interval) {
    for (; itsRun == run && owner; co_await Seconds(interval)) {
        const double left = std::max(0., GetLeftSeconds());
        if (update) update(left);
        // The update may itself stop or restart the countdown or destroy the owner; then the end
        // must not be called.
        if (left > 0 || itsRun != run || !owner) continue;
        // Stopping comes before the call, so a new countdown that the end action starts isn't
        // cancelled.
        Stop();
        if (end) end();
    }
}

void UITimeText_LeftSeconds::Initialization(DateTime time, OnUpdate update, OnEnd end, float interval) {
    endTime = time;
    Init(this, std::move(update), std::move(end), interval);
}

// In UTC, since a local day may have an hour more or less.
double UITimeText_LeftSeconds::GetLeftSeconds() const {
    return (endTime.ToUtc() - TimeManager::Instance().GetUtcNow()).TotalSeconds();
}

double UITimeText_LeftSeconds_UTC::GetLeftSeconds() const {
    return (endTime - TimeManager::Instance().GetUtcNow()).TotalSeconds();
}

void UITimeText_PauseTimer::Initialization(Object* owner, const CountdownTimer& counted, OnUpdate update, OnEnd end,
                                           float interval) {
    timer = &counted;
    Init(owner, std::move(update), std::move(end), interval);
}
