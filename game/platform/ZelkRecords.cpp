/*
 * Names the fields by which the platform's answers are read, and turns its number texts into
 * times, error codes and prices. All of these go through Parse, and each caller has its own value
 * for a text that is no number.
 */
#include "game/platform/ZelkRecords.h"

#include <charconv>

MEMBERS(ZelkResponse, response_code)
MEMBERS(ZelkMembership::Member, member_id, reg_ip, reg_nation, crt_dt)
MEMBERS(ZelkMembership::Value, member, access_token)
MEMBERS(ZelkMembership, value)
MEMBERS(ZelkPurchaseSucess::Sucess, pay_id, store_product_id, transaction_id, purchase_token, user_payload)
MEMBERS(ZelkPurchaseSucess, value)
MEMBERS(ZelkPurchaseFail::Fail, result_code, result_msg)
MEMBERS(ZelkPurchaseFail, value)
MEMBERS(ZelkPriceLocalizationSucess::Sucess, price_currency_code, price_old, price)
MEMBERS(ZelkPriceLocalizationSucess, value)
MEMBERS(ZelkRetryUnfinishedPurchase::Item, pay_id, store_product_id, transaction_id, purchase_token, user_payload,
        google_purchase_token, is_token_finish)
MEMBERS(ZelkRetryUnfinishedPurchase, value)
MEMBERS(ZelkRestore::Value, purchased_time)
MEMBERS(ZelkRestore, value)

// All of the text, or nothing.
template <class Number>
static std::optional<Number> Parse(const std::string& text) {
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // "12x", an empty text and a number too large for the type all give nothing.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

DateTime ZelkTime(const std::string& text) {
    const DateTime start = DateTime::Of(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
    const int64_t milliseconds = Parse<int64_t>(text).value_or(0);
    constexpr int64_t longest = 8000ll * 365 * 24 * 3600 * 1000;
    // Checked before the multiplication below, which a huge number could overflow.
    if (milliseconds != std::clamp(milliseconds, -longest, longest)) return start;
    return (start + TimeSpan{milliseconds * (TimeSpan::second / 1000)}).ToLocal();
}

// "20000" gives 20000, while an empty text gives 999.
int ZelkPurchaseFail::err_code() const { return Parse<int>(value.result_code).value_or(999); }

std::string ZelkPriceLocalizationSucess::PriceOld(const std::string& productId) const {
    auto found = value.price_old.find(productId);
    // For a product without a price in dollars this is "USD0".
    return found == value.price_old.end() ? CurrencyCode() + "0" : found->second;
}

double ZelkPriceLocalizationSucess::Price(const std::string& productId) const {
    auto found = value.price.find(productId);
    if (found == value.price.end()) return 0;
    std::string digits = found->second;
    // Separators would stop Parse: "4,990,000" becomes 4990000 and then 4.99.
    std::erase_if(digits, [](char c) { return c == ',' || c == ' '; });
    return Parse<double>(digits).value_or(0) / 1'000'000;
}
