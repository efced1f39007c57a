#pragma once

#include "game/stories/CharacterStoryManager.h"
#include "game/stories/UICharacterStoryQuest.h"
#include "game/stories/UIPopupCharacterStoryCompleteReward.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIPopupSystem.h"
#include "tests/game/board/Player.h"

// Knows how the neighbours' own stories are played, on their boards.
class StoryPlayer : public Player {
protected:
    static CharacterStoryManager& Stories() { return CharacterStoryManager::Instance(); }
    static void Press(SceneObject& object) { object.GetBelow<Button>()->click(); }

    bool Wish() override {
        SceneObject* ready = IInGameWishes::ofScene->WaitsForTap();
        if (ready) Press(*ready);
        return ready;
    }
    // Whatever stands before the board: somebody talks, a question, what has been won.
    bool GoOn() {
        auto ui = UIManager::Instance();
        if (auto dialogue = UIDialog::Current())
            dialogue->Next();
        else if (auto question = ui->FindPopup<UIPopupSystem>())
            Press(*question->object->Find("Panel/Body/Buttons/OK"));
        else if (auto won = ui->FindPopup<UIPopupCharacterStoryCompleteReward>())
            Press(*won->object);
        else
            return false;
        return true;
    }
};
