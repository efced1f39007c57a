#pragma once

#include "game/ui/UIPopupBase.h"

// Evening falls, and the cat puts her paw on the calendar. It goes by itself.
class UIPopupDayComplete : public UIPopupBase {
    COMPONENT(UIPopupDayComplete, UIPopupBase)

public:
    void Open(int day);

private:
    Routine GoAfterwards();

    Ref<Label> leaf;    // what the cat has written
    float delay = 3.2f; // until it closes
};
