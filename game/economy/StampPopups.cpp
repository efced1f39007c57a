#include "game/economy/StampPopups.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundId.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDefaultPost, wallets)
REGISTER(UIPopupPostInfo, desc, icon)

UIPopupDefaultPost* UIPopupDefaultPost::Pick(const Rewards& rewards) {
    auto fill = [&](UIPopupDefaultPost& popup) {
        for (auto& stamp : rewards.stampBoxesResult)
            Layouts::Create("PostWallet", popup.wallets)
                .Get<UIPostWallet>()
                ->SetItem({RewardItemKind::STAMP_BOX, stamp.stampID, 1, stamp});
        popup.StartRoutine(popup.OpenAll());
    };
    return UIManager::Instance()->OpenPopup<UIPopupDefaultPost>(fill, SoundId::EFFECT_reward);
}

Routine UIPopupDefaultPost::OpenAll() {
    std::optional<CloseBan> ban(*this);
    std::vector<FlyingRewardInfo> flying;
    for (auto wallet : wallets->AllBelow<UIPostWallet>()) {
        wallet->object->scale = {};
        Tween::Scale(*wallet->object, 1, 0.25f).With(Ease::OutBack).Delay(0.2f * float(flying.size()));
        FlyingRewardInfo& stamp = flying.emplace_back();
        stamp.type = FlyingRewardType::STAMP;
        stamp.postWallet = wallet;
        stamp.onComplete = {wallet, [wallet] { Tween::Scale(*wallet->object, 0, 0.2f); }};
    }
    co_await Seconds(0.3 + 0.2 * double(flying.size()));
    if (!flying.empty()) co_await FlyingRewardManager::Instance()->Flying(flying);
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
