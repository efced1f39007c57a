/*
 * Shows how far the player is within the current level and lets him go up one level per tap.
 * Changes of experience lead to Refresh, which redraws everything and decides whether the button
 * works. A tap runs TryLevelUp, which opens the receipt and leaves the rest to GoOnAfter. Until
 * the receipt is closed, isBusy holds back both taps and redraws.
 */
#include "game/economy/UIPopupUserLevel.h"

#include "engine/animation/Tween.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/NativeManager.h"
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
    // Keeps the level before on display behind the receipt. GoOnAfter clears the flag before it
    // calls this.
    if (isBusy) return;
    auto& levels = UserLevelManager::Instance();
    auto& texts = LocalizationManager::Instance();
    const int exp = Exp(), span = levels.GetLevelExpSpan();
    const bool isMax = levels.IsMaxLevel();
    levelText->text = std::to_string(levels.Level());
    infoText->text = texts.GetText(isMax                    ? "user_level_popup_info_maxlevel"
                                   : levels.CanLevelUp(exp) ? "user_level_popup_info_full"
                                                            : "user_level_popup_info");
    // The total may exceed what the level needs, so the text stops at the span: for a level from
    // 100 to 250, a total of 300 reads 150/150, not 200/150.
    expText->text =
        isMax ? texts.GetText("max_level") : fmt::format("{}/{}", std::min(levels.GetLevelExp(exp), span), span);
    expProgressbar->SetValue(levels.GetExpRatio(exp));
    levelUpButton->SetButtonEnabled(levels.CanLevelUp(exp));
    next->SetActive(!isMax);
    trophy->SetActive(isMax);
    rewards = CreateRewardItemViews(GetRewardItems(levels.GetLevelRewards(), true), *rewardsRoot);
}

void UIPopupUserLevel::TryLevelUp() {
    if (isBusy) return;
    const Earned won = UserLevelManager::Instance().LevelUp(Exp());
    if (!won) return;
    isBusy = true;
    SoundManager::PlayEffect(SoundId::EFFECT_reward);
    NativeManager::HapticVibrate(HapticType::Success);
    if (levelUpEffect) levelUpEffect->Restart();
    StartRoutine(GoOnAfter(UIPopupExploreDirection::Open(ExploreDirectionType::REWARD_BLOCK_LEVELUP, won)));
}

Routine UIPopupUserLevel::GoOnAfter(Ref<UIPopupBase> receipt) {
    co_await WaitForPopupClose(receipt);
    isBusy = false;
    // Emptied first, so that the new level's share is set from zero and not from the old level's
    // bar.
    expProgressbar->ForceValue(0);
    Refresh();
    // The experience may suffice for several levels. The popup stays while another can be taken
    // and closes otherwise, also at the last level.
    if (!UserLevelManager::Instance().CanLevelUp(Exp())) co_return Close();
    for (auto& [item, icon] : rewards) {
        icon->scale = {};
        Tween::Scale(*icon, 1, 0.25f).With(Ease::OutBack);
    }
}
