/*
 * Plays a store, a verifying server and a save server that can be made unreliable, and checks that
 * what is paid for reaches the player once. A purchase goes from ExecutePurchase to Sell, which
 * books it as unfinished before it answers; the game then has it verified, gives the goods and
 * tells the store to finish it. Whatever is lost on that way comes back through the retry of
 * unfinished purchases or through a restore. The store's books are members of the fixture, so they
 * outlive Kill(), which restarts the game alone.
 */
#include "game/shop/InAppManager.h"

#include "game/board/InGameGridExpand.h"
#include "game/board/InventorySlotShop.h"
#include "game/core/LocalPreferences.h"
#include "game/platform/AdsManager.h"
#include "game/platform/KSPlugController.h"
#include "game/platform/OutsideServices.h"
#include "game/server/NetworkManager.h"
#include "tests/game/shop/ShopTest.h"

namespace {

using enum UserGoodsKind;

// A store that keeps its books whatever becomes of the game, and a game's server. Either may refuse, answer late or not
// at all.
class InAppManagerTest : public ShopTest {
protected:
    InAppManagerTest() { OpenStore(); }

    // Puts the test's own answers in place and then starts purchasing. The answers have to be
    // there first, because the three calls at the end may already use them.
    void OpenStore() {
        OutsideServices::call.SetForThisRun([this](auto& function, auto& arguments) {
            // Copies of an answer share one result: Sell and Later answer through a copy, possibly
            // long after this one has been returned. An answer that is returned untouched is a
            // store that says nothing.
            Answer<Json> answer;
            if (function == "Kestrune.purchase") Sell(arguments, answer);
            // Until the game reports a payment as finished it stays in the books, and the next
            // retry brings it up again.
            if (function == "Kestrune.finishPurchase")
                std::erase_if(unfinished, [&](auto& paid) { return arguments["payId"] == paid.pay_id; });
            if (function == "Kestrune.getPriceLocalization") answer.Fail("500");
            if (function == "Kestrune.retryUnfinishedPurchase")
                for (auto& paid : unfinished)
                    KSPlugController::Instance()->OnEvent("main|onRetryPurchase|" +
                                                          ToText(ZelkPurchaseSucess{{}, paid}));
            // A store that is cut short announces one purchase more than it will send, so the game
            // can notice that something is missing.
            if (function == "Kestrune.restoreCompletedPurchases")
                answer.Give({{"value", {{"restore_count", earlier.size() + isCutShort}}}});
            if (function == "Kestrune.restoreAllTransaction") {
                for (auto& paid : earlier)
                    KSPlugController::Instance()->OnEvent("main|onRestoreCompletedPurchases|" +
                                                          ToText(ZelkRestore{{}, paid}));
                // The failure follows in every case, also after a complete list. Once the
                // announced number has come in it must not spoil the result.
                KSPlugController::Instance()->OnEvent("main|onRestoreCompletedPurchasesFail|{}");
            }
            return answer;
        });
        // The verdict is drawn when the question is asked, even if it is delivered later. A no
        // isn't the end of a payment: it stays unfinished and can be verified again after a
        // restart.
        InAppManager::verify.SetForThisRun([this](auto&) {
            Answer<bool> answer;
            Later([=, isTrue = Luck(4) > 0] { answer.Give(isTrue); });
            return answer;
        });
        // Whether saving succeeds is drawn here, before the background work begins, so that luck
        // isn't used from another thread.
        SaveDataManager::server.SetForThisRun(
            [this](auto&, auto&, int, auto done) { RunInBackground([isSafe = Luck(4) > 0] { return isSafe; }, done); });
        InAppManager::Instance()->InitializePurchasing();
        InAppManager::Instance()->GiveReplacedPurchases();
        InAppManager::Instance()->RetryUnfinishedPurchases();
        Frames(0.2);
    }
    void Kill() {
        Restart();
        // Late answers die with the game that was waiting for them, whereas unfinished and earlier
        // stay, as they belong to the store.
        waiting.clear();
        OpenShop();
        OpenStore();
    }

    // Books the payment before answering. If the answer is late or gets lost, the player has paid
    // all the same, and unfinished and paidJewels know it. Requests that fail count in asked but
    // not in sold.
    void Sell(const Json& arguments, Answer<Json> answer) {
        ++asked;
        if (int fate = Luck(5); fate < 2) return Later([=] { answer.Fail(fate ? "20015" : "20000"); });
        const std::string id = std::to_string(++sold);
        unfinished.push_back({id, arguments["storeInAppId"], "T" + id, "token", arguments["userPayload"]});
        paidJewels += Shop().GetShopInfoByProductId(arguments["storeInAppId"])->count;
        // The payment is copied, since unfinished may have grown or shrunk by the time the answer
        // goes out.
        Later([=, paid = unfinished.back()] { answer.Give({{"value", WriteValue(paid)}}); });
    }
    // At once, in a while, or never.
    void Later(std::function<void()> says) {
        if (isHonest || Luck(3) > 0) return says();
        if (Luck(2) > 0) waiting.push_back(says);
    }
    void SayWhatIsLate() {
        // The list is emptied before the first answer is given. An answer may lead to a new
        // request, whose late reply then lands in the fresh list instead of disturbing the loop.
        for (auto& says : std::exchange(waiting, {})) says();
    }
    // An honest store gets count - 1, which lies on the good side of the comparisons here: Luck(5)
    // is 4 and no sale fails, Luck(4) is 3 and the verdict is yes.
    int Luck(int count) { return isHonest ? count - 1 : luck.Range(0, count); }

    // What has arrived, by the player's record.
    int RecordedJewels() {
        int sum = 0;
        // Sell numbers its payments from 1 without gaps, so T1 up to the last one covers every
        // sale. One the game has no record of adds nothing.
        for (int i = 1; i <= sold; ++i)
            if (auto info = Shop().GetUserPurchaseInfo("T" + std::to_string(i)))
                sum += Shop().GetShopInfoByProductId(info->productID)->count;
        return sum;
    }

    Random luck{7};
    bool isHonest = true;
    int asked = 0, sold = 0, paidJewels = 0;
    std::vector<ZelkPurchaseSucess::Sucess> unfinished;
    std::vector<std::function<void()>> waiting;
    std::vector<ZelkRestore::Value> earlier; // what the store knows of another town
    bool isCutShort = false;                 // it breaks off after those
};

TEST_F(InAppManagerTest, WhateverIsPaidArrivesOnce) {
    isHonest = false;
    int spentJewels = 0;
    // Counts what has reached the store, not the rounds, so a round in which the game sends no
    // request doesn't shorten the test.
    while (asked < 1000) {
        const int what = luck.Range(0, 20);
        if (what == 0 && luck.Range(0, 3) == 0) { // each takes the time of a start
            Kill();
            // Jewels and the record of their purchase have to be saved together. If a kill could
            // separate them, the balance would differ from 100 plus what is recorded minus what
            // was spent.
            ASSERT_EQ(Count(Jewel), 100 + RecordedJewels() - spentJewels) << "after " << asked;
        }
        if (what == 1) SayWhatIsLate();
        if (what == 2 && Buy(12001)) spentJewels += 15;
        if (what == 3) InAppManager::Instance()->RetryUnfinishedPurchases(); // all that is known already once more
        if (what > 16 && InAppManager::Instance()->IsPurchasing()) {         // nobody waits for a dead store for ever
            PassHours(0.1);
            Frames(5);
        }
        InAppManager::Instance()->ExecutePurchase(Item(11001 + luck.Range(0, 2)));
        Frames(luck.Range(0, 8) / 60.);
    }
    // With too few sales the sums below would prove little.
    EXPECT_GT(sold, 300);
    isHonest = true;
    Kill();
    Frames(0.5);
    EXPECT_EQ(Count(Jewel), 100 + paidJewels - spentJewels);
    // The first restart with an honest store brings what was still owed, the second must not bring
    // it again.
    Kill();
    EXPECT_EQ(Count(Jewel), 100 + paidJewels - spentJewels);
    EXPECT_TRUE(unfinished.empty());
}

TEST_F(InAppManagerTest, NobodyPaysTwiceWhileTheServerIsAway) {
    InAppManager::verify.SetForThisRun({}); // the game's own question, which no server answers
    // In the first round he pays and gets nothing. In the second the server answers and the old
    // payment yields its 50 jewels without a new sale. In the third he pays again, which makes 200
    // jewels from two sales.
    for (int jewels : {100, 150, 200}) {
        InAppManager::Instance()->ExecutePurchase(Item(11001));
        Frames(0.2);
        EXPECT_EQ(Count(Jewel), jewels);
        InAppManager::verify.SetForThisRun([](auto&) {
            Answer<bool> answer;
            answer.Give(true);
            return answer;
        });
    }
    EXPECT_EQ(sold, 2) << "the second time he got what he had paid for";
}

TEST_F(InAppManagerTest, ARefusedPaymentDoesNotStandInTheWayOfTheNext) {
    bool isTrue = false;
    InAppManager::verify.SetForThisRun([&](auto&) {
        Answer<bool> answer;
        answer.Give(isTrue);
        return answer;
    });
    // The refused payment brings nothing, and the next one brings its own 50 jewels: 150, not 200.
    for (int jewels : {100, 150}) {
        InAppManager::Instance()->ExecutePurchase(Item(11001));
        Frames(0.2);
        EXPECT_EQ(Count(Jewel), jewels);
        isTrue = true;
    }
    EXPECT_EQ(sold, 2);
}

// He has bought something on one phone and come further on another.
TEST_F(InAppManagerTest, AnotherProgressBringsWhatWasPaidHere) {
    InAppManager::Instance()->ExecutePurchase(Item(11001));
    Frames(0.2);
    EXPECT_EQ(Count(Jewel), 100 + 50);
    // The old progress has to be handed over before ReplaceAll, after which GetAll would no longer
    // contain the purchase.
    NetworkManager::townGivenUp(SaveDataManager::Instance().GetAll());
    SaveDataManager::Instance().ReplaceAll({}, 1000);
    EXPECT_EQ(Count(Jewel), 100);
    // The first start gives the jewels to the new progress, the second finds them given.
    for (int visit = 0; visit < 2; ++visit) {
        Kill();
        EXPECT_EQ(Count(Jewel), 100 + 50);
    }
}

TEST_F(InAppManagerTest, AShopRecordThatCannotBeReadCostsNothingAndGivesNothing) {
    InAppManager::Instance()->ExecutePurchase(Item(11001));
    Frames(0.2);
    auto& row = *Shop().GetAllGridRowPackages()[0].NormalShopInfo();
    EXPECT_TRUE(Shop().PurchaseShopItem(row, UserPurchaseInfo::Now("row", "T99")));
    const int jewels = Count(Jewel);
    const std::string whole = *SaveDataManager::Instance().GetString("UserShopInfo");
    std::string oneEntry = whole;
    // The quoted T1 is four characters long, so one entry is spoilt and the text around it stays
    // as it was. The other two cases are a text that breaks off and one that holds a list.
    oneEntry.replace(oneEntry.find("\"T1\""), 4, "[[]]");
    for (auto& damaged : {oneEntry, std::string("{\"ver"), std::string("[]")}) {
        LocalPreferences::Instance().SetString("UserShopInfo", damaged);
        LocalPreferences::Instance().Commit();
        Kill();
        // Complaints about the damaged record are expected here.
        log.errors.clear();
        EXPECT_EQ(Count(Jewel), jewels) << damaged;
        EXPECT_TRUE(Shop().GetAllGridRowPackages()[0].IsBought());
        EXPECT_TRUE(Shop().GetUserPurchaseInfo("T1"));
    }
}

// On a new phone, ten days after he has bought jewels, a row for the board, pockets and a month without ads.
TEST_F(InAppManagerTest, WhatLastsComesBackOnce) {
    for (int shopID : {11001, 95004, 91006, 93001}) {
        const std::string product = Item(shopID).IapInfoData()->ProductID(), id = std::to_string(shopID);
        // The time of purchase is given as text, in milliseconds since 1970.
        earlier.push_back({{id, product, "T" + id},
                           std::to_string((now - TimeSpan::FromDays(10) - DateTime::Of(1970, 1, 1)).ticks / 10'000)});
    }
    const auto& bag = InventorySlotShop::GetInstance("Main");
    const int places = bag.GetUnacceptedSlotCount(), coins = Count(Coin);
    for (int tries = 0; tries < 3; ++tries) {
        isCutShort = tries == 1;
        const auto restored = InAppManager::Instance()->RestorePurchases();
        Frames(0.5);
        // Four purchases are reported, but the jewels are used up, which leaves three at the first
        // try. The second announces five, sends four and ends without a result. The third finds
        // nothing new, and the checks below hold after all three.
        EXPECT_EQ(restored ? *restored : -1, tries == 0 ? 3 : isCutShort ? -1 : 0);
        EXPECT_EQ(GridRowPacks::bought(), 1);
        EXPECT_EQ(bag.GetUnacceptedSlotCount(), places + 4);
        EXPECT_EQ(Count(Coin), coins) << "what was used up doesn't";
        EXPECT_EQ(Count(Jewel), 100);
        EXPECT_TRUE(AdsManager::Instance()->IsRemovedAds());
    }
    // Bought ten days ago, the month is over after 21 more, so it has to run from the purchase and
    // not from the restore.
    PassHours(24 * 21);
    EXPECT_FALSE(AdsManager::Instance()->IsRemovedAds()) << "a month, not longer";
}

// He has paid, nothing has come, and so he asks for what he has bought.
TEST_F(InAppManagerTest, WhatHasNeverArrivedIsBroughtBackWhole) {
    // The same payment stands in both books, as unfinished and as bought. Since it was never
    // delivered, the restore has to bring the 1000 coins along with the four places, unlike one
    // that was used up before.
    unfinished.push_back({"1", Item(91006).IapInfoData()->ProductID(), "T1", "token", "91006"});
    earlier.push_back({unfinished[0], std::to_string((now - DateTime::Of(1970, 1, 1)).ticks / 10'000)});
    const auto& bag = InventorySlotShop::GetInstance("Main");
    const int places = bag.GetUnacceptedSlotCount(), coins = Count(Coin);
    for (bool isServerThere : {false, true}) {
        InAppManager::verify.SetForThisRun([=](auto&) {
            Answer<bool> answer;
            isServerThere ? answer.Give(true) : answer.Fail("away");
            return answer;
        });
        const auto restored = InAppManager::Instance()->RestorePurchases();
        Frames(5);
        EXPECT_EQ(restored ? *restored : -1, isServerThere ? 1 : -1);
        EXPECT_EQ(bag.GetUnacceptedSlotCount(), places + 4 * isServerThere);
        EXPECT_EQ(Count(Coin), coins + 1000 * isServerThere);
    }
}

TEST_F(InAppManagerTest, AStoreThatFallsSilentLocksNobodyIn) {
    // First the store doesn't answer at all, then it announces two purchases and sends none.
    // Either way the restore has to end by itself, without a result.
    for (bool counts : {false, true}) {
        OutsideServices::call.SetForThisRun([counts](auto& function, auto&) {
            Answer<Json> answer;
            if (counts && function == "Kestrune.restoreCompletedPurchases")
                answer.Give({{"value", {{"restore_count", 2}}}});
            return answer;
        });
        const auto restored = InAppManager::Instance()->RestorePurchases();
        Frames(61);
        EXPECT_TRUE(restored.Done() && !restored);
    }
}

} // namespace
