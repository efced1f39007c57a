#pragma once

#include "game/ui/UIPopupBase.h"

// On Monday the guests have left, and written into the book: three of them, others each week.
class UIPopupWeekendReviews : public UIPopupBase {
    COMPONENT(UIPopupWeekendReviews, UIPopupBase)

public:
    void Initialization() override;

private:
    Ref<SceneObject> reviews;
};
