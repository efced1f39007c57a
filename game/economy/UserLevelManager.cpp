/*
 * Turns the level table into running totals of experience and moves the player up one level at a
 * time. Init has to fill the entries before a level is looked up.
 */
#include "game/economy/UserLevelManager.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/economy/GoodsManager.h"

MEMBERS(UserLevelInfo, nextLevel, exp, jsonRewards)

MODULE(UserLevelManager)

void UserLevelManager::Init() {
    int sum = 0;
    for (auto& row : Table<UserLevelInfo>("UserLevelExcel")) {
        // The first entry is level 1, so the first row must lead to level 2, the next to 3.
        int expected = int(entries.size()) + 2;
        if (row.nextLevel != expected || row.exp <= 0)
            throw ContentError("UserLevelExcel", fmt::format("nextLevel {}", row.nextLevel),
                               fmt::format("level {} should come here, with exp above 0", expected));
        entries.push_back({sum, sum + row.exp, row.jsonRewards});
        sum += row.exp;
    }
    // The last level has no end. Rows of 100 and 150 give the ranges 0 to 100, 100 to 250, and
    // this one from 250.
    entries.push_back({sum, -1, {}});
}

Earned UserLevelManager::LevelUp(int exp) {
    auto goUp = [&] {
        if (!CanLevelUp(exp)) return false;
        SetLevel(*level + 1);
        return true;
    };
    // The rewards are looked up before goUp raises the level, so they belong to the level being
    // left.
    const Earned won = Earn(GetLevelRewards(), EarnPlacement::LEVEL_UP, goUp);
    if (!won) return won;
    levelReached(*level);
    AppEventLog::SendEventAction(AppEventName::LEVEL_UP, "", *level);
    return won;
}

void UserLevelManager::SetLevel(int to) {
    int before = std::exchange(*level, to);
    if (before != to) changed(before, to);
}

void UserLevelManager::Load() {
    int before = *level;
    ISaveLoad::Load();
    // Puts the former level back for a moment, so that SetLevel sees the difference and tells the
    // listeners. Saved values below 1 become 1.
    SetLevel(std::max(1, std::exchange(*level, before)));
    // The table may have grown steeper since the level was reached.
    auto& goods = GoodsManager::Instance();
    if (int missing = Entry().startExp - goods.GetGoods(UserGoodsKind::Exp); missing > 0)
        goods.AddGoods(UserGoodsKind::Exp, missing);
}
