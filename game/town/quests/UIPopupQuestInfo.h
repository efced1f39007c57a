#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/ProgressBar.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/economy/UIRewardRow.h"
#include "game/town/quests/UIMissionItem.h"
#include "game/ui/UIPopupBase.h"

// What a neighbour asks for, in the town: the blocks may still lie on the board. Here the player hands the quest in.
class UIPopupQuestInfo : public UIPopupBase {
    COMPONENT(UIPopupQuestInfo, UIPopupBase)

public:
    void Initialization() override;
    // Presses its own button in a moment, for who has said on the board that he is done.
    void FinishSoon() { StartRoutine(PressFinish()); }

private:
    void OnClear(UIMissionItem& item);
    void ShowProgress();
    void Finish();
    void Merge();
    Routine PressFinish();

    Ref<Skeleton> figure;
    Ref<Label> questTitle, questInfo, progressText;
    Ref<SceneObject> missions, finishButton, questView, allClearView;
    Ref<UIRewardRow> prizes;
    Ref<ProgressBar> progress;
    std::optional<GoodsDisplaysAbovePopups> counters; // what the wishes bring flies there
    const QuestInfo* quest = nullptr;
};
