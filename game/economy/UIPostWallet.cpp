/*
 * Plays the opening of an envelope around one item, which SetItem has to give first. Open runs as
 * a routine and swaps a duplicate stamp for a master point on the way, while FinalItem gives the
 * outcome at any moment, without waiting for the animation.
 */
#include "game/economy/UIPostWallet.h"

#include "engine/animation/Tween.h"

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
    return item.kind == RewardItemKind::STAMP_BOX ? "stamp_" + item.id : LookOf(item).picture;
}

void UIPostWallet::ShowItem(const RewardItem& shown) {
    icon->SetPicture(PictureOf(shown));
    count->text = LookOf(shown).amount;
}

Routine UIPostWallet::Open() {
    co_await opening->Play(opening->clip);
    if (IsDuplicate(item)) {
        duplicationText->SetActive(true);
        // The pause shrinks with the speed: at 5, which Hurry sets, 0.6 seconds become 0.12.
        co_await Seconds(0.6 / opening->speed);
        co_await Tween::Scale(*icon->object, 0, 0.15f);
        ShowItem(FinalItem());
        shine->Play();
        co_await Tween::Scale(*icon->object, 1, 0.3f).With(Ease::OutBack);
    }
    co_await Seconds(0.3 / opening->speed);
    // IsEmpty reads just this flag.
    icon->object->SetActive(false); // it flies
}
