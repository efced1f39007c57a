#include "game/settings/UIPopupUpdateNotice.h"

#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/settings/Present.h"

REGISTER(UIPopupUpdateNotice, reward, rewardText, rewardCount, OnClickBtnReward)

void UIPopupUpdateNotice::Initialization() {
    rewardText->text = NumberFormatHelper::Format(rewardCount, NumberFormatKind::Plus);
}

void UIPopupUpdateNotice::Close() { isGranted ? UIPopupBase::Close() : OnClickBtnReward(); }

void UIPopupUpdateNotice::OnClickBtnReward() {
    if (!std::exchange(isGranted, true)) StartRoutine(Give());
}

Routine UIPopupUpdateNotice::Give() {
    constexpr int noticeId = 5;
    std::optional<CloseBan> untilItHasArrived(*this);
    co_await GivePresent({UserGoodsKind::Jewel, rewardCount}, EarnPlacement::NOTICE, reward->WorldPosition(),
                         [] { UserInfoSaveData::Instance().SetNoticeId(noticeId); });
    untilItHasArrived.reset();
    Close();
}
