/*
 * Goes through the real shop tables and checks that the offers are complete, worth their price and
 * useful on the day they appear. The fixture loads the texts and offers two measures: IsWhole for
 * a single article and Worth for its value in jewels. The last test compares the shelf of blocks
 * with what the quests of each day ask for, so a change to quests, merge chains or weights can
 * make it fail as well as a change to the shop.
 */
#include "engine/draw/Picture.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/LocalizationManager.h"
#include "game/town/quests/QuestManager.h"
#include "tests/game/shop/ShopTest.h"

namespace {

// What the shipped offers promise each other and the player.
class ShopContentTest : public ShopTest {
protected:
    ShopContentTest() { LocalizationManager::Instance().LoadTextTables({"Common", "Block", "Shop"}); }

    static void HasText(const std::string& key) {
        EXPECT_TRUE(LocalizationManager::Instance().TryGetText(key).first) << "no text " << key;
    }
    static void IsBlock(const std::string& id) {
        EXPECT_TRUE(BlockInfoManager::Instance().GetBlockInfo(id)) << "no block " << id;
        HasText("block_info_" + id); // he reads it before he buys
    }
    // A block has to name which one it is, and other goods must leave that field empty. An unknown
    // block is reported by IsBlock itself and doesn't change the result.
    static bool IsWhole(ShopGoodsType goods, int count, const std::string& blockID) {
        if (goods == ShopGoodsType::BLOCK) IsBlock(blockID);
        return count > 0 && (goods == ShopGoodsType::BLOCK) == !blockID.empty();
    }

    // In jewels, by what the shop takes for it otherwise. Whoever plays without counting energy uses a point every five
    // seconds.
    static double Worth(ShopGoodsType goods, int count) {
        // A coin comes to 0.022 jewels and a point of energy to 600 * 0.022 / 50 = 0.264. An hour
        // of endless energy, 3600 seconds, thus counts as 720 points or about 190 jewels, and an
        // inventory place as 44.
        const double coin = 110 / 5000., energy = 600 * coin / 50;
        switch (goods) {
            case ShopGoodsType::JEWEL:
                return count;
            case ShopGoodsType::COIN:
                return count * coin;
            case ShopGoodsType::ENERGY:
                return count * energy;
            case ShopGoodsType::INFINITE_ENERGY:
                return count / 5. * energy;
            case ShopGoodsType::INVEN_SLOT:
                return count * 2000 * coin;
            default:
                return 0;
        }
    }
};

TEST_F(ShopContentTest, EveryOfferIsWhole) {
    std::set<int> ids, products;
    for (auto& item : Shop().GetShopInfoListAll()) {
        SCOPED_TRACE(item.shopID);
        EXPECT_TRUE(ids.insert(item.shopID).second);
        // An offer that no platform shows still must not share its ID, but the rest isn't asked of
        // it.
        if (item.used == ShopUsedPlatform::NONE) continue;
        // What these contain is drawn later, so there is no fixed block, count or text to check.
        const bool isDrawn =
            item.goods == ShopGoodsType::BLOCK_RAND || item.goods == ShopGoodsType::BLOCK_CHARACTER_STORY;
        EXPECT_TRUE(isDrawn || item.goods == ShopGoodsType::NONE || IsWhole(item.goods, item.count, item.val));
        // An offer without goods of its own has to be a package with something in it.
        EXPECT_TRUE(item.goods != ShopGoodsType::NONE || !item.packageList.empty());
        for (auto& row : item.packageList) EXPECT_TRUE(IsWhole(row.goods, row.count, row.val)) << NameOf(row.goods);
        EXPECT_EQ(item.purchase == PurchaseType::CASH, item.iapID != 0);
        if (item.iapID != 0) {
            ASSERT_TRUE(item.IapInfoData());
            EXPECT_TRUE(products.insert(item.iapID).second) << "a payment must say what it was for";
        }
        // A plain block is described by its own block_info text, which IsBlock has already looked
        // for.
        if (!isDrawn && item.goods != ShopGoodsType::BLOCK)
            for (auto key : {"shop_name_{}", "shop_desc_{}"}) HasText(fmt::format(fmt::runtime(key), item.shopID));
        EXPECT_TRUE(item.resIcon.empty() || Pictures::Has(item.resIcon)) << item.resIcon;
        EXPECT_TRUE(item.target != ShopTargetType::QUEST_CLEAR ||
                    QuestManager::Instance().GetQuestInfo(item.targetVal));
    }
}

TEST_F(ShopContentTest, NobodyPaysMoreForABasketThanForWhatIsInIt) {
    for (auto& item : Shop().GetShopInfoListAll()) {
        auto product = item.IapInfoData();
        // Jewels are the measure itself and are compared with one another below; events are left
        // out.
        if (!product || item.goods == ShopGoodsType::JEWEL || item.shopType == ShopType::EVENT) continue;
        double worth = 0;
        // A row with a type is given item.count times: 10 jewels with a count of 30 are worth 300.
        for (auto& row : item.packageList)
            worth += Worth(row.goods, row.count) * (row.type == ShopPackageType::NONE ? 1 : item.count);
        // For 4.99 the contents have to be worth more than 299.4 jewels.
        EXPECT_GT(worth, 60 * product->priceAOS) << item.shopID; // jewels for a dollar
    }
    // More for more money, and the best is called the best.
    double best = 0;
    // Relies on the list running from the cheapest to the dearest. Offers with a discount are left
    // out, as they would break the rising line.
    for (auto item : Shop().GetShopInfoListByType(ShopType::JEWEL)) {
        if (item->discountInfo) continue;
        const double perDollar = item->count / item->IapInfoData()->priceAOS;
        EXPECT_GT(perDollar, best) << item->shopID;
        best = perDollar;
    }
    EXPECT_TRUE(Shop().GetShopInfoListByType(ShopType::JEWEL).back()->IsBestValue());
}

// On each day of the story there is more than enough for the whole shelf, all of it is useful, and the coins of a day
// find something to do, without anything being dear.
TEST_F(ShopContentTest, TheShelfSuitsEachDay) {
    const auto rows = Table<ShopBlock>("ShopInfoExcel", "ShopBlock");
    auto& chain = BlockInfoManager::Instance().GetMergeChain();
    for (auto& info : QuestManager::Instance().GetDayInfos()) {
        day = info.GetDayNumber();
        std::set<std::string> wanted, there;
        // Wants a mission's blocks and the lower steps of their merge chains, from which they can
        // be made. If a mission asks for level 3, levels 1 to 3 are useful and level 4 isn't.
        auto want = [&](const MissionInfo& mission) {
            for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID})
                for (auto& step : chain.GetGroupBlockIDs(id))
                    if (chain.GetLevel(step) <= chain.GetLevel(id)) wanted.insert(step);
        };
        for (auto& quest : info.questIDs)
            std::ranges::for_each(QuestManager::Instance().GetQuestInfo(quest)->missionInfos, want);
        // After the last one that day's shelf stays, and the race goes on asking.
        if (&info == &QuestManager::Instance().GetDayInfos().back())
            std::ranges::for_each(Table<MissionInfo>("RankingMissionInfoExcel", "MissionInfo"), want);
        for (auto& row : rows) {
            // The same two conditions keep a row off the shelf: its day hasn't come yet, or its
            // weight on this day is 0.
            if (row.useDay > day || row.Weight(day) == 0) continue;
            there.insert(row.blockID);
            EXPECT_TRUE(wanted.contains(row.blockID)) << row.blockID << " on day " << day;
        }
        // Blocks are counted once even if several rows offer them. There have to be more of them
        // than places, because the shelf shows no block twice.
        EXPECT_GT(there.size(), Shop().GetShopInfoListByType(ShopType::BLOCK).size()) << "on day " << day;
    }
    // Adds up what can be spent in coins if each of these offers is bought as often as it allows.
    int coins = 0;
    for (auto type : {ShopType::DAILY, ShopType::ENERGY})
        for (auto item : Shop().GetShopInfoListByType(type))
            if (item->purchase == PurchaseType::COIN) coins += item->cost * item->buyCount;
    EXPECT_GT(coins, 1500) << "a good day's earnings";
}

} // namespace
