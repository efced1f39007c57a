#pragma once

#include "engine/base/Json.h"

// What somebody says in praise of a finished quest: the texts questClear_Text_<name>_001 and so on.
struct CQuestClearText {
    RECORD(CQuestClearText, name, textCount, ignoreNumber)
    std::string name;
    int textCount = 0;
    std::string ignoreNumber; // those that aren't used, "2, 5"

    bool IsAllowedNumber(int number) const;
    // 0 if none is left.
    int PickNumber() const;

    // The key of one of a neighbour's texts, or nothing if he has none: PickKey("CHAR_EDEN").
    static std::string PickKey(const std::string& characterID);
};
