#include "game/blocks/CollectionManager.h"

#include "game/core/AppEventLog.h"
#include "game/core/GameManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"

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
    if (!block->decoState.IsAvailable() && discovered->insert(block->ID()).second) changed();
}

bool CollectionManager::TakeFirstReward(const std::string& blockID) {
    if (!IsDiscovered(blockID) || !rewarded->insert(blockID).second) return false;
    changed();
    // The jewel flies there first.
    UIGoodsDisplay::SetDisplayPause(UserGoodsKind::Jewel, true);
    GoodsManager::Instance().AddGoods(UserGoodsKind::Jewel, 1);
    AppEventLog::SendEarnVirtualCurrency(UserGoodsKind::Jewel, 1, EarnPlacement::COLLECTION_FIRST_BLOCK,
                                         EarnSource::FREE);
    return true;
}
