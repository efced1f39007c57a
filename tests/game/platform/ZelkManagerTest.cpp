#include "game/platform/ZelkManager.h"

#include "game/platform/KSPlugController.h"
#include "game/platform/KestruneSettings.h"
#include "game/platform/StandInStore.h"
#include "game/platform/StandIns.h"
#include "tests/game/core/GameTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

class ZelkManagerTest : public GameTest {
protected:
    ZelkManagerTest() { Zelk().Initialize(); }
    static ZelkManager& Zelk() { return ZelkManager::Instance(); }
    static KSPlugController& Library() { return *KSPlugController::Instance(); }
    // An answer that isn't done is reported but still handed back, as EXPECT doesn't end the test.
    template <class Record>
    Answer<Record> Await(Answer<Record> answer) {
        Frames(0.2);
        EXPECT_TRUE(answer.Done());
        return answer;
    }
    std::string Journal() { return Content::ReadText(StandIns::Journal()); }
};

TEST_F(ZelkManagerTest, KnowsAPlayerAgain) {
    auto guest = Await(Zelk().Login(LoginPlatform::NONE, ""));
    auto friendly = Await(Zelk().Login(LoginPlatform::FACEBOOK, "eden"));
    EXPECT_EQ(Await(Zelk().Login(LoginPlatform::FACEBOOK, "eden"))->MemberID(), friendly->MemberID());
    EXPECT_NE(guest->MemberID(), friendly->MemberID());
    EXPECT_THAT(Journal(), HasSubstr(R"("provider":"GUEST","providerUserSrl":null)"));
    // The journal holds what went over to the library, and the app's secret mustn't be among it.
    EXPECT_THAT(Journal(), Not(HasSubstr(AssetSingleton<KestruneSettings>::Instance().appSecret)));

    StandIns::Order("Kestrune.LoginByProviderSNS").fail = "500";
    EXPECT_THAT(Await(Zelk().Login(LoginPlatform::NONE, "")).Error(), HasSubstr("500"));
    // The call succeeds here but its answer holds no member, so the login has to notice that
    // itself.
    StandIns::Order("Kestrune.LoginByProviderSNS") = {.answer = Json::object()};
    const std::string problem = Await(Zelk().Login(LoginPlatform::NONE, "")).Error();
    EXPECT_THAT(problem, HasSubstr("names nobody"));
    // The filter for secrets must leave this message as it is, or the reason would be missing from
    // the reports.
    EXPECT_EQ(WithoutSecrets(problem), problem) << "the makers read why";
    // The two failed logins haven't touched the member id that the last successful one stored.
    EXPECT_EQ(SystemUserSetting::Instance().GetZelkMemberId(), friendly->MemberID());
}

TEST_F(ZelkManagerTest, WhatIsPaidForComesAgainUntilItIsFinished) {
    auto bought = Await(Zelk().Purchase("tulips", "7"));
    ASSERT_TRUE(bought);
    auto& sold = bought->value;
    EXPECT_EQ(sold.store_product_id, "tulips");
    EXPECT_EQ(sold.user_payload, "7");
    EXPECT_EQ(sold.purchase_token, StandInStore::TokenFor(sold.pay_id, sold.transaction_id, "tulips"));

    // Starts the game anew and collects the pay ids it reports again. The listener has to be there
    // before RetryUnfinishedPurchases, or the reports would reach nobody.
    auto retried = [&] {
        Restart();
        std::vector<std::string> ids;
        Zelk().Initialize();
        Zelk().onRetryPurchase.Add([&](auto& again) { ids.push_back(again.value.pay_id); });
        Zelk().RetryUnfinishedPurchases();
        Frames(0.2);
        return ids;
    };
    EXPECT_THAT(retried(), ElementsAre(sold.pay_id));
    // Until this call the purchase comes back after a restart; afterwards the list is empty.
    Zelk().FinishPurchase(sold.transaction_id, sold.pay_id);
    Frames(0.2);
    EXPECT_THAT(retried(), ElementsAre());

    StandIns::Order("Kestrune.purchase").fail = "20000";
    // The error text is itself a ZelkPurchaseFail written as text, so the code can be read back
    // out of it.
    EXPECT_EQ(FromText<ZelkPurchaseFail>(Await(Zelk().Purchase("tulips", "")).Error()).err_code(), 20000);
    EXPECT_THAT(retried(), ElementsAre());
}

TEST_F(ZelkManagerTest, LatePaymentsAreNotTakenForOthers) {
    std::vector<std::string> late;
    Zelk().onRetryPurchase.Add([&](auto& paid) { late.push_back(paid.value.store_product_id); });
    // The library says nothing by itself, so the purchase stays open and the test can send the
    // payments in the order it wants.
    StandIns::Order("Kestrune.purchase").silent = true;
    auto roses = Zelk().Purchase("roses", "8");
    // Sends a payment for one product and tells whether the waiting purchase of roses has
    // succeeded by now.
    auto pays = [&](const std::string& product) {
        Library().OnEvent("main|onPurchase|" + ToText(ZelkPurchaseSucess{{}, {.store_product_id = product}}));
        Frames(0.1);
        return bool(roses);
    };
    EXPECT_FALSE(pays("tulips"));
    EXPECT_TRUE(pays("roses"));
    // The purchase was answered by the payment before, so this second one for roses has nobody
    // waiting and goes to the retry listeners, after the tulips.
    pays("roses");
    EXPECT_THAT(late, ElementsAre("tulips", "roses"));
}

TEST_F(ZelkManagerTest, ReadsPrices) {
    StandIns::Order("Kestrune.getPriceLocalization").answer = ParseJson(
        R"({"value": {"price_currency_code": "EUR", "price_old": {"a": "0,99 €"},
                      "price": {"a": "990000", "b": "1,200,000", "c": "cheap"}}})");
    auto prices = Await(Zelk().GetPriceLocalization({"a", "b", "c"}));
    // An old price is shown as it was written. Product b has none, so it becomes the currency and
    // a zero.
    EXPECT_EQ(prices->PriceOld("a") + " " + prices->PriceOld("b"), "0,99 € EUR0");
    // Prices come in millionths: 990000 is 0.99, and 1,200,000 is 1.2 once its commas are ignored.
    // A word instead of a number and an unknown product both count as 0.
    EXPECT_DOUBLE_EQ(prices->Price("a"), 0.99);
    EXPECT_DOUBLE_EQ(prices->Price("b"), 1.2);
    EXPECT_EQ(prices->Price("c") + prices->Price("d"), 0);
}

TEST_F(ZelkManagerTest, MessagesReachThoseWhoAsked) {
    std::vector<std::string> heard;
    auto hear = [&](std::string who) { return [&heard, who](auto& payload) { heard.push_back(who + payload); }; };
    const std::string id = Library().Register({hear("yes "), hear("no ")});
    // The second of two parts comes first. Its text is everything after the counters, "b|c",
    // separators included; with "a|" put before it the whole reads "a|b|c".
    Library().OnEvent2(id + "|onLogin|2|2|b|c");
    Library().OnEvent2(id + "|onLogin|1|2|a|");
    // The registered pair has been used up by the complete message, so this one ends as a warning.
    Library().OnEvent(id + "|onLogin|again");
    // Listeners entered under an event's name stay there. The second of the pair hears the event
    // with Fail at its end, so onLogoutFail gives "in 1".
    Library().slots["onLogout"] = {hear("out "), hear("in ")};
    Library().OnEvent("main|onLogoutFail|1");
    Library().OnEvent("main|onLogout|2");
    Library().OnEvent("main|onPushGroup|3");
    EXPECT_THAT(heard, ElementsAre("yes a|b|c", "in 1", "out 2"));
    EXPECT_THAT(log.warnings, ElementsAre(HasSubstr("onLogin"), HasSubstr("onPushGroup")));
    // The first has no separator at all, the second no payload; the part number "one" below is the
    // third error.
    for (auto broken : {"onLogin", "main|onLogin"}) Library().OnEvent(broken);
    Library().OnEvent2("main|onLogin|one|2|a");
    EXPECT_EQ(std::exchange(log.errors, {}).size(), 3);
}

} // namespace
