/*
 * Answers which houses the player owns and which one stands for each kind, from a table and from
 * his saved data. Init has to read the table before the lookups can find anything. What he owns
 * and has chosen lies in userData, which Unlock fills from the quests he has received. Changes
 * stay in memory here, so a caller that wants them kept has to save.
 */
#include "game/town/HouseInfoManager.h"

#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/town/QuestManager.h"

MODULE(HouseInfoManager)

void HouseInfoManager::Init() {
    rows = Table<HouseInfo>("HouseInfoExcel.Base", "HouseInfo");
    // Rows with the same index keep the order of the table. GetOwnedHouses lists the houses in
    // this order.
    std::ranges::stable_sort(rows, {}, &HouseInfo::index);
}

const HouseInfo* HouseInfoManager::GetHouseInfo(const std::string& hid) const {
    auto row = std::ranges::find(rows, hid, &HouseInfo::hid);
    // The pointer leads into rows, so it is good only until Init reads them anew. An unknown id
    // gives null.
    return row == rows.end() ? nullptr : &*row;
}

bool HouseInfoManager::IsOwnedHouse(const std::string& hid) const {
    return std::ranges::count(userData->houses, hid, &OwnedHouseInfo::houseId) > 0;
}

void HouseInfoManager::AddOwnedHouse(const std::string& hid) {
    auto info = GetHouseInfo(hid);
    // An id that isn't in the table is dropped, and a house he has already isn't added twice.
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
    // Taking out the old entry first leaves one for each kind, also if there was none before.
    std::erase_if(current, [&](auto& info) { return info.houseKind == kind; });
    current.push_back({kind, hid});
}

bool HouseInfoManager::IsAppearDirectionShown(const std::string& hid) const {
    auto& owned = userData->houses;
    auto house = std::ranges::find(owned, hid, &OwnedHouseInfo::houseId);
    // A house he doesn't own counts as shown.
    return house == owned.end() || house->isShowAppearDirection;
}

void HouseInfoManager::SetAppearDirectionShown(const std::string& hid) {
    for (auto& house : userData->houses)
        if (house.houseId == hid) house.isShowAppearDirection = true;
}

void HouseInfoManager::Unlock() {
    for (auto& row : rows) {
        // Skipping what he owns keeps his own choice: otherwise each call would put the quest's
        // house back in its place.
        if (row.unlock_quest.empty() || IsOwnedHouse(row.hid)) continue;
        if (!QuestManager::Instance().IsQuestReceived(row.unlock_quest)) continue;
        AddOwnedHouse(row.hid);
        // If two houses of a kind come in one call, the later row is the one that stands.
        SetCurrentHouse(row.category, row.hid);
    }
}
