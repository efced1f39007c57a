/*
 * Plays the publisher's shop and membership on this machine. A purchase goes through a dialog to
 * Sell, which enters it in the books as sold and as unfinished. Finishing takes it off the second
 * list, retrying reports what is left there, and restoring goes by the first. Each Books object
 * reads the stored lists when it is made, so a change lasts only once Keep has written it.
 * Purchases and members are sealed with the one key from the settings.
 */
#include "game/platform/StandInStore.h"

#include "engine/base/Crypto.h"
#include "engine/base/Device.h"
#include "engine/base/Preferences.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/TextHelper.h"
#include "game/platform/KSPlugController.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"

#include <cmath>

struct StandInStoreSettings {
    RECORD(StandInStoreSettings, key)
    std::string key;
};

const std::string& StandInStore::Key() { return AssetSingleton<StandInStoreSettings>::Instance().key; }

std::string StandInStore::TokenFor(const std::string& payId, const std::string& transactionId,
                                   const std::string& productId, const std::string& key) {
    // The order of the ids and the bars between them belong to the seal: "A", "B" and "C" are
    // sealed as "A|B|C", and whoever checks the token has to join them in the same way.
    return Hex(HmacSha256(key, payId + "|" + transactionId + "|" + productId));
}

// Both ways to a member end here. The login passes the provider as the game sent it, MemberFor the
// one that ZelkManager::ProviderOf names, so the two must be spelled alike to mean the same
// member.
static std::string MemberOf(const std::string& provider, const std::string& user) {
    return SealToken(DumpJson({{"sub", provider + "|" + user}}), StandInStore::Key());
}
std::string StandInStore::MemberFor(LoginPlatform platform, const std::string& user) {
    return MemberOf(ZelkManager::ProviderOf(platform), user);
}

using Purchase = ZelkRestore::Value;

// What was paid for, and what of it isn't finished yet. Both outlive the game and the player's town, as a real store's
// books do, and new versions: their folder keeps its old name.
class Books : public Preferences {
public:
    Books() : Preferences(Device::DataFolder() / "TestStore") {
        // On the first start nothing is stored yet, and "[]" makes both lists empty.
        sold = FromText<std::vector<Purchase>>(GetString("sold", "[]"));
        unfinished = FromText<std::vector<Purchase>>(GetString("unfinished", "[]"));
    }
    void Keep() {
        SetString("sold", ToText(sold));
        SetString("unfinished", ToText(unfinished));
        Commit();
    }

    std::vector<Purchase> sold, unfinished;
};

static Purchase Sell(const std::string& productId, const std::string& payload) {
    Purchase paid{{RandomLetters(16), productId, RandomLetters(20), "", payload}};
    // The token is made from the ids drawn just above, so it can only be filled in now.
    paid.purchase_token = StandInStore::TokenFor(paid.pay_id, paid.transaction_id, productId);
    const TimeSpan since1970 = DateTime::UtcNow() - DateTime::Of(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
    // Milliseconds since 1970 as text: one second after the start of that year would be "1000".
    paid.purchased_time = std::to_string(since1970.ticks / (TimeSpan::second / 1000));
    // The books are read, changed and written without a wait in between, so no other routine can
    // change them meanwhile and have its change overwritten.
    Books books;
    books.sold.push_back(paid);
    books.unfinished.push_back(paid);
    books.Keep();
    return paid;
}

static std::string PriceOf(double dollars) { return fmt::format("${:.2f}", dollars); }

static double Dollars(const std::string& productId) {
    // The table is read at the first call and kept. An unknown product throws, which
    // StandIns::Serve turns into a failed answer, so one unknown id fails a whole list of prices.
    static const auto products = Table<Json>("ShopInfoExcel", "IapInfo");
    for (auto& product : products)
        if (product.at("productAOS") == Json(productId)) return product.at("priceAOS").get<double>();
    throw std::runtime_error("there is no product " + productId);
}

static const StandIn prices("Kestrune.getPriceLocalization", [](Json arguments, Answer<Json> answer) -> Routine {
    Json shown = Json::object(), millionths = Json::object();
    for (const std::string id : arguments["productIds"]) {
        shown[id] = PriceOf(Dollars(id));
        // Rounded, because a price such as 4.99 has no exact double, and cutting off the fraction
        // could give one millionth too few. It becomes "4990000", beside the readable "$4.99".
        millionths[id] = std::to_string(std::llround(Dollars(id) * 1e6));
    }
    answer.Give({{"value", {{"price_currency_code", "USD"}, {"price_old", shown}, {"price", millionths}}}});
    co_return;
});

// What the player says to it: a code of the store, or nothing if he pays.
static void FillDialog(UIPopupSystem& box, const std::string& productId, const std::shared_ptr<std::string>& code) {
    // Makes the action of a button. The code is written before the box closes, since the purchase
    // reads it as soon as the dialog is gone. The action shares ownership of the code.
    auto say = [&](const char* what) {
        return Callback<>(&box, [&box, code, what] {
            *code = what;
            box.Close();
        });
    };
    box.SetTitle(TextHelper::GetText("test_store"));
    box.SetInfo(TextHelper::GetFormatText("test_store_info", productId, PriceOf(Dollars(productId))));
    box.SetCloseButton(true, "test_store_cancel");
    box.SetOKButton(true, "test_store_pay").SetOnClickOkButton(say(""));
    UIButtonController::MakeCommon(ButtonSize::None, ButtonColor::Red, box.ButtonRoot(),
                                   TextHelper::GetText("test_store_fail"), say("20015"));
}

static const StandIn purchase("Kestrune.purchase", [](Json arguments, Answer<Json> answer) -> Routine {
    const std::string id = arguments["storeInAppId"];
    if (auto ui = UIManager::Instance(); ui && StandIns::IsSeen("Kestrune.purchase")) {
        // Closing the dialog without either button leaves this code, so the purchase fails as
        // cancelled. Paying empties it, and the red button sets "20015".
        auto code = std::make_shared<std::string>("20000"); // he has changed his mind
        Ref<UIPopupBase> dialog = ui->OpenPopup<UIPopupSystem>([&](auto& box) { FillDialog(box, id, code); });
        co_await WaitForPopupClose(dialog);
        if (!code->empty()) co_return answer.Fail(*code);
    }
    // Reached when he has paid, or at once if no dialog is to be seen.
    answer.Give({{"value", WriteValue(Sell(id, arguments["userPayload"]))}});
});

static Routine Finish(Json arguments, Answer<Json>) {
    Books books;
    // Only the unfinished list changes, so a finished purchase can still be restored. An id that
    // isn't in the list removes nothing, and the call succeeds all the same.
    std::erase_if(books.unfinished, [&](auto& paid) { return paid.pay_id == arguments["payId"].get<std::string>(); });
    books.Keep();
    co_return;
}
static const StandIn finish("Kestrune.finishPurchase", Finish);
static const StandIn finishWithToken("Kestrune.finishPurchaseWithToken", Finish);

static const StandIn retry("Kestrune.retryUnfinishedPurchase", [](Json, Answer<Json>) -> Routine {
    auto library = KSPlugController::Instance();
    // The start and the end are reported even if nothing is unfinished, and each purchase comes
    // between them.
    library->OnEvent("main|onRetryUnfinishedPurchaseStart|");
    // The temporary Books lives as long as the loop, because the range is bound to its member. It
    // holds the list as it was at the start, so a purchase finished meanwhile doesn't disturb the
    // loop.
    for (auto& paid : Books().unfinished)
        library->OnEvent("main|onRetryPurchase|" + ToText(ZelkPurchaseSucess{{}, paid}));
    library->OnEvent("main|onRetryUnfinishedPurchaseEnd|");
    co_return;
});

static const StandIn restore("Kestrune.restoreCompletedPurchases", [](Json, Answer<Json> answer) -> Routine {
    // Says only how many there are; the purchases themselves come as events from the next
    // function.
    answer.Give({{"value", {{"restore_count", Books().sold.size()}}}});
    co_return;
});
static const StandIn restoreAll("Kestrune.restoreAllTransaction", [](Json, Answer<Json>) -> Routine {
    for (auto& paid : Books().sold)
        KSPlugController::Instance()->OnEvent("main|onRestoreCompletedPurchases|" + ToText(ZelkRestore{{}, paid}));
    co_return;
});

// The same player is the same member, wherever he signs in.
static const StandIn login("Kestrune.LoginByProviderSNS", [](Json arguments, Answer<Json> answer) -> Routine {
    // Without a user of the provider the device's id stands for him, so the same device is the
    // same member again.
    auto& id = arguments["providerUserSrl"];
    const std::string user = id.is_null() ? Device::Id() : std::string(id);
    ZelkMembership membership;
    membership.value.member = {MemberOf(arguments["provider"], user), "127.0.0.1", Device::Country(), "1767225600000"};
    membership.value.access_token = RandomLetters(32);
    answer.Give(WriteValue(membership));
    co_return;
});
