#pragma once

#include "game/core/KeyValueSaveData.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/TextHelper.h"
#include "game/core/Timers.h"
#include "game/economy/Earn.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/town/workshops/WorkshopInfo.h"

struct BlockChangerInfo : WorkshopInfo {
    EXTENDED_RECORD(BlockChangerInfo, WorkshopInfo, blockChangerID, priceList)
    std::string blockChangerID;
    std::vector<int> priceList; // of its places, in jewels; the first one is free

    std::string Name() const { return TextHelper::GetText("block_changer_name_" + blockChangerID); }
};

struct BlockChangerRecipeInfo {
    RECORD(BlockChangerRecipeInfo, blockChangerID, startQuestID, materialBlockID1, materialBlockID2, changeBlockID,
           changeTime, pricePerMinute, tutorialID, tutorialDialogKey)
    std::string blockChangerID, startQuestID;
    std::string materialBlockID1, materialBlockID2; // the second one may be empty
    std::string changeBlockID;
    int changeTime = 0; // in seconds
    float pricePerMinute = 0;
    std::string tutorialID, tutorialDialogKey; // of its lesson, if it has one

    bool IsUnlocked() const { return QuestManager::Instance().IsQuestCleared(startQuestID); }
    // The first one that the player's board lacks, or none. It takes two to have the same one twice.
    std::string GetMissingBlockID() const;
    bool HasMaterials() const { return GetMissingBlockID().empty(); }
    // The player can use it and hasn't seen it yet.
    bool IsNew() const { return IsUnlocked() && !KeyValueSaveData::Instance().WasSeen(SeenKey()); }
    void MarkSeen() const { KeyValueSaveData::Instance().SetSeen(SeenKey()); }

private:
    std::string SeenKey() const { return "BlockChangerFirstCheck_" + changeBlockID; }
};

// Something on a workbench. It names what comes of it, so that it does so whatever becomes of the recipes.
struct BlockChangerSlotInfo {
    RECORD(BlockChangerSlotInfo, changeBlockID, changeTime, timer)
    std::string changeBlockID;
    double changeTime = 0; // in seconds, once it's its turn
    CountdownTimer timer;  // since it was put there

    bool IsDone() const { return timer.IsFinished(); }
    double GetLeft() const { return std::max(0., timer.GetLeft().TotalSeconds()); }
};

struct BlockChangerSlotData {
    RECORD(BlockChangerSlotData, additionalSlotCount, c, infos)
    int additionalSlotCount = 0;             // bought ones
    std::optional<int> c;                    // what earlier versions called them
    std::vector<BlockChangerSlotInfo> infos; // the oldest first; each begins when the one before is done

    void WasRead() {
        if (c) additionalSlotCount = *std::exchange(c, {});
    }
};

// Workshops that turn blocks of the player's board into another one, by recipe. All that changes something returns
// false if it can't be done, and saves.
class BlockChangerManager : public Singleton<BlockChangerManager>, public ISaveLoad {
public:
    static constexpr const char* universalMaterial = "UNIVERSAL_MATERIAL_01"; // stands for all that a recipe asks for

    const std::vector<BlockChangerInfo>& GetBlockChangerInfos() const { return infos; }
    std::vector<const BlockChangerRecipeInfo*> GetRecipeInfos(const BlockChangerInfo& changer) const;
    std::vector<const BlockChangerInfo*> GetOpenChangers() const;

    const BlockChangerSlotData& GetSlotData(const BlockChangerInfo& changer) { return Data(changer); }
    int GetSlotCount(const BlockChangerInfo& changer);
    bool IsFull(const BlockChangerInfo& changer);

    bool StartChange(const BlockChangerInfo& changer, const BlockChangerRecipeInfo& recipe);
    // Done at once.
    bool StartChangeWithUniversal(const BlockChangerInfo& changer, const BlockChangerRecipeInfo& recipe);
    // Puts what is done into the player's reward box.
    Earned ReceiveBlock(const BlockChangerInfo& changer, size_t slot);
    // What is being made and all behind it are done so much sooner, as far as there is something left of it.
    bool ReduceTime(const BlockChangerInfo& changer, size_t slot, double seconds);
    // The next place, for jewels.
    bool BuySlot(const BlockChangerInfo& changer);

    std::vector<Finishing> GetProducingInfos();
    // For a recipe of an open workshop.
    bool IsMaterialBlock(const std::string& blockID) const;

    // The player has taken this block. Before the save, so that it includes what listeners change.
    Event<const std::string& /*blockID*/> onReceive;

private:
    void Init() override;
    void Loaded() override;
    BlockChangerSlotData& Data(const BlockChangerInfo& changer) { return (*slotData)[changer.blockChangerID]; }
    void ReportStart(const BlockChangerInfo& changer, const BlockChangerRecipeInfo& recipe);

    std::vector<BlockChangerInfo> infos;
    std::vector<BlockChangerRecipeInfo> recipes;
    Saved<std::map<std::string, BlockChangerSlotData>> slotData{*this, "Main_BlockChanger"};
};
