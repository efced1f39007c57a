/*
 * Shows the current floor of the hotel and plays what a delivery brings. A click on a room goes
 * through CombItem to Give, which lets WeekendEventManager take the block and then starts
 * Celebrate for the lines and, if the floor is full, the night. OnClickReceive pays for the next
 * floor and GoUp redraws the rooms for it. A room's place in items is its cell number, and the
 * manager's lines use the same numbers.
 */
#include "game/events/hotel/UIPopupWeekendEvent.h"

#include "engine/animation/Tween.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/UIPopupShare.h"
#include "game/platform/SoundManager.h"

REGISTER(CombItem, lamp, looks, thing, asleep, OnClick)
REGISTER(UIPopupWeekendEvent, looks, night, house, upstairs, rooms, words, sign, signText, signPrizes, where, time,
         rows, share, up, OnClickReceive, OnClickShare)

static WeekendEventManager& Hotel() { return WeekendEventManager::Instance(); }

// Looked up each time instead of kept, because the same item stands for a cell of another floor
// after SetNextRound.
const HoneyCombCell& CombItem::Cell() const { return Hotel().GetCurrentRoundData().combItemList.at(index); }

void CombItem::Init(int cell) {
    index = cell;
    // Set both ways, since GoUp calls this again on rooms whose lamps went out on the floor
    // before.
    lamp->alpha = Cell().isComplete ? 0 : 1;
    thing->SetPicture(BlockResourceResolver::GetResourceID(Cell().requireBlock));
    Refresh();
}

void CombItem::Refresh() {
    // A room that is complete keeps its look, so a Refresh after another delivery doesn't disturb
    // one that is just falling asleep.
    if (!Cell().isComplete) looks->SetActive(WeekendEventManager::HasBlockFor(Cell()) ? 1 : 0);
    asleep->SetActive(Cell().isComplete);
}

void CombItem::OnClick() {
    // Giving comes first; a room that can't be given anything either tells what it needs or, if
    // complete, breathes.
    if (WeekendEventManager::HasBlockFor(Cell())) return object->GetAbove<UIPopupWeekendEvent>()->Give(index);
    if (!Cell().isComplete)
        UIRewardIcon::tellAboutBlock(Cell().requireBlock);
    else if (!object->Get<AnimationPlayer>()->IsPlaying()) // or he would never quite fall asleep
        Play("RoomBreathes");
}

void UIPopupWeekendEvent::Initialization() {
    items = rooms->AllBelow<CombItem>();
    for (int i = 0; i < int(items.size()); ++i) items[i]->Init(i);
    time->CountTo(Hotel().End());
    Say("hotel_hello");
    // Sharing may use up the prize while the popup is open, so the chip follows each change.
    LiveEvent::changed.Add(this, &UIPopupWeekendEvent::ShowSharePrize);
    ShowFloor();
    // Zero seconds, as a popup opened on a full floor should be in its night already.
    ShowNight(Hotel().GetCurrentRoundData().IsAllClear(), 0);
}

void UIPopupWeekendEvent::Say(const std::string& key) { words->text = TextHelper::GetText(key); }

void UIPopupWeekendEvent::ShowFloor() {
    auto& floor = Hotel().GetCurrentRoundData();
    const bool isFull = floor.IsAllClear();
    auto next = Hotel().GetNextRoundData();
    looks->SetActive(!isFull ? 0 : next ? 1 : 2);
    where->Say(TextHelper::GetFormatText("hotel_round", Hotel().CurrentRound(), Hotel().TotalRound()));
    // On a floor that isn't full the words are left alone, so the greeting from Initialization or
    // GoUp stays.
    if (isFull) Say(next ? "weekend_complete_info1" : "weekend_complete_info2");
    ShowSharePrize();

    // What the next floor brings is seen before it is paid for.
    const WeekendRound& prizes = (isFull && next ? *next : floor).roundInfo;
    // Only a full last floor has nothing left to announce.
    sign->SetActive(!isFull || next);
    signText->text = TextHelper::GetText(isFull ? "hotel_next" : "hotel_all");
    signPrizes->Show(prizes.AllClear());
    const auto cards = rows->AllBelow<UIRewardRow>(true); // also after the last floor
    // The first three cards ask for the rewards of 3, 4 and 5, and the fourth shows the bonus. The
    // layout must have all four, or at throws.
    for (int i = 0; i < 3; ++i) cards.at(i)->Show(Hotel().GetLineReward(prizes, 3 + i));
    cards.at(3)->Show(prizes.Bonus());
    // Kept so that OnClickReceive pays the price that is on the button.
    upPrice = prizes.GetPrice();
    up->SetText(TextHelper::GetText("hotel_next_button") + " " + upPrice.ToText());
}

void UIPopupWeekendEvent::ShowSharePrize() {
    auto& floor = Hotel().GetCurrentRoundData();
    share->Say(floor.isShare ? "" : std::to_string(floor.roundInfo.share_count));
}

// The roof goes up, and there are two who can't sleep.
void UIPopupWeekendEvent::ShowNight(bool isNight, float seconds) {
    const bool hasUpstairs = isNight && Hotel().GetNextRoundData();
    upstairs->SetActive(hasUpstairs);
    // Starts from the present alpha, so a change in the middle of another doesn't jump.
    Tween::To(*night, night->alpha, isNight ? 1 : 0, seconds);
    // On the last floor there is no upstairs to make room for, so the house stays at 1.105 even at
    // night.
    Tween::Scale(*house, hasUpstairs ? 1 : 1.105f, seconds).With(Ease::InOutCubic);
    Tween::Move(*house, {0, hasUpstairs ? -716.f : -632.f}, seconds).With(Ease::InOutCubic);
}

void UIPopupWeekendEvent::Give(int cell) {
    if (IsCloseBanned()) return; // the lamps of this floor are still going on
    WeekendDelivery given = Hotel().Deliver(cell);
    if (!given.isTaken) return;
    SoundManager::PlayEffect(SoundId::EFFECT_combitem_fill);
    // All rooms, not just this one: the block that was taken may have been the one another room
    // was waiting for.
    for (auto item : items) item->Refresh();
    items[cell]->Play("GuestSleeps");
    // The routine owns the delivery, as the one in Give is gone before the first wait is over.
    StartRoutine(Celebrate(std::move(given)));
}

// All of it is his already. Meanwhile he may go on with others.
Routine UIPopupWeekendEvent::Celebrate(WeekendDelivery given) {
    std::optional<CloseBan> ban;
    // Only a full floor stops the player. Otherwise several of these may run side by side, each
    // with its own delivery.
    if (given.allClear) ban.emplace(*this);
    co_await Seconds(1.1);
    for (auto& line : given.lines) {
        Say("hotel_floor");
        SoundManager::PlayEffect(line.isSnowFlake ? SoundId::EFFECT_snowflake_clear : SoundId::EFFECT_line_clear);
        for (int cell : line.cells) {
            items[cell]->Play("RoomBreathes");
            // A line of five rooms takes half a second, or a quarter for a snowflake.
            co_await Seconds(line.isSnowFlake ? 0.05 : 0.1);
        }
        // The prize leaves from the room that breathed last, so a line needs at least one cell.
        line.won.Fly(items[line.cells.back()]->object->WorldCentre());
        co_await Seconds(0.3);
    }
    if (!given.allClear) co_return;
    SoundManager::PlayEffect(SoundId::EFFECT_weekend_clear);
    ShowNight(true, 1);
    co_await Seconds(1.6);
    co_await WaitForPopupClose(
        UIPopupExploreDirection::Open(ExploreDirectionType::REWARD_WEEKEND_ROUND_ALLCLEAR, given.allClear));
    // The next floor's prizes and price appear only after the reward popup is closed, and the ban
    // lasts until then.
    ShowFloor();
}

void UIPopupWeekendEvent::OnClickReceive() {
    // The ban is asked first, so nothing is paid while a floor is still celebrating. Once
    // SetNextRound succeeds, the current round is the new floor, which is what GoUp draws.
    if (!IsCloseBanned() && Hotel().SetNextRound(upPrice)) StartRoutine(GoUp());
}

// One lamp after the other.
Routine UIPopupWeekendEvent::GoUp() {
    CloseBan ban(*this);
    SoundManager::PlayEffect(SoundId::EFFECT_weekend_nextround);
    Say("hotel_hello");
    ShowFloor();
    ShowNight(false, 1);
    // From the last room to the first; those not yet reached still show the floor below. The index
    // is signed, as the loop ends below zero.
    for (int i = int(items.size()) - 1; i >= 0; --i) {
        items[i]->Init(i);
        items[i]->Play("RoomOpens");
        co_await Seconds(0.05);
    }
}

void UIPopupWeekendEvent::OnClickShare() {
    auto& floor = Hotel().GetCurrentRoundData();
    // After the floor has been shared the popup still opens, but with an empty prize. The callback
    // captures nothing, so it doesn't depend on this popup being there when it is called.
    UIPopupShare::Open("UIPopupWeekendShare", {.text = TextHelper::GetText("share_weekend_hashtag"),
                                               .prize = floor.isShare ? Rewards() : floor.roundInfo.Share(),
                                               .shared = [](auto& app) { return Hotel().Share(app); }});
}
