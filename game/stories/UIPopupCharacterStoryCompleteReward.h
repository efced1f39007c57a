#pragma once

#include "engine/animation/Particles.h"
#include "engine/animation/Skeleton.h"
#include "game/economy/Earn.h"
#include "game/economy/UIRewardRow.h"
#include "game/stories/CharacterStoryInfo.h"
#include "game/ui/UIPopupBase.h"

// A story has come to its end. Its teller jumps out of the envelope with all that was enclosed; a tap sends that to
// where it is counted, and then the picture for the album rises.
class UIPopupCharacterStoryCompleteReward : public UIPopupBase {
    COMPONENT(UIPopupCharacterStoryCompleteReward, UIPopupBase)

public:
    void Show(const CharacterStoryQuestInfo& quest, Earned won);

private:
    Routine Celebrate(Earned won);
    Routine WaitForTap();
    void OnClickContinue() { isTapped = true; }

    Ref<SceneObject> sky, picture;
    Ref<Skeleton> teller;
    Ref<UIRewardRow> prizes;
    Ref<Label> pictureTitle;
    Ref<CanvasGroup> colours; // of the picture
    Ref<Particles> confetti;
    Ref<SceneObject> continueText;
    bool isTapped = false;
};
