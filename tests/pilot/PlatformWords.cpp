#include "engine/base/Device.h"
#include "game/platform/StandIns.h"
#include "tests/pilot/Words.h"

// How a stand-in goes about its next calls: order Kestrune.purchase {"seen": true}
static const Command order("order", [](Pilot&, Words& words) {
    auto function = Next<std::string>(words);
    StandIns::Order(function) = FromText<StandInOrder>(Rest(words));
});

// "network off" until it is "on" again, or the game starts anew.
static const Command network("network",
                             [](Pilot&, Words& words) { Device::SetOffline(Next<std::string>(words) == "off"); });
