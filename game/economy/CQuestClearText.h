#pragma once

#include "engine/base/Json.h"
#include "engine/base/Random.h"

// What somebody may say when a quest is done: the texts questClear_Text_<name>_001 and so on.
struct CQuestClearText {
    RECORD(CQuestClearText, name, textCount, ignoreNumber)
    std::string name;
    int textCount = 0;
    std::string ignoreNumber; // those that aren't used, "2, 5"

    bool IsAllowedNumber(int number) const {
        return std::ranges::count(SplitNames(ignoreNumber), std::to_string(number)) == 0;
    }
    // 0 if none is left.
    int PickNumber() const {
        std::vector<int> allowed;
        for (int number = 1; number <= textCount; number++)
            if (IsAllowedNumber(number)) allowed.push_back(number);
        return allowed.empty() ? 0 : allowed[size_t(Random::Shared().Range(0, int(allowed.size())))];
    }
};
