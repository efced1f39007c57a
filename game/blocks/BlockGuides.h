#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/UITimeText.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// Popups that show what will happen to a block before the player agrees. Whoever opens one closes it on OK.

// What an item makes of a block.
class UIPopupTargetingGuide : public UIPopupBase {
    COMPONENT(UIPopupTargetingGuide, UIPopupBase)

public:
    void SetPopup(const std::string& title, const std::string& info, const std::string& beforeBlockID,
                  const std::string& itemBlockID, const std::string& afterBlockID, Callback<> onOk);

private:
    Ref<Image> beforeBlock, itemBlock, afterBlock;
    Ref<Label> infoField;
    Ref<UIButtonController> okButton;
};

// How much an item takes off a block's wait, and what is left of the item.
class UIPopupTargetingGuide_WaitTimeRemover : public UIPopupBase {
    COMPONENT(UIPopupTargetingGuide_WaitTimeRemover, UIPopupBase)

public:
    void SetPopup(const std::string& title, const std::string& info, const std::string& targetBlockID,
                  const std::string& itemBlockID, double targetSeconds, int itemSeconds, Callback<> onOk);

private:
    void ShowTimes(int targetSeconds, int itemSeconds);

    Ref<Image> beforeTargetBlock, beforeItemBlock, afterTargetBlock, afterItemBlock;
    Ref<Label> beforeTargetBlockTimeText, beforeItemBlockTimeText, afterTargetBlockTimeText, afterItemBlockTimeText;
    Ref<SceneObject> afterItemRoot;
    Ref<Label> infoField;
    Ref<UITimeText_LeftSeconds> timeText;
    Ref<UIButtonController> okButton;
};

// Why a box can't be opened: another one is already opening.
class UIPopupBoxOpenGuide : public UIPopupBase {
    COMPONENT(UIPopupBoxOpenGuide, UIPopupBase)

public:
    void SetPopup(const std::string& info, const std::string& blockID);

private:
    Ref<Label> infoField;
    Ref<Image> openingBlock;
};
