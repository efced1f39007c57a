#pragma once

#include "engine/scene/Steps.h"
#include "engine/ui/ProgressBar.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/events/doors/GambleEventManager.h"
#include "game/platform/SoundId.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

// One of the sixteen things. As long as it is shut, a tag says what is in it.
class UISeasonBoardItem : public Component {
    COMPONENT(UISeasonBoardItem, Component)

public:
    void Init(const GambleBoardRewardItem& door);
    bool IsReceived() const { return isOpen; }
    void Open(); // its lid comes off
    void FxShow() const;

private:
    void OnClickIcon();

    Ref<Steps> looks;
    Ref<SceneObject> tag, light;
    Ref<UIRewardRow> prize;
    Rewards reward;
    bool isOpen = false;
};

// What stands on the shelf until so many doors are open.
class UISeasonPickReward : public Component {
    COMPONENT(UISeasonPickReward, Component)

public:
    void Init(size_t step);
    void Refresh();

private:
    void OnClickReward();
    void OnClickIcon();

    Ref<UIRewardRow> prize;
    Ref<Label> pointCount;
    Ref<ObjectGroupActivate> states;
    Ref<SceneObject> yours; // he has it from elsewhere
    size_t step = 0;
};

// The sixteen things with the shelf above them, and the squirrel who chooses. There is a layout for each time of year.
class UIPopupSeason : public UIPopupBase {
    COMPONENT(UIPopupSeason, UIPopupBase)

public:
    void Init(bool isFirstTime);
    // Until he has opened one of this event's doors. None while he can't.
    SceneObject* FirstButton() const;

private:
    void Destroyed() override;
    void ShowBoard();
    void Refresh(); // all that is counted
    float Progress() const;
    Routine Watch();

    void OnClickPick();
    Routine Pick(GambleEventManager::Opened opened);
    Routine Choose(UISeasonBoardItem& chosen);
    Routine Present(UISeasonBoardItem& chosen, const Earned& won);
    void OnClickStage() { isTapped = true; }
    void OnClickRefresh() { StartRoutine(AskForOthers()); }
    Routine AskForOthers();
    Routine ChangeBoard();

    Ref<SceneObject> things, shelf, stage, hand, basket;
    Ref<UIRewardRow> won;
    Ref<ProgressBar> gauge;
    Ref<Label> opened, pickPrice;
    Ref<UIChip> time, refreshPrice;
    Ref<UIButtonController> pickButton;
    BgmId music = BgmId::BGM_area;

    std::vector<UISeasonBoardItem*> boardItems;
    bool isTapped = false; // he has seen enough
    GoodsDisplaysAbovePopups counters;
};
