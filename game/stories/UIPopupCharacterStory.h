#pragma once

#include "engine/ui/Groups.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "game/economy/UIRewardRow.h"
#include "game/stories/CharacterStoryInfo.h"
#include "game/ui/UIPopupBase.h"
#include "game/ui/Widgets.h"

#include <set>

// What the player can do with a part of a story. One that could begin waits while he plays another.
ENUM(CharacterStoryQuestState, Cleared, Lock, Continue, Start, Wait)

// A part of a story in the list. At its left is the picture that it brings, or the stamps that it still needs.
class UIItemCharacterStoryQuest : public Component {
    COMPONENT(UIItemCharacterStoryQuest, Component)

public:
    void Show(const CharacterStoryQuestInfo& quest, bool isNew);
    static CharacterStoryQuestState StateOf(const CharacterStoryQuestInfo& quest);

private:
    void ShowConditions();
    void OnClickStart();
    void OnClickContinue();
    void OnClickWait();
    void OnClickPicture();
    void OnClickStamps();

    Ref<Label> title, text, countText;
    Ref<ObjectGroupActivate> looks; // one for each state
    Ref<Image> picture;
    Ref<CanvasGroup> colours;        // of the picture
    Ref<SceneObject> stamps, before; // what it needs: stamps, and what must have happened
    Ref<UIRewardRow> prizes;
    Ref<SceneObject> newIcon;
    const CharacterStoryQuestInfo* quest = nullptr;
};

// All stories that the neighbours tell, each with its parts. Whoever is tapped above comes up below.
class UIPopupCharacterStory : public UIPopupBase {
    COMPONENT(UIPopupCharacterStory, UIPopupBase)

public:
    void Initialization() override;
    void ShowChapter(const std::string& chapterID);

private:
    void LateUpdate() override;
    void ShowSenders();
    void FillChapter(SceneObject& item, const CharacterStoryChapterInfo& chapter);

    Ref<SceneObject> senders;
    Ref<RecyclingList> list;
    std::set<std::string> newQuests; // since the list was last open
    int shown = -1;                  // the chapter in the middle
};
