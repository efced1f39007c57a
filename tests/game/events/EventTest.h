#pragma once

#include "game/town/quests/QuestManager.h"
#include "tests/game/board/BoardTest.h"

// Somebody on the board while an event is on. The event itself looks at the clock every other second.
class EventTest : public BoardTest {
protected:
    void Begin(const std::string& quest, const Blocks& blocks = {}) {
        Start(Saved(blocks));
        QuestManager::Instance().JumpTo(quest);
        PassHours(0);
    }
    void PassHours(double hours) {
        now += TimeSpan::FromHours(hours);
        Steps(130);
    }
    void PassDays(double days) { PassHours(24 * days); }
};
