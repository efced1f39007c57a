#pragma once

#include "game/economy/Pay.h"
#include "game/town/quests/QuestManager.h"

// What workshops have in common: the thing in the town that is one, who works there, and the quests that announce,
// open and close it.
struct WorkshopInfo {
    RECORD(WorkshopInfo, outGameObjectID, startNoticeQuestID, startQuestID, endQuestID, face, roof, sign)
    std::string outGameObjectID, startNoticeQuestID, startQuestID;
    std::string endQuestID; // empty if it stays
    std::string face, roof; // a picture, and a style of roofs
    std::string sign;       // a picture, for the way there

    bool IsOpen() const { return IsCleared(startQuestID) && !IsCleared(endQuestID); }
    bool IsAnnounced() const {
        return IsCleared(startNoticeQuestID) && !IsCleared(startQuestID) && !IsCleared(endQuestID);
    }

private:
    static bool IsCleared(const std::string& questID) { return QuestManager::Instance().IsQuestCleared(questID); }
};

// What it costs to have the rest of the time done at once.
inline Price GetCompletePrice(double secondsLeft, float pricePerMinute) {
    return {UserGoodsKind::Jewel, std::max(1, int(std::ceil(secondsLeft / 60 * pricePerMinute)))};
}
