#include "game/economy/UIPostWallet.h"

#include "engine/animation/Tween.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/TimeFormatter.h"

REGISTER(UIPostWallet, icon, count, duplicationText, opening, shine)

static bool IsDuplicate(const RewardItem& item) { return item.stamp && item.stamp->isDuplicate; }

void UIPostWallet::SetItem(const RewardItem& its) {
    item = its;
    ShowItem(item);
}

RewardItem UIPostWallet::FinalItem() const {
    return IsDuplicate(item) ? RewardItem{RewardItemKind::MASTER_POINT} : item;
}

std::string UIPostWallet::PictureOf(const RewardItem& item) {
    switch (item.kind) {
        case RewardItemKind::STAMP_BOX:
            return "stamp_" + item.id;
        case RewardItemKind::MASTER_POINT:
            return "goods_point";
        case RewardItemKind::GOODS:
            return UIGoods::PictureOf(item.GoodsKind());
        case RewardItemKind::INFINITE_ENERGY:
            return GoodsIconHelper::GetInfiniteEnergyIcon();
        case RewardItemKind::BLOCK:
            return BlockResourceResolver::GetResourceID(item.id);
        default:
            return item.id;
    }
}

void UIPostWallet::ShowItem(const RewardItem& shown) {
    icon->SetPicture(PictureOf(shown));
    const bool isGoods = shown.kind == RewardItemKind::GOODS || shown.kind == RewardItemKind::MASTER_POINT;
    count->text = shown.kind == RewardItemKind::INFINITE_ENERGY ? TimeFormatter::ToNonZeroText(shown.count)
                  : isGoods                                     ? fmt::format("+{}", shown.count)
                  : shown.count > 1                             ? fmt::format("x{}", shown.count)
                                                                : "";
}

Routine UIPostWallet::Open() {
    co_await opening->Play(opening->clip);
    if (IsDuplicate(item)) {
        duplicationText->SetActive(true);
        co_await Seconds(0.6);
        co_await Tween::Scale(*icon->object, 0, 0.15f);
        ShowItem(FinalItem());
        shine->Play();
        co_await Tween::Scale(*icon->object, 1, 0.3f).With(Ease::OutBack);
    }
    co_await Seconds(0.3);
}
