#include "game/blocks/BlockFactory.h"
#include "game/board/InGameGrid.h"
#include "game/events/LiveEvent.h"
#include "tests/pilot/Words.h"

// What the event asks for lies on the board: "wanted TrainingEventManager".
static const Command wanted("wanted", [](Pilot&, Words& words) {
    auto event = LiveEvent::Find(Next<std::string>(words));
    if (!event) throw PlayError("there is no such event here");
    for (auto& blockID : event->WantedBlocks()) {
        const auto free = InGameGrid::Instance()->GetGridMap().FindEmptyGridPoints({0, 0}, 1);
        if (free.empty()) throw PlayError("the board is full");
        BlockFactory::CreateBlock(blockID, free.front(), BlockAddCause::None);
    }
});
