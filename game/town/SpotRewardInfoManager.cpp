/*
 * Fills the free places with gifts drawn by weight from two tables, and remembers them between
 * sessions. Refresh clears out what is over and tops up; Find gives only what can still be taken;
 * Receive and GiveAway both end by noting the time. That time hides the gift and later frees its
 * place.
 */
#include "game/town/SpotRewardInfoManager.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/WeightedRandomPicker.h"

MODULE(SpotRewardInfoManager)

static constexpr TimeSpan respawnTime{3 * TimeSpan::hour};

void SpotRewardInfoManager::Init() {
    normal = Table<SpotRewardInfo>("SpotRewardInfoExcel");
    special = Table<SpotRewardInfo>("SpecialSpotRewardInfoExcel");
}

void SpotRewardInfoManager::Refresh(const std::vector<std::string>& places) {
    // A gift taken at 12:00 keeps its entry until the first refresh from 15:00 on. Till then it
    // counts as one of the three, so nothing new comes in its stead.
    std::erase_if(*runningSpots, [&](auto& spot) {
        auto& [place, data] = spot;
        const bool isOver = data.getRewardDateTime && Instant::Now() - *data.getRewardDateTime >= respawnTime;
        return isOver || std::ranges::find(places, place) == places.end();
    });
    constexpr size_t most = 3;
    while (runningSpots->size() < most) {
        std::vector<std::string> free;
        std::ranges::copy_if(places, std::back_inserter(free),
                             [&](auto& place) { return !runningSpots->contains(place); });
        // Without a free place or a row to draw from the loop would never end, so both leave it.
        if (free.empty() || !CreateRunningSpot(Random::Shared().Pick(free))) return;
    }
}

bool SpotRewardInfoManager::CreateRunningSpot(const std::string& place) {
    constexpr int normalOnes = 4; // before a special one
    // The count goes from 0 to 4 over four normal gifts; the fifth finds 4, is special and sets it
    // back to 0.
    const bool isSpecial = *count >= normalOnes;
    std::vector<std::pair<SpotRewardInfo, int>> rows;
    for (auto& row : isSpecial ? special : normal) rows.emplace_back(row, row.ratio);
    if (rows.empty()) return false;
    *count = isSpecial ? 0 : *count + 1;
    (*runningSpots)[place] = {WeightedRandomPicker(rows).Pick(), isSpecial, {}};
    return true;
}

const SpotRewardData* SpotRewardInfoManager::Find(const std::string& place) const {
    auto spot = runningSpots->find(place);
    return spot == runningSpots->end() || spot->second.getRewardDateTime ? nullptr : &spot->second;
}

Earned SpotRewardInfoManager::Receive(const std::string& place) {
    auto spot = Find(place);
    if (!spot) return {};
    // GiveAway marks the entry but doesn't erase it, so spot still points at it afterwards.
    auto take = [&] {
        GiveAway(place);
        received();
        return true;
    };
    const EarnSource source = spot->isSpecial ? EarnSource::ADS : EarnSource::FREE;
    return Earn(spot->spotRewardInfo.jsonRewards, EarnPlacement::SPOT, take, source);
}

void SpotRewardInfoManager::GiveAway(const std::string& place) {
    // One that is taken already isn't found, so a second call can't put off the time at which its
    // place is free again.
    if (Find(place)) runningSpots->at(place).getRewardDateTime = Instant::Now();
}
