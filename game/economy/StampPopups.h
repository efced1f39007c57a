#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/economy/Rewards.h"
#include "game/economy/UIPostWallet.h"
#include "game/ui/UIPopupBase.h"

// Stamp boxes that the player has just got: their envelopes open one right after the other, and what was in them flies
// away. Then it closes by itself. A tap hurries them.
class UIPopupDefaultPost : public UIPopupBase {
    COMPONENT(UIPopupDefaultPost, UIPopupBase)

public:
    static UIPopupDefaultPost* Pick(const Rewards& rewards);

private:
    Routine OpenAll();
    void Hurry() { isHurried = true; }

    Ref<SceneObject> wallets;
    bool isHurried = false;
};

ENUM(PostInfoType, REWARD_POST, PICK_POST, PICK_ITEM)

// Tells what envelopes and stamps are.
class UIPopupPostInfo : public UIPopupBase {
    COMPONENT(UIPopupPostInfo, UIPopupBase)

public:
    void SetPostType(PostInfoType type);

private:
    Ref<Label> desc;
    Ref<Image> icon;
};
