#include "game/events/hotel/WeekendEventManager.h"
#include "game/makers/Words.h"

static void PutThingFor(int room) {
    if (!WeekendEventManager::Instance().IsOn()) throw PlayError("the hotel is closed");
    DoCheats("make " + WeekendEventManager::Instance().GetCurrentRoundData().combItemList.at(room).requireBlock);
}

// Puts on the board what a guest of the bees' hotel misses. They are counted from 0.
static const Cheat guest("guest", [](Words& words) { PutThingFor(Next<int>(words)); });

// All up to this one get it, and sleep.
static const Cheat lullaby("lullaby", [](Words& words) {
    for (int room = 0, last = Next<int>(words); room <= last; ++room) {
        PutThingFor(room);
        WeekendEventManager::Instance().Deliver(room);
    }
});
