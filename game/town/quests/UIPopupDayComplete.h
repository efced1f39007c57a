#pragma once

#include "game/ui/UIPopupBase.h"

// Evening falls, and the cat puts her paw on the calendar. It goes with a tap, or by itself.
class UIPopupDayComplete : public UIPopupBase {
    COMPONENT(UIPopupDayComplete, UIPopupBase)

public:
    void Open(int day);

private:
    Routine GoAfterwards();

    Ref<Label> leaf;               // what the cat has written
    Ref<SceneObject> next;         // the leaf of tomorrow, if there is one
    Ref<Label> nextDay, nextTitle; // what it's about
    float delay = 6;               // to read it all, until it closes
};
