/*
 * Checks that Pay takes the price and hands over the goods together, or does neither. A test
 * passes a price and a callback that gives the goods and reports whether it could. The counts
 * expected afterwards rest on a stock of 100 coins, 100 jewels and 100 energy. KillAndStart comes
 * before the last counts where it matters what has reached the save, and not just memory.
 */
#include "game/core/AppEventName.h"
#include "game/economy/Pay.h"

#include "tests/game/economy/EconomyTest.h"

namespace {

using enum UserGoodsKind;

class PayTest : public EconomyTest {
protected:
    bool Give(bool can) { return can && Goods().AddGoods(Coin, 50); }
    std::pair<int, int> CoinsAndJewelsAfterAKill() {
        KillAndStart();
        return {Count(Coin), Count(Jewel)};
    }
};

TEST_F(PayTest, ADealIsDoneAsAWholeOrNotAtAll) {
    std::string told;
    AppEventLog::sent.Add(
        scene, [&](auto& event, auto& item, auto& details) { told += event + " " + item + " " + ToText(details); });
    // One jewel more than he has, so this deal fails on the price, and the next one on the
    // callback's false. Neither may send a spending event.
    EXPECT_FALSE(Pay({Jewel, 101}, SpendItem::SHOP_ENERGY, [&] { return Give(true); })) << "too dear";
    EXPECT_FALSE(Pay({Jewel, 10}, SpendItem::SHOP_ENERGY, [&] { return Give(false); })) << "can't be given";
    EXPECT_EQ(told, "");
    EXPECT_EQ(Count(Jewel), 100);
    EXPECT_TRUE(Pay({Jewel, 10}, SpendItem::SHOP_ENERGY, [&] { return Give(true); }));
    EXPECT_EQ(told, R"(SPEND_GOODS SHOP_ENERGY {"goods":"Jewel","val":10})");
    EXPECT_EQ(CoinsAndJewelsAfterAKill(), std::pair(150, 90));
}

// Somebody saves whenever coins come, and the game is killed right then.
TEST_F(PayTest, AKillInBetweenLeavesBothOrNeither) {
    SaveDataManager::Instance().SaveAll();
    // The save falls in the middle of the deal. If it held the 50 coins but not the price, the
    // restart would show 150 and 100.
    Goods().AddChangeListener(Coin, nullptr, [](int, int) { SaveDataManager::Instance().SaveAll(); });
    auto giveAndDie = [&]() -> bool {
        Give(true);
        throw std::runtime_error("killed");
    };
    EXPECT_ANY_THROW(Pay({Jewel, 10}, {}, giveAndDie));
    EXPECT_EQ(CoinsAndJewelsAfterAKill(), std::pair(100, 100));
}

TEST_F(PayTest, EnergyIsFreeWhileItIsInfinite) {
    Charger().AddInfinityTime(60);
    Charger().FlushInfinityTime();
    EXPECT_TRUE(Pay({Energy, 1000}, {}, [] { return true; }));
    EXPECT_EQ(Count(Energy), 100);
}

} // namespace
