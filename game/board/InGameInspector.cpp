/*
 * Shows the selected block's details on a card and keeps track of which block that is. Connecting
 * a block clears the card; after that, callers fill in icon, title, text or time and buttons, each
 * with a priority. Disconnecting, or the block's destruction, clears everything and sets the
 * priorities back to 0. Refresh deselects and selects the block again so that the card is filled
 * anew.
 */
#include "game/board/InGameInspector.h"

#include "engine/ui/Button.h"
#include "game/blocks/CollectionManager.h"
#include "game/board/InGameInventory.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/core/GameManager.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/RewardIcons.h"

REGISTER(InGameInspector, enableRoot, disableRoot, icon, infoIcon, jewelIcon, volatilityRoot, title, infoText, timeRoot,
         timeText, buttonRoot, OnClickIcon)

MODULE_BY(InGameInspector, scene) { scene.RegisterObject(InGameInspector::Instance()); }

// Instance() reads this field, so it finds nothing before this has run.
void InGameInspector::Created() { BoardScene::inspector = this; }

void InGameInspector::Started() {
    GameManager::GetManager()->GetObject<CollectionManager>()->changed.Add(this, &InGameInspector::ShowInfoSign);
}

void InGameInspector::ConnectBlock(Block& block) {
    if (connectedBlock) connectedBlock->OnDeselect();
    DisconnectBlock(); // not every block says so itself
    connectedBlock = &block;
    block.onDestroyEvent.Add(this, &InGameInspector::DisconnectBlock);
}

void InGameInspector::DisconnectBlock() {
    if (connectedBlock) connectedBlock->onDestroyEvent.Remove(this);
    connectedBlock = nullptr;
    ClearAll();
}

void InGameInspector::Refresh() {
    // A reference of its own, since OnDeselect may disconnect the block and empty the member. It
    // is tested again in case the block is gone by then.
    Ref<Block> block = connectedBlock;
    if (block) block->OnDeselect();
    if (block) block->OnSelect();
}

bool InGameInspector::Take(int& current, int priority) {
    // Equal priorities replace: after a title of 5, one of 3 is refused and another 5 is taken. As
    // the start is 0, negative ones are refused.
    if (priority < current) return false;
    current = priority;
    SetVisible(true);
    return true;
}

void InGameInspector::SetVisible(bool visible) {
    enableRoot->SetActive(visible);
    auto bag = InGameInventory::Instance();
    // The placeholder stays hidden as well while the bag is active.
    disableRoot->SetActive(!visible && !(bag && bag->object->ActiveInTree()));
}

void InGameInspector::ClearAll() {
    SetVisible(false);
    iconPriority = titlePriority = infoPriority = 0;
    icon->SetBlockRenderInfo(nullptr);
    clickAction = {};
    volatilityRoot->DestroyChildren();
    timeRoot->Stop();
    ClearButtons();
}

void InGameInspector::SetIcon(int priority, std::shared_ptr<BlockRenderInfo> info, bool clickable,
                              std::function<void()> click) {
    if (!Take(iconPriority, priority)) return;
    icon->SetBlockRenderInfo(std::move(info));
    icon->object->Get<Button>()->SetEnabled(clickable);
    clickAction = std::move(click);
    // Has to come last, as the sign depends on the button's state and the click action set above.
    ShowInfoSign();
}

void InGameInspector::ShowInfoSign() {
    const bool isClickable = icon->object->Get<Button>()->IsEnabled();
    // A block with a click action of its own shows no jewel, because the click then doesn't lead
    // to the block's info.
    const bool hasJewel = connectedBlock && !clickAction && UIPopupBlockInfo::HasReward(connectedBlock->ID());
    infoIcon->SetActive(isClickable && !hasJewel);
    jewelIcon->SetActive(isClickable && hasJewel);
}

void InGameInspector::OnClickIcon() {
    if (clickAction)
        clickAction();
    else if (connectedBlock)
        UIRewardIcon::tellAboutBlock(connectedBlock->ID());
}

void InGameInspector::SetTitle(int priority, const std::string& text) {
    if (Take(titlePriority, priority)) title->text = text;
}

void InGameInspector::SetText(int priority, const std::string& text) {
    if (!Take(infoPriority, priority)) return;
    infoText->text = text;
    infoText->object->SetActive(true);
    // Text and time share one priority and one place, so whichever is taken hides the other.
    timeRoot->object->SetActive(false);
}

void InGameInspector::SetExpiryTime(int priority, const CountdownTimer& its, const std::string& text) {
    // The timer is checked first; otherwise a finished one would raise the priority and keep out
    // later texts.
    if (its.IsFinished() || !Take(infoPriority, priority)) return;
    infoText->object->SetActive(false);
    timeRoot->object->SetActive(true);
    timer = its; // whoever changes it refreshes the inspector
    // The text is captured by value, because the callback outlives this call.
    timeRoot->Initialization(this, timer, [this, text](double left) {
        // From one hour on the short form is used; 3599 seconds still show as a clock.
        const bool isLong = left >= 3600;
        timeText->text = fmt::format("{} <color=ink>{}</color>", text,
                                     isLong ? TimeFormatter::ToShortText(left) : TimeFormatter::ToClockText(left));
    });
}

void InGameInspector::AddButton(int priority, SceneObject& button) {
    auto next = std::ranges::find_if(buttons, [&](auto& other) { return other.priority < priority; });
    // Worked out before the insertion, which makes the iterator invalid.
    const int index = int(next - buttons.begin());
    buttons.insert(next, {priority, &button});
    button.SetParent(buttonRoot);
    button.scale = {1, 1};
    button.SetSiblingIndex(index);
    // At most two stay. With 5 and 3 in place, a 4 goes between them and the 3 is destroyed; a 2
    // would be destroyed itself, so the caller can't count on its button afterwards.
    if (buttons.size() > 2) {
        buttons.back().object->Destroy();
        buttons.pop_back();
    }
    SetVisible(true);
}

void InGameInspector::ClearButtons() {
    for (auto& button : buttons)
        if (button.object) button.object->Destroy();
    buttons.clear();
}
