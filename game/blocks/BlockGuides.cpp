/*
 * Fills the guide popups with pictures and texts and, in two of them, sets the action for OK. The
 * one for wait time also runs a countdown: SetPopup starts it, and ShowTimes works out from the
 * seconds left what the item would take off and what would remain.
 */
#include "game/blocks/BlockGuides.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/TimeFormatter.h"

REGISTER(UIPopupTargetingGuide, beforeBlock, itemBlock, afterBlock, infoField, okButton)
REGISTER(UIPopupTargetingGuide_WaitTimeRemover, beforeTargetBlock, beforeItemBlock, afterTargetBlock, afterItemBlock,
         beforeTargetBlockTimeText, beforeItemBlockTimeText, afterTargetBlockTimeText, afterItemBlockTimeText,
         afterItemRoot, infoField, timeText, okButton)
REGISTER(UIPopupBoxOpenGuide, infoField, openingBlock)

static void Show(Image& image, const std::string& blockID) {
    // An ID unknown to the tables serves as the picture's name itself.
    image.SetPicture(BlockResourceResolver::GetResourceID(blockID));
}

void UIPopupTargetingGuide::SetPopup(const std::string& title, const std::string& info,
                                     const std::string& beforeBlockID, const std::string& itemBlockID,
                                     const std::string& afterBlockID, Callback<> onOk) {
    SetTitle(title);
    infoField->text = info;
    Show(*beforeBlock, beforeBlockID);
    Show(*itemBlock, itemBlockID);
    Show(*afterBlock, afterBlockID);
    okButton->SetOnClickAction(std::move(onOk));
}

void UIPopupTargetingGuide_WaitTimeRemover::SetPopup(const std::string& title, const std::string& info,
                                                     const std::string& targetBlockID, const std::string& itemBlockID,
                                                     double targetSeconds, int itemSeconds, Callback<> onOk) {
    SetTitle(title);
    infoField->text = info;
    for (auto& image : {beforeTargetBlock, afterTargetBlock}) Show(*image, targetBlockID);
    for (auto& image : {beforeItemBlock, afterItemBlock}) Show(*image, itemBlockID);
    // Set once, as the item's time doesn't run down. The other three clocks follow the countdown
    // through ShowTimes.
    beforeItemBlockTimeText->text = TimeFormatter::ToClockText(itemSeconds);
    okButton->SetOnClickAction(std::move(onOk));
    // The wait goes on while the popup is open, hence an end time and not a fixed number. Once it
    // is over there is nothing left to shorten, and OK is switched off.
    timeText->Initialization(
        TimeManager::Instance().GetUtcNow() + TimeSpan::FromSeconds(targetSeconds),
        [=, this](double left) { ShowTimes(int(left), itemSeconds); }, [this] { okButton->SetButtonEnabled(false); });
}

void UIPopupTargetingGuide_WaitTimeRemover::ShowTimes(int targetSeconds, int itemSeconds) {
    // With 90 seconds to wait and an item of 60, 60 are used: 30 remain to wait, and the emptied
    // item is hidden. With 40 and 60, 40 are used: the wait is over and the item shows its
    // remaining 20.
    const int used = std::min(targetSeconds, itemSeconds);
    beforeTargetBlockTimeText->text = TimeFormatter::ToClockText(targetSeconds);
    afterTargetBlockTimeText->text = TimeFormatter::ToClockText(targetSeconds - used);
    afterItemBlockTimeText->text = TimeFormatter::ToClockText(itemSeconds - used);
    // Either the wait ends or the item is used up.
    const bool isWaitOver = targetSeconds <= itemSeconds;
    afterTargetBlockTimeText->object->SetActive(!isWaitOver);
    afterItemRoot->SetActive(isWaitOver);
}

void UIPopupBoxOpenGuide::SetPopup(const std::string& info, const std::string& blockID) {
    // Unlike the two above, this sets neither a title nor an action for OK.
    infoField->text = info;
    Show(*openingBlock, blockID);
}
