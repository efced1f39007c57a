#pragma once

#include "game/events/calendars/UIPopupAttendance.h"
#include "game/ui/UIButtonController.h"

// A calendar on the square. Beside each gift the squirrel has coins for those who watch a film with him.
class UIPopupAttendanceSeason : public UIPopupAttendance {
    COMPONENT(UIPopupAttendanceSeason, UIPopupAttendance)

private:
    void Refresh() override;
    void OnClickAds();
    Routine Watch();

    Ref<UIButtonController> ads;
    Ref<SceneObject> squirrel;
    RoutineHandle watching;
};
