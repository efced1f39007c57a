/*
 * Finds what a hint on the board should point at for the sake of the current quest. One module
 * takes the quest window while it waits for a tap, the other a block that can make what a mission
 * still lacks.
 */
#include "game/town/InGameHintQuestModule.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/economy/EnergyManager.h"
#include "game/town/InGameQuestWindow.h"
#include "game/town/QuestManager.h"

REGISTER(InGameHintQuestModule)
REGISTER(InGameHintMakerModule)

bool InGameHintQuestModule::CanPlay() {
    auto window = GameManager::GetManager()->GetObject<InGameQuestWindow>();
    // Without a window, or while it waits for no tap, target is null and the hint doesn't play.
    target = window ? window->WaitsForTap() : nullptr;
    return target;
}

static bool Makes(const Block& maker, const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    const auto chain = blocks.GetMergeChain().GetGroupBlockIDs(blockID);
    auto& products = blocks.GetCreateIndex().GetCreatableBlockIDs(maker.ID());
    // The product needn't be the wanted block itself: one from the same merge chain will do.
    return std::ranges::any_of(chain, [&](auto& id) { return products.contains(id); });
}

Block* InGameHintMakerModule::Find() const {
    auto& quests = QuestManager::Instance();
    auto& grid = *InGameGrid::Instance();
    auto quest = quests.GetCurrentQuest();
    const bool hasRoom = !grid.GetGridMap().FindEmptyGridPoints({0, 0}, 1).empty();
    if (!quest || !hasRoom || !EnergyManager::HasEnergy()) return nullptr;
    for (auto& mission : quest->missionInfos) {
        if (quests.IsMissionCleared(mission.missionID)) continue;
        const auto [hasFirst, hasSecond] = quests.HasBlocks(mission);
        if (hasFirst && hasSecond) continue;
        // If both blocks are missing, the first is looked for; the second has its turn once the
        // first is there.
        auto& lacking = hasFirst ? mission.conditionSecondBlockID : mission.conditionFirstBlockID;
        // If no maker in view fits this mission, the search goes on with the next one.
        for (Block* block : grid.BlocksInView())
            if (auto maker = block->object->Get<CreateBlockComponent>();
                maker && (maker->CanCreateBlock() || block->conditionLockState.IsAvailable()) && Makes(*block, lacking))
                return block;
    }
    return nullptr;
}
