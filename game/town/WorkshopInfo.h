#pragma once

#include "game/core/Timers.h"
#include "game/economy/Pay.h"
#include "game/town/QuestManager.h"

// What workshops have in common: the thing in the town that is one, who works there, and the quests that announce and
// open it.
struct WorkshopInfo {
    RECORD(WorkshopInfo, outGameObjectID, startNoticeQuestID, startQuestID, face, roof)
    std::string outGameObjectID, startNoticeQuestID, startQuestID;
    std::string face, roof; // a picture, and a style of roofs

    bool IsOpen() const { return QuestManager::Instance().IsQuestCleared(startQuestID); }
    bool IsAnnounced() const { return !IsOpen() && QuestManager::Instance().IsQuestCleared(startNoticeQuestID); }
};

// What it costs to have the rest of the time done at once.
inline Price GetCompletePrice(const CountdownTimer& timer, float pricePerMinute) {
    const double minutes = std::max(0., timer.GetLeft().TotalSeconds()) / 60;
    return {UserGoodsKind::Jewel, std::max(1, int(std::ceil(minutes * pricePerMinute)))};
}
