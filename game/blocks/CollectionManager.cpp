#include "game/blocks/CollectionManager.h"

#include "game/core/AppEventLog.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/GoodsManager.h"
#include "game/ui/TagRegistry.h"
#include "game/ui/UIGoodsDisplay.h"

MODULE(CollectionManager)

void CollectionManager::Load() {
    SaveDataManager::Instance().ReadRecord("Main_FirstBlocks", discovered);
    SaveDataManager::Instance().ReadRecord("Main_GetFirstRewardBlocks", rewarded);
}

void CollectionManager::Save() {
    SaveDataManager::Instance().WriteRecord("Main_FirstBlocks", discovered);
    SaveDataManager::Instance().WriteRecord("Main_GetFirstRewardBlocks", rewarded);
}

void CollectionManager::Initialization() {
    if (!BoardScene::grid) return;
    BoardScene::grid->GetGridMap().blockAddEvent.Add([this](Block& block, BlockAddCause) {
        if (!IsDiscovered(block.ID())) block.StartRoutine(LookAtBlock(&block));
    });
}

// What covers a block may come with its first frame.
Routine CollectionManager::LookAtBlock(Ref<Block> block) {
    co_await NextFrame();
    if (!block->decoState.IsAvailable()) discovered.insert(block->ID());
}

bool CollectionManager::TakeFirstReward(const std::string& blockID) {
    if (!IsDiscovered(blockID) || !rewarded.insert(blockID).second) return false;
    // The jewel flies there first.
    if (auto display = TagRegistry::Get<UIGoodsDisplay>("Jewel_Display")) display->SetDisplayPause(true);
    GoodsManager::Instance().AddGoods(UserGoodsKind::Jewel, 1);
    AppEventLog::SendEarnVirtualCurrency(UserGoodsKind::Jewel, 1, EarnPlacement::COLLECTION_FIRST_BLOCK,
                                         EarnSource::FREE);
    return true;
}
