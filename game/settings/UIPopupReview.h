#pragma once

#include "game/core/Run.h"
#include "game/ui/UIPopupBase.h"

// Asks for a few kind words in the store. Whoever goes without an answer is asked again later.
class UIPopupReview : public UIPopupBase {
    COMPONENT(UIPopupReview, UIPopupBase)

public:
    // The film of an evening has just been seen: then people are in the best mood to be asked.
    inline static PerRun<bool> isDayOver;

    void Close() override;

private:
    void OnClickYes();
    void OnClickNo();
};
