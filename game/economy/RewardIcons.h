#pragma once

#include "engine/scene/Callback.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/Hook.h"
#include "game/core/TimeFormatter.h"
#include "game/economy/RewardItem.h"

// A small picture of something that can be won, and how much of it. The layouts that show rewards have one at their
// root.
class UIRewardIcon : public Component {
    COMPONENT(UIRewardIcon, Component)

public:
    virtual void SetItem(const RewardItem& item) = 0;

    void SetCountText(const std::string& text);
    void SetActiveCountText(bool active);

    Ref<Image> icon;

protected:
    Ref<Label> count;
};

class UIBlock : public UIRewardIcon {
    COMPONENT(UIBlock, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override;
    void SetBlock(const std::string& id); // an empty one shows none
    void SetCount(int count) { SetCountText(fmt::format("x{}", count)); }

    void SetButtonEnabled(bool enabled);
    // Takes the place of the information about the block.
    void SetOnClickAction(Callback<> action) { clickAction = std::move(action); }
    inline static Hook<void(const std::string& blockID)> showInfo;

private:
    void OnClick();

    Ref<SceneObject> infoIcon; // there while a click tells more
    std::string blockID;
    Callback<> clickAction;
};

class UIGoods : public UIRewardIcon {
    COMPONENT(UIGoods, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override;
    void SetGoods(UserGoodsKind kind, int count);
    void SetIcon(const std::string& picture, int count);

    static std::string PictureOf(UserGoodsKind kind);

private:
    std::string sign = "+"; // before the count
};

// For events: a pile that grows with the amount.
class UIEventGoods : public UIRewardIcon {
    COMPONENT(UIEventGoods, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override;
    void SetGoods(UserGoodsKind kind, int count);

private:
    Ref<Image> smallIcon;
};

class UIInfiniteEnergy : public UIRewardIcon {
    COMPONENT(UIInfiniteEnergy, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override { SetInfiniteEnergy(item.count); }
    void SetInfiniteEnergy(int seconds) { SetCountText(TimeFormatter::ToNonZeroText(seconds)); }
};

class UIHouse : public UIRewardIcon {
    COMPONENT(UIHouse, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override { SetHouse(item.id); }
    void SetHouse(const std::string& id);

private:
    void OnClick();

    std::string houseID;
};

class UIAnimal : public UIRewardIcon {
    COMPONENT(UIAnimal, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override { SetAnimal(item.id); }
    void SetAnimal(const std::string& id);

private:
    void OnClick();

    std::string animalID;
};

class UIStampWallet : public UIRewardIcon {
    COMPONENT(UIStampWallet, UIRewardIcon)

public:
    void SetItem(const RewardItem& item) override {
        SetCount(item.count);
        SetActiveCountText(item.count > 1);
    }
    void SetCount(int count) { SetCountText(fmt::format("x{}", count)); }

    // Says what comes in stamp boxes. The post box answers.
    inline static Hook<void()> showInfo;

private:
    void OnClick() { showInfo(); }
};
