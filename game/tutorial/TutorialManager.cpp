#include "game/tutorial/TutorialManager.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"

MODULE(TutorialManager)

void TutorialManager::MarkPlayed(const std::string& id) {
    playList->insert(id);
    Save();
    SaveDataManager::Instance().Flush();
}
