/*
 * Plays the monthly pass on the board: deeds fill missions, finished missions give mice, and mice
 * reach steps with prizes, some of them just for those who bought the cushion. The tests cause
 * deeds through the managers that report them in the game, then collect with TakeMice and Receive.
 * Most of the rest is about time and loss: the clock runs ahead, the month changes, or the game
 * restarts between a deed and its count. A month stops counting at midnight, but its prizes can be
 * fetched until noon, when the next one takes over.
 */
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/Pay.h"
#include "game/events/notices/DailyMissionManager.h"
#include "game/events/pass/PassEventManager.h"
#include "game/events/pass/UIPopupPassShop.h"
#include "game/server/PostBoxManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/SpotRewardInfoManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

namespace {

// On the board, on 2 March, when she lives in a boot.
class PassTest : public BoardTest {
protected:
    PassTest() {
        // The start itself finishes a mission. Its mice are taken here so that the tests begin
        // with nothing waiting.
        Begin("Q_006_02");
        Pass().TakeMice(); // for looking in
    }
    // Takes the distance from the game's own clock, so that a test can name a local date and hour
    // whatever has passed before.
    void GoTo(DateTime local) { PassHours((local - TimeManager::Instance().GetNow()).TotalHours()); }
    static void Merge(int times) {
        for (; times > 0; --times) Map().mergeEvent({0, 0});
    }
    // So many mice, fifteen at a time or so.
    static void Earn(int mice) {
        // Fifty merges finish the merge mission once. The loop may overshoot the wanted number,
        // and it needs a running month: once that is over, TakeMice brings nothing and this would
        // not end.
        while (Pass().Progress().mice < mice) {
            Merge(50);
            Pass().TakeMice();
        }
    }
    // What she would like to be made.
    static std::vector<std::string> Wishes() {
        std::vector<std::string> wishes;
        // Holds missions that ask for a certain block and are still open. A wish that is done
        // drops out at once, even while its mice still wait to be taken.
        for (auto& item : Pass().GetAllMissionItems())
            if (!item.Info()->block.empty() && !item.IsComplete()) wishes.push_back(item.Info()->block);
        return wishes;
    }
    static PassEventManager& Pass() { return PassEventManager::Instance(); }
    void Buy() {
        ShopInfoManager::Instance().PurchaseShopItem(
            *ShopInfoManager::Instance().GetShopInfoByID(96201),
            UserPurchaseInfo::Now("brasvelt.cushion", std::to_string(++payments)));
    }
    int payments = 0;
    // Counts whatever lies in the post box, so tests compare it with an earlier count and not with
    // a fixed number.
    static size_t Letters() { return PostBoxManager::Instance().GetAll().size(); }
};

TEST_F(PassTest, EachKindOfThingBringsItsMiceOnce) {
    auto tap = [](int times) {
        for (; times > 0; --times) EnergyManager::PayEnergy(1);
    };
    auto twice = [](auto happens) {
        for (int i = 0; i < 2; ++i) happens();
    };
    tap(60);
    EXPECT_TRUE(Pass().TakeMice().empty()) << "that is for the cushion";
    Merge(120);
    twice([] { BlockCreaterManager::Instance().onReceive("WELL_WATER"); });
    twice([] { SpotRewardInfoManager::Instance().received(); });
    AppEventLog::SendEventAction(AppEventName::EXPLORE_END);
    AppEventLog::SendEventAction(AppEventName::CHARACTER_STORY_MISSION_ClEAR);
    AppEventLog::SendEventAction(AppEventName::DAILY_MISSION_ITEM_CLEAR);
    const auto wanted = Wishes();
    ASSERT_EQ(wanted.size(), 2) << "the third place is for looking in";
    BlockFactory::CreateBlock(wanted[0], {2, 2}, BlockAddCause::Merge);
    BlockFactory::CreateBlock(wanted[1], {3, 2}, BlockAddCause::Inventory);
    // Lets the board work off what has just happened. After the restart the finished missions must
    // still be there to be taken, because nobody has collected them yet.
    PassHours(0);
    StartAgain();
    const int before = Pass().Progress().mice;
    std::vector<std::string> done;
    for (auto info : Pass().TakeMice()) done.push_back(info->mid);
    EXPECT_EQ(done.size(), 7);
    EXPECT_EQ(std::ranges::count(done, "N_MERGE"), 2);
    // Seven missions are done and seven numbers are added: 15, 5, 5, 6, 5, 5 and 4 make 45. The
    // 120 merges hold two full fifties, hence N_MERGE twice.
    EXPECT_EQ(Pass().Progress().mice, before + 15 + 2 * 5 + 6 + 5 + 5 + 4);
    EXPECT_TRUE(Pass().TakeMice().empty());
    EXPECT_FALSE(std::ranges::count(Wishes(), wanted[0])) << "now she would like something else";
    // The 20 merges beyond the two fifties are kept, so 30 more finish the third.
    Merge(30);
    EXPECT_EQ(Pass().TakeMice().size(), 1) << "twenty were left over";
}

// The game is killed right after each thing that she pays for.
TEST_F(PassTest, WhatHePaysOrGetsIsSavedTogetherWithHerCount) {
    // Paying energy is a task for owners of the cushion, so without it the first deed below would
    // have nothing to show.
    Buy();
    auto counted = [] {
        int sum = 0;
        // Sums the counts over all missions, so the test needn't know which one a deed belongs to.
        // It also notices a deed that counts twice.
        for (auto& item : Pass().Progress().missions.Items()) sum += item.currentCount;
        return sum;
    };
    // The map runs them in the order of their names: bramble, gift, note, box, wish. What one deed
    // leaves behind is what the next one starts from.
    const std::map<std::string, std::function<void()>> deeds{
        {"a bramble",
         [] {
             Pay({UserGoodsKind::Energy, 1}, {}, [] { return true; });
         }},
        {"a gift in the town",
         [] {
             SpotRewardInfoManager::Instance().Refresh({"Well"});
             SpotRewardInfoManager::Instance().Receive("Well");
         }},
        {"a wish",
         [] {
             auto& story = QuestManager::Instance();
             for (auto& id : story.GetWantedBlocks()) Make(id);
             story.ClearMission(story.GetOpenMissions().at(0)->missionID);
         }},
        {"a note on the board",
         [] {
             auto& notices = DailyMissionManager::Instance();
             // Looks for a note that can be fulfilled by reporting a number. Check then gets the
             // full amount in one call, and Get fetches the reward.
             auto note = std::ranges::find_if(notices.DailyMissionInfos().itemDic, [](auto& note) {
                 return note.second.require != DailyMissionKind::BLOCK && !note.second.isRewarded;
             });
             notices.Check(note->second.require, note->second.require_cnt);
             notices.Get(note->first);
         }},
        {"a thing out of a box", [] { SaveDataManager::Instance().SaveTogether([] { Make(Wishes().at(0)); }); }},
    };
    for (auto& [name, happens] : deeds) {
        // Puts the starting count on disk. Nothing is saved by the test after the deed, so what
        // the restart finds is what the deed has saved by itself.
        SaveDataManager::Instance().SaveAll();
        const int before = counted();
        happens();
        StartAgain();
        EXPECT_EQ(counted(), before + 1) << name;
    }
}

TEST_F(PassTest, AWishThatIsDoneWaitsUntilItIsTaken) {
    const auto wanted = Wishes();
    BlockFactory::CreateBlock(wanted[0], {2, 2}, BlockAddCause::Merge);
    PassHours(0);
    // Two and a half days later both wishes are gone from the list, but for different reasons: the
    // first is done and keeps its mice, the second has run out.
    PassHours(60);
    EXPECT_FALSE(std::ranges::count(Wishes(), wanted[1])) << "nobody did that one in time";
    const auto done = Pass().TakeMice();
    EXPECT_TRUE(std::ranges::count(done, wanted[0], &PassMissionInfo::block));
}

TEST_F(PassTest, DaysCountOnceWhateverTheClockSays) {
    // The visits fall on 2, 3 and 4 March. If the day ahead were counted, 4 March would be the
    // third day already in the second round, and TakeMice would bring something too early.
    for (int day = 2; day <= 3; ++day) {
        clockAhead = TimeSpan::FromDays(1);
        PassHours(0);
        clockAhead = {};
        PassHours(0);
        StartAgain();
        EXPECT_TRUE(Pass().TakeMice().empty()) << day;
        PassHours(24);
    }
    EXPECT_EQ(Pass().TakeMice().size(), 1) << "the third day";
}

TEST_F(PassTest, WhatLiesOnAStepIsHisOnce) {
    Earn(40);
    const int energy = Goods(UserGoodsKind::Energy), coins = Goods(UserGoodsKind::Coin);
    EXPECT_FALSE(Pass().Receive({{3, false}, {1, true}})) << "not reached, and not for him";
    // Step 1 is asked for twice in one call and must be paid once: 25 energy and 30 coins are the
    // sum for steps 1 and 2.
    EXPECT_TRUE(Pass().Receive({{1, false}, {1, false}, {2, false}}));
    StartAgain();
    EXPECT_FALSE(Pass().Receive({{1, false}}));
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 25);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 30);
}

TEST_F(PassTest, TheCushionIsForItsMonth) {
    const int mice = Pass().Progress().mice;
    ASSERT_TRUE(Pass().CushionOnSale());
    Buy();
    StartAgain();
    EXPECT_FALSE(Pass().CushionOnSale());
    EXPECT_EQ(Pass().Progress().mice, mice + 200);
    EXPECT_EQ(EnergyManager::MaxEnergy(), 200);
    const size_t letters = Letters();
    EXPECT_TRUE(Pass().Receive({{1, true}}));
    EXPECT_EQ(Letters(), letters + 1) << "her house";

    Buy(); // on another device, or by mistake
    EXPECT_EQ(Pass().Progress().mice, mice + 200);
    // At eleven March is over but April has not taken over yet, so the larger energy limit is
    // gone. At one o'clock the second payment, which brought nothing in March, has become April's
    // cushion.
    GoTo(DateTime::Of(2026, 4, 1, 11));
    EXPECT_EQ(EnergyManager::MaxEnergy(), 100);
    GoTo(DateTime::Of(2026, 4, 1, 13));
    EXPECT_TRUE(Pass().Progress().hasPassItem) << "nothing that is paid for is lost";
    GoTo(DateTime::Of(2026, 5, 2));
    EXPECT_FALSE(Pass().Progress().hasPassItem) << "and it doesn't renew itself";
    EXPECT_TRUE(Pass().CushionOnSale());
}

TEST_F(PassTest, WhateverTheClockVisitsWhatIsPaidForIsThere) {
    Buy();
    Earn(240);
    // Empties what waits, so that anything waiting after the journey would be a prize offered for
    // the second time.
    Pass().Receive(Pass().Waiting());
    const int mice = Pass().Progress().mice;
    // Steps of 31 days land in other months: 1 is 2 April, 2 is 3 May. The 0 must come last,
    // because it returns to March, whose mice and prizes are checked below.
    for (int months : {1, 2, 3, 14, 27, 40, 0}) {
        clockAhead = TimeSpan::FromDays(31 * months);
        PassHours(0);
        EXPECT_EQ(Pass().Progress().hasPassItem, months == 0);
    }
    EXPECT_EQ(Pass().Progress().mice, mice);
    EXPECT_TRUE(Pass().Waiting().empty());
}

TEST_F(PassTest, TheMonthEndsAtMidnightAndItsThingsWaitUntilNoon) {
    Earn(40);
    GoTo(DateTime::Of(2026, 3, 31, 23, 59));
    Pass().TakeMice();
    ASSERT_TRUE(Pass().IsValidEvent());
    const int mice = Pass().Progress().mice;
    GoTo(DateTime::Of(2026, 4, 1, 0, 1));
    // Enough for two merge missions on an ordinary day, but it comes a minute after midnight and
    // no longer counts.
    Merge(100);
    EXPECT_TRUE(Pass().TakeMice().empty());
    EXPECT_FALSE(Pass().CushionOnSale());
    EXPECT_FALSE(ShopInfoManager::Instance().GetShopInfoByID(96201)->IsOnSale()) << "nobody pays for what is over";
    EXPECT_TRUE(Pass().IsShown());
    EXPECT_FALSE(Pass().WantsToOpen()) << "he hasn't seen it yet, but she has gone";
    Buy(); // it took him over midnight
    EXPECT_EQ(Pass().Progress().mice, mice + 200) << "he gets what he was promised";
    EXPECT_TRUE(Pass().Receive({{1, false}}));

    Pass().Open();
    Steps(300); // her last mice roll
    // Noted after step 1 has been fetched and the mice have rolled, so what is added later comes
    // from the change at noon.
    const int coins = Goods(UserGoodsKind::Coin), jewels = Goods(UserGoodsKind::Jewel);
    GoTo(DateTime::Of(2026, 4, 1, 12, 1));
    EXPECT_FALSE(UIManager::Instance()->FindPopup<UIPopupBase>("UIPopupPass"));
    EXPECT_EQ(Pass().Progress().id, "PASS_2026_04");
    EXPECT_GT(Goods(UserGoodsKind::Coin), coins) << "the rest comes by itself";
    EXPECT_GT(Goods(UserGoodsKind::Jewel), jewels);
    EXPECT_EQ(Pass().Progress().mice, 0);
}

TEST_F(PassTest, WhoLooksAtItAtMidnightSeesHowLongHisThingsWait) {
    GoTo(DateTime::Of(2026, 3, 31, 23, 59));
    // The first opening shows something else, so it is closed and the popup under test is the
    // second one.
    Pass().Open()->Close(); // where she lives
    const auto popup = Pass().Open();
    Steps(50); // so that it looks at the clock before the event itself does
    GoTo(DateTime::Of(2026, 4, 1, 0, 1));
    EXPECT_TRUE(popup->object->Find("Panel/Roof/Time")->Active());
}

// Stores take their time, and some buy it without looking at the month.
TEST_F(PassTest, WhenTheCushionComesTheMiceAreSeenToRoll) {
    Pass().Open()->Close(); // where she lives
    auto isForSale = [](UIPopupBase* month) {
        return month->object->Find("Panel/Roof/Pages/Steps/Heads/Buy")->Active();
    };
    UIPopupBase* month = Pass().Open();
    Steps(90);
    ASSERT_TRUE(isForSale(month));
    const int seen = Pass().MiceSeen();
    // Bought while the popup is open: it has to notice the cushion by itself, hide the button and
    // let the 200 mice roll.
    Buy();
    Steps(300);
    EXPECT_FALSE(isForSale(month));
    EXPECT_EQ(Pass().MiceSeen(), seen + 200);

    GoTo(DateTime::Of(2026, 4, 2, 9));
    const int inApril = Pass().MiceSeen();
    // Here the popup is closed and the game restarts at once. The number seen must stay behind, so
    // that the mice can still roll when he looks.
    Buy();
    StartAgain();
    EXPECT_EQ(Pass().MiceSeen(), inApril) << "killed before he could see them";
}

TEST_F(PassTest, AfterMonthsAwayWhatWasWonIsThere) {
    Buy();
    const size_t letters = Letters();
    auto& saves = SaveDataManager::Instance();
    // Saves first so that the text holds the purchase. The changed text is then flushed, because
    // the restart reads from disk, and the clock jumps to 31 May with nobody looking.
    saves.SaveAll();
    Json month = ParseJson(*saves.GetString("PassEvent"));
    month["missions"]["items"][0]["mid"] = "GONE"; // an update has come meanwhile
    saves.SetString("PassEvent", month.dump());
    saves.Flush();
    now += TimeSpan::FromDays(90);
    StartAgain();
    PassHours(0);
    EXPECT_EQ(Letters(), letters + 2) << "the boot and her coat";
    EXPECT_FALSE(Pass().Progress().hasPassItem);
    const int jewels = Goods(UserGoodsKind::Jewel);
    // A second restart must not pay for the old month again.
    StartAgain();
    PassHours(0);
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), jewels);
}

TEST_F(PassTest, NobodyIsPromisedStepsThatHeCannotReach) {
    // On 3 March there is time for the later steps and the offer shows them. On the 29th there
    // isn't, so that part stays hidden.
    for (auto [day, isPromised] : {std::pair(3, true), {29, false}}) {
        GoTo(DateTime::Of(2026, 3, day, 9));
        auto offer = UIPopupPassShop::Open();
        Steps(10);
        EXPECT_EQ(offer->object->Find("Panel/Body/After")->Active(), isPromised);
        UIManager::Instance()->ClosePopupAll();
    }
}

TEST_F(PassTest, InTenYearsNobodyPaysForWhatHeHas) {
    std::set<std::string> seen;
    // Runs from January 2026 to December 2036, which is 11 years or 132 months. Houses and coats
    // go into one set, so no id may come back in either role.
    for (DateTime month = DateTime::Of(2026, 1, 1); month.Year() < 2037; month = month.AddMonths(1)) {
        const std::string house = PassTables::Instance().HouseOf(month)->hid;
        const std::string coat = PassTables::Instance().AnimalOf(month)->aid;
        EXPECT_TRUE(seen.insert(house).second && seen.insert(coat).second) << house;
        HouseInfoManager::Instance().AddOwnedHouse(house);
        EXPECT_TRUE(HouseInfoManager::Instance().IsOwnedHouse(house)) << house;
        for (auto& key : {"house_name_" + house, "house_info_" + house, "animal_name_" + coat, "animal_info_" + coat})
            EXPECT_TRUE(LocalizationManager::Instance().TryGetText(key).first) << key;
        Pictures::Find(house);
        Pictures::Find(coat);
    }
    EXPECT_EQ(TextHelper::GetText("house_name_CAT_BOOT@SCARF"), "A boot, with a scarf");
    EXPECT_EQ(HouseInfoManager::Instance().GetOwnedHouses(HouseKind::CAT).size(), 12 * 11);
}

TEST_F(PassTest, AfterTheLastStepThereIsMoreForTheCushion) {
    Buy();
    Earn(2200 + 650);
    const int last = Pass().RepeatStep();
    // The last step can be won again and again: 650 mice beyond 2200 hold two more prizes. Receive
    // hands out one for one request, so the other is still waiting.
    EXPECT_EQ(std::ranges::count(Pass().Waiting(), PassPrize{last, true}), 2);
    EXPECT_EQ(Pass().Receive({{last, true}}).rewards.blockIDs, std::vector<std::string>{"SELECT_BOX_02"});
    EXPECT_EQ(std::ranges::count(Pass().Waiting(), PassPrize{last, true}), 1);
}

} // namespace
