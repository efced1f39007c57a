/*
 * Joins the table of looks with what the player's save says about them. Looks are owned by their
 * exact id, but their row is found by the base id, so variations share one row. After loading, the
 * base looks are added, and a kind without a valid choice gets one.
 */
#include "game/town/homes/AnimalInfoManager.h"

#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/Variation.h"

MODULE(AnimalInfoManager)

void AnimalInfoManager::Init() {
    rows = Table<AnimalInfo>("AnimalInfoExcel.Base", "AnimalInfo");
    std::ranges::stable_sort(rows, {}, &AnimalInfo::index);
}

void AnimalInfoManager::Loaded() {
    for (auto& row : rows) {
        if (!row.isbase) continue;
        AddOwnedAnimal(row.aid);
        // Only where nothing valid is chosen, so the player's own choice stays.
        if (GetCurrentAnimalID(row.category).empty()) SetCurrentAnimal(row.category, row.aid);
    }
}

const AnimalInfo* AnimalInfoManager::GetAnimalInfo(const std::string& aid) const {
    return FindRow(rows, &AnimalInfo::aid, Variation::BaseOf(aid));
}

bool AnimalInfoManager::IsOwnedAnimal(const std::string& aid) const {
    return FindRow(userData->animals, &OwnedAnimalInfo::animalID, aid);
}

void AnimalInfoManager::AddOwnedAnimal(const std::string& aid) {
    auto row = GetAnimalInfo(aid);
    if (row && !IsOwnedAnimal(aid)) userData->animals.push_back({int(row->category), aid});
}

std::vector<std::string> AnimalInfoManager::GetOwnedAnimals(AnimalKind kind) const {
    std::vector<std::string> owned;
    // The rows are the outer loop, so the result has their order and not that in which the looks
    // were got.
    for (auto& row : rows)
        for (auto& its : userData->animals)
            if (row.category == kind && Variation::BaseOf(its.animalID) == row.aid) owned.push_back(its.animalID);
    return owned;
}

std::string AnimalInfoManager::GetCurrentAnimalID(AnimalKind kind) const {
    auto current = FindRow(userData->currentAnimalInfos, &CurrentAnimalInfo::animalKind, int(kind));
    // A saved look without a row counts as none.
    return current && GetAnimalInfo(current->currentAnimalID) ? current->currentAnimalID : "";
}

void AnimalInfoManager::SetCurrentAnimal(AnimalKind kind, const std::string& aid) {
    auto& current = userData->currentAnimalInfos;
    // The old entry goes first, so a kind has at most one.
    std::erase_if(current, [&](auto& info) { return info.animalKind == int(kind); });
    current.push_back({int(kind), aid});
}
