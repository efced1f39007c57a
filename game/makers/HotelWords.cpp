#include "game/blocks/BlockFactory.h"
#include "game/board/InGameGrid.h"
#include "game/events/hotel/WeekendEventManager.h"
#include "game/makers/Words.h"

static void PutThingFor(int room) {
    const auto cells = InGameGrid::Instance()->GetGridMap().GetEmptyGridPoints({3, 4}, 1);
    if (cells.empty()) throw PlayError("the board is full");
    auto& rooms = WeekendEventManager::Instance().GetCurrentRoundData().combItemList;
    if (rooms.empty()) throw PlayError("the hotel is closed");
    BlockFactory::CreateBlock(rooms.at(room).requireBlock, cells[0], BlockAddCause::None);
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
