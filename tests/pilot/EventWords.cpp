/*
 * Puts the blocks that an event, or the current giver of missions, asks for on free cells of the
 * board.
 */
#include "game/blocks/BlockFactory.h"
#include "game/board/InGameGrid.h"
#include "game/events/LiveEvent.h"
#include "game/town/quests/MissionGiver.h"
#include "tests/pilot/Words.h"

// What somebody asks for lies on the board: "wanted TrainingEventManager", "wanted wishes".
static const Command wanted("wanted", [](Pilot&, Words& words) {
    const auto who = Next<std::string>(words);
    auto event = LiveEvent::Find(who);
    if (!event && who != "wishes") throw PlayError("there is no such event here");
    for (auto& blockID : event ? event->WantedBlocks() : MissionGiver::Current().GetWantedBlocks()) {
        // Looked up anew for each block, as the one before has taken a cell. Blocks already put
        // stay when the board turns out full.
        const auto free = InGameGrid::Instance()->GetGridMap().FindEmptyGridPoints({0, 0}, 1);
        if (free.empty()) throw PlayError("the board is full");
        BlockFactory::CreateBlock(blockID, free.front(), BlockAddCause::None);
    }
});
