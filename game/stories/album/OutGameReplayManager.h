#pragma once

#include "game/core/GameManager.h"
#include "game/core/Run.h"
#include "game/town/quests/QuestInfo.h"

// A scene that shows once more what one of the town's wishes has changed, in the town as it was then. The evening's
// film belongs to the last wish of a day.
class OutGameReplayManager : public GameManager {
    COMPONENT(OutGameReplayManager, GameManager)

public:
    inline static PerRun<std::string> questID; // which one

    // All that the story had changed when this quest began, or this day ended.
    static std::vector<const TimelineInfo*> TimelinesBefore(const std::string& id);

    bool PlayBGM() override;

private:
    void Started() override;
    Routine Replay();
    static Routine Play(const QuestInfo& quest);
};
