#include "game/board/InGameInventory.h"

#include "engine/scene/Camera.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/components/MoveBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/board/InventorySlotShop.h"
#include "game/board/UIPopupInventory.h"
#include "game/core/InGameManager.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SaveDataManager.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIManager.h"

MODULE_BY(InGameInventory, scene) { scene.RegisterObject(dynamic_cast<InGameInventory*>(BoardScene::inventory.Get())); }

static InGameGrid& Grid() { return dynamic_cast<InGameGrid&>(*BoardScene::grid); }

static bool Refuse(const std::string& textKey) {
    ShortMessage::Show(LocalizationManager::Instance().GetText(textKey), 36, 2).SetFullScreenMode(ShortMessage::Bottom);
    return false;
}

static std::string GameName() { return GameManager::GetManager<InGameManagerBase>()->gameName; }
std::string InGameInventory::SaveKey() const { return GameName() + "_InventorySaveData"; }
InventorySlotShop& InGameInventory::SlotShop() const { return InventorySlotShop::GetInstance(GameName()); }

void InGameInventory::Created() { BoardScene::inventory = this; }

void InGameInventory::Started() {
    SlotShop().changed.Add(this, &InGameInventory::Refresh);
    Refresh();
    object->SetActive(UIManager::CheckOnInventory() || !Blocks().empty());
}

int InGameInventory::TotalSlotCount() const {
    return baseSlotCount + SlotShop().GetCoinSlotCount() + SlotShop().GetAcceptedSlotCount();
}

// A block that went from what is saved to what isn't would be lost, and doubled the other way round.
bool InGameInventory::IsReady() const { return isLoaded && Grid().IsLoaded(); }

bool InGameInventory::AddAt(Vec2 position, Block& block) {
    const Rect area = object->LocalRect().Grown(30);
    return object->ActiveInTree() && area.Contains(object->WorldPlace().Inverse() * position) && Add(block);
}

bool InGameInventory::Add(Block& block) {
    if (!IsReady()) return false;
    if (!CanAdd()) return Refuse("guide_message_inventory_full");
    if (!block.useInventoryState.IsAvailable()) return Refuse("block_guide_inventory_fail_01");
    Park(block);
    Tween::Scale(*object, 1.2f, 0.1f).Then([object = object] { Tween::Scale(*object, 1, 0.25f).With(Ease::OutBack); });
    Report("INVENTORY_BLOCK_ADD", block);
    return true;
}

void InGameInventory::Park(Block& block) {
    // First, since the board tells others of its leaving, who may save.
    block.object->SetParent(blockRoot);
    block.object->position = {};
    block.DisconnectGrid();
    block.SetRenderActive(false);
    block.OnPause();
    Refresh();
}

bool InGameInventory::SendToBoard(Block& block) {
    if (!IsReady() || block.object->Parent() != blockRoot) return false;
    const auto cells = Grid().GetGridMap().FindEmptyGridPoints(Grid().CenterPoint(), 1);
    if (cells.empty()) return Refuse("guide_message_board_full");
    block.object->SetParent(nullptr);
    block.OnResume();
    block.SetRenderActive(true);
    block.ConnectGrid(Grid(), cells[0], false, BlockAddCause::Inventory);
    block.object->Get<MoveBlockComponent>()->Deliver(object->WorldCentre());
    block.InspectorSetBlock();
    Refresh();
    Report("INVENTORY_BLOCK_REMOVE", block);
    return true;
}

void InGameInventory::BeginDrag(Pointer& pointer) {
    const auto blocks = Blocks();
    if (pointer.finger != 0 || blocks.empty() || !SendToBoard(*blocks.back())) return;
    blocks.back()->object->SetWorldPosition(Camera::MainView().Inverse() * pointer.at);
    Grid().BeginDrag(*blocks.back());
}

void InGameInventory::Report(const std::string& event, const Block& block) const {
    Features::sendEventAction(event, block.ID(), {{"uid", block.UniqueID()}});
}

void InGameInventory::Refresh() {
    const size_t blocks = Blocks().size();
    count->SetActive(blocks > 0);
    countText->text = std::to_string(blocks);
    changed();
}

void InGameInventory::OpenPopupInventory() { UIManager::Instance()->OpenPopup<UIPopupInventory>(); }

void InGameInventory::Save() {
    if (!isLoaded) return;
    std::vector<BlockSaveData> saved;
    for (Block* block : Blocks())
        if (auto data = block->OnSave()) saved.push_back(std::move(*data));
    saved.insert(saved.end(), unplaced.begin(), unplaced.end());
    SaveDataManager::Instance().WriteRecord(SaveKey(), saved);
}

void InGameInventory::Load() {
    isLoaded = false;
    for (Block* block : Blocks()) block->object->DestroyNow();
    unplaced.clear();
    const std::string text = SaveDataManager::Instance().GetString(SaveKey()).value_or("");
    try {
        // Blocks that weren't to be saved are null.
        std::vector<std::optional<BlockSaveData>> saved;
        if (!text.empty()) saved = FromText<decltype(saved)>(text);
        for (auto& data : saved) {
            if (!data) continue;
            if (Block* block = BlockFactory::InstantiateBlock(*data))
                Park(*block);
            else
                unplaced.push_back(std::move(*data));
        }
        isLoaded = true;
    } catch (const std::exception& error) {
        SaveDataManager::Instance().KeepUnread(SaveKey(), error.what());
    }
    Refresh();
}
