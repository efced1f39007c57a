#include "game/tutorial/TutorialManager.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"

MODULE(TutorialManager)

void TutorialManager::MarkPlayed(const std::string& id) {
    if (!playList->insert(id).second) return;
    Save();
    SaveDataManager::Instance().Flush();
}

int TutorialManager::BackAtBoard() {
    const Instant now = Instant::Now(), last = std::exchange(*lastAtBoard, now);
    return last == Instant() ? 0 : (now - last).Days();
}

// A damaged entry; lessons without a name may come again and again.
void TutorialManager::Loaded() { playList->erase(""); }
