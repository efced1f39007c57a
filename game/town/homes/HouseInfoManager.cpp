/*
 * Joins the table of houses with the player's saved lists to tell what he owns and what stands on
 * a plot. Unlock brings in the story's houses, AddOwnedHouse and SetCurrentHouse those that he
 * wins or picks. Rows are found by a house's base id, while ownership and the current house go by
 * the full id.
 */
#include "game/town/homes/HouseInfoManager.h"

#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/Variation.h"
#include "game/town/quests/QuestManager.h"

MODULE(HouseInfoManager)

void HouseInfoManager::Init() {
    rows = Table<HouseInfo>("HouseInfoExcel.Base", "HouseInfo");
    // The index counts within a plot, so rows of different plots mix, but those of one plot stay
    // in order, as GetHouseOf and GetOwnedHouses need.
    std::ranges::stable_sort(rows, {}, &HouseInfo::index);
}

const HouseInfo* HouseInfoManager::GetHouseInfo(const std::string& hid) const {
    return FindRow(rows, &HouseInfo::hid, Variation::BaseOf(hid));
}

bool HouseInfoManager::IsOwnedHouse(const std::string& hid) const {
    return FindRow(userData->houses, &OwnedHouseInfo::houseId, hid);
}

void HouseInfoManager::AddOwnedHouse(const std::string& hid) {
    auto info = GetHouseInfo(hid);
    if (info && !IsOwnedHouse(hid)) userData->houses.push_back({int(info->category), hid});
}

std::vector<std::string> HouseInfoManager::GetOwnedHouses(HouseKind kind) const {
    std::vector<std::string> owned;
    for (auto& row : rows)
        for (auto& its : userData->houses)
            if (row.category == kind && Variation::BaseOf(its.houseId) == row.hid) owned.push_back(its.houseId);
    return owned;
}

std::string HouseInfoManager::GetCurrentHouseID(HouseKind kind) const {
    auto current = FindRow(userData->currentHouseInfos, &CurrentHouseInfo::houseKind, int(kind));
    // An id that the table doesn't know counts as an empty plot, which Unlock can then fill again.
    return current && GetHouseInfo(current->currentHouseID) ? current->currentHouseID : "";
}

const HouseInfo* HouseInfoManager::GetBaseHouse(HouseKind kind) const {
    auto base = std::ranges::find_if(rows, [&](auto& row) { return row.category == kind && row.isbase; });
    return base == rows.end() ? nullptr : &*base;
}

std::optional<int> HouseInfoManager::GetWaitingDay(const std::string& hid) const {
    auto house = GetHouseInfo(hid);
    auto base = house ? GetBaseHouse(house->category) : nullptr;
    if (!base) return {};
    // The base house may be his without having shown itself: another would take its place before
    // he has seen it, so that one still has to wait.
    const bool isYetToBeSeen = GetCurrentHouseID(base->category) == base->hid && !IsAppearDirectionShown(base->hid);
    if (IsOwnedHouse(base->hid) && !isYetToBeSeen) return {};
    auto& quests = QuestManager::Instance();
    auto quest = quests.GetQuestInfo(base->unlock_quest);
    return quest ? std::optional(quests.GetDayInfo(quest->dayID)->GetDayNumber()) : std::nullopt;
}

void HouseInfoManager::SetCurrentHouse(HouseKind kind, const std::string& hid) {
    if (!GetWaitingDay(hid)) Place(kind, hid);
}

void HouseInfoManager::Place(HouseKind kind, const std::string& hid) {
    auto& current = userData->currentHouseInfos;
    std::erase_if(current, [&](auto& info) { return info.houseKind == int(kind); });
    current.push_back({int(kind), hid});
}

bool HouseInfoManager::IsAppearDirectionShown(const std::string& hid) const {
    auto house = FindRow(userData->houses, &OwnedHouseInfo::houseId, hid);
    // One that he doesn't own, or an empty id, has nothing left to show.
    return !house || house->isShowAppearDirection;
}

void HouseInfoManager::SetAppearDirectionShown(const std::string& hid) {
    for (auto& house : userData->houses)
        if (house.houseId == hid) house.isShowAppearDirection = true;
}

std::string HouseInfoManager::GetHouseOf(HouseKind kind, const std::string& questID) const {
    std::string house;
    // The last match wins. Ids compare as text, so their numbers need leading zeros, as in
    // Q_001_05.
    for (auto& row : rows) // in the story's order, as are the quests' ids
        if (row.category == kind && !row.unlock_quest.empty() && row.unlock_quest <= questID) house = row.hid;
    return house;
}

void HouseInfoManager::Unlock() {
    for (auto& row : rows) {
        const bool isEmpty = GetCurrentHouseID(row.category).empty(); // also if a save has lost what stood there
        // An owned house is put back only on an empty plot, or his own choice would be lost. If
        // all are owned, the first whose quest has come fills it and the later ones are skipped.
        if (row.unlock_quest.empty() || (IsOwnedHouse(row.hid) && !isEmpty)) continue;
        if (!QuestManager::Instance().IsQuestReceived(row.unlock_quest)) continue;
        AddOwnedHouse(row.hid);
        Place(row.category, row.hid);
    }
}
