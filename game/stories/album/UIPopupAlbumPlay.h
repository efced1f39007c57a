#pragma once

#include "engine/ui/Label.h"
#include "game/ui/UIPopupBase.h"

struct CharacterStoryQuestInfo;

// A picture of the album in the player's hand: it lives, and lets what was said be heard again.
class UIPopupAlbumPlay : public UIPopupBase {
    COMPONENT(UIPopupAlbumPlay, UIPopupBase)

public:
    // What is said below a new one writes itself.
    void Init(const CharacterStoryQuestInfo& quest, bool isNew);

private:
    Routine Write();
    Routine Write(Ref<Label> label, float lettersPerSecond);
    void OnClickPlay();
    void Hurry() { isHurried = true; }
    void OnClickClose() { StartRoutine(Leave()); }
    Routine Leave();

    Ref<SceneObject> picture;
    Ref<Label> title, desc;
    const CharacterStoryQuestInfo* quest = nullptr;
    bool isHurried = false;
};

// All dialogues of a story, one after the other, below its picture.
class UIPopupCharacterStoryReplay : public UIPopupBase {
    COMPONENT(UIPopupCharacterStoryReplay, UIPopupBase)

public:
    void SetPopup(const CharacterStoryQuestInfo& quest);

private:
    Routine Play(std::vector<std::string> dialogs, const CharacterStoryQuestInfo& quest);

    Ref<SceneObject> picture;
    Ref<Label> title;
};
