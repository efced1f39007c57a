/*
 * Switches the marks of a block according to what the hooks in WantedBlocks answer for its ID and
 * its game. Refresh runs at the start, when questAndMaterialState is enabled or disabled, and
 * whenever WantedBlocks::changed is called.
 */
#include "game/blocks/components/WantedCheckBlockComponent.h"

#include "game/core/GameManager.h"

REGISTER(WantedCheckBlockComponent)

void WantedCheckBlockComponent::Initialize() {
    for (auto event : {&block->questAndMaterialState.enableEvent, &block->questAndMaterialState.disableEvent})
        event->Add(this, [this](Block&) {
            Refresh();
            if (block->GetGridPoint()) block->Grid()->GetGridMap().blocksChanged(block->ID());
        });
    WantedBlocks::changed.Add(this, &WantedCheckBlockComponent::Refresh);
    Refresh();
}

void WantedCheckBlockComponent::Refresh() {
    auto scene = GameManager::GetManager();
    const std::string game = scene ? scene->gameName : "Main";
    const bool counts = block->questAndMaterialState.IsAvailable();
    const bool isQuestTarget = counts && std::ranges::count(WantedBlocks::wishes(game), block->ID());
    block->UIRoot().BlockUIActive("BlockUI_QuestTarget", isQuestTarget);
    block->UIRoot().BlockUIActive("BlockUI_QuestTile", isQuestTarget);
    block->UIRoot().BlockUIActive("BlockUI_Material", counts && WantedBlocks::isMaterial(game, block->ID()));
    // Doesn't look at counts, so a block that is no use to quests now can still carry the mark of
    // an event.
    block->UIRoot().BlockUIActive("BlockUI_EventTarget", WantedBlocks::isEventTarget(game, block->ID()));
}
