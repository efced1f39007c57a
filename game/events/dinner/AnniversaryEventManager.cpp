/*
 * Runs the dinner: seats guests from the tables, takes their dishes from the player's blocks, and
 * pays for full guests, found coins and sharing. BeginAnew makes the first state; ReportBlock then
 * serves a dish, and with a guest's last one SeatNext brings whoever follows. Apart from that,
 * changes on the board reach SetCollectCoin, and the coins are paid by ReceiveCollectReward or, at
 * the end, by Finish. All of it works on progress, where the last guest must stay the one under
 * the table.
 */
#include "game/events/dinner/AnniversaryEventManager.h"

#include "engine/base/Random.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameManager.h"
#include "game/core/AppEventName.h"
#include "game/core/DateHelper.h"
#include "game/events/dinner/UIPopupAnniversary.h"
#include "game/events/dinner/UIPopupAnniversaryEnd.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

MODULE(AnniversaryEventManager)
MEMBERS(AnniversaryEventManager::AnniversaryExchangeBlock, recievequest)
MEMBERS(AnniversaryEventManager::AnniversaryExchangeCoin, eid, step)
MEMBERS(AnniversaryEventManager::AnniversaryCollectCoin, eid)

static const bool connected = [] {
    // Registered as the program starts, but the board is hooked up only in scenes that have an
    // InGameManagerMain. The event manager itself is asked for only when a block changes.
    GameManager::sceneStarted.Add([](GameManager&) {
        if (GameManager::GetManager<InGameManagerMain>())
            InGameGrid::Instance()->GetGridMap().blocksChanged.Add(
                [](auto& blockID) { AnniversaryEventManager::Instance().SetCollectCoin(blockID); });
    });
    return true;
}();

void AnniversaryEventManager::Init() {
    plates = Table<AnniversaryExchangeBlock>("EventExcel.Anniversary", "AnniversaryExchangeBlock");
}

// --- When, and who sits there

const AnniversaryConfig* AnniversaryEventManager::ConfigAt(DateTime now) const {
    // The first row that is on, and whose quest has been received, wins.
    for (auto& row : configs.Rows())
        if (DateHelper::IsBetween(now, row.sdate, row.edate) &&
            QuestManager::Instance().IsQuestReceived(row.unlock_quest))
            return &row;
    return nullptr;
}

std::optional<Occasion> AnniversaryEventManager::Next(DateTime now) const {
    auto row = ConfigAt(now);
    return row ? std::optional(Occasion{row->eid, row->edate}) : std::nullopt;
}

AnniversaryEventData AnniversaryEventManager::BeginAnew(const AnniversaryEventData&, DateTime now) const {
    AnniversaryEventData dinner;
    // Needs a time for which Next finds a dinner, as both ask ConfigAt. The row is copied, so the
    // dinner keeps its own terms.
    dinner.config = *ConfigAt(now);
    Rewards& presents = dinner.config.collect_reward;
    // Settled once, at the start: if none of the presents is new to him, collect_again takes their
    // place in this dinner's copy, and later code reads only collect_reward.
    if (PostBoxPresents::WhatIsNew(presents).IsEmpty()) presents = dinner.config.collect_again;
    // A dish he already has counts as found at once, but not as seen, so it is still news.
    for (auto& row : coins.Rows())
        if (row.eid == dinner.config.eid)
            dinner.coins.push_back({row.bid, BlockCountHelper::CountUsableBlocks(row.bid) > 0});
    // Must come before SeatCourse, which expects the last guest to be there.
    dinner.guests = {PickBlockMission(0)};
    SeatCourse(dinner);
    return dinner;
}

// Whoever sits under the table stays.
void AnniversaryEventManager::SeatCourse(AnniversaryEventData& dinner) const {
    // From A, B, C, U only U is left, and the new ones go in before him in table order: D, E, F,
    // U.
    dinner.guests.erase(dinner.guests.begin(), dinner.guests.end() - 1);
    for (auto& row : guests.Rows())
        if (row.eid == dinner.config.eid && row.step == dinner.currentExchangeCoinStep)
            dinner.guests.insert(dinner.guests.end() - 1, row);
}

// Somebody else, if there is anybody else.
AnniversaryGuest AnniversaryEventManager::PickBlockMission(int before) const {
    std::vector<const AnniversaryExchangeBlock*> hungry;
    for (auto& row : plates)
        if (QuestManager::Instance().IsQuestReceived(row.recievequest)) hungry.push_back(&row);
    // The one before is dropped only if there is a choice; alone, he may come again rather than
    // leave nobody to pick.
    if (hungry.size() > 1) std::erase_if(hungry, [&](auto row) { return row->index == before; });
    return *Random::Shared().Pick(hungry);
}

// Lets GiveWayToStory exchange the dishes still to be served, offering it the dishes of both
// tables as substitutes.
void AnniversaryEventManager::LeaveStoryAlone() {
    std::vector<std::string> all;
    auto add = [&](const AnniversaryGuest& row) {
        all.insert(all.end(), row.requireblocks.begin(), row.requireblocks.end());
    };
    std::ranges::for_each(plates, add);
    std::ranges::for_each(guests.Rows(), add);
    for (auto& guest : progress->guests)
        for (size_t dish = 0; dish < guest.requireblocks.size(); ++dish) {
            if (guest.report[dish]) continue;
            auto others = all; // nobody has the same one twice
            // Worked out anew for each dish, because the guest's list changes on the way: if a of
            // a, b, c became d, then d is barred too when b has its turn.
            std::erase_if(others, [&](auto& id) { return std::ranges::count(guest.requireblocks, id) > 0; });
            guest.requireblocks[dish] = GiveWayToStory(guest.requireblocks[dish], others);
        }
}

int AnniversaryEventManager::CourseCount() const {
    int count = 0;
    // Steps count from 0, so a highest step of 3 means four courses; without rows it is 0.
    for (auto& row : guests.Rows())
        if (row.eid == progress->config.eid) count = std::max(count, row.step + 1);
    return count;
}

// --- What they eat

bool AnniversaryEventManager::HasDish(const AnniversaryGuest& guest, int dish) {
    return !guest.report.at(dish) && BlockCountHelper::CountUsableBlocks(guest.requireblocks.at(dish)) > 0;
}

Earned AnniversaryEventManager::ReportBlock(int seat, int dish) {
    AnniversaryGuest& guest = progress->guests.at(seat);
    // Has to be known before the dish is marked: with one plate still false, this one completes
    // the guest.
    const bool isLast = std::ranges::count(guest.report, false) == 1;
    // The choice yields a copy of the reward, so it doesn't matter that SeatNext may put somebody
    // else in this seat.
    const Earned won = Earn(isLast ? guest.reward : Rewards(), EarnPlacement::ANNIVERSARY_EVENT, [&] {
        // Taking the block comes last, so nothing is used up if the event is over or the plate was
        // already served.
        if (!IsOn() || guest.report.at(dish) || !BlockCountHelper::TryConsumeBlocks({{guest.requireblocks[dish], 1}}))
            return false;
        guest.report[dish] = true;
        // The plate must be marked by now, since SeatNext asks whether the course is over.
        // Afterwards guest may no longer refer to the same person.
        if (isLast) SeatNext(seat);
        return true;
    });
    if (won) changed();
    return won;
}

void AnniversaryEventManager::SeatNext(int seat) {
    auto& table = progress->guests;
    // With four seated, seat 3 is the one under the table, and he is replaced at once, whatever
    // the course.
    if (seat + 1 == int(table.size())) {
        table.back() = PickBlockMission(table.back().index);
        ++progress->blockMissionCompleteCount;
        AppEventLog::sent(progress->id, "BlockMissionComplete",
                          {{"count", std::to_string(progress->blockMissionCompleteCount)}});
    } else {
        AppEventLog::sent(progress->id, "CoinStepComplete",
                          {{"step", std::to_string(progress->currentExchangeCoinStep)},
                           {"index", std::to_string(table[seat].index)}});
        // The others wait until the whole table is full. After the last course they stay as they
        // are, which keeps IsCourseOver true; nobody new has come, so LeaveStoryAlone isn't
        // needed.
        if (!progress->IsCourseOver() || progress->currentExchangeCoinStep + 1 >= CourseCount()) return;
        ++progress->currentExchangeCoinStep;
        SeatCourse(*progress);
    }
    LeaveStoryAlone();
}

std::vector<std::string> AnniversaryEventManager::WantedBlocks() const {
    std::vector<std::string> wanted;
    // A dish that two guests want is listed twice.
    for (auto& guest : progress->guests)
        for (size_t dish = 0; dish < guest.requireblocks.size(); ++dish)
            if (!guest.report[dish]) wanted.push_back(guest.requireblocks[dish]);
    return wanted;
}

int AnniversaryEventManager::DishesToServe() const { return BlockCountHelper::CountFulfillable(WantedBlocks()); }

int AnniversaryEventManager::News() const { return IsOn() ? DishesToServe() + NewCoins() : 0; }

// --- The coins in them

void AnniversaryEventManager::SetCollectCoin(const std::string& bid) {
    if (!IsOn()) return;
    auto coin = std::ranges::find(progress->coins, bid, &AnniversaryCoin::bid);
    // A coin once found stays found, even if the dish is used up later.
    if (coin == progress->coins.end() || coin->isFound || BlockCountHelper::CountUsableBlocks(bid) == 0) return;
    coin->isFound = true;
    changed();
}

int AnniversaryEventManager::NewCoins() const {
    // SeeCoins marks only found coins as seen, so the difference can be taken: five found and
    // three seen make two new.
    return progress->FoundCoins() - int(std::ranges::count_if(progress->coins, &AnniversaryCoin::isSeen));
}

void AnniversaryEventManager::SeeCoins() {
    for (auto& coin : progress->coins) coin.isSeen = coin.isFound;
    changed();
}

// Where there are no presents for them, coins are coins.
Rewards AnniversaryEventManager::UnpaidCoins() const {
    return {.goods = {{UserGoodsKind::Coin, progress->FoundCoins() - progress->paidCoins}}};
}

Earned AnniversaryEventManager::ReceiveCollectReward() {
    const Rewards presents = PostBoxPresents::WhatIsNew(progress->config.collect_reward);
    // The single = is meant: the flag is set only if the reward may still be had, and the note is
    // then true.
    const Earned won = Earn(presents.IsEmpty() ? UnpaidCoins() : presents, EarnPlacement::ANNIVERSARY_EVENT,
                            [this] { return CanRecieveCollectReward() && (progress->isRecieveCollectReward = true); });
    if (won) AppEventLog::sent(progress->id, "RecieveCollectReward", {});
    return won;
}

Earned AnniversaryEventManager::AddShareCount() {
    // The raised count is never 0, so it serves as true: with a limit of 3, the third call pays
    // and the fourth doesn't.
    return Earn(progress->config.share_reward, EarnPlacement::ANNIVERSARY_EVENT,
                [this] { return CanRecieveShareReward() && ++progress->shareCount; });
}

// --- The end

Rewards AnniversaryEventManager::Finish() {
    if (progress->HasAllCoins()) return ReceiveCollectReward().rewards;
    // Notes all found coins as paid and compares with the former number: 3 paid of 5 found gives
    // true, and a second time 5 of 5 gives false. The sum for Earn is worked out before this runs,
    // so it is still 2.
    auto note = [this] { return std::exchange(progress->paidCoins, progress->FoundCoins()) < progress->FoundCoins(); };
    return Earn(UnpaidCoins(), EarnPlacement::ANNIVERSARY_EVENT, note).rewards;
}

UIPopupBase* AnniversaryEventManager::OpenPopup() { return UIManager::Instance()->OpenPopup<UIPopupAnniversary>(); }

// Who has never fed anybody needn't hear of it.
UIPopupBase* AnniversaryEventManager::OpenGoodbye(const Earned& won) {
    // Only the last course stays seated when it is over, so IsCourseOver tells the popup whether
    // the whole dinner was served.
    if (!Last().HasBegun() && Last().FoundCoins() == 0) return nullptr;
    return UIManager::Instance()->OpenPopup<UIPopupAnniversaryEnd>(
        [&](auto& popup) { popup.Init(Last().IsCourseOver(), won); });
}
