/*
 * Shows the office: a wall of notes to buy with ice, and a sheet for each subject where the read
 * ones can be looked up. Initialization builds both from the manager's tables and saved places. A
 * tapped note or claimed reward goes to the manager first, which settles it at once; the routines
 * and Refresh then show what has already happened. Notes and sheets reach the popup through their
 * parents, and a CloseBan keeps it open and blocks further picks while a routine plays.
 */
#include "game/events/office/UIPopupPolarBear.h"

#include "engine/animation/Tween.h"
#include "engine/base/Culture.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/economy/UIFlyingReward.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/UIPopupShare.h"
#include "game/events/office/PolarbearEventManager.h"
#include "game/events/office/UIPopupPolarBearEnd.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/homes/HouseObject.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

REGISTER(CPolarbearItem, looks, turning, OnClick)
REGISTER(CNoteItem, title, looks, arrow, tips, OnClickArrow, OnClickReward)
REGISTER(UIPopupPolarBear, wall, sheets, mercury, ice, cooler, time, nextTime, tabs, looks, prizeLooks, guest, bear,
         share, houses, OnClickReward, OnClickShare, OnClickHouses)

static PolarbearEventManager& Office() { return PolarbearEventManager::Instance(); }

void CPolarbearItem::Init(const PolarbearData& its, int itsIndex) {
    // This points into the manager's own table, which therefore has to stay in place as long as
    // the note exists.
    subject = &its;
    index = itsIndex;
    for (auto label : object->AllBelow<Label>(true)) label->text = std::to_string(subject->require_scores[index]);
    Refresh();
}

void CPolarbearItem::Refresh() {
    // These are positions in looks, so their order must match the layout. Position 3 belongs to
    // Turn.
    enum { Dear, Enough, Read };
    const bool isRead = Office().GetTipData(subject->category).ownList[index];
    looks->SetActive(isRead ? Read : subject->require_scores[index] <= Office().MyPoint() ? Enough : Dear);
}

Routine CPolarbearItem::Turn() {
    constexpr int paperOverIce = 3;
    object->SetLastSibling(); // it comes off in front of the others
    looks->SetActive(paperOverIce);
    SoundManager::PlayEffect(SoundId::EFFECT_paper_draw);
    co_await turning->Play("NoteTurns");
    // SetTip marked the note before this routine began, so this takes it from the turning look to
    // Read.
    Refresh();
}

void CPolarbearItem::OnClick() { object->GetAbove<UIPopupPolarBear>()->OnClickPickItem(*this); }

void CNoteItem::Init(const PolarbearData& its) {
    subject = &its;
    for (auto row : object->AllBelow<UIRewardRow>(true)) row->Show(subject->reward);
    // One child for each cost, in the same order: Refresh uses a child's position as the note's
    // index, so tips must hold nothing else.
    for (size_t i = 0; i < subject->require_scores.size(); ++i) Layouts::Create("office/Tip", tips);
    Refresh();
}

void CNoteItem::Refresh() {
    enum { Open, Ready, Taken };
    auto& known = Office().GetTipData(subject->category);
    title->text =
        fmt::format("{} ({}/{})", TextHelper::GetText(subject->TitleKey()), known.OwnCount(), known.ownList.size());
    // Taken is asked first, because a subject stays all clear after its reward has been received.
    looks->SetActive(known.isReceiveReward ? Taken : known.IsAllClear() ? Ready : Open);
    for (int i = 0; i < tips->ChildCount(); ++i) {
        SceneObject& tip = *tips->Child(i);
        const bool isRead = known.ownList[i];
        tip.Get<ObjectGroupActivate>()->SetActive(isRead);
        tip.GetBelow<Label>()->text = isRead
                                          ? TextHelper::GetText(subject->TipKey(i))
                                          : TextHelper::GetFormatText("polarbear_lock_tip", subject->require_scores[i]);
    }
}

void CNoteItem::Fold(bool open) {
    tips->SetActive(open);
    arrow->scale.y = open ? 1 : -1;
}

void CNoteItem::OnClickArrow() {
    UiEvents::ExpectPause(); // or a second tap would undo it
    Fold(!tips->Active());
    SoundManager::PlayEffect(SoundId::EFFECT_paper_draw);
}

void CNoteItem::OnClickReward() {
    const Earned won = Office().ReceiveCategoryReward(subject->category);
    if (won) UIPopupExploreDirection::Open(ExploreDirectionType::POLARBEAR_CATEGORY_CLEAR, won);
    // The whole popup is refreshed, as the badge on the tab counts waiting rewards too; this sheet
    // is refreshed along with it.
    object->GetAbove<UIPopupPolarBear>()->Refresh();
}

void UIPopupPolarBear::Initialization() {
    const bool isOn = Office().IsOn();
    for (auto& subject : Office().AllBoardInfo()) {
        auto& known = Office().GetTipData(subject.category);
        for (int i = 0; i < int(known.displayDatas.size()); ++i) {
            static constexpr const char* leans[] = {"-3", "2", "-2", "3", "-1", "1", "-2"};
            auto [y, x] = known.displayDatas[i];
            // The colour belongs to the place, not to the note: y picks the subject whose row of
            // colours is used, and x the column. Each bg_index must be as long as the wall is
            // wide.
            const int colour = Office().AllBoardInfo()[y].bg_index[x];
            // The lean follows from the place, so a note hangs the same way at each opening. Row
            // 2, column 3 gives 13 % 7 = 6, the last entry, and neighbours beside or below get a
            // different one.
            SceneObject& note = Layouts::Create("office/Note", wall,
                                                {{"x", std::to_string(x)},
                                                 {"y", std::to_string(y)},
                                                 {"colour", std::to_string(colour)},
                                                 {"lean", leans[(y * 5 + x) % std::size(leans)]}});
            notes.push_back(note.Get<CPolarbearItem>());
            notes.back()->Init(subject, i);
        }
        subjects.push_back(Layouts::Create("office/Sheet", sheets, {{"colour", subject.category}}).Get<CNoteItem>());
        subjects.back()->Init(subject);
    }
    time->CountTo(Office().End());
    const DateTime start = Office().Config().sdate, now = TimeManager::Instance().GetNow();
    // Before the start this shows that date, afterwards the same day a year on. With a start on 1
    // June, May shows this year's and August next year's.
    nextTime->Say(isOn ? "" : Culture::LongDate(now < start ? start : start.AddMonths(12)));
    tabs->object->SetActive(isOn);
    // Set before Init, so that a page focused while the tabs are set up is handled as well.
    tabs->onFocus = {this, [this](int page) { OnFocus(page); }};
    // Out of season the tab buttons are hidden and page 1, the sheets, is the one shown.
    tabs->Init(isOn ? 0 : 1);
    // Refresh leaves the share prize alone, so it follows the event's changes by itself; the
    // direct call below fills it in for the first time.
    LiveEvent::changed.Add(this, &UIPopupPolarBear::ShowSharePrize);
    ShowSharePrize();
    Refresh();
    // The finished look is set here and at the end of Turn, not in Refresh, which also runs
    // halfway through Turn and would change the office too early.
    looks->SetActive(Office().IsUserBoardAllClear());
    houses->SetActive(GameManager::GetManager<OutGameManager>() &&
                      HouseInfoManager::Instance().GetOwnedHouses(HouseKind::POLARBEAR).size() > 1);
    // IsOn is tested first, so that a visit out of season doesn't use up the one explanation.
    if (isOn && Office().TakeFirstHelp()) StartRoutine(Explain());
}

void UIPopupPolarBear::OnClickHouses() {
    if (IsCloseBanned() || IsClosing()) return;
    Close();
    // The routine runs on the plot, since this popup is already closing.
    if (auto plot = HouseObject::Find(HouseKind::POLARBEAR)) plot->StartRoutine(plot->Choose());
}

Routine UIPopupPolarBear::Explain() {
    const CloseBan ban(*this); // the office may end meanwhile
    guest->SetActive(false);   // he has come to the front
    co_await UIDialog::Play("Dialog_polarbear_ingame");
    guest->SetActive(true);
    // The time is read again, as the event may have ended during the dialogue.
    const bool isOver = TimeManager::Instance().GetNow() >= Office().End();
    if (!isOver) UIManager::Instance()->OpenPopup<UIPopupBase>("UIPopupPolarBearHelp");
}

void UIPopupPolarBear::Refresh() {
    enum { ToCome, Ready, Taken };
    const int read = Office().OwnTipCount(), all = Office().TipCount();
    // The casts keep the fraction, and there must be at least one note to divide by. With 4 of 16
    // read, share is 0.25: cooler shows 25 percent and the mercury sinks to 372 * 0.75 = 279. With
    // all read it reaches 0.
    const float share = float(read) / float(all);
    ice->text = NumberFormatHelper::Format(Office().MyPoint());
    cooler->text = NumberFormatHelper::Format(100 * share, NumberFormatKind::Percent);
    Tween::To(*mercury, mercury->size.y, 372 * (1 - share), 0.5f);
    tabs->GetTabButton(1)->SetText(fmt::format("{} ({}/{})", TextHelper::GetText("tipnote"), read, all));
    tabs->GetTabButton(0)->SetNoti(Office().CanRead());
    tabs->GetTabButton(1)->SetNoti(Office().WaitingRewards() > 0);
    prizeLooks->SetActive(read < all ? ToCome : Office().CanReceiveCompleteReward() ? Ready : Taken);
    // Each note is refreshed, not just the one bought, because the ice spent may have put others
    // out of reach.
    for (auto& note : notes) note->Refresh();
    for (auto& subject : subjects) subject->Refresh();
}

// What is new lies open, and so does what waits to be taken.
void UIPopupPolarBear::OnFocus(int page) {
    SoundManager::PlayEffect(SoundId::EFFECT_popup_explore_open);
    if (page == 0) return;
    for (auto& sheet : subjects) {
        auto& category = sheet->subject->category;
        // True unfolds a sheet. Coming back to the page thus also resets what the player had
        // folded or opened by hand.
        sheet->Fold(Office().GetTipData(category).IsRewardWaiting() || category == newest);
    }
}

void UIPopupPolarBear::OnClickPickItem(CPolarbearItem& item) {
    // Turn holds a ban until it ends, so a second note can't be bought while the first is still
    // being shown.
    if (IsCloseBanned()) return;
    if (const Earned won = Office().SetTip(item.subject->category, item.index))
        StartRoutine(Turn(&item, won));
    else
        ShortMessage::Show(TextHelper::GetText("notenough_point"), 26, 2) // nearly as wide as the wall
            .SetWorldPosition({object->WorldCentre().x, item.object->WorldPosition().y});
}

// The ice goes into the thermometer, the note off the wall and into the bear's paws.
Routine UIPopupPolarBear::Turn(Ref<CPolarbearItem> item, Earned won) {
    const CloseBan ban(*this);
    newest = item->subject->category;
    // Only the counter drops now; the thermometer and the other notes wait for the Refresh below,
    // after the cubes have set off.
    ice->text = NumberFormatHelper::Format(Office().MyPoint());
    constexpr int cubes = 5;
    constexpr float interval = 0.06f;
    // The cubes leave one after another, at 0, 0.06, 0.12, 0.18 and 0.24 seconds.
    for (int i = 0; i < cubes; ++i)
        if (auto cube = AddressableInstantiator::Instantiate<UIFlyingReward>("FlyingReward",
                                                                             UIManager::Instance()->FlyingParent()))
            cube->FlyingPass({"IceCube", ice->object->WorldCentre(), mercury->WorldCentre(), {60, 60}, {44, 44}},
                             interval * float(i));
    co_await item->StartRoutine(item->Turn());
    co_await Seconds(interval * cubes);
    Refresh();
    if (bear->object->ActiveInTree()) co_await bear->Play("BearDucks"); // he may be looking at the notes by now
    // The lambda refers to item and won, which are taken by value and so live in the routine
    // itself for as long as it waits.
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupPolarBearPick>(
        [&](auto& popup) { popup.Init(*item->subject, item->index, won); }, SoundId::EFFECT_mission_clear));
    // Not awaited: the bear comes up while the office takes its new look.
    bear->Play("BearComesUp");
    looks->SetActive(Office().IsUserBoardAllClear());
}

void UIPopupPolarBear::OnClickReward() {
    const Earned won = Office().ReceiveCompleteReward();
    if (won) UIPopupExploreDirection::Open(ExploreDirectionType::POLARBEAR_CATEGORY_CLEAR, won);
    // Also done after a refusal, so the prize shows its true state either way.
    Refresh();
}

void UIPopupPolarBear::ShowSharePrize() {
    // The reward must contain at least one item, as the first one's count is what the chip shows.
    share->Say(Office().CanReceiveShareReward() ? std::to_string(Office().Config().share_reward.goods[0].count) : "");
}

void UIPopupPolarBear::OnClickShare() {
    // The prize is the one due at opening. Share tests again when the player has really shared, so
    // a limit reached meanwhile still holds; without a prize sharing remains possible.
    UIPopupShare::Open("UIPopupPolarbearShare",
                       {.text = TextHelper::GetText("share_polarbear_hashtag"),
                        .prize = Office().CanReceiveShareReward() ? Office().Config().share_reward : Rewards(),
                        .shared = [](auto& app) { return Office().Share(app); }});
}
