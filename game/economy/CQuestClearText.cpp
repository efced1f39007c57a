/*
 * Picks a random text key for a character from the numbers that its table row allows.
 */
#include "game/economy/CQuestClearText.h"

#include "engine/base/Random.h"
#include "game/core/JsonTableAsset.h"

bool CQuestClearText::IsAllowedNumber(int number) const {
    // Whole entries are compared, so ignoring 12 still allows 1.
    return std::ranges::count(SplitNames(ignoreNumber), std::to_string(number)) == 0;
}

int CQuestClearText::PickNumber() const {
    std::vector<int> allowed;
    for (int number = 1; number <= textCount; number++)
        if (IsAllowedNumber(number)) allowed.push_back(number);
    // 0 can mean none because numbers start at 1; the search then goes on to the next row.
    return allowed.empty() ? 0 : Random::Shared().Pick(allowed);
}

std::string CQuestClearText::PickKey(const std::string& characterID) {
    for (auto& row : Table<CQuestClearText>("QuestClearTextExcel"))
        if (characterID.ends_with("_" + row.name))
            if (const int number = row.PickNumber()) return fmt::format("questClear_Text_{}_{:03}", row.name, number);
    return "";
}
