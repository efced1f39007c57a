#pragma once

#include "engine/animation/Particles.h"
#include "engine/animation/Skeleton.h"
#include "game/economy/UIRewardRow.h"
#include "game/town/QuestInfo.h"
#include "game/ui/UIPopupBase.h"

// A quest is done: the neighbour is glad, says what came of it, and a tap sends the rewards to where they are counted.
class UIPopupQuestClear : public UIPopupBase {
    COMPONENT(UIPopupQuestClear, UIPopupBase)

public:
    void Show(const QuestInfo& quest);

private:
    Routine Unveil();
    Routine GoOn();
    void OnClickContinue();

    Ref<Skeleton> figure;
    Ref<Label> neighbourName, says;
    Ref<UIRewardRow> prizes;
    Ref<Particles> confetti;
    Ref<SceneObject> continueText;
    std::optional<CloseBan> ban; // until everything has landed
};
