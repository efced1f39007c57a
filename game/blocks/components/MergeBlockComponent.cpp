/*
 * Replaces two blocks by the next one of their chain. OnInteractionCheck leaves the decision to
 * the grid's map. OnMerge takes both blocks off the map, creates the new one in the cell it got
 * back, plays the effects and hands out extras for high levels. The two old objects are destroyed
 * at the very end, because the steps before still read them.
 */
#include "game/blocks/components/MergeBlockComponent.h"

#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/platform/NativeManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"

REGISTER(MergeBlockComponent)

bool MergeBlockComponent::OnInteractionCheck(Block& below, Block& dragged) {
    return block->Grid() && block->Grid()->GetGridMap().CanMerge(below, dragged);
}

// The last thing of a chain is felt when it lands.
static Routine LetFeel() {
    co_await Seconds(0.12);
    NativeManager::HapticVibrate(HapticType::Success);
}

bool MergeBlockComponent::OnMerge(Block& other, bool isOwner) {
    // One side alone does the work, or the pair would be merged twice.
    if (!isOwner || !block->Grid()) return false;
    const auto& info = *block->GetBlockInfo().GetComponentInfo<MergeBlockInfo>();
    // Looked up before anything is removed, so a wrong entry in the table costs the player no
    // blocks.
    const BlockInfo* next = BlockResourceResolver::GetBlockInfo(info.nextBlockID);
    if (!next) {
        LogError("{} can't merge into {}, which doesn't exist", block->ID(), info.nextBlockID);
        return false;
    }
    auto& map = block->Grid()->GetGridMap();
    // Without a cell nothing has been created yet, and the merge is refused.
    auto cell = map.RemoveForMerge(*block, other);
    if (!cell) return false;

    Block& made = *BlockFactory::CreateBlock(next->blockID, *cell, BlockAddCause::Merge);
    if (auto presents = made.object->Get<CreateBlockDestroyComponent>()) presents->FillFrom(*block, other);
    block->OnMergeSuccess(made);
    map.mergeEvent(*cell);

    const int level = BlockInfoManager::Instance().GetMergeChain().GetLevel(next->blockID);
    Vec2 place = made.object->WorldPosition();
    // Level 2 plays the first sound, level 5 the fourth, and from level 11 on it stays the tenth.
    // The ten must follow one another in SoundId.
    SoundManager::PlayEffect(SoundId(int(SoundId::EFFECT_merge_01) + std::clamp(level - 2, 0, 9)));
    ShowEffect("fx_Merge", place, 0.9f + 0.05f * float(level));
    if (!info.effectName.empty()) ShowEffect(info.effectName, place);
    made.object->scale = {0.1f, 0.1f};
    made.Bounce();
    made.InspectorSetBlock();
    // Without merge info the chain ends here. The routine runs on the new block, as this one is
    // destroyed below.
    if (!next->GetComponentInfo<MergeBlockInfo>()) made.StartRoutine(LetFeel());

    if (level >= 6)
        for (GridPoint empty : map.GetEmptyGridPoints(*cell, 1))
            BlockFactory::CreateBlockWithDelivery(place, "EXP_01", empty, BlockAddCause::None);
    if (next->grade >= BlockGrade::Rare && level >= 3 && next->FindComponentInfo<CreateBlockInfo_Recharge>())
        AppEventLog::SendEventAction(AppEventName::MERGE_BLOCK, next->blockID);

    block->object->Destroy();
    other.object->Destroy();
    return true;
}
