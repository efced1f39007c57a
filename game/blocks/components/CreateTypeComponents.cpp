/*
 * Decides when the producer on the same object is told to make a block. The base finds that
 * producer and listens to its status; one kind then answers a double tap, while the other looks
 * for empty cells around it when its status, its place or the grid changes. That second kind waits
 * a frame before it creates and then checks the distance again.
 */
#include "game/blocks/components/CreateTypeComponents.h"

#include "game/blocks/components/CreateBlockComponent.h"
#include "game/core/Features.h"

REGISTER(CreateTypeComponent)
REGISTER(CreateTypeTabComponent)
REGISTER(CreateTypeAutoComponent)

void CreateTypeComponent::Initialize() {
    // Used without a check, so the object must already have its producer when this runs.
    creator = object->Get<CreateBlockComponent>();
    creator->createStatusChange.Add(this, &CreateTypeComponent::OnStatusChange);
}

int CreateTypeTabComponent::Energy() const {
    // The price is the distance from Tab_0: Tab_0 itself costs 0, a value two above it costs 2.
    // Reordering the enum changes prices.
    return int(block->GetBlockInfo().FindComponentInfo<CreateBlockInfo>()->createType) - int(CreateType::Tab_0);
}

void CreateTypeTabComponent::OnDoubleTab() {
    auto cell = block->GetGridPoint();
    if (!cell || !creator->CanCreateBlock()) return;
    Features::lightImpact();
    auto empty = block->Grid()->GetGridMap().GetEmptyGridPoints(*cell, 1);
    if (empty.empty()) return ShowMessage("guide_message_board_full");
    creator->CreateBlock(empty[0], Energy());
}

void CreateTypeTabComponent::OnStatusChange(bool canCreate) {
    block->UIRoot().BlockUIActive(Energy() > 0 ? "BlockUI_Create_UseEnergy" : "BlockUI_Create_NotUseEnergy", canCreate);
}

void CreateTypeAutoComponent::Initialize() {
    // The base goes first, because the routines started by OnConnect need creator.
    CreateTypeComponent::Initialize();
    if (block->Grid()) OnConnect(*block->Grid());
}

void CreateTypeAutoComponent::OnConnect(IInGameGrid& grid) {
    grid.GetGridMap().vacatedEvent.Add(this, &CreateTypeAutoComponent::OnVacated);
    AllEmptyGridToCreateBlock();
}

void CreateTypeAutoComponent::OnDisconnect() { block->Grid()->GetGridMap().vacatedEvent.Remove(this); }

void CreateTypeAutoComponent::OnStatusChange(bool canCreate) {
    block->UIRoot().BlockUIActive("BlockUI_Create_Auto", canCreate);
    if (canCreate) AllEmptyGridToCreateBlock();
}

void CreateTypeAutoComponent::AllEmptyGridToCreateBlock() {
    // The range may be generous: CreateNextFrame drops whatever IsBeside refuses.
    if (auto cell = block->GetGridPoint())
        for (GridPoint empty : block->Grid()->GetGridMap().GetEmptyGridPointsInRange(*cell, 2))
            StartRoutine(CreateNextFrame(empty));
}

bool CreateTypeAutoComponent::IsBeside(GridPoint cell) const {
    // Diagonals count: from (3,3), cell (4,4) passes and (5,3) doesn't.
    auto own = block->GetGridPoint();
    return own && std::abs(own->x - cell.x) <= 1 && std::abs(own->y - cell.y) <= 1;
}

void CreateTypeAutoComponent::OnVacated(GridPoint cell) {
    if (IsBeside(cell)) StartRoutine(CreateNextFrame(cell));
}

Routine CreateTypeAutoComponent::CreateNextFrame(GridPoint cell) {
    co_await NextFrame();
    if (IsBeside(cell)) creator->CreateBlock(cell); // it may have moved on meanwhile
}
