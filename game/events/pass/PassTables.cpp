/*
 * Loads the tables of the monthly event and answers questions about a given month. Init joins the
 * steps to their configs, ConfigOf finds the config by date, and ToRewards turns a step's row into
 * something that can be earned. Houses and animals are listed by calendar month, and the year adds
 * its variation to their ids.
 */
#include "game/events/pass/PassTables.h"

SINGLETON(PassTables)
MEMBERS(PassConfig, index, unlock, unlock_date_start, unlock_date_end, count, repeat_require, repeat_reward)
MEMBERS(PassReward, index, step, goal, reward, count, special, special_count)
MEMBERS(PassHouse, month, hid, owner)
MEMBERS(PassAnimal, month, aid)
MEMBERS(PassYear, year, variation)
MEMBERS(PassCategory, cid, limit_count)
MEMBERS(PassMissionInfo, cid, mid, index, mission, block, count, reward_count, unlock, limit, delay)

void PassTables::Init() {
    configs = Table<PassConfig>(key, "PassConfig");
    // Steps are added in the order of their table, and that order decides which is reached first.
    for (auto& step : Table<PassReward>(key, "PassReward"))
        for (auto& config : configs)
            if (config.index == step.index) config.steps.push_back(step);
}

const PassConfig* PassTables::ConfigOf(DateTime month) const {
    auto config = std::ranges::find_if(
        configs, [&](auto& row) { return row.unlock_date_start <= month && month < row.unlock_date_end; });
    return config == configs.end() ? nullptr : &*config;
}

std::string PassTables::VariationOf(int year) const {
    auto row = FindRow(years, &PassYear::year, year);
    return row ? row->variation : "";
}

std::optional<PassHouse> PassTables::HouseOf(DateTime month) const {
    auto row = FindRow(houses, &PassHouse::month, month.Month());
    if (!row) return {};
    // A copy, so that the variation isn't added to the table's own row again with each call.
    PassHouse house = *row;
    house.hid += VariationOf(month.Year());
    return house;
}

std::optional<PassAnimal> PassTables::AnimalOf(DateTime month) const {
    auto row = FindRow(animals, &PassAnimal::month, month.Month());
    if (!row) return {};
    PassAnimal animal = *row;
    animal.aid += VariationOf(month.Year());
    return animal;
}

Rewards PassTables::ToRewards(const PassReward& row, bool isSpecial, DateTime month) const {
    const auto& [what, count] = isSpecial ? std::tie(row.special, row.special_count) : std::tie(row.reward, row.count);
    if (auto kind = ParseEnum<UserGoodsKind>(what)) return {.goods = {{*kind, count}}};
    if (what == Rewards::PostID) return {.stampBoxes = std::vector<std::string>(size_t(count), Rewards::PostID)};
    // Everything that is neither goods nor a stamp box is a block, once for each count. Special
    // prizes go on if they name nothing, which means the house, or name the animal.
    if (!isSpecial || (!what.empty() && what != Rewards::AnimalID))
        return {.blockIDs = std::vector<std::string>(size_t(count), what)};
    const auto house = HouseOf(month);
    const auto animal = AnimalOf(month);
    if (what.empty() && house) return {.houseIds = {house->hid}};
    if (!what.empty() && animal) return {.animalIds = {animal->aid}};
    // Reached when the month has no house or animal to give, so the step still pays something.
    return {.goods = {{UserGoodsKind::Coin, 3000}}};
}
