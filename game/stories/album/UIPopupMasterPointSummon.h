#pragma once

#include "engine/animation/Particles.h"
#include "game/economy/Earn.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

class UIStampCollectionItem;
struct CharacterStoryStampInfo;

// What the player can have for his points: a stamp that he lacks, or a surprise. Both say what may come before they
// ask.
class UIPopupMasterPointSummon : public UIPopupBase {
    COMPONENT(UIPopupMasterPointSummon, UIPopupBase)

public:
    void Initialization() override;

private:
    void Refresh();
    void OnClickSummonStamp() { StartRoutine(SummonStamp()); }
    void OnClickSummonItem() { StartRoutine(SummonItem()); }
    Routine SummonStamp();
    Routine SummonItem();

    Ref<Label> masterPointText;
    Ref<UIButtonController> stampSummonButton, itemSummonButton;
    Ref<SceneObject> stampChoice, allStamps; // the ones that may come, or none is left
    Ref<UIRecycleObject> stamps;
    Ref<SceneObject> items;
};

// What such a draw has brought, out of an envelope.
class UIPopupMasterPointPick : public UIPopupBase {
    COMPONENT(UIPopupMasterPointPick, UIPopupBase)

public:
    void Pick(const CharacterStoryStampInfo& stamp);
    void Pick(Earned won);

private:
    Routine Reveal();
    RoutineHandle FlyStamp();
    void OnClickContinue() { isRead = continueText->Active(); }

    Ref<SceneObject> prize, continueText;
    Ref<UIStampCollectionItem> stamp;
    Ref<UIRewardRow> rewards;
    Ref<Particles> shine;
    Earned earned; // or a stamp:
    std::string stampID;
    bool isRead = false;
};
