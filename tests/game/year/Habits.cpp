/*
 * Plays the part of a regular player at the events: for each one it holds what to do there, the
 * quest that opens it and the dates on which it runs. The functions work on the game's shared
 * managers and take the first thing that can be had, returning true if there was something and
 * false if not. Habits gathers them in one table by the manager's name, HabitOf looks one up, and
 * IsOpen asks the story whether the player has come far enough.
 */
#include "tests/game/year/Habits.h"

#include "engine/base/Background.h"
#include "game/board/InGameGrid.h"
#include "game/economy/GoodsManager.h"
#include "game/events/apprentice/TrainingEventManager.h"
#include "game/events/calendars/AttendanceEventManager.h"
#include "game/events/dinner/AnniversaryEventManager.h"
#include "game/events/doors/GambleEventManager.h"
#include "game/events/doors/GamblePointBoxBlockComponent.h"
#include "game/events/flowers/AttendanceMissionEventManager.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "game/events/hotel/WeekendEventManager.h"
#include "game/events/notices/DailyMissionManager.h"
#include "game/events/office/PolarbearEventManager.h"
#include "game/events/pass/PassEventManager.h"
#include "game/events/race/RankingManager.h"
#include "game/events/samples/DailyRewardManager.h"
#include "game/server/NetworkManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/quests/QuestManager.h"

// Between these dates of each year, with the last one: 508 is the 8th of May.
static auto Yearly(std::vector<std::pair<int, int>> dates) {
    // Month times 100 plus day makes dates comparable as numbers, and both ends count. A span
    // can't run over New Year: its first number would be greater than its last, and no day would
    // match.
    return [dates](DateTime now) {
        const int today = now.Month() * 100 + now.Day();
        return std::ranges::any_of(dates, [&](auto& its) { return its.first <= today && today <= its.second; });
    };
}
// Habits copies dinner and flowers into its table on its first call, so that call must not come
// while the globals of other files are still being set up.
static const auto flowers = Yearly({{320, 412}}), dinner = Yearly({{508, 521}});

// Counting from Sunday as 0, the shift makes Monday 0 and Sunday 6, so 4 and above means Friday to
// Sunday.
static bool IsWeekend(DateTime now) { return (now.DayOfWeek() + 6) % 7 >= 4; }

// Monday to Thursday of every other week, unless all are in the garden or at the table.
static bool HasApprentice(DateTime now) {
    // The 5th of January 2026 is a Monday, so the remainder is the number of days since Monday.
    // The 21st is 16 days later: remainder 2, a Wednesday, in week 2, which is even, so he is
    // there. On the 14th it is week 1, and he isn't.
    const int days = (now - DateTime::Of(2026, 1, 5)).Days(), monday = days % 7;
    // Looks at all four days and not just today, so one day of overlap cancels the whole week and
    // he never breaks off in the middle.
    for (int day = 0; day < 4; ++day)
        if (const DateTime then = now.Date().AddDays(day - monday); flowers(then) || dinner(then)) return false;
    return monday < 4 && days / 7 % 2 == 0;
}

static bool IsRace(DateTime now) {
    // A week has 168 hours, so a race runs from Monday at 10 until 8 on the next Monday, with two
    // hours' pause before the next.
    constexpr int64_t week = 7 * TimeSpan::day, length = 166 * TimeSpan::hour;
    return (now - DateTime::Of(2026, 1, 5, 10)).ticks % week < length;
}

static bool Dine() {
    auto& dinner = AnniversaryEventManager::Instance();
    auto& guests = dinner.EventData().guests;
    for (int seat = 0; seat < int(guests.size()); ++seat)
        for (int dish = 0; dish < int(guests[size_t(seat)].report.size()); ++dish)
            if (dinner.ReportBlock(seat, dish)) return true;
    // Seeing the coins doesn't count as a find of its own. The result rests on the reward alone.
    if (dinner.NewCoins() > 0) dinner.SeeCoins();
    return bool(dinner.ReceiveCollectReward());
}

static bool TickOff() {
    auto& notices = DailyMissionManager::Instance();
    auto& items = notices.DailyMissionInfos().itemDic;
    // Stops at the first notice that gives something, and the total reward is tried when none
    // does.
    return std::ranges::any_of(items, [&](auto& item) { return bool(notices.Get(item.first)); }) ||
           notices.GetTotalReward();
}

static bool HasPoints(const Block& squirrel) {
    // Reads the count from what the block would save. The block must have this component, so
    // OpenDoors compares the ID before it calls this.
    auto saved = squirrel.object->Get<GamblePointBoxBlockComponent>()->OnSave();
    return GamblePointBoxBlockComponent::CountIn(*saved) > 0;
}

// The squirrel keeps what opens them, and some of it lies about.
static bool OpenDoors() {
    auto& doors = GambleEventManager::Instance();
    for (size_t step = 0; step < doors.Shelf().count.size(); ++step)
        if (doors.ReceivePickReward(step)) return true;
    // Takes just the baskets that cost nothing. One that is bought has to be opened as well.
    for (auto basket : doors.Baskets())
        if (basket->GetPrice().amount == 0 && ShopInfoManager::Instance().PurchaseShopItem(*basket))
            return doors.BasketOpened(*basket), true;
    if (doors.Pick().place >= 0) return true;
    // There is no grid away from the board, and then nothing is left to tap.
    if (!InGameGrid::Instance()) return false;
    auto& board = InGameGrid::Instance()->GetGridMap();
    // A box is worth a tap if it still holds points and has an empty cell nearby. The function
    // returns right after the tap, since going on through the blocks would be wrong once the tap
    // has changed them.
    for (auto& [cell, block] : board.Blocks())
        if (block->ID() == doors.PointID() ||
            (block->ID() == doors.BoxID() && HasPoints(*block) && !board.GetEmptyGridPoints(cell, 1).empty()))
            return block->OnDoubleTap(), true;
    return false;
}

static bool CollectMice() {
    auto& cat = PassEventManager::Instance();
    // If there were mice to take, the rewards wait for the next call.
    return !cat.TakeMice().empty() || cat.Receive(cat.Waiting());
}

// On the 1st she sleeps until noon. What she owes those who knew her last month they can take until then.
static bool IsCatUp(DateTime now) { return now.Day() > 1 || now.Hour() >= 12 || PassEventManager::Instance().IsOn(); }

static bool ReadNotes() {
    auto& office = PolarbearEventManager::Instance();
    for (auto& subject : office.AllBoardInfo()) {
        for (int note = 0; note < int(subject.require_scores.size()); ++note)
            if (office.SetTip(subject.category, note)) return true;
        if (office.ReceiveCategoryReward(subject.category)) return true;
    }
    return bool(office.ReceiveCompleteReward());
}

static bool Race() {
    auto& race = RankingManager::Instance();
    // A finished race comes first: its reward is collected before another one is joined.
    if (race.Result()) return bool(race.RecieveReward());
    if (!race.IsPlaying()) {
        NetworkManager::Instance()->SetNickName(race.RankingInfo().round, "Poppy", 3);
        // The nickname is set in the background, and that work has to be done before joining.
        FinishBackgroundWork();
        return race.Join("Poppy", 3), true;
    }
    for (int step = 0; step < int(race.Shelf().size()); ++step)
        if (race.ReceiveStep(step)) return true;
    return false;
}

static bool Unpack() {
    auto& parcels = SurvivalRewardManager::Instance();
    auto due = parcels.Due(TimeManager::Instance().GetNow());
    return due && parcels.Receive(*due);
}

static bool Learn() {
    auto& lessons = TrainingEventManager::Instance();
    // Kept in a variable of its own, because handing in a block may change what is wanted while
    // the loop still runs.
    const auto wanted = lessons.WantedBlocks();
    return std::ranges::any_of(wanted, [&](auto& id) { return bool(lessons.SetMissionBlock(id)); }) ||
           lessons.ReceiveReward();
}

// Another floor costs coins. He takes it if they lie about.
static bool WaitOnGuests() {
    auto& hotel = WeekendEventManager::Instance();
    const int rooms = int(hotel.GetCurrentRoundData().combItemList.size());
    for (int room = 0; room < rooms; ++room)
        if (hotel.Deliver(room).isTaken) return true;
    auto next = hotel.GetNextRoundData();
    // Pays for a floor only with more than three times its price at hand: at a price of 100 it
    // takes at least 301 coins. The test for a next round has to stay in front, as there may be
    // none.
    return next && GoodsManager::Instance().GetGoods(UserGoodsKind::Coin) > 3 * next->roundInfo.price &&
           hotel.SetNextRound(next->roundInfo.GetPrice());
}

// With the end of the story begins what comes after its last wish.
bool Habit::IsOpen() const {
    auto& story = QuestManager::Instance();
    // No later quest can show that the last one is over, so for that one the whole story is asked.
    return after == story.GetQuestInfos().back().questID ? story.IsAllQuestCleared() : story.IsQuestCleared(after);
}

const std::map<std::string, Habit>& Habits() {
    static const auto always = [](DateTime) { return true; };
    // Built once and never changed, so references that HabitOf returns stay valid. Entries without
    // a third part take the default from the header.
    static const std::map<std::string, Habit> all{
        {"AnniversaryEventManager", {Dine, "Q_010_10", dinner}},
        {"AttendanceEventManager",
         {[] { return bool(AttendanceEventManager::Instance().ReceiveReward()); }, "Q_001_23"}},
        {"AttendanceMissionEventManager",
         {[] { return bool(AttendanceMissionEventManager::Instance().ClearQuest()); }, "Q_007_09", flowers}},
        {"DailyMissionManager", {TickOff, "Q_003_14", always}},
        {"DailyRewardManager", {[] { return bool(DailyRewardManager::Instance().Receive()); }, "Q_002_15"}},
        {"GambleEventManager",
         {OpenDoors, "Q_007_09", Yearly({{201, 214}, {301, 314}, {710, 723}, {912, 925}, {1018, 1031}, {1213, 1226}})}},
        {"PassEventManager", {CollectMice, "Q_005_10", IsCatUp}},
        {"PolarbearEventManager", {ReadNotes, "Q_018_04", Yearly({{605, 702}})}},
        {"RankingManager", {Race, "Q_022_11", IsRace}},
        {"SurvivalRewardManager", {Unpack, ""}},
        {"TrainingEventManager", {Learn, "Q_012_09", HasApprentice}},
        {"WeekendEventManager", {WaitOnGuests, "Q_013_05", IsWeekend}},
    };
    return all;
}

const Habit& HabitOf(const std::string& event) {
    auto habit = Habits().find(event);
    // An event missing from the table stops the run with its name, so it can't be passed over
    // unnoticed.
    if (habit == Habits().end()) throw std::runtime_error(event + " has no Habit in Habits.cpp");
    return habit->second;
}
