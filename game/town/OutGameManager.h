#pragma once

#include "game/core/GameManager.h"
#include "game/core/Run.h"

class Earned;
struct QuestInfo;

// The town's scene manager. What a visit goes through is in VisitSteps.h, the story's part of it in StoryVisit.cpp.
class OutGameManager : public GameManager {
    COMPONENT(OutGameManager, GameManager)

public:
    void GoInGame();
    void GoInGameCharacterStory(); // to the story that he is playing
    void GoOutGameReplay();        // the diary shows an earlier day
    bool IsHome() const override { return true; }
    // What the story has come to says which piece it is.
    bool PlayBGM() override;

    void OpenPopupQuestInfo();
    // The player has just cleared it: the town celebrates, and goes on with the story.
    void QuestClear(const QuestInfo& quest, const Earned& won);
    // Shows what waits for the player now: the end of a day, the next neighbour, his wishes.
    void SceneStartScheduleCheck(std::optional<int> priority = {});
    // The next time it does so it shows the quest, whatever there is to say of it.
    inline static PerRun<bool> isQuestPopupOpen;

private:
    void RegisterModules() override;
    void Started() override;
    void Enqueue(const std::vector<std::string>& steps, std::optional<int> priority = {});
    Routine TakeTurn(std::string name);
};
