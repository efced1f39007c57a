/*
 * Checks that a reward is given whole, once, and stays given after a restart. Take() passes Earn a
 * condition that holds the first time only. Callbacks that replace the bag, post, shop and stamp
 * draws write into one list, so the test sees what was given and in which order.
 */
#include "game/core/AppEventName.h"
#include "game/economy/Earn.h"

#include "tests/game/economy/EconomyTest.h"

namespace {

using testing::ElementsAre;
using testing::Pair;
using enum UserGoodsKind;

class EarnTest : public EconomyTest {
protected:
    Earned Take(const Rewards& rewards) {
        // insert() reports true for the first "today" and false afterwards, so a second Take()
        // within a test gives nothing.
        return Earn(rewards, EarnPlacement::DAILY_MISSION, [this] { return taken.insert("today").second; });
    }
    std::set<std::string> taken;
};

TEST_F(EarnTest, EverythingInARewardIsGivenAndOnlyOnce) {
    std::vector<std::string> told;
    AppEventLog::sent.Add(scene, [&](auto& event, auto& place, auto& details) {
        if (event == "EARN_GOODS") told.push_back(place + " " + ToText(details));
    });
    auto say = [&](const std::string& what) { told.push_back(what); };
    Rewards::addBagPlaces.SetForThisRun([=](int count, auto& reason) { say(reason + std::to_string(count)); });
    Rewards::post.SetForThisRun([=](auto& title, auto& present) { say(title + ToText(present)); });
    Rewards::giveShopItem.SetForThisRun([=](int id) { say(std::to_string(id)); });
    // Draws are taken from the back: Rose first, a new stamp, then Complete, which the player
    // already has and which becomes a master point.
    std::vector<StampDrawResult> draws{{"Complete", true}, {"Rose", false}};
    Rewards::drawStamp.SetForThisRun([&] {
        auto last = draws.back();
        draws.pop_back();
        return last;
    });
    auto& box = RewardBlockBox::GetInstance("Main");
    box.AddBlock("Old");

    const Rewards all{.blockIDs = {"A", "B"},
                      .goods = {{Coin, 7}, {Coin, 3}, {InvenSlot, 2}},
                      .shopInfos = {{5}},
                      .houseIds = {"Hut"},
                      .animalIds = {"Fox"},
                      .infiniteEnergy = {60},
                      .stampBoxes = {"1", "2"}};
    const Earned won = Take(all);
    EXPECT_TRUE(won);
    EXPECT_FALSE(Take(all)) << "he has had it";
    // The order counts: bag places come first and the goods last. The two coin entries, 7 and 3,
    // are told as one of 10, and the refused second Take() adds nothing.
    EXPECT_THAT(told, ElementsAre("DAILY_MISSION2", R"(MASTER_POINT {"goods":"MasterPoint","source":"FREE","val":1})",
                                  R"(house_name_Hut{"houseIds":["Hut"]})", R"(animal_name_Fox{"animalIds":["Fox"]})",
                                  "5", R"(DAILY_MISSION {"goods":"Coin","source":"FREE","val":10})",
                                  R"(DAILY_MISSION {"goods":"InvenSlot","source":"FREE","val":2})"));
    EXPECT_THAT(won.rewards.GetStampBoxCounts(true), ElementsAre(Pair("Rose", 1)));
    // Bag places go to their callback and aren't counted as goods.
    EXPECT_EQ(Count(InvenSlot), 0);

    KillAndStart(); // it is saved
    // New blocks go in front of the old one, the last given first.
    EXPECT_THAT(RewardBlockBox::GetInstance("Main").GetBlockIDs(), ElementsAre("B", "A", "Old"));
    EXPECT_EQ(Count(Coin), 110);
    EXPECT_EQ(Count(MasterPoint), 1);
    // Infinite energy waits until it is flushed; the 60 seconds must have survived the restart
    // while waiting.
    Charger().FlushInfinityTime();
    EXPECT_EQ(Charger().GetInfinityLeftTime(), 60);
}

// Somebody saves whenever coins come, and the game is killed right then.
TEST_F(EarnTest, AKillInBetweenLeavesBothOrNeither) {
    SaveDataManager::Instance().SaveAll();
    // Saves in the middle of the giving and then breaks it off. That save must not hold half a
    // reward, so the coins are still at 100 after the restart.
    Rewards::addBagPlaces.SetForThisRun([](int, auto&) {
        SaveDataManager::Instance().SaveAll();
        throw std::runtime_error("killed");
    });
    EXPECT_ANY_THROW(Take({.goods = {{Coin, 50}, {InvenSlot, 1}}}));
    KillAndStart();
    EXPECT_EQ(Count(Coin), 100);
}

TEST_F(EarnTest, InfiniteEnergyThatNobodyLetsFlyBeginsAtOnce) {
    // The result is dropped at once, without Fly(), so nothing is left that the energy could wait
    // for.
    Take({.infiniteEnergy = {60}});
    Frames(0.1);
    EXPECT_TRUE(Charger().IsInfinityState());
}

} // namespace
