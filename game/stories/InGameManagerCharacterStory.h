#pragma once

#include "engine/ui/Box.h"
#include "game/board/InGameManager.h"
#include "game/core/Run.h"
#include "game/stories/UICharacterStoryQuest.h"

// The scene in which the player plays a neighbour's story: a board that lasts as long as this part of it, and the
// letter that says what for. Whatever is wrong with it leads back to the town, where he can begin another one.
class InGameManagerCharacterStory : public InGameManagerBase {
    COMPONENT(InGameManagerCharacterStory, InGameManagerBase)

public:
    bool PlayBGM() override;
    void LeaveForList();

    // He comes back to the town by way of the list.
    inline static PerRun<bool> isListAsked;

private:
    void RegisterModules() override;
    void Started() override;
    void OnBoardReady() override;
    void LayOut();
    Routine Receive();

    Ref<UICharacterStoryQuest> letter;
    Ref<Box> hour; // the sky's colours
    const CharacterStoryQuestInfo* quest = nullptr;
};
