#include "game/shop/InAppManager.h"

#include "engine/scene/UntilDone.h"
#include "game/core/IntroGameManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/platform/ZelkManager.h"
#include "game/server/NetworkManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"

REGISTER(InAppManager)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }
static ZelkManager& Platform() { return ZelkManager::Instance(); }

// Nobody waits for longer than this for a store that has died. What it still says counts all the same. On a phone the
// game stands still while he pays.
static constexpr TimeSpan patience{5 * TimeSpan::minute};
static constexpr double playingPatience = 60;

// Those who have just paid, and those who did so elsewhere.
template <class Record>
static InAppManager::Payment PaymentOf(const Record& paid) {
    auto& [payID, product, transaction, token, payload] = paid.value;
    return {payID, product, transaction, token, payload};
}

// What it is for says the payment itself; those of older versions only the product.
static const ShopInfo* ItemOf(const InAppManager::Payment& payment) {
    auto item = Shop().GetShopInfoByID(atoi(payment.user_payload.c_str()));
    auto product = item ? item->IapInfoData() : nullptr;
    return product && product->ProductID() == payment.store_product_id
               ? item
               : Shop().GetShopInfoByProductId(payment.store_product_id);
}

static const bool connected = InAppManager::verify.Set([](const InAppManager::Payment& payment) {
    auto& user = SystemUserSetting::Instance();
    return NetworkManager::Instance()
        ->ApiPayVerifyZelk({.user_id = user.GetGameId(),
                            .product_id = payment.store_product_id,
                            .item_id = std::to_string(ItemOf(payment)->shopID),
                            .receipt_id = payment.transaction_id,
                            .pay_id = payment.pay_id,
                            .app_id = Platform().GetAppId(),
                            .member_id = user.GetZelkMemberId(),
                            .token = payment.purchase_token})
        .Read([](auto& answer) { return answer.result.success; });
});

// What was paid for on this device, by account. It stays when another device's progress takes this one's place.
static std::string PaidHere() { return "PaidHere_" + SystemUserSetting::Instance().GetGameId(); }
static std::vector<UserPurchaseInfo> PaymentsHere() {
    return LocalPreferences::Instance().Read<std::vector<UserPurchaseInfo>>(PaidHere());
}
// Lasts from the next save on.
static void AddPaymentHere(const UserPurchaseInfo& payment) {
    auto payments = PaymentsHere();
    payments.push_back(payment);
    LocalPreferences::Instance().SetString(PaidHere(), ToText(payments));
}

VISIT_STEP(RestoredItems) {
    InAppManager::Instance()->InitializePurchasing();
    InAppManager::Instance()->GiveReplacedPurchases();
    InAppManager::Instance()->RetryUnfinishedPurchases();
    co_return;
}

static void TellMakers(const std::string& problem) { NetworkManager::Instance()->SendLogMessage("Error", problem); }

void InAppManager::InstanceCreated() {
    TimeManager::dayChanged.Add(this, [] { Shop().CheckPeriodShopRewards(); });
    Platform().Initialize();
    Platform().onRetryPurchase.Add(this, [this](auto& unfinished) {
        // In the title the progress may still be replaced. The town asks again.
        if (!unfinished.IsSuccess()) return TellMakers("RetryPurchase : pid = " + unfinished.value.store_product_id);
        if (GameManager::GetManager<IntroGameManager>()) return;
        StartRoutine(RedeemLate(unfinished.value));
    });
}

void InAppManager::InitializePurchasing() {
    if (!std::exchange(isInitializing, true)) StartRoutine(FetchPrices());
}

Routine InAppManager::FetchPrices() {
    std::vector<std::string> products;
    for (auto& product : Shop().GetIABListAll()) products.push_back(product.ProductID());
    int tries = 0;
    for (; tries < 3 && !prices; ++tries) {
        const auto answer = Platform().GetPriceLocalization(products);
        co_await UntilDone(answer, 8);
        if (answer) prices = *answer;
    }
    if (prices)
        for (auto& [product, price] : prices->value.price_old) Shop().SetLocalPrice(product, price);
    else
        TellMakers(fmt::format("GetPriceLocalization Failed : tryCount = {}", tries));
    isInitialized = true;
}

Answer<bool> InAppManager::ExecutePurchase(const ShopInfo& item) {
    Answer<bool> bought;
    if (isInitialized && !isPurchasing && item.IapInfoData())
        StartRoutine(Execute(item, bought));
    else
        bought.Give(false);
    return bought;
}

static void Cover(bool on) {
    if (auto ui = UIManager::Instance()) ui->SetProgressOn(on);
}

static Routine Say(std::string text) {
    if (auto ui = UIManager::Instance()) co_await ui->ShowMessage(text);
}

Routine InAppManager::Execute(const ShopInfo& item, Answer<bool> bought) {
    Result result{.problem = TextHelper::GetText("iap_fail_info")};
    isPurchasing = true;
    Cover(true);
    co_await Contain("Buying " + std::to_string(item.shopID), Purchase(item, result));
    Cover(false);
    isPurchasing = false;
    if (!result.hasIt) co_await Say(result.problem);
    bought.Give(result.hasIt);
    onPurchaseResult(item.IapInfoData()->ProductID(), result.hasIt, result.code);
}

// 20000 if he has changed his mind; from 20015 on he may have paid.
static std::string TextOf(int code) {
    if (code == 20000) return TextHelper::GetText("order_cancel");
    const std::string failed = TextHelper::GetText("iap_fail");
    return code < 20015 ? failed : failed + "<br><br>" + TextHelper::GetText("iap_fail_info");
}

Routine InAppManager::Purchase(const ShopInfo& item, Result& result) {
    if (!SystemUserSetting::IsNetworkReachable()) {
        result.problem = TextHelper::GetText("check_network");
        co_return;
    }
    const std::string shopID = std::to_string(item.shopID), product = item.IapInfoData()->ProductID();
    AppEventLog::SendEventAction(AppEventName::INAPP_PURCHASE_START, shopID);
    const auto paid = Platform().Purchase(product, shopID);
    const TimeSpan start = Uptime::Now().time;
    auto isOver = [=, end = Time::realNow + playingPatience] {
        return paid.Done() || Time::realNow > end || Uptime::Now().time - start > patience;
    };
    co_await Until(isOver);
    if (paid) {
        co_await Redeem(PaymentOf(*paid), result);
    } else if (paid.Done()) {
        const auto fail = TryFromText<ZelkPurchaseFail>(paid.Error());
        result.code = fail ? fail->err_code() : 0;
        result.problem = TextOf(result.code);
        AppEventLog::SendEventAction(AppEventName::INAPP_PURCHASE_FAIL, "",
                                     {{"pid", product},
                                      {"tid", shopID},
                                      {"error_code", std::to_string(result.code)},
                                      {"result_msg", fail ? fail->value.result_msg : ""}});
        TellMakers(fmt::format("OnPurchaseFailed : pid = {}, code = {}", product, result.code));
    } else {
        paid.Then(this, [this](auto& paid) {
            if (paid) StartRoutine(RedeemLate(PaymentOf(*paid)));
        });
    }
}

static void Finish(const InAppManager::Payment& payment) {
    if (payment.is_token_finish)
        Platform().FinishPurchaseWithToken(payment.google_purchase_token, payment.pay_id);
    else
        Platform().FinishPurchase(payment.transaction_id, payment.pay_id);
}

Routine InAppManager::Redeem(Payment payment, Result& result) {
    auto item = ItemOf(payment);
    if (!item || payment.transaction_id.empty()) {
        LogError("Nobody knows what payment {} for {} is for", payment.pay_id, payment.store_product_id);
        co_return;
    }
    bool isTrue = false;
    for (int tries = 0; tries < 3 && !isTrue; ++tries) {
        const auto answer = co_await verify(payment);
        isTrue = answer && *answer;
    }
    if (!isTrue) co_return;

    const auto info = UserPurchaseInfo::Now(payment.store_product_id, payment.transaction_id);
    AddPaymentHere(info);
    result.isNew = Shop().PurchaseShopItem(*item, info);
    result.hasIt = true;
    if (result.isNew && prices)
        AppEventLog::SendEventPurchase(payment.store_product_id, prices->Price(payment.store_product_id),
                                       prices->CurrencyCode(), payment.transaction_id);
    SaveDataManager::Instance().ServerSave([payment](bool isSafe) {
        // The server's copy may have taken the place of this one. Then the payment comes again.
        if (isSafe && !SaveDataManager::isServerAway() && Shop().GetUserPurchaseInfo(payment.transaction_id))
            Finish(payment);
    });
}

Routine InAppManager::RedeemLate(Payment payment) {
    Result result;
    co_await Redeem(payment, result);
    if (result.isNew) Announce(*ItemOf(payment));
}

void InAppManager::GiveReplacedPurchases() {
    for (auto& payment : PaymentsHere())
        if (auto item = Shop().GetShopInfoByProductId(payment.productID);
            item && Shop().PurchaseShopItem(*item, payment))
            Announce(*item);
}

void InAppManager::Announce(const ShopInfo& item) {
    arrived.push_back(&item);
    onPurchaseResult(item.IapInfoData()->ProductID(), true, 0);
    if (auto scene = GameManager::GetManager())
        scene->Scheduler().Enqueue([this] { return ShowArrived(); }, "ShowArrived");
}

Routine InAppManager::ShowArrived() {
    while (!arrived.empty()) {
        const std::string name = arrived.front()->GetName();
        arrived.erase(arrived.begin());
        co_await Say(name + "<br><br>" + TextHelper::GetText("restore_complete"));
    }
}

void InAppManager::RetryUnfinishedPurchases() { Platform().RetryUnfinishedPurchases(); }

Answer<int> InAppManager::RestorePurchases() {
    Answer<int> restored;
    StartRoutine(Restore(restored));
    return restored;
}

Routine InAppManager::Restore(Answer<int> restored) {
    Cover(true);
    const auto count = co_await Platform().RestoreCompletedPurchases();
    int left = count ? *count : 0, news = 0;
    auto heard = std::make_shared<std::queue<std::optional<ZelkRestore>>>();
    if (left > 0) Platform().RestoreAllTransaction({this, [heard](auto& one) { heard->push(one); }});
    for (; left > 0; --left) {
        const TimeSpan start = Uptime::Now().time;
        auto isOver = [=] { return !heard->empty() || Uptime::Now().time - start > patience; };
        co_await Until(isOver);
        if (heard->empty()) break;
        const auto one = heard->front();
        heard->pop();
        if (!one) break;
        Result result;
        co_await Redeem(PaymentOf(*one), result);
        if (!result.isNew) continue;
        ++news;
        Announce(*ItemOf(PaymentOf(*one)));
    }
    Cover(false);
    if (count && left == 0)
        restored.Give(news);
    else
        restored.Fail("the platform couldn't restore all of it");
}
