#pragma once

#include "engine/ui/Label.h"
#include "game/ui/UIPopupBase.h"

// Thanks the player for the new version, with jewels. He gets them however he leaves.
class UIPopupUpdateNotice : public UIPopupBase {
    COMPONENT(UIPopupUpdateNotice, UIPopupBase)

public:
    // Whether there is a version that calls for thanks.
    static bool IsVisibleNoticePopup() { return false; }
    void Initialization() override;
    void Close() override;

private:
    void OnClickBtnReward();
    Routine Give();

    Ref<SceneObject> reward;
    Ref<Label> rewardText;
    int rewardCount = 50;
    bool isGranted = false;
};
