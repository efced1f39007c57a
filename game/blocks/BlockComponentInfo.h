#pragma once

#include "engine/base/Content.h"
#include "game/core/UserGoodsKind.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// What the block table says of one thing that a kind of block can do. Each of these records is a sheet of the table,
// and adds one component to the block. Their fields are named as in the table.
struct BlockComponentInfo {
    virtual ~BlockComponentInfo() = default;

    std::string_view component; // the class of the one that it adds

    // Reads a record of the class that its "$type" names.
    static std::shared_ptr<const BlockComponentInfo> Read(const Json& json);
    static bool IsClass(const std::string& name);
};

struct MergeBlockInfo : BlockComponentInfo {
    RECORD(MergeBlockInfo)
    std::string nextBlockID, effectName;
};

struct SaleBlockInfo : BlockComponentInfo {
    RECORD(SaleBlockInfo)
    int price = 0;
    std::string openQuestID; // it can be sold once this quest is cleared
};
struct ItemSaleBlockInfo : SaleBlockInfo {
    EXTENDED_RECORD(ItemSaleBlockInfo, SaleBlockInfo)
};

struct GoodsBlockInfo : BlockComponentInfo {
    RECORD(GoodsBlockInfo)
    UserGoodsKind goodsType = UserGoodsKind::None;
    int count = 0;
};

// How a producer works: by itself, or by taps that cost as much energy as the number says.
ENUM(CreateType, None, Auto, Tab_0 = 10, Tab_1, Tab_2, Tab_3, Tab_4, Tab_5)
inline bool IsTab(CreateType type) { return type >= CreateType::Tab_0; }

// What covers a block.
ENUM(DecoType, None, Hindrance, Seal, Gift)

struct CreateBlockInfo : BlockComponentInfo {
    RECORD(CreateBlockInfo)
    CreateType createType = CreateType::None;
    int createCount = 0; // until it is used up
    // What it makes. The number says how many of each are in the bag from which it draws.
    OrderedMap<std::string, int> jsonCreateBlockInfos;
    OrderedMap<std::string, DecoType> decoType; // under which some of them are born

    int BagSize() const;
    const std::string& ProductAt(int index) const; // in the bag

protected:
    CreateBlockInfo() = default;
};
struct CreateBlockInfo_Delete : CreateBlockInfo {
    EXTENDED_RECORD(CreateBlockInfo_Delete, CreateBlockInfo)
};
struct CreateBlockInfo_Recharge : CreateBlockInfo {
    EXTENDED_RECORD(CreateBlockInfo_Recharge, CreateBlockInfo)
    int rechargeTime = 0;                               // in seconds, from used up to full
    float pricePerMinute = 9999;                        // in jewels
    std::optional<int> autoChargeTime, autoChargeCount; // it wins back single uses only with both
};
struct CreateBlockInfo_CountRecharge : CreateBlockInfo_Recharge {
    EXTENDED_RECORD(CreateBlockInfo_CountRecharge, CreateBlockInfo_Recharge)
    int lifeCount = 0; // how often it recharges before it changes
    std::string changeBlockID;
};
struct CreateBlockInfo_Change : CreateBlockInfo {
    EXTENDED_RECORD(CreateBlockInfo_Change, CreateBlockInfo)
    std::string changeBlockID;
};

struct BoxBlockInfo : BlockComponentInfo {
    RECORD(BoxBlockInfo)
    int openTime = 0;
    float pricePerMinute = 0;
    std::string closeInspectorTextKey;
};

struct CreateGiftInfo : BlockComponentInfo {
    RECORD(CreateGiftInfo)
    int percentage = 0; // of merges that make a gift
    std::string createBlockID;
    int deleteSecond = 0;
    int openJewel = 0;
    bool isAD = false;

    bool IsAdOnly() const { return isAD && openJewel == 0; }
};

struct RepairableBlockInfo : BlockComponentInfo {
    RECORD(RepairableBlockInfo)
    int repairCost = 0;
    std::string changeBlockID;
};

struct ItemBlockInfo : BlockComponentInfo {
    RECORD(ItemBlockInfo)
    int maxNestedCount = 1; // how many lie in one block

protected:
    ItemBlockInfo() = default;
};
struct LevelUpBlockInfo : ItemBlockInfo {
    EXTENDED_RECORD(LevelUpBlockInfo, ItemBlockInfo)
};
struct LevelDownBlockInfo : ItemBlockInfo {
    EXTENDED_RECORD(LevelDownBlockInfo, ItemBlockInfo)
};
struct InfiniteEnergyBlockInfo : ItemBlockInfo {
    EXTENDED_RECORD(InfiniteEnergyBlockInfo, ItemBlockInfo)
    int infiniteTime = 0;
};
struct RepairToolBlockInfo : ItemBlockInfo {
    EXTENDED_RECORD(RepairToolBlockInfo, ItemBlockInfo)
};
struct WaitTimeRemoverBlockInfo : ItemBlockInfo {
    EXTENDED_RECORD(WaitTimeRemoverBlockInfo, ItemBlockInfo)
    int defaultSeconds = 0;
};
struct UniversalMaterialBlockInfo : ItemBlockInfo {
    EXTENDED_RECORD(UniversalMaterialBlockInfo, ItemBlockInfo)
};

struct TimeLockBlockInfo : BlockComponentInfo {
    RECORD(TimeLockBlockInfo)
    int unlockTime = 0;
    float pricePerMinute = 0;
};

struct SelectBoxBlockInfo : BlockComponentInfo {
    RECORD(SelectBoxBlockInfo)
    int selectCount = 0;
    std::vector<std::string> rewardBlockIDsJson;
};

struct GamblePointBoxBlockInfo : BlockComponentInfo {
    RECORD(GamblePointBoxBlockInfo)
};

struct ConditionLockBlockInfo : BlockComponentInfo {
    RECORD(ConditionLockBlockInfo)
    std::string firstConditionBlockID;
    int firstConditionBlockCount = 0;
    std::string secondConditionBlockID;
    int secondConditionBlockCount = 0;
    int unlockTime = 0;
    std::string lockInspectorTextKey;
    int pricePerMinute = 0;
};

struct ChangeByEnergyBlockInfo : BlockComponentInfo {
    RECORD(ChangeByEnergyBlockInfo)
    int totalCount = 0;
    int energy = 0; // for each use
    std::string changedBlockID;
};
