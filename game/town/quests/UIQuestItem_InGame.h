#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "game/town/quests/QuestInfo.h"
#include "game/ui/Widgets.h"

// The neighbour at the head of the washing line. He holds a sign that counts his wishes, and leads home once all are
// fulfilled. While somebody else has his turn there, he stays away.
class UIQuestItem_InGame : public Component {
    COMPONENT(UIQuestItem_InGame, Component)

public:
    bool IsDone() const;
    void Praise(const MissionInfo& mission); // says what has been done
    bool IsSpeaking() const { return bubble->Active(); }

private:
    void Started() override;
    void ShowCount();
    Routine Say();
    void GoHome();

    Ref<SceneObject> bubble;
    RoutineHandle saying;
    Ref<Skeleton> figure;
    Ref<ObjectGroupActivate> sign; // while something is left to do, and when all is done
    Ref<Label> count, says;
    const QuestInfo* quest = nullptr;
};
