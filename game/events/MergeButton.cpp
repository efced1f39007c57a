/*
 * Go closes the popup it stands in, then enters the game from the town; a close ban stops both.
 */
#include "game/events/MergeButton.h"

#include "game/town/OutGameManager.h"
#include "game/ui/UIPopupBase.h"

REGISTER(MergeButton, Go)

void MergeButton::Go() {
    auto popup = object->GetAbove<UIPopupBase>();
    if (popup->IsCloseBanned()) return;
    popup->Close();
    if (auto town = GameManager::GetManager<OutGameManager>()) town->GoInGame();
}
