#include "game/blocks/components/WantedCheckBlockComponent.h"

#include "game/blocks/BlockUIRoot.h"

REGISTER(WantedCheckBlockComponent)

void WantedCheckBlockComponent::Initialize() {
    for (auto event : {&block->questAndMaterialState.enableEvent, &block->questAndMaterialState.disableEvent})
        event->Add(this, [this](Block&) { Refresh(); });
    WantedBlocks::changed.Add(this, &WantedCheckBlockComponent::Refresh);
    Refresh();
}

void WantedCheckBlockComponent::Refresh() {
    const bool counts = block->questAndMaterialState.IsAvailable();
    const bool isQuestTarget = counts && WantedBlocks::isQuestTarget(block->ID());
    block->UIRoot().BlockUIActive("BlockUI_QuestTarget", isQuestTarget);
    block->UIRoot().BlockUIActive("BlockUI_QuestTile", isQuestTarget);
    block->UIRoot().BlockUIActive("BlockUI_Material", counts && WantedBlocks::isMaterial(block->ID()));
    block->UIRoot().BlockUIActive("BlockUI_EventTarget", WantedBlocks::isEventTarget(block->ID()));
}
