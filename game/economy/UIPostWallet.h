#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Particles.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/RewardIcons.h"

// An envelope from the post. It opens, what was in it comes out, and from there it can fly. A stamp that the player has
// in full becomes a master point before his eyes.
class UIPostWallet : public Component, public IPostWallet {
    COMPONENT(UIPostWallet, Component)

public:
    void SetItem(const RewardItem& item);
    void Hurry() { opening->speed = 5; }
    bool IsEmpty() const { return !icon->object->Active(); }

    RoutineHandle PlayBoxOpenDirection() override { return StartRoutine(Open()); }
    RewardItem FinalItem() const override;
    std::string FinalItemID() const override { return PictureOf(FinalItem()); }
    Vec2 ItemPosition() const override { return icon->object->WorldCentre(); }
    Vec2 ItemSize() const override { return icon->object->RectSize(); }

private:
    Routine Open();
    void ShowItem(const RewardItem& shown);
    static std::string PictureOf(const RewardItem& item);

    Ref<Image> icon;
    Ref<Label> count;
    Ref<SceneObject> duplicationText;
    Ref<AnimationPlayer> opening;
    Ref<Particles> shine;
    RewardItem item;
};
