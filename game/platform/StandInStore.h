#pragma once

#include "game/core/SystemUserSetting.h"

// The publisher on this machine, where nobody pays real money. It seals whom it knows and what it has sold, and the
// game's server checks that by the same key.
struct StandInStore {
    static const std::string& Key();
    static std::string TokenFor(const std::string& payId, const std::string& transactionId,
                                const std::string& productId, const std::string& key = Key());
    // What it says of a platform's user: a token about "GOOGLE|anna".
    static std::string MemberFor(LoginPlatform platform, const std::string& user);
};
