/*
 * Words with which a play puts things on the board and asks what stands there. What asks the grid
 * itself goes through Board, whose PlayError ends the command while no board is open; new blocks
 * come from BlockFactory instead.
 */
#include "game/blocks/BlockFactory.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/board/InGameNotice.h"
#include "tests/pilot/Words.h"

static IInGameGrid& Board() {
    if (!BoardScene::grid) throw PlayError("there is no board here");
    return *BoardScene::grid;
}

static GridPoint Cell(Words& words) {
    int x = Next<int>(words), y = Next<int>(words);
    return {x, y};
}

static const Place cell("cell", [](Words& words) { return Board().GridPointToWorldPosition(Cell(words)); });

// put OWL_01 3 4
static const Command put("put", [](Pilot&, Words& words) {
    // Read in a statement of its own, since the order in which a call's arguments are evaluated
    // isn't fixed and Cell takes from the same line.
    auto id = Next<std::string>(words);
    if (!BlockFactory::CreateBlock(id, Cell(words), BlockAddCause::None)) throw PlayError("it can't stand there");
});

// In gift paper: "gift FLOWER_05 2 4".
static const Command gift("gift", [](Pilot&, Words& words) {
    auto id = Next<std::string>(words);
    Block* block = BlockFactory::CreateBlock(id, Cell(words), BlockAddCause::None, {DecoType::Gift});
    if (!block) throw PlayError("it can't stand there");
    block->object->Get<GiftDecoBlockComponent>()->SetGiftDecoInfo({CountdownTimer(90), 4, true});
});

// notice 5 Gear The mill has something for you!
static const Command notice("notice", [](Pilot&, Words& words) {
    InGameNoticeData notice{Instant(Instant::Now() + TimeSpan::FromSeconds(Next<double>(words)))};
    notice.iconKey = Next<std::string>(words);
    // Takes what is left of the line, so the message comes last and may have blanks.
    notice.message = Rest(words);
    // Captured by value, as the function outlives this command and its local notice.
    InGameNotice::underWay.AddForThisRun([notice] { return std::vector{notice}; });
});

static const Query queries[]{
    {"block",
     [](Words& words) {
         Block* block = Board().GetGridMap().TryGetBlock(Cell(words));
         return block ? block->ID() : "none";
     }},
    {"count",
     [](Words& words) {
         auto blocks = Board().GetGridMap().GetBlocks(Next<std::string>(words));
         return std::to_string(blocks.size());
     }},
    {"selected", [](Words&) { return Board().SelectBlock() ? Board().SelectBlock()->ID() : "none"; }},
};
