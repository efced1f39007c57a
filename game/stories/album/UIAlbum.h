#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RecyclingList.h"

struct CharacterStoryChapterInfo;
struct CharacterStoryQuestInfo;
class UIAlbumItem;

// The album: a page for each neighbour, with a picture of each part of his story.
class UIAlbum : public Component {
    COMPONENT(UIAlbum, Component)

public:
    Routine TurnTo(const CharacterStoryQuestInfo& quest); // to the page with its picture
    // Glues in a picture that the player has just won, and opens it.
    Routine OpenStoryClearAlbum(const CharacterStoryQuestInfo& quest);

private:
    void Created() override;
    void Started() override;

    Ref<RecyclingList> suites;
};

// One page of it.
class UIAlbumSuite : public Component {
    COMPONENT(UIAlbumSuite, Component)

public:
    void Init(const CharacterStoryChapterInfo& chapter);

private:
    Ref<Skeleton> face;
    Ref<Box> paper;
    Ref<Label> title, count;
    Ref<SceneObject> full; // what a page gets that lacks nothing
    std::vector<Ref<UIAlbumItem>> albumItems;
};

// A place for a picture. The cat keeps that of the next one.
class UIAlbumItem : public Component {
    COMPONENT(UIAlbumItem, Component)

public:
    void Init(const CharacterStoryQuestInfo* quest, bool isNext);
    const CharacterStoryQuestInfo* Quest() const { return quest; }
    Routine GlueIn();
    void SendCatAway() { cat->SetActive(false); }
    // In the player's hand it comes alive.
    void Open(bool isNew);

private:
    void OnClickReplay();

    Ref<Image> albumImage;
    Ref<SceneObject> print, tape, corners, cat, newMark;
    Ref<Label> title;
    const CharacterStoryQuestInfo* quest = nullptr;
};
