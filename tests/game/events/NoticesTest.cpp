/*
 * Checks the daily list of small tasks: how the game's events count towards it, what can be
 * collected, and when a new list replaces the old. Check and the managers' events raise the
 * counts, Get pays one entry, and GetTotalReward pays once all are collected. The rest is about
 * time, with midnights under an open popup, turned clocks, flights and summer time. Two tests see
 * to the things on the board, which may go missing or be wanted by a neighbour.
 */
#include "game/core/AppEventName.h"
#include "game/economy/RewardBlockBox.h"
#include "game/events/notices/DailyMissionManager.h"
#include "game/town/SpotRewardInfoManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/ui/UIManager.h"
#include "tests/InZone.h"
#include "tests/game/board/BoardTest.h"

namespace {

// A Monday morning on the board, where both things lie that the first list asks for.
class NoticesTest : public BoardTest {
protected:
    NoticesTest() { Begin("Q_004_02", {{"CLEANING_TOOL_03", {0, 0}}, {"TOOL_02", {1, 0}}}); }
    static DailyMissionManager& Notices() { return DailyMissionManager::Instance(); }
    static const CDailyMission& Today() { return Notices().DailyMissionInfos(); }
    static int Coins() { return Goods(UserGoodsKind::Coin); }
};

TEST_F(NoticesTest, AllThatHappensCountsAndPaysOnce) {
    EXPECT_EQ(Notices().News(), 2) << "both things are there";
    EXPECT_FALSE(Notices().Get("DAILY_MERGE"));
    // The events are raised directly, since the list listens to them and needs no real merge.
    for (int i = 0; i < 60; ++i) Map().mergeEvent({0, 0});
    // Spending is what counts. The energy is given back, so the balance stays as it was.
    GoodsManager::Instance().UseGoods(UserGoodsKind::Energy, 80);
    GoodsManager::Instance().AddGoods(UserGoodsKind::Energy, 80);
    AppEventLog::SendEventAction(AppEventName::EXPLORE_START);
    for (int i = 0; i < 2; ++i) {
        BlockCreaterManager::Instance().onReceive("WELL_WATER");
        SpotRewardInfoManager::Instance().received();
    }
    // All seven entries can be collected now, but the reward for the whole list has to wait until
    // they have been.
    EXPECT_EQ(Notices().News(), 7);
    EXPECT_FALSE(Notices().GetTotalReward());

    const int before = Coins();
    EXPECT_TRUE(Notices().Get("B1"));
    EXPECT_EQ(Coins(), before + 15);
    // The payment, the block that was handed over and the mark on the entry must all have been
    // saved by now.
    StartAgain();
    EXPECT_EQ(Coins(), before + 15);
    EXPECT_EQ(At({0, 0}), "") << "it has been handed over";
    EXPECT_FALSE(Notices().Get("B1"));
    // Each of the others still pays, and B1 doesn't pay twice.
    for (auto& [id, item] : Today().itemDic) EXPECT_EQ(bool(Notices().Get(id)), id != "B1") << id;

    // Emptied, so that what the single entries may have put there isn't taken for the total
    // reward.
    RewardBlockBox::GetInstance("Main").Clear();
    EXPECT_TRUE(Notices().GetTotalReward());
    StartAgain();
    EXPECT_FALSE(Notices().GetTotalReward());
    EXPECT_THAT(RewardBlockBox::GetInstance("Main").GetBlockIDs(), testing::ElementsAre("MARKET_BOX_01"));
    EXPECT_FALSE(Notices().IsShown());
}

TEST_F(NoticesTest, AThingThatHasGoneCountsNoMore) {
    Map().TryGetBlock({0, 0})->object->DestroyNow();
    // Of the two things one is left, and the entry of the other can't be collected any more.
    EXPECT_EQ(Notices().News(), 1);
    EXPECT_FALSE(Notices().Get("B1"));
}

// The wish "Scrub off the brown" is for a bucket, and so is Thursday's list.
TEST_F(NoticesTest, WhatANeighbourWaitsForIsLeftToHim) {
    PassHours(72);
    ASSERT_EQ(Today().qID, "THU_1");
    auto& story = QuestManager::Instance();
    for (auto& quest : story.GetQuestInfos()) {
        story.JumpTo(quest.questID);
        // The list gets its chance to swap a thing that the new quest asks for.
        LiveEvent::LookAtAll();
        for (auto& [id, item] : Today().itemDic) {
            EXPECT_FALSE(story.IsWanted(item.blockID)) << quest.questID << " " << item.blockID;
            EXPECT_TRUE(LocalizationManager::Instance().TryGetText(item.TitleKey()).first) << item.TitleKey();
        }
    }
    // The swap is kept after the story has moved on, and after a restart, so the player's merging
    // isn't wasted.
    const std::string other = Today().itemDic.at("B1").blockID;
    EXPECT_NE(other, "CLEANING_TOOL_05") << "he has begun to merge for something else";
    SaveDataManager::Instance().SaveAll();
    StartAgain();
    EXPECT_EQ(Today().itemDic.at("B1").blockID, other);
}

TEST_F(NoticesTest, WhoStandsThereAtMidnightGetsWhatIsDone) {
    // The same task is done on two days. With the list open at midnight its 15 coins are paid,
    // otherwise they are lost.
    for (bool standsThere : {true, false}) {
        Notices().Check(DailyMissionKind::OUTGAME, 2);
        const int before = Coins();
        if (standsThere) Notices().Open();
        PassHours(24);
        EXPECT_EQ(Coins(), before + (standsThere ? 15 : 0));
    }
    // B1 could have been collected too, but it would have cost a block, so it is left out.
    EXPECT_EQ(At({0, 0}), "CLEANING_TOOL_03") << "nobody takes things away unasked";
}

TEST_F(NoticesTest, EachDayHasItsOwnList) {
    EXPECT_EQ(Today().qID, "MON_1");
    Notices().Get("B2");
    // One merge short of 60. If the count outlived midnight, the single merge below would finish
    // the entry.
    Notices().Check(DailyMissionKind::MERGE, 59);
    PassHours(14.9);
    EXPECT_EQ(Today().RewardedCount(), 1) << "it is still Monday";
    Notices().Open();
    // 14.9 hours after nine it is 23:54, and 0.2 hours later 0:06.
    PassHours(0.2);
    EXPECT_EQ(Today().qID, "TUE_1") << "also under an open popup";
    EXPECT_FALSE(UIManager::Instance()->IsOpenPopup());
    Notices().Check(DailyMissionKind::MERGE);
    EXPECT_EQ(Today().itemDic.at("DAILY_MERGE").current_cnt, 1) << "what was done yesterday doesn't count";

    // Whoever turns the clock, or flies west, gets no list twice, and loses no day by it.
    Notices().Check(DailyMissionKind::ENERGY, 80);
    ASSERT_TRUE(Notices().Get("DAILY_ENERGY"));
    // Neither an earlier date nor the way back to the right one may bring a fresh list, so the
    // collected entry stays collected.
    for (int hours : {-24, -3, 0, -48, 0}) {
        clockAhead = TimeSpan::FromHours(hours);
        PassHours(0);
        EXPECT_EQ(Today().qID, "TUE_1") << hours;
        EXPECT_EQ(Today().RewardedCount(), 1) << hours;
    }
    // The clock is ahead, but no time has really passed since the list came.
    for (int days : {1, 2, 30}) {
        clockAhead = TimeSpan::FromDays(days);
        PassHours(0);
        EXPECT_EQ(Today().RewardedCount(), 1) << "tomorrow's list comes tomorrow";
    }
    clockAhead = TimeSpan::FromDays(1);
    // A day has really passed and the clock is one more ahead, so the list is Thursday's.
    PassHours(24);
    EXPECT_EQ(Today().qID, "THU_1") << "on Wednesday, but who could know that";
    Notices().Check(DailyMissionKind::ENERGY, 80);
    ASSERT_TRUE(Notices().Get("DAILY_ENERGY"));
    clockAhead = {};
    // From early Wednesday 26 hours lead to early Thursday. The day's name is the same as that of
    // the list he already had, yet it must be a new one.
    PassHours(26);
    EXPECT_EQ(Today().qID, "THU_1");
    EXPECT_EQ(Today().RewardedCount(), 0) << "the true Thursday has its own";
    // Thirty days are four weeks and two days, so Thursday becomes Saturday.
    PassHours(24 * 30);
    EXPECT_EQ(Today().qID, "SAT_1") << "a month away";
}

// From a Monday morning there to the afternoon before, and nearly 32 hours until its midnight.
TEST_F(NoticesTest, WhoFliesWestKeepsHisListUntilMidnightThere) {
    const InZone tokyo("Asia/Tokyo");
    // In Tokyo this is Monday, eight in the morning, and in Los Angeles Sunday, four in the
    // afternoon. Monday ends there 8 + 24 = 32 hours later.
    now = DateTime::Of(2026, 3, 15, 23, 0, 0, DateTime::Kind::Utc);
    PassHours(0);
    Notices().Check(DailyMissionKind::ENERGY, 80);
    ASSERT_TRUE(Notices().Get("DAILY_ENERGY"));
    InZone::Set("America/Los_Angeles");
    PassHours(30);
    EXPECT_EQ(Today().RewardedCount(), 1) << Today().qID;
    // 30 hours lead to 22:00 on Monday there, and 2.1 more to 0:06 on Tuesday.
    PassHours(2.1);
    EXPECT_EQ(Today().qID, "TUE_1");
}

TEST_F(NoticesTest, ADamagedListGivesWayToAnother) {
    Notices().Save();
    auto& saves = SaveDataManager::Instance();
    Json saved = Json::parse(*saves.GetString("DailyMission"));
    // A text where the entries should be, so the saved list can be parsed as JSON but not read as
    // a list.
    saved["itemDic"] = "?";
    saves.SetString("DailyMission", saved.dump());
    Notices().Load();
    log.errors.clear();
    PassHours(0.1);
    EXPECT_EQ(Today().itemDic.size(), 7u);
    // The new list must not pass for a finished one.
    EXPECT_FALSE(Notices().GetTotalReward());
}

TEST_F(NoticesTest, EachNightBringsOneList) {
    const InZone berlin("Europe/Berlin");
    struct Case {
        DateTime evening;
        const char *today, *tomorrow, *dayAfter;
    };
    for (Case each : {Case{DateTime::Of(2026, 3, 28, 20, 30), "SAT_1", "SUN_1", "MON_1"}, // summer time begins
                      {DateTime::Of(2026, 10, 24, 20, 30), "SAT_1", "SUN_1", "MON_1"},    // and ends
                      {DateTime::Of(2026, 12, 31, 20, 30), "THU_1", "FRI_1", "SAT_1"},
                      {DateTime::Of(2028, 2, 28, 20, 30), "MON_1", "TUE_1", "WED_1"}}) {
        // The ticks are taken as UTC, so in Berlin it is 21:30 in winter and 22:30 in summer.
        now = {each.evening.ticks, DateTime::Kind::Utc};
        PassHours(0);
        std::vector<std::string> lists;
        // The last look comes 27 hours after the first. That is past the second midnight even when
        // the day between has 25 hours: from 22:30 on 24 October to 0:30 on the 26th.
        for (int hour = 0; hour < 28; ++hour) {
            // A list is noted when it differs from the one before, so one that came back later
            // would show as an extra entry.
            if (lists.empty() || lists.back() != Today().qID) lists.push_back(Today().qID);
            // Midnight closes the popup, so it is opened again to be there at the next one.
            if (!UIManager::Instance()->IsOpenPopup()) Notices().Open();
            PassHours(1);
        }
        EXPECT_THAT(lists, testing::ElementsAre(each.today, each.tomorrow, each.dayAfter));
    }
}

} // namespace
