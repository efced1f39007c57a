/*
 * Keeps the list of missions in step with the tables and the clock, counts actions for them, and
 * hands out those that are done. Renew rebuilds the list: it replaces what has run out, sorts by
 * category and fills free places. It also drops missions that the tables no longer have, and so
 * must run on a loaded list before Count, which relies on Info(). Take ends with a Renew, so the
 * list is up to date again afterwards.
 */
#include "game/events/pass/PassMissions.h"

#include "engine/base/Random.h"
#include "game/town/quests/QuestManager.h"

MEMBERS(PassMissionItemData, mid, currentCount, period, expired)
MEMBERS(PassMissions, items, days, links, lastDay, since)

using enum PassMissionCategory;

const PassMissionInfo* PassMissionItemData::Info() const {
    return FindRow(PassTables::Instance().missions, &PassMissionInfo::mid, mid);
}

// The rows keep the order of the table. The daily chain depends on it, because links is a position
// in this list.
static std::vector<const PassMissionInfo*> Open(PassMissionCategory category, const PassConfig& config) {
    std::vector<const PassMissionInfo*> open;
    for (auto& row : PassTables::Instance().missions)
        if (row.cid == category && (row.index == -1 || row.index == config.index) &&
            (row.unlock.empty() || QuestManager::Instance().IsQuestReceived(row.unlock)))
            open.push_back(&row);
    return open;
}

static PassMissionItemData Begin(const PassMissionInfo& info, int count = 0) {
    // Without a limit there is no period, and the mission never runs out.
    return {info.mid, count, info.limit > 0 ? std::optional(CountdownTimer(info.limit)) : std::nullopt};
}

// Something else than what is there, or was a moment ago.
std::optional<PassMissionItemData> PassMissions::PickSelectMission(const PassConfig& config) const {
    auto open = Open(SELECT, config);
    std::erase_if(open, [&](auto info) {
        // Compares blocks, not missions, so no two ask for the same one. The item being replaced
        // is still in the list and is ruled out too.
        return std::ranges::any_of(items, [&](auto& item) { return item.Info()->block == info->block; });
    });
    if (open.empty()) return {};
    return Begin(*Random::Shared().Pick(open));
}

std::optional<PassMissionItemData> PassMissions::Renewed(const PassMissionItemData& item,
                                                         const PassConfig& config) const {
    const PassMissionInfo& info = *item.Info();
    // A mission that was taken keeps what was done beyond its count; one that ran out unfinished
    // starts again at 0.
    auto next = info.cid == SELECT ? PickSelectMission(config)
                                   : Begin(info, std::max(0, item.currentCount - (item.expired ? 0 : info.count)));
    if (!next || !next->period) return next;
    // Whoever comes late finds it as old as if he had been there.
    const double limit = next->Info()->limit;
    const double late = (Instant::Now() - item.period->endTime).TotalSeconds();
    // With a limit of 3600 seconds and 5000 seconds late, one whole round has passed and 1400 of
    // the next, so 2200 are left.
    next->period = CountdownTimer(limit - std::fmod(std::max(0., late), limit));
    return next;
}

void PassMissions::Renew(const PassConfig& config) {
    // Comes first, as everything below uses Info() without asking.
    std::erase_if(items, [](auto& item) { return !item.Info(); });
    for (auto& item : items) {
        if (!item.period || !item.period->IsFinished() || item.IsComplete()) continue; // what is done waits for him
        const auto next = Renewed(item, config);
        if (next)
            item = *next;
        else
            item.expired = true;
    }

    std::vector<PassMissionItemData> sorted;
    for (auto& [category, limit] : PassTables::Instance().categories) {
        const auto open = Open(category, config);
        if (category == ACCUMULATE) {
            // Just the current link is shown, with the days as its count. Past the end of the
            // chain there is none.
            if (size_t(links) < open.size()) sorted.push_back({open[size_t(links)]->mid, days});
            continue;
        }
        // Once the chain is over something else takes its place.
        const bool isChainOpen = size_t(links) < Open(ACCUMULATE, config).size();
        // A limit of 3 gives two places while the chain goes on, and three after it. A limit of 0
        // means all open rows.
        const int wanted = limit - (category == SELECT && isChainOpen ? 1 : 0);
        size_t left = wanted > 0 ? size_t(wanted) : open.size();
        // What is there already keeps its place before anything new comes in. Whatever isn't
        // copied to sorted is gone at the end.
        for (auto& item : items)
            if (item.Info()->cid == category && left > 0) {
                sorted.push_back(item);
                --left;
            }
        // For SELECT the row itself isn't used: the loop just limits the tries, and the choice is
        // random.
        for (auto info : open) {
            if (left == 0) break;
            if (category != SELECT && FindRow(sorted, &PassMissionItemData::mid, info->mid)) continue;
            const auto next = category == SELECT ? PickSelectMission(config) : Begin(*info);
            if (!next) break;
            sorted.push_back(*next);
            items.push_back(*next); // so that the next one is something else
            --left;
        }
    }
    items = std::move(sorted);
}

void PassMissions::Count(PassMissionKind kind, const std::string& blockID, bool hasPassItem) {
    for (auto& item : items) {
        const PassMissionInfo& info = *item.Info();
        // One action may count for several missions. The block must match exactly, and those that
        // are pausing get nothing.
        if (info.mission == kind && info.block == blockID && !item.expired && (info.cid != PASS || hasPassItem))
            ++item.currentCount;
    }
}

// A clock that is set ahead brings no day.
void PassMissions::LookIn() {
    // The first time there is no earlier day to compare with. However long he was away, one call
    // adds one day.
    if (days > 0 && !DayMark{lastDay, since}.HasPassed()) return;
    ++days;
    lastDay = TimeManager::Instance().GetNow();
    since = Instant::Now();
}

int PassMissions::CompleteCount() const { return int(std::ranges::count_if(items, &PassMissionItemData::IsComplete)); }

std::vector<const PassMissionInfo*> PassMissions::Take(const PassConfig& config) {
    std::vector<const PassMissionInfo*> taken;
    for (auto& item : items) {
        if (!item.IsComplete()) continue;
        const PassMissionInfo& info = *item.Info();
        if (info.cid == ACCUMULATE) continue;
        // With a count of 10 and 23 done it is taken twice, and 3 stay for the next time. The
        // count in the table must be at least 1.
        const int times = info.cid == SELECT ? 1 : item.currentCount / info.count;
        taken.insert(taken.end(), size_t(times), &info);
        item.currentCount -= times * info.count;
        // Without a period it stays in the list and goes on counting at once; the others pause for
        // their delay.
        if (!item.period) continue;
        item.expired = true;
        item.period = CountdownTimer(info.delay);
    }
    const auto chain = Open(ACCUMULATE, config);
    // The chain was skipped above, as it is paid here by days. With links at 1, 3 and 7 days,
    // someone on day 3 who has taken none gets two.
    for (; size_t(links) < chain.size() && chain[size_t(links)]->count <= days; ++links)
        taken.push_back(chain[size_t(links)]);
    Renew(config);
    return taken;
}
