#pragma once

#include "engine/scene/Callback.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Hook.h"
#include "game/economy/RewardItem.h"

// What a thing that can be won looks like, wherever it is shown.
struct RewardLook {
    std::string picture;
    std::string amount; // "20", "x3", "10m", or empty if there is only one
    UserGoodsKind kind = UserGoodsKind::None;
};

RewardLook LookOf(const RewardItem& item);

// A small picture of something that can be won, and how much of it. What surrounds it is up to the layout. A tap tells
// more, if it has a button:
//
//   <UIRewardIcon icon="Icon" count="Count"/><TouchArea/><Button click="UIRewardIcon.OnClick"/>
class UIRewardIcon : public Component {
    COMPONENT(UIRewardIcon, Component)

public:
    void SetItem(const RewardItem& its);
    void SetBlock(const std::string& id) { SetItem({RewardItemKind::BLOCK, id}); } // an empty one shows none
    void SetCountText(const std::string& text);

    void SetButtonEnabled(bool enabled);
    // Takes the place of what a tap tells.
    void SetOnClickAction(Callback<> action) { clickAction = std::move(action); }

    // Explains any block. The board answers.
    inline static Hook<void(const std::string& blockID)> tellAboutBlock;

    Ref<Image> icon;

protected:
    Ref<Label> count;

private:
    void OnClick();

    Ref<Box> plate;      // takes the colour of what lies on it
    bool isPile = false; // goods lie there as a pile that grows with the amount
    RewardItem item;
    Callback<> clickAction;
};
