#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"

// What isn't part of the program: the publisher's library, ads, statistics, other apps, the device's own services. Each
// function of each service is called by its name, and answers in a later frame:
//
//   auto film = co_await OutsideServices::call("Ads.show", {{"unit", unit}});
//
// Here `StandIns` serve them.
struct OutsideServices {
    inline static Hook<Answer<Json>(const std::string& function, const Json& arguments)> call;
};
