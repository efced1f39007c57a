#pragma once

#include "engine/animation/Skeleton.h"
#include "game/core/Modules.h"
#include "game/town/quests/UIMissionItem.h"

struct QuestInfo;

// The washing line above the board. On it hang the neighbour who asks, with a sign that counts, and a note for each
// wish that is left, first those whose things are there.
class InGameQuestWindow : public Component, public IInitialization {
    COMPONENT(InGameQuestWindow, Component)

public:
    void Initialization() override;
    SceneObject& Neighbour() const { return *neighbour; }
    // A note whose things are there, or the neighbour when all is done.
    SceneObject* WaitsForTap() const;

private:
    void LateUpdate() override;
    Routine HangOut();
    Routine Say();
    Routine TakeDown(Ref<UIMissionItem> item);
    void Refresh();
    void OnClear(UIMissionItem& item);
    void ShowCount();
    void GoHome();

    Ref<SceneObject> neighbour, bubble;
    RoutineHandle saying;
    Ref<Skeleton> figure;
    Ref<ObjectGroupActivate> sign; // while something is left to do, and when all is done
    Ref<Label> count, says;
    Ref<AnimationPlayer> bird;
    const QuestInfo* quest = nullptr;
    bool haveBlocksChanged = false;
};
