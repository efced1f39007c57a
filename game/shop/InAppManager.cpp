/*
 * Sells the shop's items through the platform and gets payments from paid to given. Whether fresh,
 * late, retried or restored, a payment runs through Redeem and Check, which asks the server, and
 * then Hand, which books it. The map unconfirmed holds new payments between paying and booking, so
 * that a second purchase picks up the first payment. Payments from towns that gave way are kept on
 * the phone and go to the shop again at a visit.
 */
#include "game/shop/InAppManager.h"

#include "engine/scene/UntilDone.h"
#include "game/core/AppEventName.h"
#include "game/core/IntroGameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/platform/ZelkManager.h"
#include "game/server/NetworkManager.h"
#include "game/shop/LastingPurchase.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"

REGISTER(InAppManager)

static ShopInfoManager& Shop() { return ShopInfoManager::Instance(); }
static ZelkManager& Platform() { return ZelkManager::Instance(); }

static constexpr const char* refused = "it isn't a true payment";

// Nobody waits for longer than this for a store or a server that has died. What they still say counts all the same. On
// a phone the game stands still while he pays, and hears of it shortly after he is back.
static constexpr TimeSpan patience{5 * TimeSpan::minute};
static constexpr double playingPatience = 60, returningPatience = 4, serverPatience = 20;

// Those who have just paid, and those who did so elsewhere.
template <class Record>
static InAppManager::Payment PaymentOf(const Record& paid) {
    const ZelkPurchaseSucess::Sucess& its = paid.value;
    auto& [payID, product, transaction, token, payload] = its;
    return {payID, product, transaction, token, payload};
}

// What it is for says the payment itself; those of older versions only the product.
static const ShopInfo* ItemOf(const InAppManager::Payment& payment) {
    // The payload holds the shop id that Purchase sent along, and it counts if its item has the
    // product that was paid for. An empty one turns into 0.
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
        .Read([](auto& answer) {
            const ApiResult& result = answer.result;
            // All else, such as a server that is away, says nothing about the payment.
            if (result.Is(ErrorType::NotValidData) || result.Is(ErrorType::UsedAlreadyData)) return false;
            // Thrown rather than returned: false would mean that the server has refused the
            // payment, and Check forgets those.
            if (!result.success) throw std::runtime_error(result.message);
            return true;
        });
});

// What was paid for on an account's towns that have made way for another one. Lasts from the next save on.
static std::string PaidHere(const std::string& account = SystemUserSetting::Instance().GetGameId()) {
    return "PaidHere_" + account;
}
static std::vector<UserPurchaseInfo> PaymentsHere() {
    return LocalPreferences::Instance().Read<std::vector<UserPurchaseInfo>>(PaidHere());
}
static void KeepPaymentsOf(const SaveDataManager::Texts& town) {
    const auto shop = town.find(UserShopData::saveKey);
    const auto user = shop == town.end() ? std::nullopt : TryFromText<UserShopData>(shop->second);
    if (!user) return;
    // Joined to the earlier list by transactionID, so that giving up the same town again adds
    // nothing twice.
    auto payments = PaymentsHere();
    for (auto& payment : user->purchaseList)
        if (!FindRow(payments, &UserPurchaseInfo::transactionID, payment.transactionID)) payments.push_back(payment);
    LocalPreferences::Instance().SetString(PaidHere(), ToText(payments));
}
static const bool listens = [] {
    NetworkManager::accountForgotten.Add([](auto& account) { LocalPreferences::Instance().Delete(PaidHere(account)); });
    NetworkManager::townGivenUp.Add(KeepPaymentsOf);
    return true;
}();

VISIT_STEP(RestoredItems) {
    // The step comes with a visit and so more than once: what has been fetched or booked already
    // must do no harm here.
    InAppManager::Instance()->InitializePurchasing();
    InAppManager::Instance()->GiveReplacedPurchases();
    InAppManager::Instance()->RetryUnfinishedPurchases();
    co_return;
}

static void TellMakers(const std::string& problem) { NetworkManager::Instance()->SendLogMessage("Error", problem); }

void InAppManager::InstanceCreated() {
    TimeManager::dayChanged.Add(this, [] { Shop().CheckPeriodShopRewards(); }); // for those who play through midnight
    Platform().Initialize();
    Platform().onRetryPurchase.Add(this, [this](auto& unfinished) {
        if (!unfinished.IsSuccess()) return TellMakers("RetryPurchase : pid = " + unfinished.value.store_product_id);
        RedeemLate(unfinished.value);
    });
}

void InAppManager::InitializePurchasing() {
    // Stays true after a success, so the prices are fetched once; after a failure FetchPrices
    // clears it.
    if (!std::exchange(isInitializing, true)) StartRoutine(FetchPrices());
}

Routine InAppManager::FetchPrices() {
    std::vector<std::string> products;
    for (auto& product : Shop().GetIABListAll()) products.push_back(product.ProductID());
    int tries = 0;
    // Up to three tries. An answer that comes too late for its own try is dropped, and the next
    // one asks anew.
    for (; tries < 3 && !prices; ++tries) {
        const auto answer = Platform().GetPriceLocalization(products);
        co_await UntilDone(answer, 8);
        if (answer) prices = *answer;
    }
    if (prices)
        for (auto& [product, price] : prices->value.price_old)
            Shop().SetLocalPrice(product, price, prices->Price(product));
    else
        TellMakers(fmt::format("GetPriceLocalization Failed : tryCount = {}", tries));
    // Set even without prices: buying needs the product, not its price text.
    isInitialized = true;
    isInitializing = prices.has_value(); // or the next visit asks again
}

Answer<bool> InAppManager::ExecutePurchase(const ShopInfo& item) {
    Answer<bool> bought;
    // One purchase at a time. Otherwise the caller hears false at once, without a message and
    // without onPurchaseResult.
    if (isInitialized && !isPurchasing && item.IapInfoData())
        StartRoutine(Execute(item, bought));
    else
        bought.Give(false);
    return bought;
}

static Routine Say(std::string text) {
    if (auto ui = UIManager::Instance()) co_await ui->ShowMessage(text);
}

Routine InAppManager::Execute(const ShopInfo& item, Answer<bool> bought) {
    // This text stays when the store or the server hasn't answered in time, for then it is open
    // whether he has paid.
    Outcome outcome{.problem = TextHelper::GetText("iap_fail_info")};
    isPurchasing = true;
    std::optional<ProgressCover> cover(std::in_place);
    co_await Contain("Buying " + std::to_string(item.shopID), Purchase(item, outcome));
    cover.reset();
    isPurchasing = false;
    if (!outcome.hasIt) co_await Say(outcome.problem);
    bought.Give(outcome.hasIt);
    onPurchaseResult(item.IapInfoData()->ProductID(), outcome.hasIt, outcome.code);
}

// 20000 if he has changed his mind; from 20015 on he may have paid.
static std::string TextOf(int code) {
    // So 20014 gives the plain text, 20015 adds the note, and an error that can't be read arrives
    // as 0 and is plain, too.
    if (code == 20000) return TextHelper::GetText("order_cancel");
    const std::string failed = TextHelper::GetText("iap_fail");
    return code < 20015 ? failed : failed + "<br><br>" + TextHelper::GetText("iap_fail_info");
}

Routine InAppManager::Purchase(const ShopInfo& item, Outcome& outcome) {
    if (!SystemUserSetting::IsNetworkReachable()) {
        outcome.problem = TextHelper::GetText("check_network");
        co_return;
    }
    const std::string shopID = std::to_string(item.shopID), product = item.IapInfoData()->ProductID();
    auto productOf = [](auto& payment) { return payment.second.store_product_id; };
    // He has paid for this product and the server hasn't confirmed it yet. That payment is taken
    // up again, instead of asking him for another.
    if (auto paid = std::ranges::find(unconfirmed, product, productOf); paid != unconfirmed.end()) {
        co_await Receive(paid->second, outcome);
        co_return;
    }
    AppEventLog::SendEventAction(AppEventName::INAPP_PURCHASE_START, shopID);
    const auto paid = Platform().Purchase(product, shopID);
    const TimeSpan start = Uptime::Now().time;
    // The end may be pulled in but not put off. Begun at 100, it is 160; if he is back after six
    // minutes with the game's clock at 101, it becomes 105 and stays there, as later checks would
    // give later times.
    auto isOver = [=, end = Time::realNow + playingPatience]() mutable {
        if (Uptime::Now().time - start > patience) end = std::min(end, Time::realNow + returningPatience);
        return paid.Done() || Time::realNow > end;
    };
    co_await Until(isOver);
    if (paid) {
        co_await Receive(PaymentOf(*paid), outcome);
    } else if (paid.Done()) {
        const auto fail = TryFromText<ZelkPurchaseFail>(paid.Error());
        outcome.code = fail ? fail->err_code() : 0;
        outcome.problem = TextOf(outcome.code);
        AppEventLog::SendEventAction(AppEventName::INAPP_PURCHASE_FAIL, "",
                                     {{"pid", product},
                                      {"tid", shopID},
                                      {"error_code", std::to_string(outcome.code)},
                                      {"result_msg", fail ? fail->value.result_msg : ""}});
        TellMakers(fmt::format("OnPurchaseFailed : pid = {}, code = {}", product, outcome.code));
    } else {
        // No answer yet. The outcome keeps its first text, and if he has paid after all, the
        // payment is redeemed when it comes.
        paid.Then(this, [this](auto& paid) {
            if (paid) RedeemLate(PaymentOf(*paid));
        });
    }
}

Routine InAppManager::Receive(Payment payment, Outcome& outcome) {
    const auto isNew = Redeem(payment);
    co_await UntilDone(isNew, serverPatience);
    // Having an answer is enough. It is false for a payment that was booked earlier, and he has
    // the item then, too.
    outcome.hasIt = bool(isNew);
    if (!isNew.Done()) AnnounceLate(payment, isNew);
}

static void Finish(const InAppManager::Payment& payment) {
    if (payment.is_token_finish)
        Platform().FinishPurchaseWithToken(payment.google_purchase_token, payment.pay_id);
    else
        Platform().FinishPurchase(payment.transaction_id, payment.pay_id);
}

// Starts Check and hands out its answer at once, so that callers may stop waiting while the check
// goes on. With paidAt it is a restored payment.
Answer<bool> InAppManager::Redeem(const Payment& payment, std::optional<DateTime> paidAt) {
    Answer<bool> isNew;
    StartRoutine(Check(payment, paidAt, isNew));
    return isNew;
}

Routine InAppManager::Check(Payment payment, std::optional<DateTime> paidAt, Answer<bool> isNew) {
    // Past this point ItemOf finds an item, which verify and Hand rely on without asking.
    if (!ItemOf(payment) || payment.transaction_id.empty()) {
        LogError("Nobody knows what payment {} for {} is for", payment.pay_id, payment.store_product_id);
        co_return isNew.Fail("unknown");
    }
    // Refers to the routine's own copy of the payment, which lasts through the waiting below.
    const std::string& id = payment.transaction_id;
    // New payments alone go in here: not restored ones, nor those that are booked and merely want
    // finishing.
    if (!paidAt && !Shop().GetUserPurchaseInfo(id)) unconfirmed[id] = payment;
    bool isTrue = false, isRefused = false;
    for (int tries = 0; tries < 3 && !isTrue; ++tries) {
        const auto answer = co_await verify(payment);
        isTrue = answer && *answer;
        // The last try decides. Refused twice and then no answer counts as unknown, and the
        // payment stays in unconfirmed.
        isRefused = answer && !*answer;
    }
    if (isRefused) unconfirmed.erase(id); // or nobody could buy it any more
    isTrue ? isNew.GiveFrom([&] { return Hand(payment, paidAt); }) : isNew.Fail(isRefused ? refused : "nobody can say");
}

bool InAppManager::Hand(const Payment& payment, std::optional<DateTime> paidAt) {
    unconfirmed.erase(payment.transaction_id);
    // A restored payment ends here: it is neither logged as a sale nor finished.
    if (paidAt) return Shop().RestoreShopItem(*ItemOf(payment), payment.transaction_id, *paidAt);
    const auto info = UserPurchaseInfo::Now(payment.store_product_id, payment.transaction_id);
    const bool isNew = Shop().PurchaseShopItem(*ItemOf(payment), info);
    if (isNew && prices)
        AppEventLog::SendEventPurchase(payment.store_product_id, prices->Price(payment.store_product_id),
                                       prices->CurrencyCode(), payment.transaction_id);
    // Asked for even if the payment was known already, so that one whose finishing was missed gets
    // it now. Finished before the save, it wouldn't come again if the goods were lost.
    SaveDataManager::Instance().ServerSave([payment](bool isSafe) {
        // The server's copy may have taken the place of this one. Then the payment comes again.
        if (isSafe && Shop().GetUserPurchaseInfo(payment.transaction_id)) Finish(payment);
    });
    return isNew;
}

void InAppManager::RedeemLate(const Payment& payment) {
    // In the title the progress may still be replaced. The town asks again.
    if (!GameManager::GetManager<IntroGameManager>()) AnnounceLate(payment, Redeem(payment));
}

void InAppManager::AnnounceLate(const Payment& payment, const Answer<bool>& isNew) {
    // False means that it was booked before, and he isn't told of it twice.
    isNew.Then(this, [this, payment](auto& isNew) {
        if (isNew && *isNew) Announce(*ItemOf(payment));
    });
}

void InAppManager::GiveReplacedPurchases() {
    // The list isn't emptied after use, so the shop gets the same payments at the next visit, too;
    // Announce follows where it returns true.
    for (auto& payment : PaymentsHere()) {
        auto item = Shop().GetShopInfoByProductId(payment.productID);
        const DateTime paidAt = DateTime::ParseUtc(payment.purchaseDate).value_or(DateTime()).ToLocal();
        if (item && (payment.isRestored ? Shop().RestoreShopItem(*item, payment.transactionID, paidAt)
                                        : Shop().PurchaseShopItem(*item, payment)))
            Announce(*item);
    }
}

void InAppManager::Announce(const ShopInfo& item) {
    // Put in the list first: ShowArrived may run later, and without a scene the item waits there
    // for the next run. Several entries in the queue do no harm, as the first empties the list.
    arrived.push_back(&item);
    onPurchaseResult(item.IapInfoData()->ProductID(), true, 0);
    if (auto scene = GameManager::GetManager())
        scene->Scheduler().Enqueue([this] { return ShowArrived(); }, "ShowArrived");
}

Routine InAppManager::ShowArrived() {
    while (!arrived.empty()) {
        const std::string name = arrived.front()->GetName();
        // Taken out before the wait, so that another run in the meantime doesn't show it again.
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
    std::optional<ProgressCover> cover(std::in_place);
    // Counted before the retry, so that whatever it brings belongs to the result: 2 payments
    // before and 5 after give 3.
    const int before = Shop().CountPayments();
    // What has never arrived comes whole. From another town there would be only what lasts of it.
    RetryUnfinishedPurchases();
    const auto count = Platform().RestoreCompletedPurchases();
    co_await UntilDone(count, serverPatience);
    // Gives the retried payments a moment to be booked, so they aren't taken for restored ones
    // below.
    auto haveArrived = [=, this, end = Time::realNow + returningPatience] {
        return unconfirmed.empty() || Time::realNow > end;
    };
    co_await Until(haveArrived);
    int left = count ? *count : 0;
    auto heard = std::make_shared<std::queue<std::optional<ZelkRestore>>>();
    if (left > 0) Platform().RestoreAllTransaction({this, [heard](auto& one) { heard->push(one); }});
    // A continue counts the payment as dealt with; a break leaves left above 0, and then the end
    // reports a failure. With three announced and silence after the first, left stays at 2.
    for (; left > 0; --left) {
        auto isOver = [=, end = Time::realNow + serverPatience] { return !heard->empty() || Time::realNow > end; };
        co_await Until(isOver);
        if (heard->empty()) break;
        const auto one = heard->front();
        heard->pop();
        if (!one) break;
        if (unconfirmed.contains(one->value.transaction_id)) continue;
        const DateTime paidAt = ZelkTime(one->value.purchased_time);
        const DateTime end = EndOfPurchase(Shop(), one->value.store_product_id, paidAt);
        if (end <= TimeManager::Instance().GetNow()) continue; // it is used up
        const auto isNew = Redeem(PaymentOf(*one), paidAt);
        co_await UntilDone(isNew, serverPatience);
        // A refused payment is passed over and the next one gets its turn; anything else that went
        // wrong ends the run.
        if (!isNew && isNew.Error() != refused) break;
        if (isNew && *isNew) Announce(*ItemOf(PaymentOf(*one)));
    }
    cover.reset();
    co_await ShowArrived(); // he waits for it
    if (count && left == 0 && unconfirmed.empty())
        restored.Give(Shop().CountPayments() - before);
    else
        restored.Fail("the platform couldn't restore all of it");
}
