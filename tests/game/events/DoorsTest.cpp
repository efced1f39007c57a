/*
 * Tests the event in which points open doors, sixteen to a board, and the number of doors opened
 * earns the things on a shelf. Points come from merges, are kept by a squirrel on the board or
 * wait in the bag and the reward box, and PointsEverywhere adds them up to show that none is lost
 * or doubled on the way. Pick spends one point and opens a door, and ReceivePickReward hands out a
 * place of the shelf once. The tests restart the game, move its clock forwards and back, and spoil
 * the save, to see that progress, baskets and payments hold. Several end the event to see how
 * leftovers are paid and whether a goodbye is shown.
 */
#include "game/core/TextHelper.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/doors/GambleEventManager.h"
#include "game/events/doors/GamblePointBoxBlockComponent.h"
#include "game/events/doors/UIPopupSeason.h"
#include "game/server/PostBoxManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/homes/AnimalInfoManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/BoardTest.h"

namespace {

// The second of March: the squirrel looks for what he has hidden.
class DoorsTest : public BoardTest {
protected:
    // A block of the first kind is worth one point, one of the second keeps a number of them
    // inside.
    static constexpr const char *point = "GAMBLE_POINT_SPRING_01", *squirrel = "GAMBLE_POINT_BOX_SPRING_01";

    static GambleEventManager& Doors() { return GambleEventManager::Instance(); }
    static const GambleEventData& Progress() { return Doors().UserGambleEventInfo(); }
    static void Give(int points) { GoodsManager::Instance().AddGoods(UserGoodsKind::GamblePoint, points); }

    void Begin(const Blocks& blocks) {
        BoardTest::Begin("Q_008_02", blocks);
        ASSERT_TRUE(Doors().IsOn());
    }
    // Wherever they are.
    static int PointsEverywhere() {
        // Moving a point from one of these places to another leaves the sum as it is, so a change
        // means that one was won, spent, lost or doubled. What the squirrel holds is read from the
        // components that he would save.
        int points = Doors().Points();
        auto count = [&](Block* block) {
            points += block->ID() == point;
            if (block->ID() == squirrel) points += GamblePointBoxBlockComponent::CountIn(block->OnSave()->Components);
        };
        for (auto& [cell, block] : Map().Blocks()) count(block);
        for (Block* block : Bag().Blocks()) count(block);
        return points + int(std::ranges::count(RewardBlockBox::GetInstance("Main").GetBlockIDs(), point));
    }
    void OpenDoor(const UIPopupBase& popup) {
        // The popup needs time to settle before the button's place can be taken. The door is then
        // opened by a real touch, down and up with frames in between, and closing must be banned
        // while it opens.
        Steps(60);
        const Vec2 button = Camera::MainView() * popup.object->Find("Panel/Open")->WorldCentre();
        for (auto phase : {Phase::Down, Phase::Up}) {
            Touch(phase, button);
            Steps(5);
        }
        EXPECT_TRUE(popup.IsCloseBanned());
    }
    // Until so many more have come of it.
    static void MergeFor(int more) {
        // The goal is fixed before the first merge. The event is raised for the cell 0, 0 without
        // moving blocks, so tests that need a block there put one in place first.
        for (const int wanted = PointsEverywhere() + more; PointsEverywhere() < wanted;) Map().mergeEvent({0, 0});
    }
};

TEST_F(DoorsTest, AThousandRoundsOpenAllOfThemWithTheOddsOfTheTable) {
    Begin({});
    constexpr int rounds = 1000;
    std::map<int, int> first; // by grade
    SaveDataManager::Instance().SaveTogether([&] {
        for (int round = 0; round < rounds; ++round) {
            // A copy, because the sixteenth door brings a new board, and the prizes of this round
            // are still looked up in it.
            const auto board = Progress().boardRewardList;
            ASSERT_EQ(board.size(), 16u);
            std::set<int> prizes, opened;
            for (auto& door : board) prizes.insert(door.index);
            EXPECT_EQ(prizes.size(), 16u) << "no prize is there twice";
            Give(16);
            for (int i = 0; i < 16; ++i) {
                const int place = Doors().Pick().place;
                // Only the first door of a round shows the odds. By the end of the round all
                // sixteen have been opened, whatever their weight.
                if (i == 0) ++first[Doors().RewardBehind(board[size_t(place)]).grade];
                opened.insert(place);
            }
            EXPECT_EQ(opened.size(), 16u);
            // Emptied so that the prizes of a thousand rounds don't pile up.
            RewardBlockBox::GetInstance("Main").Clear();
        }
    });
    EXPECT_EQ(Progress().pickCount, 16 * rounds);
    // 16 points come and 16 go in each round, so the one he began with is still there.
    EXPECT_EQ(Doors().Points(), 1) << "the first one was a present";
    // Seven things of 30, five of 20, three of 12 and one of 6.
    const std::map<int, double> odds{{1, 210 / 352.}, {2, 100 / 352.}, {3, 36 / 352.}, {4, 6 / 352.}};
    // The weights add up to 352, so grade 1 should be first in 210 of 352 rounds, about 0.597, and
    // 0.547 to 0.647 will do.
    for (auto& [grade, share] : odds) EXPECT_NEAR(first[grade] / double(rounds), share, 0.05) << grade;
}

TEST_F(DoorsTest, TheFirstSixteenAreTheEventsOwn) {
    Begin({});
    std::set<int> first;
    for (auto& door : Progress().boardRewardList) first.insert(door.index);
    // Compared as a set, since the test fixes which prizes there are and not behind which door
    // they lie.
    EXPECT_EQ(first, (std::set{0, 2, 3, 4, 5, 7, 8, 9, 10, 12, 13, 14, 16, 17, 19, 23}));
}

// The hole that the squirrel has dug comes once, and who has paid the cat has her letter box, but the shelf is worth
// opening doors for each spring.
TEST_F(DoorsTest, WhoHasWhatStandsOnTheShelfFindsSomethingElseNextYear) {
    Begin({});
    // Asked anew each time, because what stands there depends on the year and on what he owns.
    auto sixteenth = [] { return Doors().Shelf().reward.at(3); };
    ASSERT_EQ(sixteenth().houseIds, std::vector<std::string>{"SEASON_1_HOLE"});
    HouseInfoManager::Instance().AddOwnedHouse("SEASON_1_HOLE");
    EXPECT_TRUE(sixteenth().HasHouse()) << "this year's is what it was";
    EXPECT_TRUE(GambleEventManager::IsHisAlready(sixteenth()));
    HouseInfoManager::Instance().AddOwnedHouse("CAT_POSTBOX");
    AnimalInfoManager::Instance().AddOwnedAnimal("CAT_RED");
    // This leads to 1 March 2028. He now owns what stood on the last two places, so blocks and a
    // stamp box have to be there instead.
    PassDays(365);
    ASSERT_TRUE(Doors().IsOn());
    EXPECT_FALSE(sixteenth().blockIDs.empty());
    EXPECT_FALSE(Doors().Shelf().reward.at(2).stampBoxes.empty());
    Give(16);
    for (int i = 0; i < 16; ++i) Doors().Pick();
    // The doors have put blocks here as well. They are removed so that only those from the shelf
    // are compared below.
    RewardBlockBox::GetInstance("Main").Clear();
    EXPECT_TRUE(Doors().ReceivePickReward(3));
    StartAgain();
    EXPECT_EQ(RewardBlockBox::GetInstance("Main").GetBlockIDs(), sixteenth().blockIDs);
    EXPECT_EQ(Doors().StateOf(3), GambleEventManager::ShelfState::Taken);
}

TEST_F(DoorsTest, NoPointIsLostOrComesFromNothing) {
    Begin({{"CLEANING_TOOL_01", {0, 0}}, {point, {2, 2}}});
    // One point is in his purse and the other is the block on the board.
    EXPECT_EQ(PointsEverywhere(), 2) << "one to begin with";
    MergeFor(3);
    auto squirrels = Map().GetBlocks(squirrel);
    // The three new points go to one squirrel and don't bring a squirrel each.
    ASSERT_EQ(squirrels.size(), 1u);
    Steps(60);
    Block& keeper = *squirrels[0];
    // With points inside he can't be put into the bag.
    EXPECT_FALSE(keeper.useInventoryState.IsAvailable());
    EXPECT_TRUE(Doors().HasPointsOnBoard());

    keeper.OnDoubleTap();
    Steps(60);
    // A double tap lets one point out. Two lie on the board now, two are still inside and one is
    // in the purse, which makes five.
    EXPECT_EQ(Map().GetBlocks(point).size(), 2u);
    EXPECT_TRUE(Bag().Add(*Map().GetBlocks(point)[0], 0));
    EXPECT_EQ(PointsEverywhere(), 5);
    StartAgain();
    PassDays(0);
    EXPECT_EQ(PointsEverywhere(), 5);

    // Without room he keeps what he has, and holds a hundred at most.
    FillBoard();
    // On a full board the tap brings nothing out, and the two points stay inside.
    Map().GetBlocks(squirrel)[0]->OnDoubleTap();
    MergeFor(110);
    EXPECT_EQ(PointsEverywhere(), 115);
    // Of the 110 new points 98 fill the squirrel from 2 to 100, and the other 12 go to the reward
    // box. With one each in purse, bag and on the board that is 115.
    EXPECT_EQ(std::ranges::count(RewardBlockBox::GetInstance("Main").GetBlockIDs(), point), 12);

    // Then it is over. What is left is worth a coin each.
    Unasked::isWanted.SetForThisRun([] { return true; });
    const int before = Goods(UserGoodsKind::Coin);
    PassDays(20);
    EXPECT_FALSE(Doors().IsOn());
    // Points are paid for wherever they are, also those in the bag, inside the squirrel and in the
    // reward box.
    EXPECT_EQ(Goods(UserGoodsKind::Coin), before + 115);
    EXPECT_EQ(PointsEverywhere(), 0);
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupExploreDirection>());
}

TEST_F(DoorsTest, NobodyIsCalledForAHandfulOfCoins) {
    Begin({{point, {2, 2}}});
    Unasked::isWanted.SetForThisRun([] { return true; });
    const int before = Goods(UserGoodsKind::Coin);
    PassDays(20);
    // The point in the purse and the one on the board bring two coins, which are paid without a
    // popup.
    EXPECT_EQ(Goods(UserGoodsKind::Coin), before + 2);
    EXPECT_FALSE(UIManager::Instance()->FindPopup<UIPopupExploreDirection>());
}

TEST_F(DoorsTest, NeighboursSayOnceWhatTheSquirrelIsAbout) {
    Begin({{"CLEANING_TOOL_01", {0, 0}}});
    Unasked::isWanted.SetForThisRun([] { return true; });
    MergeFor(1);
    Steps(90);
    ASSERT_TRUE(UIDialog::Current());
    UIDialog::Current()->Skip();
    Steps(60);
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupSeason>()) << "he has a point to spend";
    UIManager::Instance()->ClosePopup();
    // The second point comes in the same way as the first, so it is only the earlier talk that
    // keeps the neighbours silent.
    MergeFor(1);
    Steps(60);
    EXPECT_FALSE(UIDialog::Current());
}

TEST_F(DoorsTest, WhatWasPaidForIsThereAfterAKill) {
    Begin({});
    EXPECT_GE(Doors().Pick().place, 0);
    // A place of -1 means that no door was opened, here for want of points. The loops further down
    // wait for it to spend all that he has.
    EXPECT_EQ(Doors().Pick().place, -1) << "there was one point";
    Give(4);
    for (int i = 0; i < 3; ++i) Doors().Pick();
    // Measured after the doors, since energy may lie behind one of them too.
    const int energy = Goods(UserGoodsKind::Energy), doors = Progress().pickCount;
    EXPECT_EQ(doors, 4);
    StartAgain();
    EXPECT_EQ(Progress().pickCount, doors);
    // The open doors can be compared with the count because four are fewer than sixteen. A full
    // board would be replaced, while the count goes on.
    EXPECT_EQ(std::ranges::count(Progress().boardRewardList, true, &GambleBoardRewardItem::receive), doors);
    EXPECT_TRUE(Doors().ReceivePickReward(0));
    EXPECT_FALSE(Doors().ReceivePickReward(0));
    StartAgain();
    EXPECT_FALSE(Doors().ReceivePickReward(0));
    // The first place was asked for three times, once after another restart, and has paid its 40
    // energy once.
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 40);
}

TEST_F(DoorsTest, NobodyGetsAnEmptyLetterForWhatHeHas) {
    using enum GambleEventManager::ShelfState;
    Begin({});
    // With the point he began with these open twelve doors, enough for the third place of the
    // shelf.
    Give(11);
    while (Doors().Pick().place >= 0) continue;
    const size_t letters = PostBoxManager::Instance().GetLocalPosts().size();
    HouseInfoManager::Instance().AddOwnedHouse("CAT_POSTBOX");
    EXPECT_EQ(Doors().StateOf(2), Ready) << "there is a coat, too";
    AnimalInfoManager::Instance().AddOwnedAnimal("CAT_RED");
    // The place holds a house and a coat. Once he owns both it counts as taken, so that no letter
    // without contents is sent.
    EXPECT_EQ(Doors().StateOf(2), Taken);
    EXPECT_FALSE(Doors().ReceivePickReward(2));
    EXPECT_EQ(PostBoxManager::Instance().GetLocalPosts().size(), letters);
}

TEST_F(DoorsTest, AClockThatJumpsGivesNothingTwice) {
    Begin({});
    auto baskets = Doors().Baskets();
    EXPECT_EQ(baskets.size(), 3u);
    // One of the three baskets is bought and reported to the event, so that it can be seen whether
    // the jumps bring it back.
    EXPECT_TRUE(ShopInfoManager::Instance().PurchaseShopItem(*baskets[0]));
    Doors().BasketOpened(*baskets[0]);
    Give(4);
    while (Doors().Pick().place >= 0) continue;
    const auto board = Progress().boardRewardList;

    // From 2 March this is 15 July. The other season must begin at nothing, with its own three
    // baskets.
    clockAhead = TimeSpan::FromHours(24 * 135); // in July others are on
    PassDays(0);
    EXPECT_EQ(Progress().resourceID, "SUMMER");
    EXPECT_EQ(Progress().pickCount, 0);
    EXPECT_EQ(Doors().Baskets().size(), 3u);
    clockAhead = {};
    PassDays(0);
    // Spring's record was kept while summer was on: the five doors are still counted, and the
    // basket that he bought is still gone.
    EXPECT_EQ(Progress().pickCount, 5);
    EXPECT_EQ(Doors().Baskets().size(), 2u);
    EXPECT_EQ(Doors().Points(), 0) << "the present of July was swapped for a coin";
    EXPECT_FALSE(Doors().ReceivePickReward(0)) << "it came when the time seemed to be over";

    // To July a second time, on to September and back again. Nothing may be paid, refilled or
    // given anew on the way.
    for (int days : {135, 200, 0}) {
        clockAhead = TimeSpan::FromHours(24 * days);
        PassDays(0);
    }
    EXPECT_EQ(Progress().resourceID, "SPRING");
    EXPECT_EQ(Progress().pickCount, 5) << "all is as he left it";
    EXPECT_EQ(Doors().Baskets().size(), 2u);
    EXPECT_EQ(Doors().Points(), 0);
}

TEST_F(DoorsTest, WhoWasAwayForYearsHasWhatHeHadWon) {
    Begin({});
    Give(4);
    while (Doors().Pick().place >= 0) continue;
    const int energy = Goods(UserGoodsKind::Energy);
    PassDays(900);
    // He has opened five doors but has not taken what they earned from the shelf. It is paid after
    // the event, even if he returns more than two years later.
    EXPECT_EQ(Goods(UserGoodsKind::Energy), energy + 40);
}

TEST_F(DoorsTest, ItsGoodbyeNamesWhatStoodOnTheShelf) {
    Begin({});
    // Four doors with the first point, just what the first place of the shelf needs.
    Give(3);
    while (Doors().Pick().place >= 0) continue;
    Unasked::isWanted.SetForThisRun([] { return true; });
    PassDays(20);
    auto goodbye = UIManager::Instance()->FindPopup<UIPopupExploreDirection>();
    ASSERT_TRUE(goodbye);
    std::set<std::string> texts;
    // The texts are gathered from the whole popup, so the test doesn't depend on where in it they
    // stand.
    for (auto label : goodbye->object->AllBelow<Label>()) texts.insert(label->text);
    EXPECT_TRUE(texts.contains(TextHelper::GetText("gamble_left")));
    EXPECT_TRUE(texts.contains("40"));
}

// Fifteen doors are left of it, and all but one are open.
TEST_F(DoorsTest, ADamagedBoardEndsLikeAnyOther) {
    Begin({});
    Give(14);
    // Fourteen of the fifteen points are spent, which leaves two closed doors and a point for one
    // of them.
    for (int i = 0; i < 14; ++i) Doors().Pick();
    // The event is taken down before the save is changed and begins again afterwards, so that it
    // starts from the damaged record and not from its own.
    events.reset();
    Restart();
    auto damaged = ParseJson(*SaveDataManager::Instance().GetString("GambleEvent"));
    auto& board = damaged["boardRewardList"];
    // One of the two closed doors is removed, so the board is finished one door early.
    board.erase(std::ranges::find(board, false, [](auto& door) { return door["receive"].template get<bool>(); }));
    SaveDataManager::Instance().SetString("GambleEvent", damaged.dump());
    Start();
    PassDays(0);
    OpenDoor(*Doors().Open());
    Steps(900);
    // The last door was opened in the popup, and a complete board of sixteen closed doors must
    // follow.
    EXPECT_EQ(std::ranges::count(Progress().boardRewardList, false, &GambleBoardRewardItem::receive), 16);
    auto things = UIManager::Instance()->FindPopup<UIPopupSeason>()->object->AllBelow<UISeasonBoardItem>();
    // The open popup has to show the new board, too, and not the doors of the old one.
    EXPECT_TRUE(std::ranges::none_of(things, &UISeasonBoardItem::IsReceived));
}

TEST_F(DoorsTest, NextYearThereIsWhatTheCatHadBefore) {
    Begin({});
    EXPECT_EQ(Doors().Shelf().reward[2].houseIds, std::vector<std::string>{"CAT_POSTBOX"});
    EXPECT_EQ(Doors().SecondHandHouses().size(), 12u);
    // Two years and the leap day of 2028, so it is 2 March again. He owns no letter box yet, but
    // another make of it stands there now.
    PassDays(731);
    ASSERT_TRUE(Doors().IsOn());
    EXPECT_EQ(Doors().Shelf().reward[2].houseIds, std::vector<std::string>{"CAT_POSTBOX@SCARF"});
}

TEST_F(DoorsTest, OtherDoorsCostAFilmADayAndThenJewels) {
    Begin({});
    EXPECT_EQ(Doors().RefreshPrice().amount, 0);
    // The price is passed in as it was shown. The first change of the day costs nothing, and the
    // second costs 5 jewels.
    EXPECT_TRUE(Doors().Refresh(Doors().RefreshPrice()));
    // Set to exactly the price, so that nothing may be left afterwards.
    GoodsManager::Instance().SetGoods(UserGoodsKind::Jewel, 5);
    EXPECT_EQ(Doors().RefreshPrice().amount, 5);
    EXPECT_TRUE(Doors().Refresh(Doors().RefreshPrice()));
    EXPECT_EQ(Goods(UserGoodsKind::Jewel), 0);
    PassDays(1);
    EXPECT_TRUE(Doors().IsRefreshForFilm());
}

TEST_F(DoorsTest, TheEndWaitsForADoorThatIsJustOpening) {
    Begin({});
    Give(3);
    OpenDoor(*Doors().Open());
    PassDays(20);
    // The time is over, but a door has been touched and is still opening, so the event stays on
    // until that is done. The baskets are gone already.
    EXPECT_TRUE(Doors().IsOn());
    EXPECT_TRUE(Doors().Baskets().empty()) << "the squirrel's counter has nothing else of the shop's";
    Steps(600);
    EXPECT_FALSE(Doors().IsOn());
    // The door that was opening still counts. The other three points don't outlive the event.
    EXPECT_EQ(Progress().pickCount, 1);
    EXPECT_EQ(Doors().Points(), 0);
}

} // namespace
