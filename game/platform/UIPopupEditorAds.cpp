/*
 * Shows a film of its own in a popup in place of an advertisement. Ads.show only opens the popup,
 * and does nothing if the player isn't to see it, while Ads.reward and Ads.end wait until it is
 * closed.
 */
#include "game/platform/UIPopupEditorAds.h"

#include "game/core/UserInfoSaveData.h"
#include "game/platform/StandIns.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupEditorAds, closeButton, films)

static const StandIn show("Ads.show", [](Json, Answer<Json>) -> Routine {
    if (auto ui = UIManager::Instance(); ui && StandIns::IsSeen("Ads.show")) ui->OpenPopup<UIPopupEditorAds>();
    co_return;
});

static Routine UntilOver() {
    if (auto ui = UIManager::Instance()) co_await WaitForPopupClose(ui->FindPopup<UIPopupEditorAds>());
}

static const StandIn reward("Ads.reward", [](Json, Answer<Json>) -> Routine { co_await UntilOver(); });

static const StandIn end("Ads.end", [](Json arguments, Answer<Json> answer) -> Routine {
    co_await UntilOver();
    answer.Give({{"ad_platform", "stand-in"},
                 {"ad_source", "neighbours"},
                 {"ad_unit_name", arguments["unit"]},
                 {"ad_format", "REWARDED"},
                 {"value", 0.01},
                 {"currency", "USD"}});
});

void UIPopupEditorAds::Initialization() {
    // The films take turns: with 3 of them and 7 ads watched, number 1 is next. There has to be at
    // least one, or this divides by zero.
    films->SetActive(UserInfoSaveData::Instance().GetAdWatchedCount() % films->GetListCount());
    StartRoutine(Play());
}

Routine UIPopupEditorAds::Play() {
    {
        // The ban lasts as long as this block, one second. After 30 more the film closes by
        // itself.
        CloseBan ban(*this);
        closeButton->SetActive(false);
        co_await RealSeconds(1);
    }
    closeButton->SetActive(true);
    co_await RealSeconds(30);
    Close();
}
