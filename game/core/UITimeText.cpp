#include "game/core/UITimeText.h"

REGISTER(UITimeTextBase)
REGISTER(UITimeText_LeftSeconds)
REGISTER(UITimeText_LeftSeconds_UTC)
REGISTER(UITimeText_PauseTimer)

void UITimeTextBase::Init(Object* owner, OnUpdate update, OnEnd end, float interval) {
    Stop();
    if (object->ActiveInTree()) StartRoutine(Tick(run, owner, std::move(update), std::move(end), interval));
}

Routine UITimeTextBase::Tick(int itsRun, Ref<Object> owner, OnUpdate update, OnEnd end, float interval) {
    while (GetLeftSeconds() > 0) {
        if (update) update(GetLeftSeconds());
        co_await Seconds(interval);
        if (itsRun != run || !owner) co_return;
    }
    if (update) update(0);
    if (end && itsRun == run && owner) end();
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
