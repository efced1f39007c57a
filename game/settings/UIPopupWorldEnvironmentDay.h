#pragma once

#include "game/ui/UIPopupBase.h"

// Invites the player to a campaign outside the game, once.
class UIPopupWorldEnvironmentDay : public UIPopupBase {
    COMPONENT(UIPopupWorldEnvironmentDay, UIPopupBase)

    void OnClickGo();
};
