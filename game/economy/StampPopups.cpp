/*
 * Fills a popup with one envelope for each drawn stamp, then runs a routine that opens them in
 * turn, sends a stamp flying from each and closes the popup when all are empty. A tap only sets a
 * flag, which the routine reads between envelopes and while it waits. The second popup here just
 * shows a title, text and picture chosen by one key.
 */
#include "game/economy/StampPopups.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/LayoutGroup.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundId.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDefaultPost, wallets, Hurry)
REGISTER(UIPopupPostInfo, desc, icon)

UIPopupDefaultPost* UIPopupDefaultPost::Pick(const Rewards& rewards) {
    auto fill = [&](UIPopupDefaultPost& popup) {
        for (auto& stamp : rewards.stampBoxesResult)
            Layouts::Create("PostWallet", popup.wallets)
                .Get<UIPostWallet>()
                ->SetItem({RewardItemKind::STAMP_BOX, stamp.stampID, 1, stamp});
        // OpenAll gathers the envelopes once at its start, so they have to be there before it
        // runs.
        popup.StartRoutine(popup.OpenAll());
    };
    return UIManager::Instance()->OpenPopup<UIPopupDefaultPost>(fill, SoundId::EFFECT_reward);
}

Routine UIPopupDefaultPost::OpenAll() {
    std::optional<CloseBan> ban(*this);
    const auto envelopes = wallets->AllBelow<UIPostWallet>();
    auto grid = wallets->Get<GridLayout>();
    // From 3 columns, ten envelopes exceed 3 * 2, so it takes 4, where 4 * 3 is enough, at scale
    // 3/4.
    while (int(envelopes.size()) > grid->columns * (grid->columns - 1)) { // the cat's month brings ten
        ++grid->columns;
        wallets->scale = Vec2{3, 3} / float(grid->columns);
    }
    for (auto envelope : envelopes) envelope->object->scale = {};
    for (auto envelope : envelopes) {
        Tween::Scale(*envelope->object, 1, 0.25f).With(Ease::OutBack);
        FlyingRewardInfo stamp;
        stamp.type = FlyingRewardType::STAMP;
        stamp.postWallet = envelope;
        FlyingRewardManager::Instance()->Flying({stamp});
        if (!isHurried) co_await Seconds(0.2);
    }
    auto isEmpty = [this](UIPostWallet* envelope) {
        if (isHurried) envelope->Hurry();
        return envelope->IsEmpty();
    };
    // Counting visits each envelope on every check, so that a tap hurries all of them; a search
    // that stops at the first full one would not.
    co_await Until([&] { return std::ranges::count_if(envelopes, isEmpty) == std::ssize(envelopes); });
    ban.reset();
    Close();
}

void UIPopupPostInfo::SetPostType(PostInfoType type) {
    const std::string key = type == PostInfoType::REWARD_POST ? "goods_stampwallet"
                            : type == PostInfoType::PICK_POST ? "goods_stamp_stamp"
                                                              : "goods_stamp_item";
    SetTitle(TextHelper::GetText("stamp_title_" + key));
    desc->text = TextHelper::GetText("stamp_desc_" + key);
    icon->SetPicture(key);
}
