#include "game/town/SpotRewardInfoManager.h"

#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/core/WeightedRandomPicker.h"

MODULE(SpotRewardInfoManager)

static constexpr double respawnSeconds = 3 * 60 * 60;

void SpotRewardInfoManager::Init() {
    normal = Table<SpotRewardInfo>("SpotRewardInfoExcel");
    special = Table<SpotRewardInfo>("SpecialSpotRewardInfoExcel");
}

void SpotRewardInfoManager::Loaded() {
    for (auto& [place, data] : *runningSpots)
        if (data.respawn) data.respawn->LimitTo(respawnSeconds);
}

void SpotRewardInfoManager::Refresh(const std::vector<std::string>& places) {
    std::erase_if(*runningSpots, [&](auto& spot) {
        auto& [place, data] = spot;
        return std::ranges::find(places, place) == places.end() || (data.respawn && data.respawn->IsFinished());
    });
    constexpr size_t most = 3;
    while (runningSpots->size() < most) {
        std::vector<std::string> free;
        std::ranges::copy_if(places, std::back_inserter(free),
                             [&](auto& place) { return !runningSpots->contains(place); });
        if (free.empty() || !CreateRunningSpot(free[size_t(Random::Shared().Range(0, int(free.size())))])) return;
    }
}

bool SpotRewardInfoManager::CreateRunningSpot(const std::string& place) {
    constexpr int normalOnes = 4; // before a special one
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
    return spot == runningSpots->end() || spot->second.respawn ? nullptr : &spot->second;
}

void SpotRewardInfoManager::Receive(const std::string& place) {
    auto spot = Find(place);
    if (!spot) return;
    SaveDataManager::Instance().SaveTogether([&] {
        Rewards(spot->spotRewardInfo.jsonRewards).Receive(Rewards::OnArrival);
        GiveAway(place);
    });
    received();
}

void SpotRewardInfoManager::GiveAway(const std::string& place) {
    if (Find(place)) runningSpots->at(place).respawn = CountdownTimer(respawnSeconds);
}
