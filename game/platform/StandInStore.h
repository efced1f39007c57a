#pragma once

#include "game/core/SystemUserSetting.h"

// The store of this machine, where nobody pays real money. What it sells bears a token that only it and the game's
// server can make, by the key of `StandInStoreSettings`.
struct StandInStore {
    static std::string TokenFor(const std::string& payId, const std::string& transactionId,
                                const std::string& productId);
    // As what the publisher knows a platform's user.
    static std::string MemberFor(LoginPlatform platform, const std::string& user);
};
