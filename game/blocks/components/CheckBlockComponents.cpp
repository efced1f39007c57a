/*
 * Shows or hides a mark on a block that somebody wants, once at the start and again whenever the
 * event behind it fires.
 */
#include "game/blocks/components/CheckBlockComponents.h"

#include "game/blocks/BlockUIRoot.h"

REGISTER(MaterialCheckBlockComponent)
REGISTER(EventCheckBlockComponent)

void MaterialCheckBlockComponent::Initialize() {
    // Asked only here, so a block that is no material at this moment never listens for changes
    // later.
    if (!WantedBlocks::isMaterial(block->ID())) return;
    block->questAndMaterialState.enableEvent.Add(this, &MaterialCheckBlockComponent::Refresh);
    block->questAndMaterialState.disableEvent.Add(this, &MaterialCheckBlockComponent::Refresh);
    Refresh(*block);
}

void MaterialCheckBlockComponent::Refresh(Block&) {
    block->UIRoot().BlockUIActive("BlockUI_Material", block->questAndMaterialState.IsAvailable());
}

void EventCheckBlockComponent::Initialize() {
    WantedBlocks::eventTargetsChanged.Add(this, &EventCheckBlockComponent::Refresh);
    Refresh();
}

void EventCheckBlockComponent::Refresh() {
    block->UIRoot().BlockUIActive("BlockUI_EventTarget", WantedBlocks::isEventTarget(block->ID()));
}
