#pragma once

#include "engine/ui/RecyclingList.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/events/pass/PassViews.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

// The cat's month: the steps that a ball of wool rolls down, and where its mice come from.
class UIPopupPass : public UIPopupBase {
    COMPONENT(UIPopupPass, UIPopupBase)

public:
    void Show();
    void Receive(const std::vector<PassPrize>& prizes, Vec2 from);

private:
    Routine LetMiceRun();
    Routine Roll();
    Routine Watch();
    void Refresh();
    void ShowMissions();
    void OnClickBtnPass();
    void OnClickAll();

    Ref<PassStage> stage;
    Ref<UIChip> time;
    Ref<RecyclingList> steps;
    Ref<SceneObject> buy, yours, closed, all, merge;
    Ref<Label> price;
    Ref<UIRecycleObject> missions;
    GoodsDisplaysAbovePopups counters;
    int mice = 0; // that have come as far as he sees
    bool wasValid = false;
    RoutineHandle busy;
};

// What was done since the last time. The mice are his already; a tap lets them run.
class UIPopupPassMissionComplete : public UIPopupBase {
    COMPONENT(UIPopupPassMissionComplete, UIPopupBase)

public:
    void Init(const std::vector<const PassMissionInfo*>& done, int miceBefore);

private:
    Routine CountUp(int total, int miceBefore);
    Routine Run(int total, int miceBefore);
    void OnclickBG() { isTapped = true; }

    Ref<Label> totalCountText, miceText;
    Ref<SceneObject> ball, runners, panel, hint;
    Ref<RecyclingList> scrollRect;
    bool isTapped = false;
};

// She has all of them, and sleeps.
class UIPopupPassLastItemOpen : public UIPopupBase {
    COMPONENT(UIPopupPassLastItemOpen, UIPopupBase)

    void Started() override;

    Ref<Image> rewardIcon;
    Ref<Label> descText, countText;
};

// The first of the month, at noon: where she lives now. In the town she then comes to her new house.
class UIPopupPassStart : public UIPopupBase {
    COMPONENT(UIPopupPassStart, UIPopupBase)

    void Started() override;
    void OnClickStart();
    Routine Start();

    Ref<PassStage> stage;
    Ref<Label> about;
};
