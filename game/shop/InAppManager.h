#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"
#include "game/core/Singleton.h"
#include "game/platform/ZelkRecords.h"

struct ShopInfo;

// All that is paid with money. The platform takes it, the game's server checks that, the player gets what he paid for,
// and only when the server has that in its copy of the progress does the platform hear that all is done. Until then it
// offers the payment again with each start, so wherever the road is cut, everything arrives, and once.
class InAppManager : public AutoCreatedComponentSingleton<InAppManager> {
    COMPONENT(InAppManager, AutoCreatedComponentSingleton<InAppManager>)

public:
    // Fetches the store's prices. Nobody can buy before they are there, or have failed three times. Once they are there
    // it does nothing.
    void InitializePurchasing();
    bool IsInitialized() const { return isInitialized; }
    bool HasPrices() const { return prices.has_value(); }
    bool IsPurchasing() const { return isPurchasing; }

    // Whether the player has got it. If not, he has heard why.
    //
    //   if (*co_await InAppManager::Instance()->ExecutePurchase(item)) Fly(item);
    Answer<bool> ExecutePurchase(const ShopInfo& item);
    // For those who only look on: the product, whether it was bought, and the platform's code if it wasn't.
    inline static Event<const std::string&, bool, int> onPurchaseResult;

    // What was paid for and has never arrived comes now, and the player hears of it when the scene has time.
    void RetryUnfinishedPurchases();
    // So does what was part of a progress whose place another device's has taken.
    void GiveReplacedPurchases();
    // What he has bought in another town and still has, such as places in the bag, comes to this one, too, after what
    // has never arrived anywhere: how many things have come.
    Answer<int> RestorePurchases();

    using Payment = ZelkRetryUnfinishedPurchase::Item;
    // Whether the game's server knows it as a true one. Fails if nobody can say.
    inline static Hook<Answer<bool>(const Payment& payment)> verify;

private:
    struct Outcome {
        bool hasIt = false;
        int code = 0;
        std::string problem;
    };
    void InstanceCreated() override;
    Routine FetchPrices();
    Routine Execute(const ShopInfo& item, Answer<bool> bought);
    Routine Purchase(const ShopInfo& item, Outcome& outcome);
    Routine Receive(Payment payment, Outcome& outcome);
    // Hands over what a payment is for: whether he gets it only now. None if it isn't a true one, or nobody can say.
    // For one that is brought back there is a time at which it was made.
    Answer<bool> Redeem(const Payment& payment, std::optional<DateTime> paidAt = {});
    Routine Check(Payment payment, std::optional<DateTime> paidAt, Answer<bool> isNew);
    bool Hand(const Payment& payment, std::optional<DateTime> paidAt);
    void RedeemLate(const Payment& payment);
    void AnnounceLate(const Payment& payment, const Answer<bool>& isNew);
    void Announce(const ShopInfo& item);
    Routine Restore(Answer<int> restored);
    Routine ShowArrived();

    bool isInitializing = false, isInitialized = false, isPurchasing = false;
    std::optional<ZelkPriceLocalizationSucess> prices;
    std::map<std::string, Payment> unconfirmed; // by transaction: nobody pays for the same again meanwhile
    std::vector<const ShopInfo*> arrived;       // of which the player hasn't heard
};
