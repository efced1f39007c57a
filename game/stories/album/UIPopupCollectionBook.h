#pragma once

#include "game/ui/UIPopupBase.h"
#include "game/ui/UITabParent.h"
#include "game/ui/Watcher.h"

class UIAlbum;
struct CharacterStoryQuestInfo;

// The book of the town: a diary of its days, the stamps of the neighbours' stories, and a picture of each one.
class UIPopupCollectionBook : public UIPopupBase {
    COMPONENT(UIPopupCollectionBook, UIPopupBase)

public:
    enum Tab { DailyLog, Stamps, Album };
    // Without it the book opens at the diary.
    void SetTabIndex(Tab tab) { tabs->Init(tab); }
    void OpenAlbumAt(const CharacterStoryQuestInfo& quest); // at the page with its picture
    // Glues in the picture of a story that has just come to its end, and shows it.
    void OpenStoryClearAlbum(const CharacterStoryQuestInfo& quest);

private:
    Routine WaitAlbum(const CharacterStoryQuestInfo& quest);
    void Destroyed() override;

    Ref<UITabParent> tabs;
    Ref<UIAlbum> album;
};

// The book's tabs: they say where there is something new.
class UITabParentCollectBook : public UITabParent {
    COMPONENT(UITabParentCollectBook, UITabParent)

private:
    void RefreshNoti() override;
    void Enabled() override { StartRoutine(Watch()); }
    Routine Watch();
};

// The way to the book in the town's HUD, once Mr Thistle has found it.
class UIButtonCharacterStoryCollection : public Watcher {
    COMPONENT(UIButtonCharacterStoryCollection, Watcher)

private:
    void Refresh() override;
    void OnClick();

    Ref<SceneObject> root, newObj;
};
