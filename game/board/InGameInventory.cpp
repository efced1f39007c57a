/*
 * Keeps blocks off the board by hanging them below `blockRoot`, whose child order is their order
 * in the bag. A block comes in through Add, which checks the conditions and leaves the move to
 * Park, and goes out through TakeOut or by merging straight into a block on the board. Coming and
 * going fire `changed`, which the slots and the button listen to. Save and Load turn the children
 * into records and back, and carry along the records that no block could be made from.
 */
#include "game/board/InGameInventory.h"

#include "game/blocks/BlockFactory.h"
#include "game/blocks/components/MoveBlockComponent.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventorySlots.h"
#include "game/board/InventorySlotShop.h"
#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/platform/SoundManager.h"
#include "game/ui/ShortMessage.h"

REGISTER(InGameInventory, blockRoot)

MODULE_BY(InGameInventory, scene) { scene.RegisterObject(InGameInventory::Instance()); }

static InGameGrid& Grid() { return *InGameGrid::Instance(); }

static bool Refuse(const std::string& textKey) {
    ShortMessage::Refuse(textKey);
    return false;
}

static void Report(AppEventName event, const Block& block) {
    AppEventLog::SendEventAction(event, block.ID(), {{"uid", block.UniqueID()}});
}

static std::string SaveKey() { return InGameInventory::SaveKeyOf(GameManager::GetManager()->gameName); }

InventorySlotShop& InGameInventory::SlotShop() const {
    return InventorySlotShop::GetInstance(GameManager::GetManager()->gameName);
}

void InGameInventory::Started() {
    // Passes the shop's event on, so that listeners of the bag hear of new slots as well as of
    // blocks.
    SlotShop().changed.Add(this, [this] { changed(); });
}

int InGameInventory::TotalSlotCount() const { return baseSlotCount + SlotShop().GetSlotCount(); }

// The slots come before the button: over them the place decides the index. The button also takes
// drops up to 20 units outside its rectangle, and there the block goes last.
bool InGameInventory::AddAt(Vec2 position, Block& block) {
    if (!object->ActiveInTree()) return false;
    if (auto index = object->Get<InGameInventorySlots>()->IndexAt(position)) return Add(block, *index);
    return button && button->LocalRect().Grown(20).Contains(button->WorldPlace().Inverse() * position) &&
           Add(block, int(Blocks().size()));
}

Block* InGameInventory::Suggest() const {
    auto blocks = Grid().BlocksInView();
    std::erase_if(blocks, [](Block* block) {
        return !block->moveState.IsAvailable() || !block->useInventoryState.IsAvailable() ||
               !block->saleState.IsAvailable() || block->createBlockState.IsAvailable() ||
               block->GetBlockInfo().grade > BlockGrade::Normal;
    });
    // Wishes don't count what is in the bag.
    const auto wishes = WantedBlocks::wishes(GameManager::GetManager()->gameName);
    // Pairs compare their first part first, and false is less than true: an unwished block at
    // distance 900 wins over a wished one at 100. A wished one is the result only if nothing else
    // is left, and null if the list is empty.
    const auto best = std::ranges::min_element(blocks, {}, [&](Block* block) {
        const Vec2 way = block->object->WorldPosition() - button->WorldPosition();
        return std::pair(std::ranges::count(wishes, block->ID()) > 0, way.Length());
    });
    return best == blocks.end() ? nullptr : *best;
}

// A block that is here already is only put in another position. That comes before the checks, so
// it works in a full bag too, and it doesn't fire `changed`, as the number of blocks stays the
// same.
bool InGameInventory::Add(Block& block, int index) {
    if (Has(block)) {
        block.object->SetSiblingIndex(index);
        return true;
    }
    if (!Grid().IsLoaded()) return false; // a board that isn't saved would give its blocks twice
    if (!CanAdd()) return Refuse("guide_message_inventory_full");
    if (!block.useInventoryState.IsAvailable()) return Refuse("block_guide_inventory_fail_01");
    Park(block, index);
    SoundManager::PlayEffect(SoundId::EFFECT_LeatherBag);
    Report(AppEventName::INVENTORY_BLOCK_ADD, block);
    return true;
}

// Makes no checks of its own. Load relies on that to bring back every block it can make, even if
// there are more of them than slots.
void InGameInventory::Park(Block& block, int index) {
    // First, since the board tells others of its leaving, who may save.
    block.object->SetParent(blockRoot, SceneObject::Keep::World);
    block.object->SetSiblingIndex(index);
    block.DisconnectGrid();
    block.object->scale = {1, 1};
    block.UIRoot().SetForcedActive(false);
    block.OnPause();
    changed();
}

// Undoes what Park did: clocks and the block's UI come back before it joins the grid. Both callers
// pass a cell that FindEmptyGridPoints has just given them.
void InGameInventory::TakeOut(Block& block, GridPoint cell) {
    block.object->SetParent(nullptr, SceneObject::Keep::World);
    block.OnResume();
    block.UIRoot().SetForcedActive(true);
    block.ConnectGrid(Grid(), cell, false, BlockAddCause::Inventory);
    changed();
    Report(AppEventName::INVENTORY_BLOCK_REMOVE, block);
}

bool InGameInventory::SendToBoard(Block& block) {
    if (!Grid().IsLoaded() || !Has(block)) return false;
    const auto cells = Grid().GetGridMap().FindEmptyGridPoints(Grid().CenterPoint(), 1);
    if (cells.empty()) return Refuse("guide_message_board_full");
    // Read while the block is still in the bag, so that the delivery gets that place as its start.
    const Vec2 from = block.object->WorldPosition();
    TakeOut(block, cells[0]);
    block.object->Get<MoveBlockComponent>()->Deliver(from);
    return true;
}

void InGameInventory::PutOnBoard(Block& block, GridPoint cell) {
    const Vec2 place = block.object->WorldPosition();
    // If it was let go over the slots or the button, AddAt handles it. As the block still hangs in
    // the bag then, that comes down to a new position in the row.
    if (!Grid().IsLoaded() || !Has(block) || AddAt(place, block)) return;
    auto& map = Grid().GetGridMap();
    if (map.IsOutside(cell) || !Grid().IsInsideGridPoint(cell)) return;
    Block* other = map.TryGetBlock(cell);
    const auto homes = map.FindEmptyGridPoints(cell, 1);
    // Taking it out needs an empty cell, and a target that is free, can move or interacts with the
    // block. On a full board `homes` is empty, so that only the merge below is left.
    if (!homes.empty() && (!other || other->moveState.IsAvailable() || other->OnInteractionCheck(*other, block) ||
                           block.OnInteractionCheck(*other, block))) {
        TakeOut(block, homes[0]);
        // It belongs to homes[0] now, but is shown where it was let go.
        block.object->SetWorldPosition(place);
        block.InspectorSetBlock();
        if (!other) SoundManager::PlayEffect(SoundId::EFFECT_block_drop);
    } else if (other && map.CanMerge(*other, block)) { // needs no room
        // Out of the bag before it merges, so that Blocks() no longer counts it when `changed`
        // fires.
        block.object->SetParent(nullptr, SceneObject::Keep::World);
        other->OnMerge(block, true);
        changed();
        Report(AppEventName::INVENTORY_BLOCK_REMOVE, block);
    } else {
        Refuse("guide_message_block_move_cancle");
    }
}

void InGameInventory::Save() {
    std::vector<BlockSaveData> saved;
    for (Block* block : Blocks())
        if (auto data = block->OnSave()) saved.push_back(std::move(*data));
    // Written back as they were read, or one save would lose them. They end up behind the blocks,
    // wherever they stood before.
    saved.insert(saved.end(), unplaced.begin(), unplaced.end());
    SaveDataManager::Instance().WriteRecord(SaveKey(), saved);
}

void InGameInventory::Load() {
    // At once, since the count of blocks serves as the next index below, and old ones that were
    // still there would shift it.
    for (Block* block : Blocks()) block->object->DestroyNow();
    unplaced.clear();
    std::vector<std::optional<BlockSaveData>> saved; // blocks that weren't to be saved are null
    SaveDataManager::Instance().ReadRecord(SaveKey(), saved);
    for (auto& data : saved) {
        if (!data) continue;
        // Parking at the present count keeps the saved order: the third block finds two there and
        // gets index 2.
        if (Block* block = BlockFactory::InstantiateBlock(*data))
            Park(*block, int(Blocks().size()));
        else
            unplaced.push_back(std::move(*data));
    }
    // A bag with something in it shows even before the quest is cleared, or its blocks would be
    // out of reach.
    object->SetActive(Features::isQuestCleared("Q_001_05") || !Blocks().empty());
    changed();
}
