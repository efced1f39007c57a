#pragma once

#include "game/server/Protocol.h"

// What a request is turned down with.
struct Refusal {
    ErrorType reason;
    std::string data = {}; // for those who have to know more
};
