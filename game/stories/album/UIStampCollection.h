#pragma once

#include "engine/animation/Skeleton.h"
#include "engine/ui/Box.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RecyclingList.h"
#include "game/ui/Widgets.h"

struct CharacterStoryChapterInfo;
struct CharacterStoryStampInfo;

// The book's page of stamps, a row for each neighbour, and the points for those that came once too often.
class UIStampCollection : public Component {
    COMPONENT(UIStampCollection, Component)

private:
    void Created() override;
    void Started() override;
    void ShowPoints(int count);
    void OnClickMasterPoint();

    Ref<RecyclingList> chapters;
    Ref<Label> masterPointText;
    Ref<SceneObject> noti;
};

class UIStampCollectionChapter : public Component {
    COMPONENT(UIStampCollectionChapter, Component)

public:
    void Init(const CharacterStoryChapterInfo& chapter);

private:
    Ref<UIRecycleObject> stamps;
    Ref<Skeleton> face;
    Ref<Label> titleText, countText;
};

// A stamp that a story asks for: whole, as many pieces of it as the player has, or none yet.
class UIStampCollectionItem : public Component {
    COMPONENT(UIStampCollectionItem, Component)

public:
    void Init(const CharacterStoryStampInfo& stamp);

private:
    Ref<Box> paper;
    std::vector<Ref<Image>> stampImages; // pale where it is lacking, and on the stamp itself
    Ref<SceneObject> owned, lacking, complete, count, noti;
    Ref<Label> countText;
};
