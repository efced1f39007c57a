/*
 * Brings what features report into one form and raises it as sent, for listeners to pass on.
 * Earning, spending and purchases go through SendEventAction, which turns the event into its name.
 */
#include "game/core/AppEventLog.h"

#include "game/core/AppEventName.h"

void AppEventLog::SendEventAction(AppEventName event, const std::string& action, const Parameters& parameters) {
    sent(NameOf(event), action, parameters);
}

void AppEventLog::SendEarnVirtualCurrency(UserGoodsKind kind, int amount, EarnPlacement placement, EarnSource source) {
    SendEventAction(AppEventName::EARN_GOODS, NameOf(placement),
                    {{"goods", NameOf(kind)}, {"source", NameOf(source)}, {"val", amount}});
}

void AppEventLog::SendSpendVirtualCurrency(UserGoodsKind kind, int amount, SpendItem item) {
    SendEventAction(AppEventName::SPEND_GOODS, NameOf(item), {{"goods", NameOf(kind)}, {"val", amount}});
}

void AppEventLog::SendEventPurchase(const std::string& productId, double price, const std::string& currency,
                                    const std::string& action) {
    // The price goes out as text, 4.99 as "4.99", unlike the amounts under "val", which stay
    // numbers.
    SendEventAction(AppEventName::INAPP_PURCHASE, action,
                    {{"product", productId}, {"revenue", fmt::format("{}", price)}, {"currency", currency}});
}
