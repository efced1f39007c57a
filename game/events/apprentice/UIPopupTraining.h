#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Groups.h"
#include "game/economy/Earn.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIChip.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

struct TrainingRoundData;

// A neighbour behind his counter, on which gathers what he has been brought.
class UITrainingTeacher : public Component {
    COMPONENT(UITrainingTeacher, Component)

public:
    void Show(const TrainingRoundData& list);
    // A thing comes from there to the next free place, which is then paid.
    Routine Bring(std::string blockID, Vec2 from, Earned pay);

private:
    void Cheer();
    void LightUp(int step);

    Ref<SceneObject> counter;
    float things = 0; // how far above the counter's edge they stand
    std::vector<SceneObject*> places;
};

// A line of the open list.
class UITrainingBlock : public Component {
    COMPONENT(UITrainingBlock, Component)

public:
    void Init(const std::string& id);
    void CheckComplete(const TrainingRoundData& list);

private:
    void OnClick();

    Ref<ObjectGroupActivate> states;
    std::string blockID;
    bool isHere = false;
};

// One of the teacher's lists: a strip, or a whole sheet if it is open.
class UITrainingItem : public Component {
    COMPONENT(UITrainingItem, Component)

public:
    void Init(const TrainingRoundData& its);
    void Refresh();
    void SetEnable(bool open, bool animated);
    bool RoundEnable() const { return sheet->Active(); }
    const TrainingRoundData& Round() const { return *list; }

private:
    void OnClickTitle();

    Ref<SceneObject> strip, check, lock, sheet, things;
    Ref<Label> title, heading;
    Ref<UIRewardRow> prizes;

    const TrainingRoundData* list = nullptr;
    std::vector<UITrainingBlock*> lines;
    float openHeight = 0;
};

// The apprentice's week: the teacher, and below him his three lists.
class UIPopupTraining : public UIPopupBase {
    COMPONENT(UIPopupTraining, UIPopupBase)

public:
    void Init();
    // Only one of them is open at a time.
    void OnClickRound(UITrainingItem& item);
    void Hand(const std::string& blockID, Vec2 from);

private:
    Routine Watch();
    Routine Bring(std::string blockID, Vec2 from, Earned won);
    Routine Celebrate(Earned won);
    void OnClickReward();
    void Refresh();

    Ref<SceneObject> stage, lists, gift, present, letter;
    Ref<UIRewardRow> giftPrizes, letterPrizes;
    Ref<Label> says, signedBy;
    Ref<SceneObject> take, takeAll, goBoard;
    Ref<UIChip> time;

    Ref<UITrainingTeacher> teacher;
    std::vector<UITrainingItem*> items;
    int onTheWay = 0; // things, to the counter
    GoodsDisplaysAbovePopups counters;
};
