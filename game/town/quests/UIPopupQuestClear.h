#pragma once

#include "engine/animation/Particles.h"
#include "engine/animation/Skeleton.h"
#include "game/economy/Earn.h"
#include "game/economy/UIRewardRow.h"
#include "game/town/quests/QuestInfo.h"
#include "game/ui/UIPopupBase.h"

// A quest is done: the neighbour is glad, says what came of it, and a tap sends the rewards to where they are counted.
class UIPopupQuestClear : public UIPopupBase {
    COMPONENT(UIPopupQuestClear, UIPopupBase)

public:
    void Show(const QuestInfo& quest, const Earned& won);

private:
    Routine Celebrate();
    void OnClickContinue() {
        isHurried = true;
        continueText->SetActive(false);
    }

    Ref<Skeleton> figure;
    Ref<Label> praise, neighbourName, says;
    Ref<UIRewardRow> prizes;
    Ref<Particles> confetti;
    Ref<SceneObject> continueText;
    Earned won;
    bool isHurried = false; // by a tap, which brings out all rewards at once
};
