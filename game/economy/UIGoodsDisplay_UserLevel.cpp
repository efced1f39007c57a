/*
 * Shows the experience counter as a level number and a bar, both worked out anew on each draw from
 * UserLevelManager.
 */
#include "game/economy/UIGoodsDisplay_UserLevel.h"

#include "game/core/TextHelper.h"
#include "game/economy/UserLevelManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIGoodsDisplay_UserLevel, currentLevel, expProgressbar, maxExpEffect)

void UIGoodsDisplay_UserLevel::Started() {
    UIGoodsDisplay::Started();
    // The level is not part of the value that GoodsManager reports, so a level-up needs a redraw
    // of its own.
    UserLevelManager::Instance().AddLevelUpListener(this, [this](int, int) { Refresh(); });
}

void UIGoodsDisplay_UserLevel::ShowValue(int exp, bool animated) {
    auto& levels = UserLevelManager::Instance();
    currentLevel->text = NumberFormatHelper::Format(levels.Level());
    float ratio = levels.GetExpRatio(exp);
    // Animated changes let the bar move; a refresh sets it directly.
    animated ? expProgressbar->SetValue(ratio) : expProgressbar->ForceValue(ratio);
    maxExpEffect->SetActive(levels.CanLevelUp(exp));
}

void UIGoodsDisplay_UserLevel::OnClick() { UIManager::Instance()->OpenPopup<UIPopupBase>("UIPopupUserLevel"); }
