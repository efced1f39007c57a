/*
 * Decides how each kind of reward looks and puts that on an icon. LookOf is the single source of
 * picture and amount; SetItem applies it and keeps the item, so that a later tap can explain it
 * through TellAbout. The label, the plate and the button may be absent, and the icon then works
 * without them.
 */
#include "game/economy/RewardIcons.h"

#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/RewardHelpPopups.h"

REGISTER(UIRewardIcon, icon, count, plate, isPile, OnClick)

RewardLook LookOf(const RewardItem& item) {
    // One of a thing shows no number; three show "x3".
    const std::string times = item.count > 1 ? fmt::format("x{}", item.count) : "";
    switch (item.kind) {
        case RewardItemKind::BLOCK:
            return {BlockResourceResolver::GetResourceID(item.id), times};
        case RewardItemKind::GOODS:
            // Unlike blocks, goods show their number even when it is 1.
            return {GoodsIconHelper::GetGoodsIcon(item.GoodsKind()), NumberFormatHelper::Format(item.count),
                    item.GoodsKind()};
        case RewardItemKind::INFINITE_ENERGY:
            return {GoodsIconHelper::GetInfiniteEnergyIcon(), TimeFormatter::ToNonZeroText(item.count),
                    UserGoodsKind::InfiniteEnergy};
        case RewardItemKind::MASTER_POINT:
            return {"goods_point", fmt::format("+{}", item.count)};
        case RewardItemKind::STAMP_BOX:
            return {GoodsIconHelper::GetStampWalletIcon(), times};
        case RewardItemKind::HOUSE:
        case RewardItemKind::ANIMAL:
            // Their id is itself the name of the picture, used below.
            break;
    }
    return {item.id, times};
}

void UIRewardIcon::SetItem(const RewardItem& its) {
    item = its;
    const RewardLook look = LookOf(item);
    // A pile's picture depends on the amount too, so it can't come from LookOf.
    icon->SetPicture(isPile && item.kind == RewardItemKind::GOODS
                         ? GoodsIconHelper::GetRewardIcon(look.kind, item.count)
                         : look.picture);
    // Done for other things as well, with the kind None, so an icon that is set anew doesn't keep
    // the plate of earlier goods.
    if (plate) Styles::Apply(*plate, GoodsIconHelper::GetPlateStyle(look.kind));
    SetCountText(look.amount);
}

void UIRewardIcon::SetCountText(const std::string& text) {
    if (!count) return;
    count->text = text;
    count->object->SetActive(!text.empty()); // or it would take room beside the picture
}

void UIRewardIcon::SetButtonEnabled(bool enabled) {
    if (auto button = object->Get<Button>()) button->SetEnabled(enabled);
}

// The item is the one last given to SetItem; SetCountText doesn't change it.
void UIRewardIcon::OnClick() { clickAction ? clickAction() : TellAbout(item); }
