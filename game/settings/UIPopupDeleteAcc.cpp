#include "game/settings/UIPopupDeleteAcc.h"

#include "game/core/TextHelper.h"
#include "game/server/NetworkManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupDeleteAcc, input, OnClickOK)

void UIPopupDeleteAcc::OnClickOK() {
    if (!deleting.Done()) return;
    std::string written = input->Text();
    std::erase(written, ' '); // phones write one behind a word that they have guessed
    if (strcasecmp(written.c_str(), "OK") == 0)
        deleting = StartRoutine(Delete());
    else
        UIManager::Instance()->ShowMessage(TextHelper::GetText("input_ok"));
}

Routine UIPopupDeleteAcc::Delete() {
    const CloseBan ban(*this);
    co_await NetworkManager::Instance()->ApiAccountDelete(); // which ends the scene, or says why not
}
