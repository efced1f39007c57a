/*
 * Fills two popups and a tower of blocks from what PolarbearEventManager knows at the moment they
 * open or are enabled. The pick popup also keeps the reward it shows, and gives it away when it
 * closes.
 */
#include "game/events/office/UIPopupPolarBearEnd.h"

#include "game/core/TextHelper.h"
#include "game/events/office/PolarbearEventManager.h"

REGISTER(UIPopupPolarBearPick, title, desc, ownTip, gift)
REGISTER(UIPopupPolarBearEnd, cubes, desc, ice)
REGISTER(PolarbearPalace, blocks, whole, onTop)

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
    // A second Close while the popup is closing gives nothing more, and exchange leaves won empty
    // as well, so the reward flies once.
    if (!IsClosing()) std::exchange(won, {}).Fly(gift->Views());
    UIPopupBase::Close();
}

void UIPopupPolarBearEnd::InitPopup(int iceSold, const Earned& won) {
    Show(won);
    ice->text = NumberFormatHelper::Format(iceSold);
    cubes->SetActive(iceSold > 0 && GetRewardItems(won.rewards, true).size() == 1); // they haven't paid for the rest
    desc->text = iceSold > 0                                       ? TextHelper::GetText("polarbear_event_end_desc")
                 : PolarbearEventManager::Instance().MyPoint() > 0 ? TextHelper::GetText("office_ice_waits")
                                                                   : "";
}

void PolarbearPalace::Enabled() {
    auto& office = PolarbearEventManager::Instance();
    float top = 0;
    for (int i = 0; i < blocks->ChildCount(); ++i) {
        SceneObject& block = *blocks->Child(i);
        block.SetActive(i < office.OwnTipCount());
        // Later blocks overwrite earlier ones, so top ends as the height of the last shown block
        // whose x is exactly that of the first. Shown blocks at (0, 10), (50, 10) and (0, 30) give
        // 30, and onTop goes to 70.
        if (block.Active() && block.position.x == blocks->Child(0)->position.x) top = block.position.y;
    }
    onTop->position.y = top + 40;
    whole->SetActive(office.IsUserBoardAllClear());
}
