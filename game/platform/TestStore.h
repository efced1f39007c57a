#pragma once

#include <string>

// The store of this machine, where nobody pays real money. What it sells bears a token that only it and the game's
// server can make, by the `testStoreKey` of their settings.
struct TestStore {
    static std::string TokenFor(const std::string& payId, const std::string& transactionId,
                                const std::string& productId);
};
