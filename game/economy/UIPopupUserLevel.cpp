#include "game/economy/UIPopupUserLevel.h"

#include "engine/animation/Tween.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/SoundManager.h"

REGISTER(UIPopupUserLevel, levelUpButton, levelText, infoText, expText, expProgressbar, next, rewardsRoot, trophy,
         levelUpEffect, TryLevelUp)

static int Exp() { return GoodsManager::Instance().GetGoods(UserGoodsKind::Exp); }

void UIPopupUserLevel::Initialization() {
    GoodsManager::Instance().AddChangeListener(UserGoodsKind::Exp, this, [this](int, int) { Refresh(); });
    Refresh();
    expProgressbar->ForceValue(expProgressbar->Value());
}

void UIPopupUserLevel::Refresh() {
    if (isBusy) return;
    auto& levels = UserLevelManager::Instance();
    auto& texts = LocalizationManager::Instance();
    int exp = Exp();
    bool isMax = levels.IsMaxLevel();
    levelText->text = std::to_string(levels.Level());
    infoText->text = texts.GetText(isMax                    ? "user_level_popup_info_maxlevel"
                                   : levels.CanLevelUp(exp) ? "user_level_popup_info_full"
                                                            : "user_level_popup_info");
    expText->text =
        isMax ? texts.GetText("max_level") : fmt::format("{}/{}", levels.GetLevelExp(exp), levels.GetLevelExpSpan());
    expProgressbar->SetValue(levels.GetExpRatio(exp));
    levelUpButton->SetButtonEnabled(levels.CanLevelUp(exp));
    next->SetActive(!isMax);
    trophy->SetActive(isMax);
    rewards = CreateRewardItemViews(GetRewardItems(levels.GetLevelRewards(), true), *rewardsRoot);
}

void UIPopupUserLevel::TryLevelUp() {
    if (isBusy) return;
    auto given = UserLevelManager::Instance().LevelUp(Exp());
    if (!given) return;
    isBusy = true;
    SoundManager::PlayEffect(SoundId::EFFECT_reward);
    if (levelUpEffect) levelUpEffect->Restart();
    StartRoutine(GoOnAfter(showReceipt(*given)));
}

Routine UIPopupUserLevel::GoOnAfter(Ref<UIPopupBase> receipt) {
    if (receipt)
        co_await WaitForPopupClose(receipt);
    else
        co_await SendRewards();
    isBusy = false;
    expProgressbar->ForceValue(0);
    Refresh();
    for (auto& [item, icon] : rewards) {
        icon->scale = {};
        Tween::Scale(*icon, 1, 0.25f).With(Ease::OutBack);
    }
}

// They leave one after the other, before those of the next level take their places.
Routine UIPopupUserLevel::SendRewards() {
    FlyingRewardManager::Options options;
    options.delay = 0.15f;
    auto flying = RewardDisplayUtility::ToFlyingRewards(rewards);
    for (auto& reward : flying)
        reward.onStart = {reward.startRect, [icon = reward.startRect] { Tween::Scale(*icon, 0, 0.15f); }};
    FlyingRewardManager::Instance()->Flying(flying, options);
    co_await Seconds(options.delay * float(flying.size()) + 0.15f);
}
