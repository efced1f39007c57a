/*
 * Shows the maintenance popup and lets its caller await a yes or no. Caller and popup hold the
 * same answer: the button gives true, and the end of the popup gives false, which matters when he
 * closes it without a click.
 */
#include "game/server/UIPopupInspection.h"

#include "game/server/Notices.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupInspection, scene, description, time, repeat, OnClickRepeat)

Answer<bool> UIPopupInspection::Show(const MaintenanceData& maintenance, bool canRepeat) {
    Answer<bool> wantsToRepeat;
    auto fill = [&](UIPopupInspection& popup) {
        popup.Init(maintenance);
        popup.repeat->SetActive(canRepeat);
        popup.wantsToRepeat = wantsToRepeat;
    };
    // With no popup there is nobody to answer, so the caller hears no at once instead of waiting.
    if (!UIManager::Instance()->OpenPopup<UIPopupInspection>(fill)) wantsToRepeat.Give(false);
    return wantsToRepeat;
}

void UIPopupInspection::Init(const MaintenanceData& maintenance) {
    SetTitle(MaintenanceText::GetTitle(maintenance));
    description->text = MaintenanceText::GetBody(maintenance);
    time->text = MaintenanceText::GetPeriod(maintenance);
    scene->SetActive(int(maintenance.Type));
}

void UIPopupInspection::OnClickRepeat() {
    wantsToRepeat.Give(true);
    Close();
}

void UIPopupInspection::Destroyed() {
    wantsToRepeat.Give(false); // if he hasn't said so already
    UIPopupBase::Destroyed();
}
