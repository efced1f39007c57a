#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/economy/RewardItem.h"

// A small picture of something that can be won, and how much of it. The layouts that show rewards have one at their
// root.
class UIRewardIcon : public Component {
    COMPONENT(UIRewardIcon, Component, icon, count, button)

public:
    virtual void SetItem(const RewardItem& item) = 0;

    void SetCountText(const std::string& text);
    void SetActiveCountText(bool active);
    void SetGrey(bool grey); // got already

protected:
    Ref<Image> icon;
    Ref<Label> count;
    Ref<Button> button;
};

class UIBlock : public UIRewardIcon {
    COMPONENT(UIBlock, UIRewardIcon, infoIcon, OnClick)

public:
    void SetItem(const RewardItem& item) override;
    void SetBlock(const std::string& blockID); // an empty one shows none
    void SetCount(int count) { SetCountText(fmt::format("x{}", count)); }

    // Takes the place of the block's own information.
    void SetOnClickAction(std::function<void()> action) { clickAction = std::move(action); }
    void SetButtonEnabled(bool enabled);

private:
    void OnClick();

    Ref<SceneObject> infoIcon; // there while a click tells more
    std::string blockID;
    std::function<void()> clickAction;
};

class UIGoods : public UIRewardIcon {
    COMPONENT(UIGoods, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override;
    void SetGoods(UserGoodsKind kind, int count);
    void SetIcon(const std::string& picture, int count);
};
