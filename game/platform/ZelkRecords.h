#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/Json.h"

#include <map>

// How the publisher's platform writes times: in milliseconds since 1970. What is no such number is 1970.
DateTime ZelkTime(const std::string& text);

// What it answers, as far as the game reads it.
struct ZelkResponse {
    RECORD(ZelkResponse)
    int response_code = 0;

    bool IsSuccess() const { return response_code == 0; }
};

struct ZelkMembership : ZelkResponse {
    EXTENDED_RECORD(ZelkMembership, ZelkResponse)
    struct Member {
        RECORD(Member)
        std::string member_id, reg_ip, reg_nation;
        std::string crt_dt; // when he joined
    };
    struct Value {
        RECORD(Value)
        Member member;
        std::string access_token;
    };
    Value value;

    const std::string& MemberID() const { return value.member.member_id; }
    const std::string& IPAddr() const { return value.member.reg_ip; }
    const std::string& Nation() const { return value.member.reg_nation; }
};

struct ZelkPurchaseSucess : ZelkResponse {
    EXTENDED_RECORD(ZelkPurchaseSucess, ZelkResponse)
    struct Sucess {
        RECORD(Sucess)
        std::string pay_id, store_product_id, transaction_id, purchase_token, user_payload;
    };
    Sucess value;
};

struct ZelkPurchaseFail : ZelkResponse {
    EXTENDED_RECORD(ZelkPurchaseFail, ZelkResponse)
    struct Fail {
        RECORD(Fail)
        std::string result_code, result_msg;
    };
    Fail value;

    // 20000 if the player has changed his mind, 999 for a failure without a number.
    int err_code() const;
};

struct ZelkPriceLocalizationSucess : ZelkResponse {
    EXTENDED_RECORD(ZelkPriceLocalizationSucess, ZelkResponse)
    struct Sucess {
        RECORD(Sucess)
        std::string price_currency_code;
        std::map<std::string, std::string> price_old; // as the store shows them, by product
        std::map<std::string, std::string> price;     // in millionths
    };
    Sucess value;

    const std::string& CurrencyCode() const { return value.price_currency_code; }
    std::string PriceOld(const std::string& productId) const;
    double Price(const std::string& productId) const; // 0 if there is none
};

// Something that was paid for, but never handed over: the game was killed, or the server couldn't be reached.
struct ZelkRetryUnfinishedPurchase : ZelkResponse {
    EXTENDED_RECORD(ZelkRetryUnfinishedPurchase, ZelkResponse)
    struct Item {
        RECORD(Item)
        std::string pay_id, store_product_id, transaction_id, purchase_token, user_payload, google_purchase_token;
        bool is_token_finish = false; // it is finished by the google_purchase_token
    };
    Item value;
};

struct ZelkRestore : ZelkResponse {
    EXTENDED_RECORD(ZelkRestore, ZelkResponse)
    struct Value : ZelkPurchaseSucess::Sucess {
        EXTENDED_RECORD(Value, ZelkPurchaseSucess::Sucess)
        std::string purchased_time;
    };
    Value value;
};
