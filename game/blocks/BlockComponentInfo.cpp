/*
 * Turns JSON records of the block table into typed infos. Read looks up the record's "$type" in
 * the map of classes, has that entry's function make and fill the struct, and notes the component
 * that goes with it, which BlockInfo::AddComponents later adds by name. CreateBlockInfo also
 * answers for the bag that its product counts describe.
 */
#include "game/blocks/BlockComponentInfo.h"

// A line lists only what the struct itself declares: CreateBlockInfo_CountRecharge names lifeCount
// and changeBlockID, while rechargeTime stands in the line of its base.
MEMBERS(MergeBlockInfo, nextBlockID, effectName)
MEMBERS(SaleBlockInfo, price, openQuestID)
MEMBERS(ItemSaleBlockInfo)
MEMBERS(GoodsBlockInfo, goodsType, count)
MEMBERS(CreateBlockInfo, createType, createCount, jsonCreateBlockInfos, decoType)
MEMBERS(CreateBlockInfo_Delete)
MEMBERS(CreateBlockInfo_Recharge, rechargeTime, pricePerMinute, autoChargeTime, autoChargeCount)
MEMBERS(CreateBlockInfo_CountRecharge, lifeCount, changeBlockID)
MEMBERS(CreateBlockInfo_Change, changeBlockID)
MEMBERS(BoxBlockInfo, openTime, pricePerMinute, closeInspectorTextKey)
MEMBERS(CreateGiftInfo, percentage, createBlockID, deleteSecond, openJewel, isAD)
MEMBERS(RepairableBlockInfo, repairCost, changeBlockID)
MEMBERS(ItemBlockInfo, maxNestedCount)
MEMBERS(LevelUpBlockInfo)
MEMBERS(LevelDownBlockInfo)
MEMBERS(InfiniteEnergyBlockInfo, infiniteTime)
MEMBERS(RepairToolBlockInfo)
MEMBERS(WaitTimeRemoverBlockInfo, defaultSeconds)
MEMBERS(UniversalMaterialBlockInfo)
MEMBERS(TimeLockBlockInfo, unlockTime, pricePerMinute)
MEMBERS(SelectBoxBlockInfo, selectCount, rewardBlockIDsJson)
MEMBERS(GamblePointBoxBlockInfo)
MEMBERS(ConditionLockBlockInfo, firstConditionBlockID, firstConditionBlockCount, secondConditionBlockID,
        secondConditionBlockCount, unlockTime, lockInspectorTextKey, pricePerMinute)
MEMBERS(ChangeByEnergyBlockInfo, totalCount, energy, changedBlockID)

int CreateBlockInfo::BagSize() const {
    int size = 0;
    for (auto& [id, count] : jsonCreateBlockInfos) size += count;
    return size;
}

// Takes the counts off the index, product by product, until it falls below zero. With {A: 3, B:
// 2}, index 2 becomes -1 at A; index 3 becomes 0 at A and -2 at B. The index must lie between 0
// and BagSize() - 1, since beyond that, or in an empty bag, there is no product to refer to.
const std::string& CreateBlockInfo::ProductAt(int index) const {
    return std::ranges::find_if(jsonCreateBlockInfos, [&](auto& product) { return (index -= product.second) < 0; })
        ->first;
}

template <class T>
static std::shared_ptr<BlockComponentInfo> ReadAs(const Json& json) {
    auto info = std::make_shared<T>();
    ReadExactly([&] { ReadValue(json, *info); });
    return info;
}

struct InfoClass {
    std::string_view component;
    std::shared_ptr<BlockComponentInfo> (*read)(const Json& json);
};

// The struct's name becomes the key, so renaming it changes what "$type" and the sheet have to be
// called.
#define INFO_CLASS(Info, component) std::pair(std::string(#Info), InfoClass{component, ReadAs<Info>})
// CreateBlockInfo and ItemBlockInfo are absent because they only serve as bases.
// BlockInfoManager::LoadTable passes over a sheet whose class has no entry here, so a new record
// needs one. Whether a component of the given name exists shows only in BlockInfo::AddComponents,
// when a block is made.
static const std::map<std::string, InfoClass> classes{
    INFO_CLASS(MergeBlockInfo, "MergeBlockComponent"),
    INFO_CLASS(SaleBlockInfo, "SaleBlockComponent"),
    INFO_CLASS(ItemSaleBlockInfo, "ItemSaleBlockComponent"),
    INFO_CLASS(GoodsBlockInfo, "GoodsBlockComponent"),
    INFO_CLASS(CreateBlockInfo_Delete, "CreateBlockDestroyComponent"),
    INFO_CLASS(CreateBlockInfo_Recharge, "CreateBlockRechargeComponent"),
    INFO_CLASS(CreateBlockInfo_CountRecharge, "CreateBlockCountRechargeComponent"),
    INFO_CLASS(CreateBlockInfo_Change, "CreateBlockChangeComponent"),
    INFO_CLASS(BoxBlockInfo, "BoxBlockComponent"),
    INFO_CLASS(CreateGiftInfo, "CreateGiftBlockComponent"),
    INFO_CLASS(RepairableBlockInfo, "RepairableBlockComponent"),
    INFO_CLASS(LevelUpBlockInfo, "LevelUPItemBlockComponent"),
    INFO_CLASS(LevelDownBlockInfo, "LevelDownItemBlockComponent"),
    INFO_CLASS(InfiniteEnergyBlockInfo, "InfiniteEnergyItemBlockComponent"),
    INFO_CLASS(RepairToolBlockInfo, "RepairToolItemBlockComponent"),
    INFO_CLASS(WaitTimeRemoverBlockInfo, "WaitTimeRemoverBlockComponent"),
    INFO_CLASS(UniversalMaterialBlockInfo, "UniversalMaterialBlockComponent"),
    INFO_CLASS(TimeLockBlockInfo, "TimeLockBlockComponent"),
    INFO_CLASS(SelectBoxBlockInfo, "SelectBoxBlockComponent"),
    INFO_CLASS(GamblePointBoxBlockInfo, "GamblePointBoxBlockComponent"),
    INFO_CLASS(ConditionLockBlockInfo, "ConditionLockBlockComponent"),
    INFO_CLASS(ChangeByEnergyBlockInfo, "ChangeByEnergyBlockComponent"),
};

bool BlockComponentInfo::IsClass(const std::string& name) { return classes.contains(name); }

std::shared_ptr<const BlockComponentInfo> BlockComponentInfo::Read(const Json& json) {
    // A record without "$type" gets an empty name and ends in the same error as an unknown one.
    auto name = json.value("$type", std::string());
    auto found = classes.find(name);
    if (found == classes.end()) {
        std::vector<std::string> names;
        for (auto& [known, its] : classes) names.push_back(known);
        throw RecordError(fmt::format("'{}' is no $type; similar ones are {}", name, Closest(name, names)));
    }
    auto info = found->second.read(json);
    info->component = found->second.component;
    return info;
}
