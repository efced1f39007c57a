#pragma once

#include "game/economy/Earn.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

class UIChip;

// A place in the bed: a seed bag that shows what its day will bring, today's sprout, or a flower.
class UIAttendanceMissionRewardSlot : public Component {
    COMPONENT(UIAttendanceMissionRewardSlot, Component)

public:
    enum class State { Normal, Clear, Today };

    void SetInfo(const Rewards& its);
    void SetState(State state) { looks->SetActive(int(state)); }
    // The sprout, after so many of today's steps.
    void SetGrowth(int step, bool animated);
    const std::string& Flower() const { return flower; }
    Vec2 Place() const { return sprout->WorldCentre(); }
    void OnClick(); // tells about what it will bring

private:
    Ref<ObjectGroupActivate> looks; // one for each state
    Ref<UIRewardIcon> prize;
    Ref<SceneObject> sprout;
    std::string flower; // its picture
    Rewards rewards;
};

// The third step of a day: the flower is open, the goat has come to look, and nobody moves until the player does.
class UIOpenedFlower : public Component {
    COMPONENT(UIOpenedFlower, Component)

public:
    Routine Show(int day, Earned won);

private:
    void OnClick() { isTapped = true; }

    Ref<Label> sign;
    Ref<UIRewardRow> prizes;
    Ref<SceneObject> goOn;
    bool isTapped = false;
};

// Eden's bed beside the goat: fifteen places, the sign of the day, and below them what today's flower would like.
class UIPopupAttendanceMission : public UIPopupBase {
    COMPONENT(UIPopupAttendanceMission, UIPopupBase)

public:
    void Show(bool isFirstTime);

private:
    void Refresh();
    Routine Watch();
    void OnClickPrize();
    void OnClickMerge();
    Routine Grow();
    Routine ShowHelp();

    Ref<SceneObject> garden, bed, steps, wants;
    Ref<Label> signText, descText;
    Ref<Image> flower; // that it will be
    Ref<UIRewardIcon> prize;
    Ref<UIButtonController> button;
    Ref<UIChip> eventTime, dayTime;

    std::vector<UIAttendanceMissionRewardSlot*> slots;
};
