#include "game/tutorial/TutorialManager.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"

MODULE(TutorialManager)

void TutorialManager::MarkPlayed(const std::string& id) {
    if (!playList->insert(id).second) return;
    Save();
    SaveDataManager::Instance().Flush();
}

void TutorialManager::Loaded() {
    for (auto& [before, now] : renamed)
        if (playList->erase(before)) playList->insert(now);
}
