/*
 * Shows the gifts of the current calendar and hands over the one that is due. Initialization gives
 * each item its gift by day; Serve, started with the popup, then draws what the player has had,
 * takes a waiting gift from the manager, plays it on its item and waits for the next. The count of
 * gifts is kept by the manager, and the items only display it. While a gift is played the popup
 * can't be closed.
 */
#include "game/events/calendars/UIPopupAttendance.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Steps.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/events/calendars/AttendanceEventManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/UIChip.h"

REGISTER(AttendanceRewardItem, day, looks, gift, arrival, contents, days, OnClick)
REGISTER(UIPopupAttendance, buttons, scene, ringing, time)

static AttendanceEventManager& Calendar() { return AttendanceEventManager::Instance(); }

void AttendanceRewardItem::Init(const Rewards& rewards) {
    reward = rewards;
    // The reward must hold at least one thing, as items[0] is read below even for a day with a
    // contents row.
    const auto items = GetRewardItems(reward, true);
    if (contents)
        contents->Show(reward);
    else
        gift->SetItem(items[0]);
    if (items[0].count == 1) gift->SetCountText("");
    if (days)
        for (auto label : days->AllBelow<Label>(true)) label->text = TextHelper::GetFormatText("n_days", day);
}

// An item with a contents row is taken for the last day: it has its own sound, a longer look, and
// its things fly from their places in the row.
Routine AttendanceRewardItem::Receive(Earned won) {
    const bool isLast = bool(contents);
    SoundManager::PlayEffect(isLast ? SoundId::EFFECT_attendance_last : SoundId::EFFECT_attendance_fill);
    co_await arrival->Play(arrival->clip);
    if (isLast) contents->object->SetActive(true);
    co_await Seconds(isLast ? 1.2 : 0.5);
    // Started here but awaited only at the end, so the item already looks taken while the things
    // are in the air.
    const RoutineHandle flight = isLast ? won.Fly(contents->Views()) : won.Fly(gift->icon->object->WorldCentre());
    SetState(State::Taken);
    if (!isLast) SoundManager::PlayEffect(SoundId::EFFECT_footprint);
    if (isLast) contents->object->SetActive(false);
    co_await flight;
}

// Whatever it is tells about itself; a present shows what is in it.
void AttendanceRewardItem::OnClick() {
    // During a handover a click must not start ShowContents, which would hide the same row that
    // Receive is showing.
    if (object->GetAbove<UIPopupBase>()->IsCloseBanned()) return;
    if (contents && showing.Done()) showing = StartRoutine(ShowContents());
    if (!contents) TellAbout(reward);
}

Routine AttendanceRewardItem::ShowContents() {
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    contents->object->SetActive(true);
    co_await Seconds(2);
    contents->object->SetActive(false);
}

void UIPopupAttendance::Initialization() {
    const auto gifts = Calendar().AttendanceRewardList();
    items = object->AllBelow<AttendanceRewardItem>(true);
    // Days count from 1 and gifts from 0, so day 3 takes gifts.at(2). The layout may not have a
    // day beyond the table's gifts, or at() throws.
    for (auto item : items) item->Init(gifts.at(item->day - 1));
    if (time) time->CountTo(Calendar().End());
}

void UIPopupAttendance::Refresh() {
    using State = AttendanceRewardItem::State;
    const int had = Calendar().ReceivedCount();
    // After three gifts, days 1 to 3 are taken and the rest are later. Today is set only by Serve,
    // during the handover.
    for (auto item : items) item->SetState(item->day <= had ? State::Taken : State::Later);
}

// Also at midnight, if he is still here then. A film that he is watching belongs to the gift before.
Routine UIPopupAttendance::Serve() {
    Refresh();
    Steps::Set(*scene, Calendar().ReceivedCount());
    // The wait is the loop's step, so the first pass tries at once; if nothing is due, continue
    // leads to the wait. The ban made in the body has ended by then, as the wait needs.
    for (;; co_await Until([this] { return !IsCloseBanned() && Calendar().IsRewardWaiting(); })) {
        const Earned won = Calendar().ReceiveReward();
        if (!won) continue;
        const CloseBan ban(*this);
        buttons->SetActive(false);
        // Read after the payment, so it is the number of the day just paid, and the layout needs
        // an item for it.
        const int day = Calendar().ReceivedCount();
        Steps::Set(*scene, day);
        auto today = *std::ranges::find(items, day, &AttendanceRewardItem::day);
        today->SetState(AttendanceRewardItem::State::Today);
        if (ringing) co_await ringing->Play(ringing->clip);
        co_await today->Receive(won);
        buttons->SetActive(true);
        Refresh();
    }
}
