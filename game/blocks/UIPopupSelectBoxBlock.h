#pragma once

#include "game/blocks/Block.h"
#include "game/economy/RewardIcons.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// What is in a select box. The player picks as many blocks as it gives, also the same one more than once, and finds
// them in the board's box of rewards.
class UIPopupSelectBoxBlock : public UIPopupBase {
    COMPONENT(UIPopupSelectBoxBlock, UIPopupBase)

public:
    void SetPopup(Block& box, int count, const std::vector<std::string>& blockIDs);

private:
    // A place for a block that is picked. A tap frees it again.
    struct Slot {
        Ref<UIRewardIcon> icon;
        std::string blockID;
    };
    void Fill(Slot& slot, const std::string& blockID);
    void Pick(const std::string& blockID);
    void RefreshSelectCount();
    void OnClickSelectComplete();
    void FlyToRewards();

    Ref<Label> infoText;
    Ref<SceneObject> selectedRoot, targetRoot;
    Ref<UIButtonController> okButton;
    Ref<Block> box;
    std::vector<Slot> slots;
};
