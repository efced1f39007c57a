/*
 * Gives the jewels once and closes after they have flown. The button and the first Close both
 * start Give, with isGranted letting a single one through, and Give's own Close at the end then
 * reaches the base class.
 */
#include "game/settings/UIPopupUpdateNotice.h"

#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/economy/Earn.h"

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
    auto note = [] {
        UserInfoSaveData::Instance().SetNoticeId(noticeId);
        return true;
    };
    const Rewards present{.goods = {{UserGoodsKind::Jewel, rewardCount}}};
    co_await Earn(present, EarnPlacement::NOTICE, note).Fly(reward->WorldPosition());
    // Lifted before Close, as the popup mustn't be closed while the ban stands.
    untilItHasArrived.reset();
    Close();
}
