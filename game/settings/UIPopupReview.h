#pragma once

#include "game/ui/UIPopupBase.h"

// Asks for a few kind words in the store. Whoever goes without an answer is asked again later.
class UIPopupReview : public UIPopupBase {
    COMPONENT(UIPopupReview, UIPopupBase)

public:
    void Close() override;

private:
    void OnClickYes();
    void OnClickNo();
};
