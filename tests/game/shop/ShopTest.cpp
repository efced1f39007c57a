/*
 * Buys, restores and lets offers expire under changing clocks, time zones, prices and
 * configurations, and checks what the player then has and may still buy. PassHours moves the real
 * time, while clockAhead moves the player's clock alone; several tests depend on that difference.
 * KillAndOpen starts the game anew from what was saved, which is also how a changed configuration
 * gets read. A ShopOffer keeps what was shown at one moment, so a later purchase can be refused if
 * price, article or period have changed since.
 */
#include "tests/game/shop/ShopTest.h"

#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameGridExpand.h"
#include "game/core/LocalPreferences.h"
#include "game/platform/AdsManager.h"
#include "tests/InZone.h"

REGISTER(ShopScene)

namespace {

using enum UserGoodsKind;
using testing::Contains;
using testing::ElementsAre;

TEST_F(ShopTest, AThingIsThereAsOftenAsTheDayAllows) {
    EXPECT_TRUE(Item(14002).IsFreeAvailable());
    EXPECT_TRUE(Buy(14002));
    EXPECT_FALSE(Buy(14002)) << "only one a day";
    EXPECT_EQ(Item(14002).GetItemsLeft(), 0);
    EXPECT_THAT(Blocks(), ElementsAre("MARKET_BOX_02"));
    // Both the block and the purchase have to be in the save, or a restart would lose the one or
    // allow the other again.
    KillAndOpen();
    EXPECT_THAT(Blocks(), ElementsAre("MARKET_BOX_02"));
    EXPECT_FALSE(Buy(14002)) << "nor after a kill";
    PassHours(24);
    EXPECT_TRUE(Buy(14002));
}

// Turning the clock gives nothing, and takes nothing: he waits for no longer than others.
TEST_F(ShopTest, AnotherClockChangesNothing) {
    // He buys while his clock is 300 days ahead. Were the purchase dated by that clock, he would
    // have to wait for those days once it is right again.
    clockAhead = TimeSpan::FromDays(300);
    EXPECT_TRUE(Buy(14002));
    for (int days : {301, 330, 0}) {
        clockAhead = TimeSpan::FromDays(days);
        EXPECT_FALSE(Buy(14002)) << days;
    }
    PassHours(24);
    EXPECT_TRUE(Buy(14002));
}

TEST_F(ShopTest, ThePriceThatIsShownIsPaidOrNothing) {
    // Each purchase on one day raises the price of the next. The four together cost 65 jewels.
    const std::vector<int> prices{5, 10, 20, 30};
    for (int price : prices) {
        EXPECT_EQ(Item(13003).GetPrice().amount, price);
        EXPECT_TRUE(Buy(13003));
    }
    EXPECT_EQ(Count(Jewel), 100 - 65);
    EXPECT_EQ(Count(Energy), 500);

    const ShopOffer yesterday(Item(13003)); // for 40
    // Overnight the price falls back from 40 to 5. The old offer is refused although the new price
    // is lower, for the player has agreed to another one.
    PassHours(24);
    EXPECT_FALSE(yesterday.IsStillThere());
    EXPECT_FALSE(Shop().PurchaseShopItem(yesterday));
    EXPECT_EQ(Count(Jewel), 35);
    // This offer also comes from the day before, but the price is the same, so it is the price
    // that counts and not the day.
    const ShopOffer lastMinute(Item(13003)); // for 5
    PassHours(24);
    EXPECT_TRUE(Shop().PurchaseShopItem(lastMinute)) << "it costs the same today";
    EXPECT_EQ(Count(Jewel), 30);

    // Called for its effect: it fills the shelf, so that 15001 holds a block that can be offered.
    Shop().GetShopInfoList(ShopType::BLOCK);
    const ShopOffer block(Item(15001));
    EXPECT_TRUE(block.IsStillThere());
    PassHours(12);
    EXPECT_FALSE(Shop().PurchaseShopItem(block)) << "its time is over";
    // A new filling doesn't revive the old offer for the same place, whereas one taken now goes
    // through.
    Shop().GetShopInfoList(ShopType::BLOCK);
    EXPECT_FALSE(Shop().PurchaseShopItem(block)) << "something else lies there";
    EXPECT_TRUE(Buy(15001));
}

TEST_F(ShopTest, ASaleShowsTheCheaperOnesWhileItLasts) {
    // 11103 is the cheaper twin of 11003, and one of the two is visible at a time.
    EXPECT_FALSE(Item(11103).IsVisible());
    EXPECT_TRUE(Item(11003).IsVisible());
    const DateTime start = TimeManager::Instance().GetNow();
    ShopDiscountConfig sale{.startDate = start, .endDate = start.AddDays(2), .shopInfos = {11103}};
    // The sale is written as text within the text of the configuration, and it is read at the next
    // start.
    LocalPreferences::Instance().SetString("APP_CONFIG_COMMON",
                                           ToText(AppConfigData{"COMMON", 1, {{"ShopDiscount", ToText(sale)}}}));
    LocalPreferences::Instance().Commit();
    KillAndOpen();
    EXPECT_TRUE(Shop().IsVisibleShopDiscount());
    EXPECT_TRUE(Item(11103).IsVisible());
    EXPECT_FALSE(Item(11003).IsVisible());
    const ShopOffer offer(Item(11103));
    // The sale lasts 48 hours, so after 49 the offer taken during it has to be refused.
    PassHours(49);
    EXPECT_FALSE(offer.IsStillThere());
    EXPECT_TRUE(Item(11003).IsVisible());
}

// The stores turn prices as they like, and nobody turns the makers' tables after them.
TEST_F(ShopTest, WhatIsSaidToBeCheaperIs) {
    // Writes a configuration with this one entry, so a second call also ends what the first one
    // had set.
    auto set = [&](const std::string& name, const std::string& what) {
        const AppConfigData config{"COMMON", 1, {{name, what}}};
        LocalPreferences::Instance().SetString("APP_CONFIG_COMMON", ToText(config));
        LocalPreferences::Instance().Commit();
        KillAndOpen();
    };
    set("ShopDiscount", R"({"startDate": "2026-03-01", "endDate": "2026-03-09", "shopInfos": [11104]})");
    // Sets the price of the given offer but returns the discount of 11104 in any case, which is
    // why the results for 11004 are dropped.
    auto costs = [&](int shopID, double euros) {
        Shop().SetLocalPrice(Item(shopID).IapInfoData()->ProductID(), fmt::format("{} €", euros), euros);
        return Item(11104).GetDiscountPercent();
    };
    costs(11004, 5.99);
    // 4.49 in place of 5.99 saves 25.04 percent, shown as 25. Where the supposed bargain costs the
    // same or more, the discount is 0 and not negative.
    EXPECT_EQ(costs(11104, 4.49), 25);
    EXPECT_EQ(costs(11104, 5.99), 0);
    EXPECT_EQ(costs(11104, 6.49), 0);
    costs(11004, 10);
    EXPECT_EQ(costs(11104, 9), 10);
    // At 9 it gives more for the money than 11006, at 12 it no longer does, so the title follows
    // the store's prices.
    EXPECT_TRUE(Item(11104).IsBestValue());
    EXPECT_FALSE(Item(11006).IsBestValue());
    costs(11104, 12);
    EXPECT_TRUE(Item(11006).IsBestValue()) << "1400 for 19.99";
    // The price was set with an ordinary space, which has been replaced by one that doesn't break.
    EXPECT_EQ(Item(11104).GetPriceText(), "12\u00a0€") << "which no line's end tears";

    set("GridRowDiscount", R"({"Start": "2026-03-01", "End": "2026-03-09", "Discount": 60})");
    // The configuration promises 60 percent, but the prices decide: 1.00 off 2.99 is 33.4, shown
    // as 33.
    EXPECT_EQ(GridRowPacks::discount().percent, 33) << "1.99 in place of 2.99";
    EXPECT_TRUE(GridRowPacks::discount().IsValid());
}

// The server reads one, too, and has no player.
TEST_F(ShopTest, WhatLiesInAnotherCatalogueHasItsPrices) {
    ShopCatalogue other;
    const ShopInfo& cheaper = *other.GetShopInfoByID(11104);
    other.SetLocalPrice(cheaper.IapInfoData()->ProductID(), "3 €", 3);
    EXPECT_EQ(cheaper.GetPriceText(), "3\u00a0€");
    // No local price has been set for the usual offer in this catalogue, so the 69 percent are
    // measured against the price it has without one.
    EXPECT_EQ(cheaper.GetDiscountPercent(), 69) << "of " << cheaper.UsualOffer()->GetPriceText();
    EXPECT_NE(Item(11104).GetPriceText(), cheaper.GetPriceText());
}

TEST_F(ShopTest, TheStatisticsKnowWhatWasPaidWith) {
    std::string told;
    // Keeps the events about goods earned and spent, a line for each, in the order in which they
    // are sent. Other events would make the comparison below depend on things that don't matter
    // here.
    AppEventLog::sent.Add(scene, [&](auto& event, auto& what, auto& details) {
        if (event == "EARN_GOODS" || event == "SPEND_GOODS" || event == "SHOP_ENERGY_JEWEL")
            told += what + " " + ToText(details) + "\n";
    });
    Goods().SetGoods(Coin, 600);
    auto buy = [&](int shopID) {
        // Emptied before each purchase, so that the text returned belongs to that one alone.
        told.clear();
        EXPECT_TRUE(Buy(shopID));
        return told;
    };
    // The payment is reported before the goods, and the goods say what they were bought with.
    EXPECT_EQ(buy(12001), R"(SHOP_COIN {"goods":"Jewel","val":15}
SHOP {"goods":"Coin","source":"JEWEL","val":500}
)");
    EXPECT_EQ(buy(13002), R"(SHOP_ENERGY {"goods":"Coin","val":600}
SHOP {"goods":"Energy","source":"INGAME","val":50}
)");
    ShopHooks::gambleShopEnd.SetForThisRun([&](int) { return TimeManager::Instance().GetNow().AddDays(1); });
    EXPECT_THAT(buy(96001), testing::Not(testing::HasSubstr("IAP"))) << "it was a present";
}

TEST_F(ShopTest, WhatIsThereOnceIsSoldOnce) {
    const ShopOffer offer(Item(12010));
    EXPECT_TRUE(Shop().PurchaseShopItem(offer));
    // The offer is still the one that was shown, but the purchase has to look at what has been
    // sold meanwhile.
    EXPECT_FALSE(Shop().PurchaseShopItem(offer));
    EXPECT_FALSE(Buy(12010));
}

TEST_F(ShopTest, PeriodsEndWhenTheySay) {
    struct Case {
        int shopID;
        double hours; // after nine on a Monday
        bool isThere;
    };
    EXPECT_TRUE(Item(91001).IsOnSale());
    EXPECT_FALSE(Item(91001).User().HasExpiry()) << "only asking begins nothing";
    // The week of 91001 begins when it is seen, so this has to come before the cases below.
    Item(91001).Seen();
    // A week has 168 hours, hence 167 and 169. From Monday at nine, 110 hours lead to Friday at
    // 23:00, 112 to Saturday at 1:00, 158 to Sunday at 23:00 and 160 to Monday at 1:00.
    for (auto& [shopID, hours, isThere] : std::vector<Case>{{91001, 0, true}, // from the first look on
                                                            {91001, 167, true},
                                                            {91001, 169, false},
                                                            {91005, 110, false}, // at the weekend
                                                            {91005, 112, true},
                                                            {91005, 158, true},
                                                            {91005, 160, false}}) {
        const DateTime monday = now;
        PassHours(hours);
        EXPECT_EQ(Item(shopID).IsVisible(), isThere) << shopID << " after " << hours << " hours";
        // Put back, so that the hours of the next case count from the same Monday.
        now = monday;
    }
    // Filled at nine, the shelf lasts until noon and not for twelve hours: its periods keep to the
    // clock.
    Shop().GetShopInfoList(ShopType::BLOCK); // twice a day
    EXPECT_EQ(Item(15001).User().ExpiredDate().TimeOfDay(), TimeSpan{12 * TimeSpan::hour});
}

// In Honolulu it is Friday once more.
TEST_F(ShopTest, SomeBeginAnewOnlyForWhoHasSpentSoMuch) {
    // A copy, so that the conditions set below don't reach the catalogue.
    ShopInfo item = Item(14002); // once a day
    auto need = [&](UnlockPriceType type, int won) { item.unlockPriceInfo = {item.shopID, type, won}; };
    // With this type the first purchase is free of the condition. To begin anew after a day he
    // would have to have spent 1000, so the offer is visible but can't be bought.
    need(UnlockPriceType::BEFORE_SET_EXPIRE, 1000);
    EXPECT_TRUE(item.IsVisible() && item.IsPurchasable());
    EXPECT_TRUE(Buy(14002));
    PassHours(24);
    EXPECT_TRUE(item.IsVisible());
    EXPECT_FALSE(item.IsPurchasable());

    need(UnlockPriceType::AFTER_SET_EXPIRE, 1000);
    // With this type it is decided when the period begins, which Seen() brings about. Lowering the
    // condition to 0 afterwards therefore helps from the next period on.
    item.Seen();
    need(UnlockPriceType::AFTER_SET_EXPIRE, 0);
    EXPECT_FALSE(item.IsPurchasable()) << "he had too little when its time began";
    PassHours(24);
    EXPECT_TRUE(item.IsPurchasable());
}

TEST_F(ShopTest, AWeekendIsSoldOnceWhereverHeFlies) {
    const InZone zone("Pacific/Auckland");
    // Saturday at nine in Auckland is Friday at ten in Honolulu. A day later the weekend begins
    // there, but it is the one he has already bought; the next is on sale a week after that.
    now = DateTime::Of(2026, 3, 7, 9, 0, 0, DateTime::Kind::Local).ToUtc();
    const ShopOffer weekend(Item(91005));
    EXPECT_TRUE(weekend.isOpen);
    EXPECT_TRUE(Shop().PurchaseShopItem(Item(91005), UserPurchaseInfo::Now("brasvelt.weekend", "1")));
    InZone::Set("Pacific/Honolulu");
    EXPECT_FALSE(Item(91005).IsOnSale());
    PassHours(24);
    EXPECT_FALSE(Item(91005).IsOnSale());
    PassHours(24 * 7);
    EXPECT_TRUE(Item(91005).IsOnSale());
}

TEST_F(ShopTest, TheShelfHasSomethingForTheQuestWhereItCanBeBought) {
    WantedBlocks::wishes.AddForThisRun([](auto&) { return std::vector<std::string>{"CAKE_05"}; });
    day = 10;
    const auto shelf = Shop().GetShopInfoListByType(ShopType::BLOCK);
    // Many seeds, so that the result doesn't rest on one lucky draw.
    for (int seed = 0; seed < 50; ++seed) {
        Random::Shared() = Random(seed);
        Shop().SetUserShopBlockRandomItemList(shelf, day);
        std::set<std::string> blocks, inReach;
        for (auto item : shelf) {
            blocks.insert(item->GoodsID());
            // A place with a setting has to be bought first. The wanted chain must show up on one
            // without, where everybody can buy it.
            if (!Shop().GetShopBlockSetting(item->shopID)) inReach.insert(item->GoodsID());
        }
        EXPECT_EQ(blocks.size(), shelf.size()) << "no block twice";
        // A lower step of the chain is good enough, as CAKE_05 can be merged from it.
        EXPECT_THAT(inReach, Contains(testing::StartsWith("CAKE_0")));
    }
}

TEST_F(ShopTest, PlacesOnTheShelfAreBoughtOneAfterTheOther) {
    auto& first = *Shop().GetShopBlockSetting(15005);
    auto& second = *Shop().GetShopBlockSetting(15006);
    EXPECT_FALSE(Shop().ExtendShopBlockSlot(first)) << "not yet";
    day = 8;
    // The day is right for it, but the places have to be opened in order.
    EXPECT_FALSE(Shop().ExtendShopBlockSlot(second)) << "not before the other one";
    EXPECT_TRUE(Shop().ExtendShopBlockSlot(first));
    EXPECT_FALSE(Shop().ExtendShopBlockSlot(first));
    // The one success cost 30 jewels, and the three refusals cost nothing.
    EXPECT_EQ(Count(Jewel), 70);
    EXPECT_EQ(Shop().GetShopBlockOpenedSlotCount(), 5);
    KillAndOpen();
    EXPECT_TRUE(Shop().ExtendShopBlockSlot(*Shop().GetShopBlockSetting(15006)));
}

// A pack that gives something each day.
TEST_F(ShopTest, HelpersComeEveryDayAndStayForAsLongAsTheyWerePaid) {
    std::vector<ShopPost> posts;
    bool isFull = false;
    // Works like a post box: false means that the letter found no room and has to be offered
    // again.
    ShopHooks::post.SetForThisRun([&](ShopPost post) {
        if (!isFull) posts.push_back(post);
        return !isFull;
    });
    const DateTime start = TimeManager::Instance().GetNow();

    EXPECT_TRUE(Shop().PurchaseShopItem(Item(93001), UserPurchaseInfo::Now("brasvelt.helper_month", "1")));
    EXPECT_TRUE(AdsManager::Instance()->IsRemovedAds());
    // The first letter comes with the purchase itself, not with the next check.
    ASSERT_EQ(posts.size(), 1);
    EXPECT_EQ(posts[0].rewards.goods[0].count, 10);
    EXPECT_EQ(Shop().GetShopBlockResetFreeCount(), 1);
    Shop().UseShopBlockResetFree();
    Shop().CheckPeriodShopRewards();
    EXPECT_EQ(posts.size(), 1) << "once a day";

    PassHours(24);
    // The second day's letter is refused once. The check may not mark the day as done then, or the
    // letter would be lost.
    isFull = true;
    Shop().CheckPeriodShopRewards();
    isFull = false;
    Shop().CheckPeriodShopRewards();
    EXPECT_EQ(posts.size(), 2) << "again when the post box has room";
    EXPECT_THAT(posts[1].titleArgs, ElementsAre("2"));
    PassHours(24);
    Shop().CheckPeriodShopRewards();
    // Back on the second day, whose letter has already been given, the check must send nothing.
    PassHours(-24);
    Shop().CheckPeriodShopRewards();
    EXPECT_EQ(posts.size(), 3) << "each day once, whatever the clock says";
    // Asking fifty days ahead must leave no trace, so that the pack still runs when the clock is
    // right again.
    PassHours(24 * 50);
    EXPECT_TRUE(Item(93001).IsPurchasable());
    PassHours(-24 * 50);
    EXPECT_FALSE(Item(93001).IsExpired()) << "somebody has only looked with a wrong clock";

    // A second one of them makes it longer, and a shorter one takes nothing away.
    EXPECT_TRUE(Shop().PurchaseShopItem(Item(93001), UserPurchaseInfo::Now("brasvelt.helper_month", "2")));
    EXPECT_TRUE(Shop().PurchaseShopItem(Item(93003), UserPurchaseInfo::Now("brasvelt.helper_week", "3")));
    // The second month is added to the first, so there are no ads until 60 days after the start.
    // The week runs alongside and doesn't prolong that.
    for (int i = 0; i < 100; ++i) {
        PassHours(24);
        Shop().CheckPeriodShopRewards();
        EXPECT_EQ(AdsManager::Instance()->IsRemovedAds(), TimeManager::Instance().GetNow() < start.AddDays(60));
    }
    // Turns the player's clock back by up to 199 days, well before the purchase, and expects no
    // further letters.
    for (int days = 0; days < 200; ++days) {
        clockAhead = TimeSpan::FromDays(-days);
        Shop().CheckPeriodShopRewards();
    }
    clockAhead = {};
    // Two months and a week: the two kinds of pack send their letters independently of each other.
    EXPECT_EQ(posts.size(), 60 + 7) << "and no days before he paid";
    EXPECT_TRUE(Shop().IsExpiredSupportPack());
    EXPECT_EQ(Shop().GetExpiredSupportPackShopInfo(), &Item(93003));

    Shop().SeenExpiredSupportPacks();
    EXPECT_FALSE(Shop().IsExpiredSupportPack());
    // Restored as bought ten days ago, the pack is over 21 days later, as 31 days exceed its 30.
    EXPECT_TRUE(Shop().RestoreShopItem(Item(93001), "4", TimeManager::Instance().GetNow().AddDays(-10)));
    PassHours(24 * 21);
    EXPECT_TRUE(Shop().IsExpiredSupportPack()) << "also if he came from another town";
}

TEST_F(ShopTest, NoTwoLettersOfAHelperBearOneName) {
    const InZone zone("America/New_York");
    std::set<std::string> letters;
    // A letter whose ID is already known is turned away and doesn't add to the set, so two letters
    // with one name would leave its size at 1.
    ShopHooks::post.SetForThisRun([&](auto post) { return letters.insert(post.id).second; });
    // Nine in the evening in New York is two in the morning of 3 March in Greenwich. Eleven hours
    // later it is one in the afternoon there, still 3 March, but a new day for the player. An ID
    // made from the Greenwich date would occur twice.
    now = DateTime::Of(2026, 3, 2, 21, 0, 0, DateTime::Kind::Local).ToUtc();
    EXPECT_TRUE(Shop().PurchaseShopItem(Item(93001), UserPurchaseInfo::Now("brasvelt.helper_month", "1")));
    PassHours(11); // it is still the same day in Greenwich
    Shop().CheckPeriodShopRewards();
    EXPECT_EQ(letters.size(), 2);
}

TEST_F(ShopTest, AMonthHasThirtyLettersWhereverHeFlies) {
    int posts = 0;
    ShopHooks::post.SetForThisRun([&](auto) { return ++posts > 0; });
    for (auto& [from, to] : {std::pair("Pacific/Honolulu", "Pacific/Auckland"),
                             {"Pacific/Auckland", "Pacific/Honolulu"},
                             {"Europe/London", "Asia/Tokyo"}}) {
        const InZone zone(from);
        posts = 0;
        // The zone's name serves as the payment's ID, so each round pays anew.
        EXPECT_TRUE(Shop().PurchaseShopItem(Item(93001), UserPurchaseInfo::Now("brasvelt.helper_month", from)));
        PassHours(10);
        InZone::Set(to);
        // Checks every hour for 40 days, longer than the pack lasts, so that a day skipped or
        // counted twice by the flight would show, and so would a letter after the end.
        for (int i = 0; i < 24 * 40; ++i) {
            Shop().CheckPeriodShopRewards();
            PassHours(1);
        }
        EXPECT_EQ(posts, 30) << from;
    }
}

TEST_F(ShopTest, EachRowThatIsPaidForIsThere) {
    // The second payment is for the same offer as the first and must still bring a further row.
    // After three there is none left to sell.
    for (auto& [shopID, payment] : {std::pair(95004, "1"), {95004, "2"}, {95104, "3"}}) {
        const int before = GridRowPacks::bought();
        EXPECT_TRUE(Shop().PurchaseShopItem(Item(shopID), UserPurchaseInfo::Now("brasvelt.board_row_1", payment)));
        EXPECT_EQ(GridRowPacks::bought(), before + 1);
    }
    EXPECT_EQ(Shop().GetNextGridRowPackage(), nullptr);
}

TEST_F(ShopTest, OldShelvesForTheBoardStay) {
    // Sets up a record in which 95001 was bought once. The migration turns it into two rows, so
    // the third is the next on show.
    Shop().GetUserShopInfo(95001).totalCount = 1;
    EXPECT_TRUE(Shop().VersionMigration());
    // False means that there was nothing left to do, so running it at each start adds no rows.
    EXPECT_FALSE(Shop().VersionMigration());
    EXPECT_EQ(std::ranges::count_if(Shop().GetAllGridRowPackages(), &GridRowPackage::IsBought), 2);
    EXPECT_TRUE(Shop().GetAllGridRowPackages()[2].IsVisible());
}

} // namespace
