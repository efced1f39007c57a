/*
 * Invites to the campaign in a step of the visit, if its days are on, the player has come far
 * enough and hasn't seen it yet. The button opens the campaign's page with his game id and
 * language filled in.
 */
#include "game/settings/UIPopupWorldEnvironmentDay.h"

#include "game/core/Features.h"
#include "game/core/LanguageManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TimeManager.h"
#include "game/core/UserInfoSaveData.h"
#include "game/core/VisitSteps.h"
#include "game/platform/OutsideSettings.h"
#include "game/server/Protocol.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(UIPopupWorldEnvironmentDay, OnClickGo)

static bool IsCampaignOn() {
    const DateTime now = TimeManager::Instance().GetNow();
    // Both ends count, but the later is the first moment of its day: an hour on, the campaign is
    // over.
    return now >= DateTime::Of(2023, 6, 3) && now <= DateTime::Of(2023, 6, 6);
}

VISIT_STEP(EnvironmentDay) {
    if (!IsCampaignOn() || UserInfoSaveData::Instance().GetEnvironmentDayShown() ||
        !Features::isQuestCleared("Q_001_05"))
        co_return;
    co_await Unasked::Show([] {
        // Noted inside the call, so the invitation isn't used up before Unasked gets to show it.
        UserInfoSaveData::Instance().SetEnvironmentDayShown(true);
        return UIManager::Instance()->OpenPopup<UIPopupWorldEnvironmentDay>();
    });
}

void UIPopupWorldEnvironmentDay::OnClickGo() {
    const std::string language = LanguageFontHelper::GetServerName(LanguageManager::Instance().GetLanguage());
    OutsideSettings::Open("campaign",
                          {{"#GAME_ID#", SystemUserSetting::Instance().GetGameId()}, {"#LINK_ID#", language}});
    Close();
}
