#pragma once

#include "game/core/GameManager.h"
#include "game/core/Run.h"

struct QuestInfo;

// The town's scene manager.
class OutGameManager : public GameManager {
    COMPONENT(OutGameManager, GameManager)

public:
    void GoInGame() { SaveAndGo("InGame"); }
    bool IsHome() const override { return true; }
    bool PlayBGM() override;

    void OpenPopupQuestInfo();
    // The player has just cleared it: the town celebrates, and goes on with the story.
    void QuestClear(const QuestInfo& quest);
    // The next time that the town begins it shows the quest, whatever there is to say of it.
    inline static PerRun<bool> isQuestPopupOpen;

private:
    void RegisterModules() override;
    void Started() override;

    // What waits for the player: the end of a day, the next neighbour, his wishes.
    void SceneStartScheduleCheck();
    Routine DayClearRoutine();
    Routine ReceiveQuests();
    Routine QuestPopupRoutine();
    Routine OpenPopupReward(const QuestInfo& quest);
};
