#include "game/events/office/UIPopupPolarBearEnd.h"

#include "game/core/TextHelper.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/StampPopups.h"
#include "game/events/office/PolarbearEventManager.h"

REGISTER(UIPopupPolarBearPick, title, desc, ownTip, gift)
REGISTER(UIPopupPolarBearEnd, swap, cubes, desc, ice, gains)
REGISTER(PolarbearPalace, blocks, whole)

void UIPopupPolarBearPick::Init(const PolarbearData& subject, int index, const Earned& its) {
    auto& office = PolarbearEventManager::Instance();
    won = its;
    title->text = TextHelper::GetText(subject.TitleKey());
    desc->text = TextHelper::GetText(subject.TipKey(index));
    ownTip->text =
        fmt::format("{} ({}/{})", TextHelper::GetText("collect_tip"), office.OwnTipCount(), office.TipCount());
    gift->Show(won.rewards);
}

void UIPopupPolarBearPick::Close() {
    if (!IsClosing()) std::exchange(won, {}).Fly(gift->Views());
    UIPopupBase::Close();
}

void UIPopupPolarBearEnd::InitPopup(int iceLeft, const std::vector<Rewards>& its) {
    won = its;
    ice->text = NumberFormatHelper::Format(iceLeft);
    cubes->SetActive(iceLeft > 0);
    desc->object->SetActive(iceLeft > 0);
    std::vector<RewardItem> items;
    for (auto& rewards : won) std::ranges::copy(GetRewardItems(rewards, true), std::back_inserter(items));
    icons = CreateRewardItemViews(items, *gains);
    swap->SetActive(!icons.empty());
}

// It has been counted already; here he sees it.
void UIPopupPolarBearEnd::Close() {
    if (IsClosing()) return;
    FlyingRewardManager::Instance()->Flying(RewardDisplayUtility::ToFlyingRewards(icons));
    UIPopupBase::Close();
    for (auto& rewards : won)
        if (!rewards.stampBoxesResult.empty()) UIPopupDefaultPost::Pick(rewards);
}

void PolarbearPalace::Enabled() {
    auto& office = PolarbearEventManager::Instance();
    for (int i = 0; i < blocks->ChildCount(); ++i) blocks->Child(i)->SetActive(i < office.OwnTipCount());
    whole->SetActive(office.IsUserBoardAllClear());
}
