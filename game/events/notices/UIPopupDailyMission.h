#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/ProgressBar.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

struct CDailyItem;

// A line of the day's list: to be done, to be torn off, or done for good.
class UIDailyMissionItem : public Component {
    COMPONENT(UIDailyMissionItem, Component)

public:
    enum class State { Open, Ready, Taken };

    void Init(const CDailyItem& item);
    void Refresh();
    State GetState() const { return state; }
    void SlideTo(float y, bool animated);

private:
    void OnClickGet();
    void OnClickDescIcon();
    Routine TearOff();
    const CDailyItem& Item() const;

    Ref<ProgressBar> marker;
    Ref<CanvasGroup> things;
    Ref<Image> picture;
    Ref<Label> title, desc, count;
    Ref<ObjectGroupActivate> looks; // one for each state
    Ref<SceneObject> strip, seal;   // what is torn off, and the paw that takes its place

    std::string mID;
    State state = State::Open;
    RoutineHandle tearing;
};

// The notice board with today's list, held up by whoever wrote it.
class UIPopupDailyMission : public UIPopupBase {
    COMPONENT(UIPopupDailyMission, UIPopupBase)

public:
    // The first time it opens by itself, and the player has just come from the board.
    void Show(bool isFirstTime);
    void Refresh();
    void Sort(bool animated);

private:
    Routine Watch();
    void OnClickTotalReward();

    Ref<Skeleton> author;
    Ref<Label> words, day;
    Ref<UIChip> time;
    Ref<SceneObject> list, bites;
    Ref<ProgressBar> totalGauge;
    Ref<Label> totalGaugeCount;
    Ref<UIRewardRow> totalReward;
    Ref<UIButtonController> getButton;
    Ref<SceneObject> goBoard, totalSeal;

    std::vector<UIDailyMissionItem*> lines;
};
