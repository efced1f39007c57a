#include "game/settings/UIPopupReview.h"

#include "game/core/SystemUserSetting.h"
#include "game/core/VisitSteps.h"
#include "game/platform/OutsideSettings.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupReview, OnClickYes, OnClickNo)

VISIT_STEP(Review) {
    if (std::exchange(*UIPopupReview::isDayOver, false) && SystemUserSetting::Instance().ShouldAskForReview())
        co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupReview>());
}

void UIPopupReview::Close() {
    if (IsClosing() || IsCloseBanned()) return;
    SystemUserSetting::Instance().AdvanceCheckQuestNumber();
    SystemUserSetting::Instance().Save();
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
