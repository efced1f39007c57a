/*
 * Plays the anniversary dinner from the first dish to what is paid after its end. Guests want
 * three dishes each, three guests make a course and four courses the evening, while one more guest
 * sits under the table. Serve makes a wanted block and reports it, which is how most tests move
 * the dinner on, and ComeBack restarts the game at another time to show what was saved and what is
 * paid late. The other thread is the coins, which count once they have been made and are exchanged
 * for presents. Wishes and Wish let the simulated player take part, to measure the energy that the
 * courses cost.
 */
#include "game/board/InGameAutoSaver.h"
#include "game/economy/StampPopups.h"
#include "game/events/dinner/AnniversaryEventManager.h"
#include "game/events/dinner/UIPopupAnniversary.h"
#include "game/events/dinner/UIPopupAnniversaryEnd.h"
#include "game/server/PostBoxManager.h"
#include "game/town/homes/HouseInfoManager.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/Player.h"

// An evening in May on the board of somebody who has come so far in the story.
class DinnerTest : public Player {
protected:
    DinnerTest() { now = DateTime::Of(2027, 5, 10, 19, 0, 0, DateTime::Kind::Utc); }
    void Open(const std::string& quest = "Q_016_01", const Blocks& blocks = {}) {
        // This comes before Begin, so that what is drawn while the event starts already comes from
        // chance.
        Random::Shared() = chance;
        Begin(quest, blocks);
        // A failed ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_TRUE(Dinner().IsOn());
    }
    // The clock is set before the restart, so the game already loads at the new time. The steps
    // afterwards give it time to pay and to send letters.
    void ComeBack(DateTime when) {
        now = when;
        StartAgain();
        Steps(70);
    }
    static AnniversaryEventManager& Dinner() { return AnniversaryEventManager::Instance(); }
    static const AnniversaryEventData& Data() { return Dinner().EventData(); }
    // The result is true when the dish has been taken, also for the first two, which bring no
    // coins yet. The wish is read anew at each call, as another guest may have taken the seat.
    static Earned Serve(int seat, int dish) {
        Make(Data().guests[seat].requireblocks[dish]);
        return Dinner().ReportBlock(seat, dish);
    }
    static void Feed(int seat) {
        for (int dish = 0; dish < 3; ++dish) EXPECT_TRUE(Serve(seat, dish));
    }
    // Who plays has eyes only for the three at the table.
    std::vector<std::string> Wishes() override {
        std::vector<std::string> wishes;
        ForEachDish([&](int seat, int dish) {
            wishes.push_back(Data().guests[seat].requireblocks[dish]);
            // False means go on, so the walk passes all open dishes. Wish below stops at the first
            // one that could be served.
            return false;
        });
        return wishes;
    }
    bool Wish() override {
        return ForEachDish([](int seat, int dish) { return bool(Dinner().ReportBlock(seat, dish)); });
    }
    // That one of them still lacks, until `act` says that it's enough.
    static bool ForEachDish(const std::function<bool(int seat, int dish)>& act) {
        // The last seat is left out: it is the guest under the table, who belongs to no course.
        // The walk ends with the first true, since a dish served may change who sits there.
        for (int seat = 0; seat + 1 < int(Data().guests.size()); ++seat)
            for (int dish = 0; dish < 3; ++dish)
                if (!Data().guests[seat].report[dish] && act(seat, dish)) return true;
        return false;
    }
    static int Letters() { return int(PostBoxManager::Instance().GetLocalPosts().size()); }
    const DateTime after = DateTime::Of(2027, 5, 22, 0, 0, 1, DateTime::Kind::Utc);
};

TEST_F(DinnerTest, WhoIsFullPaysOnceAndInOneStep) {
    Open();
    const int coins = Goods(UserGoodsKind::Coin);
    EXPECT_FALSE(Dinner().ReportBlock(0, 0)) << "it isn't there";
    EXPECT_TRUE(Serve(0, 0));
    EXPECT_FALSE(Serve(0, 0)) << "he has had that";
    // The dishes may come in any order, here 0, 2, 1, and the 20 coins come with the third one,
    // whichever that is.
    EXPECT_TRUE(Serve(0, 2));
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins);
    EXPECT_TRUE(Serve(0, 1));
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 20);

    const auto wanted = Dinner().WantedBlocks();
    // The guest at seat 0 is full and wants nothing more. The two beside him and the one under the
    // table want three dishes each.
    EXPECT_THAT(wanted, testing::SizeIs(9));
    ComeBack(now); // killed right after that
    EXPECT_EQ(Dinner().WantedBlocks(), wanted);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 20);
    // Serve makes the block once more, so it is refused because the dish was eaten and not because
    // it is lacking.
    EXPECT_FALSE(Serve(0, 1));
}

TEST_F(DinnerTest, TwelveGuestsInFourCourses) {
    Open();
    for (int course = 0; course < 4; ++course) {
        EXPECT_FALSE(Dinner().IsAllClearCoinMission());
        EXPECT_EQ(Data().currentExchangeCoinStep, course);
        // The order of the seats doesn't matter either. The next course begins when the third
        // guest of this one is full, 4 times 3 guests in all.
        for (int seat : {1, 0, 2}) Feed(seat);
    }
    EXPECT_TRUE(Dinner().IsAllClearCoinMission());
    EXPECT_THAT(Dinner().WantedBlocks(), testing::SizeIs(3));
    for (int guest = 0; guest < 20; ++guest) { // there's always somebody under the table, and somebody else
        // The index is copied before feeding, because Data refers to the live record, where the
        // next guest then takes this place.
        const int before = Data().guests[3].index;
        Feed(3);
        EXPECT_NE(Data().guests[3].index, before);
        // The count is of guests under the table alone, as it starts at 1 here although twelve
        // others have eaten before.
        EXPECT_EQ(Data().blockMissionCompleteCount, guest + 1);
    }
}

TEST_F(DinnerTest, NoGuestWantsWhatTheStoryAsksFor) {
    Open("Q_011_01");
    auto& story = QuestManager::Instance();
    for (auto& quest : story.GetQuestInfos()) {
        if (quest.questID <= "Q_011_01") continue;
        story.JumpTo(quest.questID);
        // The guests can react to the new quest only when the events are given a look, so this
        // comes between the jump and the check.
        LiveEvent::LookAtAll();
        for (auto& id : Dinner().WantedBlocks()) EXPECT_FALSE(story.IsWanted(id)) << quest.questID << " " << id;
        // A course is fed now and then, so that different guests meet different quests. It stops
        // at the last course, so that there are still guests at the table whose wishes can be
        // checked.
        if (Data().currentExchangeCoinStep < 3 && quest.questID.ends_with("_05"))
            for (int seat = 0; seat < 4; ++seat) Feed(seat);
    }
}

// He is as far as one must be, with the producers that people have there. Whatever else these make serves the
// neighbours, so only what the dishes are made of counts, in blocks of the first level.
TEST_F(DinnerTest, TwelveGuestsTakeTheEnergyThatTheYearPromises) {
    step = 1;
    Open("Q_011_01", {{"OVEN_06", {0, 0}}, {"BASKET_06", {1, 0}}, {"SEED_A_07", {2, 0}}, {"BEEHIVE_06", {3, 0}}});
    InGameAutoSaver::Instance()->Destroy(); // it would take most of the time
    auto inFirstLevel = [](const std::string& id) {
        // A block of level 4 counts as 2 to the power of 3, thus 8 blocks of the first level.
        return std::exp2(float(BlockInfoManager::Instance().GetBlockInfo(id)->level - 1));
    };
    float made = 0, eaten = 0;
    Map().blockAddEvent.Add([&](Block& block, BlockAddCause cause) {
        // Blocks that come to the board for another reason are not counted as made.
        if (cause == BlockAddCause::CreateBlock) made += inFirstLevel(block.ID());
    });
    for (int seconds = 0, course = -1; !Dinner().IsAllClearCoinMission(); ++seconds) {
        ASSERT_LT(seconds, 5000) << "Course " << course + 1 << " has no end";
        // exchange stores the new course and hands back the old one, so the wishes are added once
        // for each course, before a dish of it is served. Starting at -1 makes the first course
        // count as well.
        if (std::exchange(course, Data().currentExchangeCoinStep) != Data().currentExchangeCoinStep)
            for (auto& dish : Wishes()) eaten += inFirstLevel(dish);
        // Topped up so that he can go on playing. What is measured is the energy used and not what
        // he has left.
        if (Goods(UserGoodsKind::Energy) < 10) GoodsManager::Instance().AddGoods(UserGoodsKind::Energy, 50);
        Act();
        Pass(1);
    }
    // Energy for each block made, times the blocks eaten. If 600 energy made 1200 and 540 of them
    // were eaten, that would be 270. A fifth more or less is allowed, from 216 to 324.
    EXPECT_NEAR(float(spent + forFree) / made * eaten, 270, 270 / 5);
}

TEST_F(DinnerTest, AllCoinsBringPresentsOnce) {
    Open();
    for (auto& coin : Data().coins) {
        // Asked before each coin is made, so also with seven of the eight there, when it must
        // still refuse.
        EXPECT_FALSE(Dinner().ReceiveCollectReward());
        Make(coin.bid);
        Map().GetBlocks(coin.bid).at(0)->object->Destroy(); // it is enough to have made it
        Steps(2);
    }
    EXPECT_EQ(Dinner().NewCoins(), 8);
    const int letters = Letters();
    EXPECT_TRUE(Dinner().ReceiveCollectReward());
    EXPECT_FALSE(Dinner().ReceiveCollectReward());
    const int coins = Goods(UserGoodsKind::Coin);
    ComeBack(after);
    // The presents come in one letter. Having been exchanged, the coins are neither paid out at
    // the end nor bring a second letter.
    EXPECT_EQ(Letters(), letters + 1);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins);

    // With the leap day in between this is 11 May 2028, when the next dinner is on.
    ComeBack(after.AddDays(355));
    for (auto& coin : Data().coins) Make(coin.bid);
    EXPECT_FALSE(Dinner().ReceiveCollectReward().rewards.stampBoxes.empty()) << "they still wait in their letter";
}

TEST_F(DinnerTest, WhoHasGotThePresentsMeanwhileIsPaidForTheCoins) {
    Open();
    HouseInfoManager::Instance().AddOwnedHouse("ANNIVERSARY_GIFTS");
    for (auto& coin : Data().coins) Make(coin.bid);
    const int coins = Goods(UserGoodsKind::Coin);
    EXPECT_TRUE(Dinner().ReceiveCollectReward());
    // The house of the presents is his already, so he gets one coin for each of the eight instead.
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 8);
}

// One guest leaves a stamp, and from the second year on there is one in the presents.
TEST_F(DinnerTest, WhoLeavesInAHurryStillSeesHisStamp) {
    auto leave = [this] {
        UIManager::Instance()->ClosePopupAll();
        auto isShown = [] { return UIManager::Instance()->FindPopup<UIPopupDefaultPost>(); };
        // The popup may take its time, but no more than 300 steps. It is looked for after each
        // one, so that the test goes on as soon as it is there.
        for (int left = 300; left > 0 && !isShown(); --left) Steps(1);
        EXPECT_TRUE(isShown());
    };
    Open();
    for (int seat : {0, 1, 2}) Feed(seat);
    // The guests of the second course have just sat down, and one of them must bring the stamp, or
    // the seat would lie past the end of the list.
    const int seat = int(std::ranges::find_if(Data().guests, &Rewards::HasStampBoxes, &AnniversaryGuest::reward) -
                         Data().guests.begin());
    for (int dish : {0, 1}) Serve(seat, dish);
    Make(Data().guests[seat].requireblocks[2]);
    Dinner().Open();
    // The third dish goes through the popup and not straight to the event, because it is the popup
    // that he leaves while the stamp is still to be shown.
    UIManager::Instance()->FindPopup<UIPopupAnniversary>()->Serve(seat, 2);
    leave();

    HouseInfoManager::Instance().AddOwnedHouse("ANNIVERSARY_GIFTS");
    // The restart must know of the house, or the presents would be those of the first year again.
    SaveDataManager::Instance().SaveAll();
    ComeBack(after.AddDays(355));
    for (auto& coin : Data().coins) Make(coin.bid);
    Dinner().Open();
    Steps(20);
    leave();
}

TEST_F(DinnerTest, WhatIsLeftIsPaidAlsoWhoComesLater) {
    Open();
    for (int i = 0; i < 5; ++i) Make(Data().coins[i].bid);
    // Without this the restart might not find the coins that he has made.
    Steps(60); // the board saves itself
    const int coins = Goods(UserGoodsKind::Coin);
    ComeBack(after.AddDays(900)); // two dinners later
    EXPECT_FALSE(Dinner().IsOn());
    EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 5);
    // Five days before the end is 17 May, in the midst of the same dinner, and 0 is just after it.
    // The five coins must not be paid again at either time.
    for (int days : {900, -5, 0}) { // nor does turning the clock back bring them again
        ComeBack(after.AddDays(days));
        EXPECT_EQ(Goods(UserGoodsKind::Coin), coins + 5) << days;
    }
}

TEST_F(DinnerTest, TheyGoHomeWithThePopupOpen) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    Open();
    // Nine seconds to midnight. The 15 seconds added below carry the dinner over its end while the
    // popup is open.
    now = after + TimeSpan::FromSeconds(-10);
    Serve(0, 0);
    for (auto& coin : Data().coins) Make(coin.bid);
    const int letters = Letters();
    Dinner().Open(); // on the page with the coins, where the presents come by themselves
    Steps(30);
    now += TimeSpan::FromSeconds(15);
    Steps(600);
    EXPECT_FALSE(Dinner().IsOn());
    EXPECT_FALSE(UIManager::Instance()->FindPopup<UIPopupAnniversary>());
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupAnniversaryEnd>());
    // Either the open page or the end may send the presents, but both together must send one
    // letter.
    EXPECT_EQ(Letters(), letters + 1);
}
