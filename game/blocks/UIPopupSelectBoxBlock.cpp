/*
 * Lets the player fill a fixed number of slots with blocks from a list of choices. A tap on a
 * choice goes through Pick to the first free slot and a tap on a slot empties it; both end in
 * Fill, which redraws the slot and recounts. A slot is free exactly while its blockID is empty.
 * The button to confirm works only when no slot is free, and confirming trades the box for the
 * picked blocks.
 */
#include "game/blocks/UIPopupSelectBoxBlock.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/ui/ShortMessage.h"

REGISTER(UIPopupSelectBoxBlock, infoText, selectedRoot, targetRoot, okButton, OnClickSelectComplete)

void UIPopupSelectBoxBlock::SetPopup(Block& its, int count, const std::vector<std::string>& blockIDs) {
    box = &its;
    SetTitle(TextHelper::GetText("block_name_" + its.ID()));
    slots.resize(size_t(count));
    for (Slot& slot : slots) {
        slot.icon = Layouts::Create("UISelectBoxIconSelected", selectedRoot).Get<UIRewardIcon>();
        // The action holds a reference into the vector, so slots must not be resized once these
        // are set.
        slot.icon->SetOnClickAction({this, [this, &slot] { Fill(slot, ""); }});
    }
    for (auto& id : blockIDs) {
        auto& target = *Layouts::Create("UISelectBoxIconTarget", targetRoot).Get<UIRewardIcon>();
        target.SetBlock(id);
        target.SetOnClickAction({this, [this, id] { Pick(id); }});
        target.object->GetBelow<Label>()->text = TextHelper::GetText("block_name_" + id);
    }
    RefreshSelectCount();
}

void UIPopupSelectBoxBlock::Pick(const std::string& blockID) {
    auto free = std::ranges::find(slots, "", &Slot::blockID);
    if (free != slots.end()) return Fill(*free, blockID);
    ShortMessage::Show(TextHelper::GetText("select_box_popup_over_selected"), 28, 2)
        .SetFullScreenMode(ShortMessage::Center);
}

void UIPopupSelectBoxBlock::Fill(Slot& slot, const std::string& blockID) {
    // Taps that still arrive while it closes change nothing, so the slots stay as they were
    // confirmed.
    if (IsClosing()) return;
    slot.blockID = blockID;
    slot.icon->SetBlock(blockID);
    slot.icon->object->Find("Empty")->SetActive(blockID.empty());
    SceneObject& picture = *slot.icon->icon->object;
    picture.scale = {0.5f, 0.5f};
    Tween::Scale(picture, 1, 0.25f).With(Ease::OutBack);
    RefreshSelectCount();
}

void UIPopupSelectBoxBlock::RefreshSelectCount() {
    const auto free = std::ranges::count(slots, "", &Slot::blockID);
    // With three slots of which one is free, the text gets 2 and 3.
    infoText->text = TextHelper::GetFormatText("select_box_popup_info_01", slots.size() - size_t(free), slots.size());
    okButton->SetButtonEnabled(free == 0);
}

void UIPopupSelectBoxBlock::OnClickSelectComplete() {
    if (!box || IsClosing()) return;
    // The box goes and its blocks come in one save, so that no saved state has both or neither.
    SaveDataManager::Instance().SaveTogether([this] {
        box->object->DestroyNow();
        auto& rewards = RewardBlockBox::GetInstance(GameManager::GetManager()->gameName);
        for (Slot& slot : slots) rewards.InsertBlock(slot.blockID);
    });
    // Has to run before Close, since each flight starts from the place of an icon in this popup.
    FlyToRewards();
    Close();
}

void UIPopupSelectBoxBlock::FlyToRewards() {
    std::vector<FlyingRewardInfo> flying;
    for (Slot& slot : slots) {
        auto& reward = flying.emplace_back();
        reward.itemID = slot.blockID;
        reward.SetStartRect(*slot.icon->icon->object);
    }
    FlyingRewardManager::Instance()->Flying(std::move(flying));
}
