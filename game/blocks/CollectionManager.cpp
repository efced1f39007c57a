/*
 * Notes which kinds of blocks have been seen uncovered on the board, and pays a jewel once for
 * each. A block of an unknown kind is looked at one frame after it is added, and again whenever
 * its `decoState` ends.
 */
#include "game/blocks/CollectionManager.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/Singleton.h"

MODULE(CollectionManager)

void CollectionManager::Initialization() {
    if (!BoardScene::grid) return;
    BoardScene::grid->GetGridMap().blockAddEvent.Add([this](Block& block, BlockAddCause) {
        if (IsDiscovered(block.ID())) return;
        block.StartRoutine(LookAtBlock(&block));
        block.decoState.disableEvent.Add([this](Block& free) { free.StartRoutine(LookAtBlock(&free)); });
    });
}

// What covers a block may come with its first frame.
Routine CollectionManager::LookAtBlock(Ref<Block> block) {
    co_await NextFrame();
    // Two new blocks of a kind may both get here; only the insertion that succeeds raises
    // `changed`.
    if (!block->decoState.IsAvailable() && discovered->insert(block->ID()).second) changed();
}

Earned CollectionManager::TakeFirstReward(const std::string& blockID) {
    // Checks and marks in one step: a second call for the same block gives false.
    auto note = [&] { return IsDiscovered(blockID) && rewarded->insert(blockID).second; };
    const Earned won = Earn({.goods = {{UserGoodsKind::Jewel, 1}}}, EarnPlacement::COLLECTION_FIRST_BLOCK, note);
    if (won) changed();
    return won;
}
