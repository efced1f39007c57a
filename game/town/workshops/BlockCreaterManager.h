#pragma once

#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/core/TextHelper.h"
#include "game/core/Timers.h"
#include "game/economy/Earn.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/town/workshops/WorkshopInfo.h"

struct BlockCreaterInfo : WorkshopInfo {
    EXTENDED_RECORD(BlockCreaterInfo, WorkshopInfo, blockCreaterID, createBlockID, createTime, pricePerMinute,
                    tutorialID, tutorialDialogKey)
    std::string blockCreaterID, createBlockID;
    int createTime = 0; // in seconds
    float pricePerMinute = 0;
    std::string tutorialID, tutorialDialogKey; // of its lesson, if it has one

    std::string Name() const { return TextHelper::GetText("block_creater_name_" + blockCreaterID); }
};

// Workshops that make a block by themselves, again and again. The next one is begun when the player takes the last.
class BlockCreaterManager : public Singleton<BlockCreaterManager>, public ISaveLoad {
public:
    const std::vector<BlockCreaterInfo>& GetBlockCreaterInfos() const { return infos; }

    // What it's making, or none: the first block waits for the player from the beginning.
    const CountdownTimer* GetTimer(const BlockCreaterInfo& creater) const;
    bool IsReady(const BlockCreaterInfo& creater) const;
    // Puts the block into the player's reward box, and saves. False if it isn't ready.
    Earned ReceiveBlock(const BlockCreaterInfo& creater);
    // It's done so much sooner. False if it is done.
    bool ReduceTime(const BlockCreaterInfo& creater, double seconds);

    std::vector<Finishing> GetProducingInfos() const;

    // The player has taken this block. Before the save, so that it includes what listeners change.
    Event<const std::string& /*blockID*/> onReceive;

private:
    void Init() override;
    void Loaded() override;

    std::vector<BlockCreaterInfo> infos;
    Saved<std::map<std::string, CountdownTimer>> timers{*this, "Main_BlockCreater"};
};
