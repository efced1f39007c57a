#include "game/settings/UIPopupReview.h"

#include "engine/scene/UntilDone.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/VisitSteps.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupReview, OnClickYes, OnClickNo)

static void AskAgainLater() {
    SystemUserSetting::Instance().AdvanceCheckQuestNumber();
    SystemUserSetting::Instance().Save();
}

VISIT_STEP(Review) {
    if (!std::exchange(*UIPopupReview::isDayOver, false) || !SystemUserSetting::Instance().ShouldAskForReview())
        co_return;
    // Some stores ask in a dialog of their own and want no other. What he says there is between the two, and he may
    // take his time for it.
    const auto asked = OutsideServices::call("Store.askForReview", {});
    co_await UntilDone(asked, 3);
    if (asked || !asked.Done())
        AskAgainLater();
    else
        co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupReview>());
}

void UIPopupReview::Close() {
    if (IsClosing() || IsCloseBanned()) return;
    AskAgainLater();
    UIPopupBase::Close();
}

void UIPopupReview::OnClickYes() {
    OutsideSettings::Open("store");
    OnClickNo();
}

void UIPopupReview::OnClickNo() {
    SystemUserSetting::Instance().SetReviewComplete(true);
    SystemUserSetting::Instance().Save();
    UIPopupBase::Close();
}
