#include "game/economy/UIPopupUserLevel.h"

#include "game/core/LocalizationManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/UserLevelManager.h"

REGISTER(UIPopupUserLevel, levelUpButton, levelText, infoText, expText, expProgressbar, rewardsRoot, trophy,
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
    expText->text = fmt::format("{}/{}", levels.GetLevelExp(exp), isMax ? 0 : levels.GetLevelExpSpan());
    expProgressbar->SetValue(levels.GetExpRatio(exp));
    levelUpButton->SetButtonEnabled(levels.CanLevelUp(exp));
    levelUpButton->object->SetActive(!isMax);
    rewardsRoot->SetActive(!isMax);
    trophy->SetActive(isMax);
    rewards = CreateRewardItemViews(GetRewardItems(levels.GetLevelRewards(), true), *rewardsRoot);
}

void UIPopupUserLevel::TryLevelUp() {
    if (isBusy) return;
    auto given = UserLevelManager::Instance().LevelUp(Exp());
    if (!given) return;
    isBusy = true;
    if (levelUpEffect) levelUpEffect->Restart();
    StartRoutine(GoOnAfter(showReceipt(*given)));
}

Routine UIPopupUserLevel::GoOnAfter(Ref<UIPopupBase> receipt) {
    if (receipt) {
        co_await WaitForPopupClose(receipt);
    } else {
        FlyingRewardManager::Instance()->Flying(RewardDisplayUtility::ToFlyingRewards(rewards));
    }
    isBusy = false;
    expProgressbar->ForceValue(0);
    Refresh();
}
