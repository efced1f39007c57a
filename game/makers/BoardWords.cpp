/*
 * Lends the makers' console its words for the board: places, choices, cheats and queries. Each
 * takes its arguments from Words one after another, so the order of the reads is the order in
 * which they are typed. Whatever needs the grid gets it through Board, which throws a PlayError
 * when there is none, and the cheats report their own failures the same way.
 */
#include "engine/base/Device.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/DecoBlockComponents.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/board/InGameNotice.h"
#include "game/core/TextHelper.h"
#include "game/makers/Words.h"

static IInGameGrid& Board() {
    if (!BoardScene::grid) throw PlayError("there is no board here");
    return *BoardScene::grid;
}

static GridPoint Cell(Words& words) {
    Board(); // or says that there is none
    // Two reads in one declaration run from left to right, so x comes first. As arguments of a
    // call their order wouldn't be certain.
    int x = Next<int>(words), y = Next<int>(words);
    return {x, y};
}

static const Place cell("cell", [](Words& words) { return Board().GridPointToWorldPosition(Cell(words)); });

// One can also look for "rare" ones, or for a category such as "produce".
static const Choices blocks("block", [] {
    std::vector<Choice> choices;
    for (auto& block : BlockInfoManager::Instance().GetBlockInfos()) {
        std::string name = TextHelper::GetText("block_name_" + block.blockID);
        // Categories and rarity become part of the name, which is how a search for them finds the
        // block.
        for (BlockCategory category : block.category) name += fmt::format(" ({})", NameOf(category));
        if (block.grade == BlockGrade::Rare) name += " (rare)";
        choices.push_back({block.blockID, name, block.GetResourceID()});
    }
    return choices;
});

// To the clipboard: "copy OWL_01".
static const Cheat copy("copy", [](Words& words) { Device::SetClipboard(Next<std::string>(words)); });

// Where there is room: "make OWL_01".
static const Cheat make("make", [](Words& words) {
    const auto id = Next<std::string>(words);
    const auto free = Board().GetGridMap().FindEmptyGridPoints({0, 0}, 1);
    // Has to come before free[0] is used. After it there is room, so a failure below is put down
    // to the ID.
    if (free.empty()) throw PlayError("the board is full");
    if (!BlockFactory::CreateBlock(id, free[0], BlockAddCause::None)) throw PlayError("there is no block " + id);
});

// "clear" takes all blocks that lie free, "clear covers" what lies over the others.
static const Cheat clear("clear", [](Words& words) {
    const bool isCovers = Rest(words) == "covers";
    // Taken before the loop begins to destroy blocks.
    const auto entries = Board().GetGridMap().Blocks();
    for (auto& [cell, block] : entries) {
        Component* const covers[]{block->object->Get<SealDecoBlockComponent>(),
                                  block->object->Get<HindranceDecoBlockComponent>()};
        // Either cover is enough for a plain "clear" to spare the block. "clear covers" destroys
        // just the components, and the blocks under them stay.
        const bool isCovered = covers[0] || covers[1];
        if (!isCovers && !isCovered) block->object->Destroy();
        if (isCovers)
            for (Component* cover : covers)
                if (cover) cover->Destroy();
    }
});

// put OWL_01 3 4
static const Cheat put("put", [](Words& words) {
    // Read in a line of its own: within the call below, the cell's numbers might be read before
    // the ID.
    auto id = Next<std::string>(words);
    if (!BlockFactory::CreateBlock(id, Cell(words), BlockAddCause::None)) throw PlayError("it can't stand there");
});

// In gift paper: "gift FLOWER_05 2 4".
static const Cheat gift("gift", [](Words& words) {
    auto id = Next<std::string>(words);
    // The block is made with the Gift decoration, and the component fetched below relies on that.
    Block* block = BlockFactory::CreateBlock(id, Cell(words), BlockAddCause::None, {DecoType::Gift});
    if (!block) throw PlayError("it can't stand there");
    block->object->Get<GiftDecoBlockComponent>()->SetGiftDecoInfo({CountdownTimer(90), 4, true});
});

// notice 5 Gear The mill has something for you!
static const Cheat notice("notice", [](Words& words) {
    // The first word is a delay in seconds: 5 sets the notice for five seconds from now. Then come
    // the icon and, as the message, all that is left, so the message has to be last.
    InGameNoticeData notice{Instant(Instant::Now() + TimeSpan::FromSeconds(Next<double>(words)))};
    notice.iconKey = Next<std::string>(words);
    notice.message = Rest(words);
    // Captured by value, since the local is gone by the time the list is asked for.
    InGameNotice::underWay.AddForThisRun([notice] { return std::vector{notice}; });
});

// Each answers with text. An empty cell or no selection gives "none", and a block that isn't on
// the board has the count 0.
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
