#pragma once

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
