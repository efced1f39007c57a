#pragma once

#include "engine/ui/Label.h"
#include "game/events/UIPopupGoodbye.h"

// The table is cleared, but for the bowl in which the cat sleeps.
class UIPopupAnniversaryEnd : public UIPopupGoodbye {
    COMPONENT(UIPopupAnniversaryEnd, UIPopupGoodbye)

public:
    void Init(bool allHaveEaten, const Earned& won);

private:
    Ref<Label> words;
};
