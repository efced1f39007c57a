/*
 * Draws a weekend's floors from tables, takes blocks from the board for their rooms and pays for
 * what is finished. Next says when there is an occasion, and BeginAnew builds the floors through
 * RoundsOf and Furnish. From then on the work is done on progress, whose round is an index from 0,
 * while CurrentRound and the tables count from 1. Deliver completes rooms, and SetNextRound moves
 * on once the floor is all clear.
 */
#include "game/events/hotel/WeekendEventManager.h"

#include "engine/base/Random.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/AppEventName.h"
#include "game/core/DateHelper.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/events/hotel/UIPopupWeekendEvent.h"
#include "game/events/hotel/UIPopupWeekendReviews.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

#include <numeric>

MODULE(WeekendEventManager)
MEMBERS(WeekendEventData, round, weekendEventRoundList)
MEMBERS(WeekendEventManager::WeekendBoardInfo, bid, subid, blockID)
MEMBERS(WeekendEventManager::WeekendRoundRewardInfo, round, complete_space, reward_type, reward_cnt)

void WeekendEventData::WasRead() {
    // The rows have to add up to as many rooms as there are, because room numbers worked out from
    // rows are used as indexes into combItemList. An empty bid is refused, as Number reads its
    // last character.
    auto isWhole = [](const WeekendRoundData& floor) {
        const auto rooms = std::accumulate(floor.rows.begin(), floor.rows.end(), int64_t(0)); // damaged, it may be huge
        return rooms > 0 && rooms == std::ssize(floor.combItemList) && !floor.roundInfo.bid.empty();
    };
    // An empty list fails here, as round 0 is not below 0; all_of alone would let it pass.
    const bool hasFloor = round >= 0 && round < int(weekendEventRoundList.size());
    if (!hasFloor || !std::ranges::all_of(weekendEventRoundList, isWhole)) *this = {};
}

void WeekendEventManager::Init() {
    const JsonTableAsset tables("EventExcel.Weekend");
    rounds = tables.Read<std::vector<WeekendRound>>("WeekendRound");
    boards = tables.Read<std::vector<WeekendBoardInfo>>("BoardInfo");
    lineRewards = tables.Read<std::vector<WeekendRoundRewardInfo>>("RoundRewardInfo");
    for (auto& row : tables.Read<std::vector<Json>>("HoneyComb")) rows.push_back(row.at("cellcount"));
}

// Number is the last character of the bid, so one that ends in 3 is for floor 3. The pointers lead
// into rounds and hold as long as that list isn't changed.
std::vector<const WeekendRound*> WeekendEventManager::RoundsOf(int number) const {
    auto& story = QuestManager::Instance();
    std::vector<const WeekendRound*> found;
    for (auto& round : rounds)
        if (round.Number() == number && story.IsQuestReceived(round.unlock) && !story.IsQuestReceived(round.limit))
            found.push_back(&round);
    return found;
}

// Friday to Sunday.
std::optional<Occasion> WeekendEventManager::Next(DateTime now) const {
    constexpr int friday = 5, days = 3;
    const DateTime monday{DateHelper::GetWeekWindow(now, friday, days * 24 * 60).end.ticks}; // in every time zone
    // Without a first floor BeginAnew would return an empty list, and GetCurrentRoundData would
    // throw on it.
    if (now >= monday || RoundsOf(1).empty()) return {};
    return Occasion{monday.Text(), monday};
}

WeekendEventData WeekendEventManager::BeginAnew(const WeekendEventData&, DateTime) const {
    WeekendEventData weekend;
    // The first number without a round ends the list: with rounds for 1, 2 and 4 the weekend has
    // two floors.
    for (int number = 1;; ++number) {
        const auto drawn = RoundsOf(number);
        if (drawn.empty()) break;
        weekend.weekendEventRoundList.push_back(Furnish(*Random::Shared().Pick(drawn)));
    }
    return weekend;
}

WeekendRoundData WeekendEventManager::Furnish(const WeekendRound& round) const {
    std::vector<const WeekendBoardInfo*> drawn;
    for (auto& board : boards)
        if (board.bid == round.bid) drawn.push_back(&board);
    // The round is copied and saved with the floor, so its price and rewards stay as they were
    // drawn. The board needs as many blocks as the rows have rooms, or WasRead would reset the
    // weekend.
    WeekendRoundData floor{.roundInfo = round, .rows = rows};
    for (auto& id : Random::Shared().Pick(drawn)->blockID) floor.combItemList.push_back({id});
    return floor;
}

// The bees are polite.
void WeekendEventManager::LeaveStoryAlone() {
    WeekendRoundData& floor = progress->weekendEventRoundList.at(progress->round);
    // What may take a block's place comes from the boards of the same bid. Floors further up have
    // their turn when SetNextRound gets there.
    std::vector<std::string> all;
    for (auto& board : boards)
        if (board.bid == floor.roundInfo.bid) all.insert(all.end(), board.blockID.begin(), board.blockID.end());
    for (auto& cell : floor.combItemList)
        if (!cell.isComplete) cell.requireBlock = GiveWayToStory(cell.requireBlock, all);
}

// CurrentRound counts from 1, so it is also the index of the floor above. Of three floors, round 1
// gives index 2, and round 2 gives 3, which is none.
const WeekendRoundData* WeekendEventManager::GetNextRoundData() const {
    return CurrentRound() < TotalRound() ? &progress->weekendEventRoundList[CurrentRound()] : nullptr;
}

Rewards WeekendEventManager::GetLineReward(const WeekendRound& round, int rooms) const {
    for (auto& its : lineRewards)
        if (its.round == round.Number() && its.complete_space == rooms)
            return {.goods = {{its.reward_type, its.reward_cnt}}};
    return {};
}

bool WeekendEventManager::HasBlockFor(const HoneyCombCell& cell) {
    return !cell.isComplete && BlockCountHelper::CountUsableBlocks(cell.requireBlock) > 0;
}

WeekendDelivery WeekendEventManager::Deliver(int cell) {
    WeekendDelivery given;
    if (!IsOn()) return given;
    WeekendRoundData& floor = progress->weekendEventRoundList.at(progress->round);
    HoneyCombCell& room = floor.combItemList.at(cell);
    auto always = [] { return true; };
    SaveDataManager::Instance().SaveTogether([&] {
        // The room is looked at first, so a second call for the same one takes no block from the
        // board.
        if (room.isComplete || !BlockCountHelper::TryConsumeBlocks({{room.requireBlock, 1}})) return;
        // Has to come before the lines are looked at: this room is in each of them, and none would
        // be complete.
        given.isTaken = room.isComplete = true;
        // He was the last one of whatever sleeps now.
        for (auto& line : floor.LinesThrough(cell))
            if (floor.IsComplete(line))
                given.lines.push_back({false, line,
                                       Earn(GetLineReward(floor.roundInfo, int(line.size())),
                                            EarnPlacement::WEEKEND_LINE_REWARD, always)});
        // Once complete, the snowflake stays so. It pays when the room just taken belongs to it;
        // without that test, rooms taken later outside it would pay it again.
        const auto snowflake = floor.Snowflake();
        if (std::ranges::count(snowflake, cell) && floor.IsComplete(snowflake))
            given.lines.push_back(
                {true, snowflake, Earn(floor.roundInfo.Bonus(), EarnPlacement::WEEKEND_BONUS_REWARD, always)});
        if (floor.IsAllClear())
            given.allClear = Earn(floor.roundInfo.AllClear(), EarnPlacement::WEEKEND_ROUND_ALLCLEAR_REWARD, always);
    });
    if (given.allClear) AppEventLog::SendEventName(fmt::format("WEEKEND_EVENT_ALLCLEAR_{}", CurrentRound()));
    changed();
    return given;
}

bool WeekendEventManager::SetNextRound(const Price& price) {
    if (!IsOn() || !GetNextRoundData() || !GetCurrentRoundData().IsAllClear()) return false;
    // LeaveStoryAlone comes after the step, because it works on the floor that round points to.
    auto goUp = [this] {
        ++progress->round;
        LeaveStoryAlone();
        return true;
    };
    if (!Pay(price, SpendItem::WEEKENDEVENT_RECIEVE, goUp)) return false;
    AppEventLog::SendEventName(fmt::format("WEEKEND_EVENT_OPEN_{}", CurrentRound()));
    changed();
    return true;
}

Earned WeekendEventManager::Share(const std::string& app) {
    AppEventLog::SendEventAction(app == "Twitter" ? AppEventName::WEEKEND_EVENT_SHARE_TWITTER
                                                  : AppEventName::WEEKEND_EVENT_SHARE_INSTA);
    WeekendRoundData& floor = progress->weekendEventRoundList.at(progress->round);
    // The exchange marks the floor as shared and gives back the old value: false the first time,
    // so the condition holds, and true afterwards.
    const Earned won = Earn(floor.roundInfo.Share(), EarnPlacement::WEEKEND_EVENT_ROUND_SHARE,
                            [&] { return !std::exchange(floor.isShare, true); });
    changed();
    return won;
}

int WeekendEventManager::News() const { return IsOn() ? BlockCountHelper::CountFulfillable(WantedBlocks()) : 0; }

std::vector<std::string> WeekendEventManager::WantedBlocks() const {
    std::vector<std::string> wanted;
    for (auto& cell : GetCurrentRoundData().combItemList)
        if (!cell.isComplete) wanted.push_back(cell.requireBlock);
    return wanted;
}

UIPopupBase* WeekendEventManager::OpenPopup() { return UIManager::Instance()->OpenPopup<UIPopupWeekendEvent>(); }

// The guest book, if anybody has slept here.
UIPopupBase* WeekendEventManager::OpenGoodbye(const Earned&) {
    // The first floor is enough to look at, since SetNextRound lets nobody past it before it is
    // all clear.
    auto& floors = Last().weekendEventRoundList;
    if (floors.empty() || std::ranges::none_of(floors[0].combItemList, &HoneyCombCell::isComplete)) return nullptr;
    return UIManager::Instance()->OpenPopup<UIPopupWeekendReviews>();
}
