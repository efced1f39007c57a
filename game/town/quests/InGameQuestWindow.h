#pragma once

#include "game/board/IInGameWishes.h"
#include "game/core/Modules.h"
#include "game/town/quests/UIMissionItem.h"
#include "game/town/quests/UIQuestItem_InGame.h"

// The washing line above the town's board. On it hangs a note for each wish that is left, first those whose things are
// there. It follows its giver: what he doesn't ask for any more goes, and what is new is hung up.
class InGameQuestWindow : public Component, public IInGameWishes, public IInitialization {
    COMPONENT(InGameQuestWindow, Component)

public:
    void Initialization() override;
    SceneObject& Neighbour() const { return *neighbour->object; }
    SceneObject* WaitsForTap() const override;
    SceneObject& Taker() const override;

private:
    void Created() override { ofScene = this; }
    void LateUpdate() override;
    void HangOutMissing();
    Routine HangOut();
    Routine TakeDown(Ref<UIMissionItem> item);
    void Refresh();
    void OnClear(UIMissionItem& item);

    Ref<UIQuestItem_InGame> neighbour;
    Ref<AnimationPlayer> bird;
    Ref<SceneObject> behind; // the first thing that hangs behind the wishes
    MissionGiver* giver = nullptr;
    bool hasChanged = false; // what is there, or what is asked for
};
