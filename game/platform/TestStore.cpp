/*
 * Answers the Kestrune store and login functions on this machine, each through a StandIn object
 * that is bound to its function's name. A sale gets random ids and a token signed over them, and
 * is stored as unfinished before the game hears of it. It stays stored until Finish erases it by
 * its payment id, and until then a retry reports it again as an event. The price list and the
 * purchase dialog both take their dollars from the same table.
 */
#include "game/platform/TestStore.h"

#include "engine/base/Crypto.h"
#include "engine/base/Device.h"
#include "engine/base/Preferences.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/TextHelper.h"
#include "game/platform/KSPlugController.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkRecords.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"

#include <cmath>

// The three ids are joined with "|" in this order, so whoever checks a token has to build the very
// same text. The key is read at the first call and kept, so a changed settings file counts from
// the next run on.
std::string TestStore::TokenFor(const std::string& payId, const std::string& transactionId,
                                const std::string& productId) {
    static const std::string key =
        Content::ReadJson(Content::Path("settings", "ServerSettings.json")).at("testStoreKey").get<std::string>();
    return Hex(HmacSha256(key, payId + "|" + transactionId + "|" + productId));
}

using Purchase = ZelkPurchaseSucess::Sucess;

// What was paid for and isn't finished yet. It outlives the game, as a real store does.
class Unfinished : public Preferences {
public:
    Unfinished() : Preferences(Device::DataFolder() / "TestStore") {
        // Each object reads the list anew, and "[]" makes a first run start with an empty one.
        // Make one, change it and Keep it at once: an older object would write back its older
        // list.
        list = FromText<std::vector<Purchase>>(GetString(key, "[]"));
    }
    void Keep() {
        SetString(key, ToText(list));
        Commit();
    }

    std::vector<Purchase> list;

private:
    static constexpr const char* key = "unfinished";
};

static Purchase Sell(const std::string& productId, const std::string& payload) {
    // The token stays empty at first, because it is computed from the ids that are only made here.
    // The payload is handed back as it came and isn't part of what is signed.
    Purchase sold{RandomLetters(16), productId, RandomLetters(20), "", payload};
    sold.purchase_token = TestStore::TokenFor(sold.pay_id, sold.transaction_id, productId);
    Unfinished unfinished;
    unfinished.list.push_back(sold);
    // Stored before it is returned: if the game dies before it hears of the sale, the next retry
    // still finds it.
    unfinished.Keep();
    return sold;
}

// The shop's products, with their prices in dollars.
struct Product {
    RECORD(Product, productAOS, priceAOS)
    std::string productAOS;
    double priceAOS = 0;
};

static std::string PriceOf(double dollars) { return fmt::format("${:.2f}", dollars); }

// Without the table any product costs 0.99. With it, the first row of that name counts, and an
// unknown name throws.
static double Dollars(const std::string& productId) {
    if (!std::filesystem::exists(Content::Path("tables", "ShopInfoExcel"))) return 0.99; // the shop has no products yet
    for (auto& product : Table<Product>("ShopInfoExcel", "IapInfo"))
        if (product.productAOS == productId) return product.priceAOS;
    throw std::runtime_error("there is no product " + productId);
}

static const StandIn prices("Kestrune.getPriceLocalization", [](const Json& arguments) {
    Answer<Json> answer;
    answer.GiveFrom([&] {
        Json shown = Json::object(), millionths = Json::object();
        for (auto& id : arguments["productIds"]) {
            const double dollars = Dollars(id);
            shown[std::string(id)] = PriceOf(dollars);
            // A product such as 4.99 * 1e6 may lie a hair beside the whole number, so it is
            // rounded, not cut off. 4.99 is shown as "$4.99" and becomes "4990000" here.
            millionths[std::string(id)] = std::to_string(std::llround(dollars * 1e6));
        }
        return Json{{"value", {{"price_currency_code", "USD"}, {"price_old", shown}, {"price", millionths}}}};
    });
    return answer;
});

static const StandIn purchase("Kestrune.purchase", [](const Json& arguments) {
    const std::string id = arguments["storeInAppId"], payload = arguments["userPayload"];
    Answer<Json> answer;
    // It copies what it needs, since the button may be pressed long after this function has
    // returned.
    auto pay = [=] { answer.GiveFrom([&] { return Json{{"value", WriteValue(Sell(id, payload))}}; }); };
    auto refuse = [answer](const char* code) { return [=] { answer.Fail(code); }; };
    if (!StandIns::IsSeen("Kestrune.purchase")) return pay(), answer;
    auto ask = [&](UIPopupSystem& box) {
        auto does = [&box](auto action) {
            return Callback<>(&box, [&box, action] {
                // The action comes before the closing, because closing leads to the cancel below,
                // and the first answer is the one that should count.
                action();
                box.Close();
            });
        };
        box.SetTitle(TextHelper::GetText("test_store"));
        box.SetInfo(TextHelper::GetFormatText("test_store_info", id, PriceOf(Dollars(id))));
        box.SetCloseButton(true, "test_store_cancel");
        box.SetOKButton(true, "test_store_pay").SetOnClickOkButton(does(pay));
        UIButtonController::MakeCommon(ButtonSize::None, ButtonColor::Red, box.ButtonRoot(),
                                       TextHelper::GetText("test_store_fail"), does(refuse("20015")));
        // This also runs after a payment or a failure, so it relies on an answer that is done
        // staying as it is.
        box.destroyEvent.Add([cancel = refuse("20000")](auto&) { cancel(); });
    };
    auto ui = UIManager::Instance();
    // Nobody could press a button then, so it counts as cancelled and the caller doesn't wait for
    // ever.
    if (!ui || !ui->OpenPopup<UIPopupSystem>(ask)) answer.Fail("20000");
    return answer;
});

static Answer<Json> Finish(const Json& arguments) {
    Unfinished unfinished;
    // The payment id alone decides. One that isn't in the list, or was finished before, is
    // answered just the same.
    std::erase_if(unfinished.list, [&](auto& sold) { return sold.pay_id == arguments["payId"]; });
    unfinished.Keep();
    Answer<Json> answer;
    answer.Give({{"value", {{"pay_id", arguments["payId"]}}}});
    return answer;
}
static const StandIn finish("Kestrune.finishPurchase", Finish);
static const StandIn finishWithToken("Kestrune.finishPurchaseWithToken", Finish);

static const StandIn retry("Kestrune.retryUnfinishedPurchase", [](const Json&) {
    auto library = KSPlugController::Instance();
    library->OnEvent("main|onRetryUnfinishedPurchaseStart|");
    // The loop goes over its own copy of the list, so a listener that finishes a purchase
    // meanwhile doesn't disturb it.
    for (auto& sold : Unfinished().list)
        library->OnEvent("main|onRetryPurchase|" + ToText(ZelkPurchaseSucess{{}, sold}));
    library->OnEvent("main|onRetryUnfinishedPurchaseEnd|");
    Answer<Json> answer;
    answer.Give({});
    return answer;
});

static const StandIn restore("Kestrune.restoreCompletedPurchases", [](const Json&) {
    Answer<Json> answer;
    answer.Give({{"value", {{"restore_count", 0}}}});
    return answer;
});

// The same player is the same member, wherever he signs in.
static const StandIn login("Kestrune.LoginByProviderSNS", [](const Json& arguments) {
    // Null stands for a guest, who is known by his device. ZelkManager::Login sends null for an
    // empty user id.
    auto& id = arguments["providerUserSrl"];
    const std::string user = id.is_null() ? Device::Id() : std::string(id);
    ZelkMembership membership;
    membership.value.member = {Hex(Md5(std::string(arguments["provider"]) + "|" + user)), "127.0.0.1",
                               Device::Country(), "1767225600000"};
    membership.value.access_token = RandomLetters(32);
    Answer<Json> answer;
    answer.Give(WriteValue(membership));
    return answer;
});
