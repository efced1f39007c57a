#pragma once

#include "engine/animation/Skeleton.h"
#include "game/ui/UILayoutControl.h"

// The way to the stories in the town's HUD. Whoever is telling one looks out of his letter.
class UIButtonCharacterStoryStart : public UILayoutChildBase {
    COMPONENT(UIButtonCharacterStoryStart, UILayoutChildBase)

public:
    bool IsVisible() override;
    void AfterVisible() override;
    void OnClickLayoutChild() override;

private:
    void Created() override;

    Ref<SceneObject> newIcon;
    Ref<Skeleton> teller;
};

// A letter over a neighbour who has a story to tell. It leads to it.
class UICharacterStoryMark : public Component {
    COMPONENT(UICharacterStoryMark, Component)

public:
    std::string chapterID;

private:
    void OnClick();
};
