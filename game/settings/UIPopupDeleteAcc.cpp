#include "game/settings/UIPopupDeleteAcc.h"

#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/server/NetworkManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDeleteAcc, input, OnClickOK)

void UIPopupDeleteAcc::OnClickOK() {
    if (!deleting.Done()) return;
    if (strcasecmp(input->Text().c_str(), "OK") == 0)
        deleting = StartRoutine(Delete());
    else
        UIManager::Instance()->ShowMessage(TextHelper::GetText("input_ok"));
}

Routine UIPopupDeleteAcc::Delete() {
    const CloseBan ban(*this);
    const auto deleted = co_await NetworkManager::Instance()->ApiAccountDelete();
    if (!deleted || !*deleted) co_return; // he has heard why
    const HiddenHud hidden;
    const PlayersAnswer isRead = UIManager::Instance()->ShowMessage(TextHelper::GetText("delete_account_complete") +
                                                                    "\n" + TextHelper::GetText("restart_game"));
    co_await isRead;
    GameManager::GetManager()->GoIntro(false);
}
