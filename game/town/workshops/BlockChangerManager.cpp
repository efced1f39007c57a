/*
 * Runs the workshops, which turn blocks into other blocks over time. Each has a queue in the save
 * data: StartChange puts a block at its end, ReceiveBlock takes a finished one out, and ReduceTime
 * shortens the wait. A timer holds the whole time until its block is done, including the wait for
 * those before it. Finished blocks stand at the front, so the first unfinished one is the one
 * being made.
 */
#include "game/town/workshops/BlockChangerManager.h"

#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/Pay.h"

MODULE(BlockChangerManager)

static const bool connected = WantedBlocks::isMaterial.Add([](auto& game, auto& id) {
    return game == "Main" && BlockChangerManager::Instance().IsMaterialBlock(id);
}) && LocalNotificationManager::blockChanges.Set([] { return BlockChangerManager::Instance().GetProducingInfos(); });

void BlockChangerManager::Init() {
    infos = Table<BlockChangerInfo>("BlockChangerExcel", "BlockChangerInfo");
    recipes = Table<BlockChangerRecipeInfo>("BlockChangerExcel", "BlockChangerRecipeInfo");
}

void BlockChangerManager::Loaded() {
    for (auto& [id, data] : *slotData) {
        double whole = 0;
        // No block may wait longer than it and those before it take together: change times of 60
        // and 120 give limits of 60 and 180 seconds.
        for (auto& info : data.infos) info.timer.LimitTo(whole += info.changeTime);
    }
}

std::string BlockChangerRecipeInfo::GetMissingBlockID() const {
    // A recipe that takes the same block twice needs two of it; one would pass if each material
    // were checked alone. Empty ids are skipped, and the first lacking one is returned.
    const int wanted = materialBlockID1 == materialBlockID2 ? 2 : 1;
    for (auto& id : {materialBlockID1, materialBlockID2})
        if (!id.empty() && BlockCountHelper::CountUsableBlocks(id) < wanted) return id;
    return "";
}

std::vector<const BlockChangerRecipeInfo*> BlockChangerManager::GetRecipeInfos(const BlockChangerInfo& changer) const {
    std::vector<const BlockChangerRecipeInfo*> its;
    for (auto& recipe : recipes)
        if (recipe.blockChangerID == changer.blockChangerID) its.push_back(&recipe);
    return its;
}

std::vector<const BlockChangerInfo*> BlockChangerManager::GetOpenChangers() const {
    std::vector<const BlockChangerInfo*> open;
    for (auto& changer : infos)
        if (changer.IsOpen()) open.push_back(&changer);
    return open;
}

int BlockChangerManager::GetSlotCount(const BlockChangerInfo& changer) {
    // The first slot comes free, and there are never more than prices: with four prices, 2
    // additional slots make 3, and 9 make 4.
    return std::clamp(1 + Data(changer).additionalSlotCount, 1, int(changer.priceList.size()));
}

bool BlockChangerManager::IsFull(const BlockChangerInfo& changer) {
    // Finished blocks keep their slot until they are received.
    return int(Data(changer).infos.size()) >= GetSlotCount(changer);
}

bool BlockChangerManager::StartChange(const BlockChangerInfo& changer, const BlockChangerRecipeInfo& recipe) {
    if (IsFull(changer) || !recipe.IsUnlocked()) return false;
    bool started = false;
    // The blocks are used up and the new one queued in one save, so that neither is stored without
    // the other.
    SaveDataManager::Instance().SaveTogether([&] {
        started = BlockCountHelper::TryConsumeBlocks({{recipe.materialBlockID1, 1}, {recipe.materialBlockID2, 1}});
        if (!started) return;
        auto& queue = Data(changer).infos;
        // If the last block has 40 seconds left and this one takes 60, its timer starts at 100.
        const double wait = queue.empty() ? 0 : queue.back().GetLeft();
        queue.push_back({recipe.changeBlockID, double(recipe.changeTime), CountdownTimer(wait + recipe.changeTime)});
    });
    if (started) ReportStart(changer, recipe);
    return started;
}

bool BlockChangerManager::StartChangeWithUniversal(const BlockChangerInfo& changer,
                                                   const BlockChangerRecipeInfo& recipe) {
    if (IsFull(changer) || !recipe.IsUnlocked()) return false;
    bool started = false;
    SaveDataManager::Instance().SaveTogether([&] {
        started = BlockCountHelper::TryConsumeBlocks({{universalMaterial, 1}});
        if (!started) return;
        auto& queue = Data(changer).infos;
        // Behind the finished blocks and before the one being made, which keeps the order of the
        // queue. With a time of 0 it is done at once and adds nothing to the limits in Loaded.
        queue.insert(std::ranges::find_if_not(queue, &BlockChangerSlotInfo::IsDone),
                     {recipe.changeBlockID, 0, CountdownTimer(0)});
    });
    if (!started) return false;
    ReportStart(changer, recipe);
    AppEventLog::SendEventAction(AppEventName::USE_BLOCK, universalMaterial,
                                 BlockCountHelper::CountUsableBlocks(universalMaterial));
    return true;
}

void BlockChangerManager::ReportStart(const BlockChangerInfo& changer, const BlockChangerRecipeInfo& recipe) {
    const auto its = GetRecipeInfos(changer);
    // The index is the recipe's place among those of this workshop. It is found by address, so the
    // recipe must come from the table and not be a copy.
    AppEventLog::SendEventAction(AppEventName::CHANGER_START, changer.blockChangerID,
                                 {{"recipeIndex", std::to_string(std::ranges::find(its, &recipe) - its.begin())},
                                  {"slotCount", std::to_string(Data(changer).infos.size())}});
}

Earned BlockChangerManager::ReceiveBlock(const BlockChangerInfo& changer, size_t slot) {
    auto& queue = Data(changer).infos;
    // An unfinished block or a slot that doesn't exist gives an empty result, and nothing changes.
    if (slot >= queue.size() || !queue[slot].IsDone()) return {};
    const Earned won = Earn({.blockIDs = {queue[slot].changeBlockID}}, EarnPlacement::WORKSHOP, [&] {
        // Before the erase, which removes the id that is read here. The blocks behind move up by
        // one slot.
        onReceive(queue[slot].changeBlockID);
        queue.erase(queue.begin() + int(slot));
        return true;
    });
    AppEventLog::SendEventAction(AppEventName::REWARD_COUNT_CHANGER, changer.blockChangerID, int(queue.size()));
    return won;
}

bool BlockChangerManager::ReduceTime(const BlockChangerInfo& changer, size_t slot, double seconds) {
    auto& queue = Data(changer).infos;
    const auto making = std::ranges::find_if_not(queue, &BlockChangerSlotInfo::IsDone);
    // Time can be taken only from the block being made, not from one that is done or still
    // waiting.
    if (making == queue.end() || size_t(making - queue.begin()) != slot) return false;
    // With 12.4 seconds left, a cut of 60 becomes 13, so those behind don't gain the rest.
    seconds = std::min(seconds, std::ceil(making->GetLeft()));
    // The later timers contain this wait, so the same seconds come off them.
    for (; slot < queue.size(); ++slot) queue[slot].timer.AddRemovedSeconds(seconds);
    SaveDataManager::Instance().SaveAll();
    return true;
}

bool BlockChangerManager::BuySlot(const BlockChangerInfo& changer) {
    const int count = GetSlotCount(changer);
    if (count >= int(changer.priceList.size())) return false;
    return Pay({UserGoodsKind::Jewel, changer.priceList[size_t(count)]}, SpendItem::BLOCK_CHANGER_SLOT, [&] {
        // The old count is the new number of additional slots: with 2 slots the price at index 2
        // is paid, 2 is stored, and GetSlotCount gives 3.
        Data(changer).additionalSlotCount = count;
        AppEventLog::SendEventAction(AppEventName::CHANGER_ADD_SLOT, changer.blockChangerID,
                                     {{"slotCount", std::to_string(count + 1)}});
        return true;
    });
}

std::vector<Finishing> BlockChangerManager::GetProducingInfos() {
    std::vector<Finishing> made;
    // One entry for each unfinished block in an open workshop, with the seconds until it is done.
    for (auto changer : GetOpenChangers())
        for (auto& info : Data(*changer).infos)
            if (!info.IsDone()) made.push_back({info.changeBlockID, info.GetLeft()});
    return made;
}

bool BlockChangerManager::IsMaterialBlock(const std::string& blockID) const {
    return std::ranges::any_of(GetOpenChangers(), [&](auto changer) {
        return std::ranges::any_of(GetRecipeInfos(*changer), [&](auto recipe) {
            // Locked recipes and closed workshops don't make a block a material.
            return recipe->IsUnlocked() && (recipe->materialBlockID1 == blockID || recipe->materialBlockID2 == blockID);
        });
    });
}
