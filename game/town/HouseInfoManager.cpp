#include "game/town/HouseInfoManager.h"

#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/town/QuestManager.h"

MODULE(HouseInfoManager)

void HouseInfoManager::Init() {
    rows = Table<HouseInfo>("HouseInfoExcel.Base", "HouseInfo");
    std::ranges::stable_sort(rows, {}, &HouseInfo::index);
}

const HouseInfo* HouseInfoManager::GetHouseInfo(const std::string& hid) const {
    auto row = std::ranges::find(rows, hid, &HouseInfo::hid);
    return row == rows.end() ? nullptr : &*row;
}

bool HouseInfoManager::IsOwnedHouse(const std::string& hid) const {
    return std::ranges::count(userData->houses, hid, &OwnedHouseInfo::houseId) > 0;
}

void HouseInfoManager::AddOwnedHouse(const std::string& hid) {
    auto info = GetHouseInfo(hid);
    if (info && !IsOwnedHouse(hid)) userData->houses.push_back({info->category, hid});
}

std::vector<std::string> HouseInfoManager::GetOwnedHouses(HouseKind kind) const {
    std::vector<std::string> owned;
    for (auto& row : rows)
        if (row.category == kind && IsOwnedHouse(row.hid)) owned.push_back(row.hid);
    return owned;
}

std::string HouseInfoManager::GetCurrentHouseID(HouseKind kind) const {
    auto& current = userData->currentHouseInfos;
    auto found = std::ranges::find(current, kind, &CurrentHouseInfo::houseKind);
    return found == current.end() ? "" : found->currentHouseID;
}

void HouseInfoManager::SetCurrentHouse(HouseKind kind, const std::string& hid) {
    auto& current = userData->currentHouseInfos;
    std::erase_if(current, [&](auto& info) { return info.houseKind == kind; });
    current.push_back({kind, hid});
}

std::vector<const HouseInfo*> HouseInfoManager::Unlock() {
    std::vector<const HouseInfo*> fresh;
    for (auto& row : rows) {
        if (row.unlock_quest.empty() || IsOwnedHouse(row.hid)) continue;
        if (!QuestManager::Instance().IsQuestReceived(row.unlock_quest)) continue;
        AddOwnedHouse(row.hid);
        SetCurrentHouse(row.category, row.hid);
        fresh.push_back(&row);
    }
    return fresh;
}
