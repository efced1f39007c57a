#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"

// Covers the whole screen while the scene behind it changes, with a neighbour who has a tip if that takes longer. It
// survives the change, and ends once it has opened again.
class ScreenTransitionect : public Component, public IPointerClick {
    COMPONENT(ScreenTransitionect, Component)

public:
    static ScreenTransitionect& Make();

    Routine In();
    Routine Out();

private:
    void PointerClick(Pointer&) override {} // whoever taps it doesn't mean what lies beneath
    void ChooseTip();
    Routine ShowTip();

    Ref<SceneObject> circle; // grows over the screen
    Ref<SceneObject> tip;
    Ref<Label> infoText;
    Ref<SceneObject> characters; // each is named as the keys of its tips begin: "tip_cat" has "tip_cat_text_001" ...
    bool isCovered = false;
};

// Shows the version of the game.
class UIVersion : public Component {
    COMPONENT(UIVersion, Component)

    void Started() override;

    Ref<Label> versionText;
};
