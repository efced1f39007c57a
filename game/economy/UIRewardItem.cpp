/*
 * Takes over a finished reward icon, centres it under its own root and keeps item and icon in step
 * when the count changes.
 */
#include "game/economy/UIRewardItem.h"

#include "game/economy/RewardIcons.h"

REGISTER(UIRewardItem, itemRoot, opening, particles, OnClick)

void UIRewardItem::Initialization(const RewardItemView& shown, bool playOpening, float scale) {
    view = shown;
    SceneObject& icon = *view.icon;
    // Measured before the parent and the anchors change, since a rect's size can depend on both.
    Vec2 size = icon.RectSize() * scale;
    icon.SetActive(true);
    icon.SetParent(itemRoot);
    icon.anchorMin = icon.anchorMax = {0.5f, 0.5f};
    icon.position = {};
    icon.scale = {1, 1};
    icon.size = size;
    object->SetRectSize(size);
    SetCount(view.item.count);
    if (playOpening && opening) opening->Play();
    if (playOpening && particles) particles->Play();
}

void UIRewardItem::SetCount(int count) {
    view.item.count = count;
    auto icon = view.icon->Get<UIRewardIcon>();
    icon->SetItem(view.item);
    icon->SetActiveCountText(count > 1);
}

void UIRewardItem::OnClick() {
    // The post is known by its id, so it is tested before the kind. Things that are neither post
    // nor block ignore the tap.
    if (view.item.id == Rewards::PostID)
        UIStampWallet::showInfo();
    else if (view.item.kind == RewardItemKind::BLOCK)
        UIBlock::showInfo(view.item.id);
}
