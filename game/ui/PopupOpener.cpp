/*
 * Hands its popup key to the UI manager when Open is called.
 */
#include "game/ui/PopupOpener.h"

#include "game/ui/UIManager.h"

REGISTER(PopupOpener, popup, Open)

void PopupOpener::Open() { UIManager::Instance()->OpenPopup<UIPopupBase>(popup); }
