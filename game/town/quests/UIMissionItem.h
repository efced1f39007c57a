#pragma once

#include "engine/ui/Groups.h"
#include "game/economy/RewardIcons.h"
#include "game/town/quests/MissionGiver.h"
#include "game/ui/Widgets.h"

// How far a wish has come. The last thing that is missing is what one merges for next.
ENUM(WishState, Missing, LastMissing, Ready, Cleared)

// A slot for a block that somebody wishes for.
class UIMissionTargetBlock : public Component {
    COMPONENT(UIMissionTargetBlock, Component)

public:
    void SetBlock(const std::string& id); // without one there is no slot
    void SetState(WishState to);
    // None once it is there.
    std::string MissingBlock() const { return state < WishState::Ready ? blockID : ""; }

private:
    Ref<UIRewardIcon> uiBlock;
    Ref<ObjectGroupActivate> looks; // one for each state
    Ref<SceneObject> check;
    std::string blockID;
    WishState state = WishState::Missing;
};

// A mission as the player sees it: what is wished for, what of it is there, and what it brings. On the board it is a
// note on the washing line, in the town a row of a popup.
class UIMissionItem : public Component {
    COMPONENT(UIMissionItem, Component)

public:
    void Show(const MissionInfo& mission, MissionGiver& giver);
    const MissionInfo& Mission() const { return *mission; }

    // Looks what is there now.
    void Refresh();
    WishState State() const { return state; }
    bool IsClearReady() const { return state == WishState::Ready; }

    // Hands over the blocks, if they are there, and lets the rewards fly.
    void Clear();
    Event<UIMissionItem&> clearEvent;

private:
    void ShowPoints();
    void Fly(const MissionPoints& extra, Vec2 from) const;

    Ref<Label> title;
    Ref<UIMissionTargetBlock> firstTarget, secondTarget;
    Ref<ObjectGroupActivate> looks; // one for each state
    Ref<CanvasGroup> things;        // grey once they are given away

    Ref<SceneObject> points; // slips with what events pay beside

    const MissionInfo* mission = nullptr;
    MissionGiver* giver = nullptr;
    WishState state = WishState::Missing;
};
