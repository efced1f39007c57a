#pragma once

#include "game/economy/Earn.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

class AnimationPlayer;
class UIChip;

// A day of a calendar: what it brings, and what remains when the player has had it.
class AttendanceRewardItem : public Component {
    COMPONENT(AttendanceRewardItem, Component)

public:
    enum class State { Later, Today, Taken };

    void Init(const Rewards& rewards);
    void SetState(State state) { looks->SetActive(int(state)); }
    // It arrives, can be looked at, and goes where it belongs.
    Routine Receive(Earned won);

    int day = 1;

private:
    void OnClick();
    Routine ShowContents();

    Ref<ObjectGroupActivate> looks; // one for each state
    Ref<UIRewardIcon> gift;
    Ref<AnimationPlayer> arrival;
    Ref<UIRewardRow> contents; // for a day that brings several things, above its box
    Ref<SceneObject> days;     // labels that name it
    Rewards reward;
    RoutineHandle showing;
};

// Seven gifts on the way to the player's door. The one of the day is his at once; the rest is to be looked at. Its
// layout has `Steps`: all that shows how far it is.
class UIPopupAttendance : public UIPopupBase {
    COMPONENT(UIPopupAttendance, UIPopupBase)

protected:
    void Initialization() override;
    virtual void Refresh();

    Ref<SceneObject> buttons;

private:
    void Started() override { StartRoutine(Serve()); }
    Routine Serve();

    Ref<SceneObject> scene;
    Ref<AnimationPlayer> ringing;
    Ref<UIChip> time;
    std::vector<AttendanceRewardItem*> items;
};
