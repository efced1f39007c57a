#pragma once

#include "engine/ui/InputField.h"
#include "game/ui/UIPopupBase.h"

// Deletes the player's account and all that he has, once he has written that he means it.
class UIPopupDeleteAcc : public UIPopupBase {
    COMPONENT(UIPopupDeleteAcc, UIPopupBase)

    void OnClickOK();
    Routine Delete();

    Ref<InputField> input;
    RoutineHandle deleting;
};
