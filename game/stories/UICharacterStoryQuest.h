#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Groups.h"
#include "game/board/IInGameWishes.h"
#include "game/economy/UIRewardRow.h"
#include "game/stories/CharacterStoryInfo.h"
#include "game/town/quests/UIMissionItem.h"

// A kind of block that a letter asks for, and how many of them are there.
class UICharacterStoryMissionTarget : public Component {
    COMPONENT(UICharacterStoryMissionTarget, Component)

public:
    void Show(const CharacterStoryMissionTarget& target);
    bool Refresh(); // whether there are enough

private:
    Ref<UIMissionTargetBlock> block;
    Ref<Label> countText;
    const CharacterStoryMissionTarget* target = nullptr;
};

// A page of the letter: the next thing that its writer asks for, and what it brings. Once all is there, that becomes
// the button.
class UICharacterStoryMission : public Component {
    COMPONENT(UICharacterStoryMission, Component)

public:
    void Show(const CharacterStoryMissionInfo* mission); // without one nothing is asked for
    void Refresh();
    bool IsReady() const { return isReady; }
    Event<const CharacterStoryMissionInfo&> clearEvent;

private:
    void OnClick();

    Ref<Label> title;
    Ref<SceneObject> targets;
    Ref<ObjectGroupActivate> looks; // something is missing, or all is there
    const CharacterStoryMissionInfo* mission = nullptr;
    bool isReady = false;
};

// The letter above a story's board. Its picture develops with each page, and leads to the end once it is done.
class UICharacterStoryQuest : public Component, public IInGameWishes {
    COMPONENT(UICharacterStoryQuest, Component)

public:
    void Show(const CharacterStoryQuestInfo& quest);
    SceneObject* WaitsForTap() const override;
    SceneObject& Taker() const override { return *figure->object; }

private:
    void Created() override { ofScene = this; }
    void LateUpdate() override;
    void ShowProgress();
    void OnClear(const CharacterStoryMissionInfo& mission);
    Routine TurnPage(const CharacterStoryMissionInfo& cleared);
    void OnClickPicture();
    void OnClickEnding();
    Routine Finish();

    Ref<Skeleton> figure;
    Ref<UICharacterStoryMission> page;
    Ref<Image> picture;
    Ref<CanvasGroup> colours; // of the picture
    Ref<Label> countText;
    Ref<SceneObject> ending; // the way there, once nothing is asked for any more
    const CharacterStoryQuestInfo* quest = nullptr;
    bool hasChanged = false; // what lies on the board
    RoutineHandle turning, finishing;
};
