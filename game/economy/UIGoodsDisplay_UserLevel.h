#pragma once

#include "engine/ui/ProgressBar.h"
#include "game/economy/UIGoodsDisplay.h"

// The player's level, and how far the next one is.
class UIGoodsDisplay_UserLevel : public UIGoodsDisplay {
    COMPONENT(UIGoodsDisplay_UserLevel, UIGoodsDisplay)

public:
    UserGoodsKind GoodsType() const override { return UserGoodsKind::Exp; }

private:
    void Started() override;
    void ShowValue(int exp, bool animated) override;
    bool CanTouch() const override { return !IsOverPopup(); }
    void OnClick() override;

    Ref<Label> currentLevel;
    Ref<ProgressBar> expProgressbar;
    Ref<SceneObject> maxExpEffect; // there while the next level waits to be taken
};
