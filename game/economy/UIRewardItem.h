#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Particles.h"
#include "game/economy/RewardItem.h"

// A won thing as popups present it: it springs up, tells what it is when it is touched, and later flies from here.
class UIRewardItem : public Component {
    COMPONENT(UIRewardItem, Component)

public:
    // Takes the icon over.
    void Initialization(const RewardItemView& view, bool playOpening, float scale = 1);

    void SetCount(int count);
    const RewardItem& Item() const { return view.item; }
    Vec2 Position() const { return view.icon->WorldCentre(); }
    Vec2 ImgSize() const { return view.icon->RectSize(); }

private:
    void OnClick();

    Ref<SceneObject> itemRoot;
    Ref<AnimationPlayer> opening;
    Ref<Particles> particles;
    RewardItemView view;
};
