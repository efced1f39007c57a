/*
 * Draws a list of small tasks for the day, counts what happens elsewhere in the game and pays for
 * each task and for the whole list. Events arrive at Check, through the listeners set up in
 * connected and Init, and raise current_cnt; blocks are counted on the board by Count instead.
 * BeginAnew, Loaded and LeaveStoryAlone go through Write, which fills the day's items from the
 * tables. Get has to pay every item before GetTotalReward pays.
 */
#include "game/events/notices/DailyMissionManager.h"

#include "engine/base/Random.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameGrid.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/Timers.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/notices/UIPopupDailyMission.h"
#include "game/town/SpotRewardInfoManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/ui/UIManager.h"

MODULE(DailyMissionManager)
MEMBERS(CDailyItem, qID, mID, require, blockID, require_cnt, reward, reward_cnt, current_cnt, isRewarded)
MEMBERS(CDailyMission, qID, author, itemDic, totalRewardBlock, isGetTotalReward, drawn)
MEMBERS(DailyMissionManager::DailyQInfo, qid, unlock, author, complete_reward)
MEMBERS(DailyMissionManager::DailyMission, qid, mid, require_active, require_block, require_cnt, reward, reward_cnt)

int CDailyItem::Count() const {
    // A block task that has been paid no longer looks at the board, as its blocks have been
    // consumed; it shows current_cnt, which Get has set to require_cnt. More than needed is cut
    // off: 5 blocks for a task of 3 count as 3.
    const bool isHere = require == DailyMissionKind::BLOCK && !isRewarded;
    return std::min(isHere ? BlockCountHelper::CountUsableBlocks(blockID) : current_cnt, require_cnt);
}

int CDailyMission::RewardedCount() const {
    return int(std::ranges::count_if(itemDic, [](auto& item) { return item.second.isRewarded; }));
}

Rewards CDailyMission::TotalReward() const {
    Rewards rewards;
    for (auto& id : totalRewardBlock) rewards.Add(id);
    return rewards;
}

// The manager of each board tells of its own merges; all else is heard of from those who live as long as this.
static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager&) {
        auto grid = InGameGrid::Instance();
        if (!grid) return;
        grid->GetGridMap().mergeEvent.Add(
            [](GridPoint) { DailyMissionManager::Instance().Check(DailyMissionKind::MERGE); });
    });
    // Whoever sends people out of the gate comes after the events, but the statistics hear of it.
    AppEventLog::sent.Add([](auto& event, auto&, auto&) {
        if (event == NameOf(AppEventName::EXPLORE_START))
            DailyMissionManager::Instance().Check(DailyMissionKind::EXPEDITION);
    });
    return true;
}();

void DailyMissionManager::Init() {
    const JsonTableAsset tables("MissionExcel.Daily");
    lists = tables.Read<std::vector<DailyQInfo>>("DailyQInfo");
    for (auto sheet : {"MissionActive", "MissionBlock"})
        for (auto& mission : tables.Read<std::vector<DailyMission>>(sheet)) missions.push_back(mission);

    auto collected = [this](auto&) { Check(DailyMissionKind::OUTGAME); };
    BlockChangerManager::Instance().onReceive.Add(collected);
    BlockCreaterManager::Instance().onReceive.Add(collected);
    SpotRewardInfoManager::Instance().received.Add([this] { Check(DailyMissionKind::SPOT_REWARD); });
    // Energy that comes in is ignored, and what is spent counts by its amount: from 30 to 25 adds
    // 5.
    GoodsManager::Instance().AddChangeListener(UserGoodsKind::Energy, nullptr, [this](int before, int now) {
        if (now < before) Check(DailyMissionKind::ENERGY, before - now);
    });
}

void DailyMissionManager::Check(DailyMissionKind kind, int amount) {
    // Tasks of the same kind move on together. With 8 of 10 done, an amount of 5 gives 10, not 13.
    for (auto& [id, item] : progress->itemDic)
        if (item.require == kind) item.current_cnt = std::min(item.current_cnt + amount, item.require_cnt);
}

int DailyMissionManager::News() const {
    if (!IsShown()) return 0;
    // What is left to take then is the total reward; once that is taken, IsShown is false and the
    // line above returns 0.
    if (progress->IsAllRewarded()) return 1;
    return int(std::ranges::count_if(progress->itemDic,
                                     [](auto& item) { return !item.second.isRewarded && item.second.IsComplete(); }));
}

std::vector<std::string> DailyMissionManager::WantedBlocks() const {
    std::vector<std::string> wanted;
    for (auto& [id, item] : progress->itemDic)
        if (!item.blockID.empty() && !item.isRewarded) wanted.push_back(item.blockID);
    return wanted;
}

std::vector<const DailyMissionManager::DailyQInfo*> DailyMissionManager::ListsFor(DateTime day) const {
    static constexpr const char* weekdays[] = {"SUN", "MON", "TUE", "WED", "THU", "FRI", "SAT"};
    // The weekday is found anywhere in qid. DayOfWeek has to count from 0 for Sunday, as the array
    // does.
    std::vector<const DailyQInfo*> found;
    for (auto& list : lists)
        if (list.qid.find(weekdays[day.DayOfWeek()]) != std::string::npos &&
            QuestManager::Instance().IsQuestReceived(list.unlock))
            found.push_back(&list);
    return found;
}

std::optional<Occasion> DailyMissionManager::Next(DateTime now) const {
    const DateTime midnight{DailyResetHelper::GetNextMidnight(now).ticks}; // the same in every time zone
    // Loaded empties itemDic when the day's list has gone from the tables. Then a new occasion is
    // named on the same day, although drawn isn't over.
    const bool isDamaged = progress->itemDic.empty();
    if (IsOn() && !isDamaged && !progress->drawn.IsOver()) return Occasion{progress->id, midnight};
    if (ListsFor(now).empty()) return {};
    // Named by its moment: of two lists with the same date, as there are where the clock was wrong, both are new.
    return Occasion{now.Text(), midnight};
}

CDailyMission DailyMissionManager::BeginAnew(const CDailyMission&, DateTime now) const {
    // Needs at least one list, which Next has made sure of before it names a new occasion.
    const auto drawn = ListsFor(now);
    CDailyMission today;
    Write(*Random::Shared().Pick(drawn), today);
    today.drawn = DayMark::Now(now);
    return today;
}

// What he has done of it stays, and so does what has come from another list.
void DailyMissionManager::Write(const DailyQInfo& list, CDailyMission& today) const {
    today.qID = list.qid;
    today.author = list.author;
    today.totalRewardBlock = list.complete_reward;
    // The old items are taken out first, so those that the tables no longer have vanish, while
    // count and payment are carried over by mid.
    const auto before = std::exchange(today.itemDic, {});
    for (auto& row : missions) {
        if (!row.qid.empty() && row.qid != list.qid) continue;
        const CDailyItem done = before.contains(row.mid) ? before.at(row.mid) : CDailyItem();
        // An item keeps the list it came from: if LeaveStoryAlone gave one of Monday's items the
        // qID of a Tuesday list, the Tuesday row with the same mid is used. If the tables have no
        // such row any more, it falls back to the row at hand.
        auto other =
            std::ranges::find_if(missions, [&](auto& each) { return each.qid == done.qID && each.mid == row.mid; });
        const DailyMission& its = other == missions.end() ? row : *other;
        today.itemDic[its.mid] = {its.qid,    its.mid,        its.require_active, its.require_block, its.require_cnt,
                                  its.reward, its.reward_cnt, done.current_cnt,   done.isRewarded};
    }
}

// In the place of what a neighbour is waiting for comes something from another day's list, with its own title.
void DailyMissionManager::LeaveStoryAlone() {
    auto unlockOf = [this](auto& qID) { return FindRow(lists, &DailyQInfo::qid, qID)->unlock; };
    for (auto& [mID, item] : progress->itemDic) {
        if (item.blockID.empty() || item.isRewarded) continue;
        // Candidates have the same mid and come from lists that open with the same quest as
        // today's, so the player has already got that far.
        std::vector<std::string> others;
        for (auto& row : missions)
            if (row.mid == mID && unlockOf(row.qid) == unlockOf(progress->qID)) others.push_back(row.require_block);
        const std::string blockID = GiveWayToStory(item.blockID, others);
        // Changing qID is enough here, since Write looks up the row by qID and mid and takes
        // block, count and reward from it.
        if (blockID != item.blockID) item.qID = FindRow(missions, &DailyMission::require_block, blockID)->qid;
    }
    // Not inside the loop, because Write empties and refills the map over which it runs.
    Loaded(); // writes all that follows from it
}

// The tables may be others than yesterday's version had. Without its list the day gets another one.
void DailyMissionManager::Loaded() {
    if (auto list = FindRow(lists, &DailyQInfo::qid, progress->qID))
        Write(*list, *progress);
    else
        progress->itemDic.clear();
}

Earned DailyMissionManager::Get(const std::string& mID) {
    CDailyItem& item = progress->itemDic[mID];
    const bool isBlock = item.require == DailyMissionKind::BLOCK;
    auto note = [&] {
        if (item.isRewarded || !item.IsComplete()) return false;
        // The blocks are consumed after the tests above, so a task that is unfinished or already
        // paid costs none.
        if (isBlock && !BlockCountHelper::TryConsumeBlocks({{item.blockID, item.require_cnt}})) return false;
        item.current_cnt = item.require_cnt;
        // The cat counts it, too.
        AppEventLog::SendEventAction(AppEventName::DAILY_MISSION_ITEM_CLEAR,
                                     isBlock ? item.blockID : NameOf(item.require),
                                     {{"qid", progress->qID}, {"mid", mID}});
        return item.isRewarded = true;
    };
    const Earned won = Earn({.goods = {{item.reward, item.reward_cnt}}}, EarnPlacement::DAILY_MISSION, note);
    if (won) changed();
    return won;
}

Earned DailyMissionManager::GetTotalReward() {
    // The order matters: were the mark set before the test, asking too early would lose the total
    // reward for good.
    auto note = [this] { return progress->IsAllRewarded() && !std::exchange(progress->isGetTotalReward, true); };
    const Earned won = Earn(progress->TotalReward(), EarnPlacement::DAILY_MISSION, note);
    if (!won) return won;
    AppEventLog::SendEventAction(AppEventName::DAILY_MISSION_ALLCLEAR);
    changed();
    return won;
}

// What has happened by itself, and all that it was for. His things stay on the board.
Rewards DailyMissionManager::Finish() {
    Rewards won;
    if (!WasWatched()) return won;
    // Get refuses what isn't finished, so it can be asked for each. Block tasks are passed over,
    // as it would consume their blocks.
    for (auto& [id, item] : progress->itemDic)
        if (item.require != DailyMissionKind::BLOCK) won.Add(Get(id).rewards);
    // Comes after the loop, as the last item paid there may complete the list. A block task not
    // yet paid still keeps the total back.
    won.Add(GetTotalReward().rewards);
    return won;
}

UIPopupBase* DailyMissionManager::OpenGoodbye(const Earned& won) {
    if (won.rewards.IsEmpty() || Last().author.empty()) return nullptr; // a damaged save may have lost it
    return UIPopupExploreDirection::Open(ExploreDirectionType::DAILY_MISSION_COMPLETE, won, "daily_midnight",
                                         Last().author, "notices");
}

UIPopupBase* DailyMissionManager::OpenPopup() {
    return UIManager::Instance()->OpenPopup<UIPopupDailyMission>([&](auto& popup) { popup.Show(IsNew()); });
}
