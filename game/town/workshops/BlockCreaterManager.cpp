/*
 * Runs workshops that each make one kind of block in a fixed time. The saved state is one
 * countdown per workshop ID. For an open workshop, a missing or finished countdown means that a
 * block is ready. Taking the block starts the countdown anew, so no second one is made while the
 * first still waits.
 */
#include "game/town/workshops/BlockCreaterManager.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"

MODULE(BlockCreaterManager)

static const bool connected =
    LocalNotificationManager::blockCreations.Set([] { return BlockCreaterManager::Instance().GetProducingInfos(); });

void BlockCreaterManager::Init() { infos = Table<BlockCreaterInfo>("BlockCreaterExcel"); }

void BlockCreaterManager::Loaded() {
    // A countdown saved under a longer createTime must not outlast the present one.
    for (auto& creater : infos)
        if (auto timer = timers->find(creater.blockCreaterID); timer != timers->end())
            timer->second.LimitTo(creater.createTime);
}

const CountdownTimer* BlockCreaterManager::GetTimer(const BlockCreaterInfo& creater) const {
    auto timer = timers->find(creater.blockCreaterID);
    return timer == timers->end() ? nullptr : &timer->second;
}

bool BlockCreaterManager::IsReady(const BlockCreaterInfo& creater) const {
    auto timer = GetTimer(creater);
    return creater.IsOpen() && (!timer || timer->IsFinished());
}

Earned BlockCreaterManager::ReceiveBlock(const BlockCreaterInfo& creater) {
    if (!IsReady(creater)) return {};
    // The countdown restarts in the step handed to Earn, so giving the block and beginning the
    // next one belong together.
    const Earned won = Earn({.blockIDs = {creater.createBlockID}}, EarnPlacement::WORKSHOP, [&] {
        (*timers)[creater.blockCreaterID] = CountdownTimer(creater.createTime);
        onReceive(creater.createBlockID);
        return true;
    });
    AppEventLog::SendEventAction(AppEventName::REWARD_COUNT_CREATER, creater.blockCreaterID);
    return won;
}

std::vector<Finishing> BlockCreaterManager::GetProducingInfos() const {
    std::vector<Finishing> made;
    // A workshop whose block is ready is left out, as nothing remains to wait for.
    for (auto& creater : infos)
        if (auto timer = GetTimer(creater); timer && creater.IsOpen() && !timer->IsFinished())
            made.push_back({creater.createBlockID, timer->GetLeft().TotalSeconds()});
    return made;
}

bool BlockCreaterManager::ReduceTime(const BlockCreaterInfo& creater, double seconds) {
    auto timer = timers->find(creater.blockCreaterID);
    // Without a running countdown there is nothing to shorten, and nothing is saved.
    if (timer == timers->end() || timer->second.IsFinished()) return false;
    timer->second.AddRemovedSeconds(seconds);
    SaveDataManager::Instance().SaveAll();
    return true;
}
