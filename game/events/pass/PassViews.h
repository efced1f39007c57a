#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Box.h"
#include "engine/ui/Groups.h"
#include "engine/ui/ProgressBar.h"
#include "game/economy/RewardIcons.h"
#include "game/events/pass/PassEventManager.h"
#include "game/ui/UIChip.h"

// What lies on one side of a step.
class PassPrizeView : public UIRewardIcon {
    COMPONENT(PassPrizeView, UIRewardIcon)

public:
    void Show(PassPrize prize);

private:
    void OnClickReceive();

    Ref<CanvasGroup> things;
    Ref<SceneObject> lock, taken, take;
    PassPrize prize;
};

// One of the steps: reached, the one at which the ball of wool lies, or still to come. The last one goes on for ever.
class CPassRewardItem : public Component {
    COMPONENT(CPassRewardItem, Component)

public:
    void Init(int step, int mice);
    static std::string AboutAgain(); // what the last one brings whom

private:
    Ref<SceneObject> thread, come, done, later, now, again;
    Ref<Label> doneText, laterText, mice, againText;
    Ref<PassPrizeView> normal, special;
};

// Something behind which a mouse sits.
class CPassMissionItem : public Component {
    COMPONENT(CPassMissionItem, Component)

public:
    void Init(const PassMissionItemData& item);
    void ShowDone(const PassMissionInfo& info, int times);

private:
    void Show(const PassMissionInfo& info, const std::string& style, float share);

    Ref<Box> plate;
    Ref<Image> picture;
    Ref<Label> title, gaugeCount, mice;
    Ref<ProgressBar> gauge;
    Ref<UIChip> time;
    Ref<SceneObject> mouse, cushion, done;
};

// The month's house, and whoever would like to have it back.
class PassStage : public Component {
    COMPONENT(PassStage, Component)

public:
    void Show(DateTime month, bool isClosed);
    // The house, and her on it.
    static void Build(DateTime month, SceneObject* place);

private:
    Ref<SceneObject> house;
    Ref<Skeleton> owner;
    Ref<Label> words;
};
