#pragma once

#include "engine/scene/Component.h"
#include "game/core/Timers.h"

#include <functional>

// Counts down beside a view: it says in each interval how many seconds are left, and when the time is up. What is
// hidden meanwhile, by a film or on another page, hears of it when it is shown again.
class UITimeTextBase : public Component {
    COMPONENT(UITimeTextBase, Component)

public:
    using OnUpdate = std::function<void(double secondsLeft)>;
    using OnEnd = std::function<void()>;

    void Stop() {
        run++;
        begin = {};
    }

protected:
    virtual double GetLeftSeconds() const = 0;
    // It falls silent once the owner of what it calls is gone.
    void Init(Object* owner, OnUpdate update, OnEnd end, float interval);

private:
    void Enabled() override {
        if (begin) StartRoutine(begin());
    }
    Routine Tick(int itsRun, Ref<Object> owner, OnUpdate update, OnEnd end, float interval);

    int run = 0;                    // the latest one; earlier ones fall silent
    std::function<Routine()> begin; // while it counts
};

// Until a moment.
class UITimeText_LeftSeconds : public UITimeTextBase {
    COMPONENT(UITimeText_LeftSeconds, UITimeTextBase)

public:
    void Initialization(DateTime endTime, OnUpdate update, OnEnd end = {}, float interval = 1);

protected:
    double GetLeftSeconds() const override;

    DateTime endTime;
};

// Until a moment of a table that has its times in UTC.
class UITimeText_LeftSeconds_UTC : public UITimeText_LeftSeconds {
    COMPONENT(UITimeText_LeftSeconds_UTC, UITimeText_LeftSeconds)

    double GetLeftSeconds() const override;
};

// Until a timer has run out. It stands still with it.
class UITimeText_PauseTimer : public UITimeTextBase {
    COMPONENT(UITimeText_PauseTimer, UITimeTextBase)

public:
    // The timer and the actions belong to the owner.
    void Initialization(Object* owner, const CountdownTimer& timer, OnUpdate update, OnEnd end = {},
                        float interval = 1);

private:
    double GetLeftSeconds() const override { return timer->GetLeft().TotalSeconds(); }

    const CountdownTimer* timer = nullptr;
};
