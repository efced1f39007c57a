#include "game/town/InGameHintQuestModule.h"

#include "game/core/GameManager.h"
#include "game/town/InGameQuestWindow.h"

REGISTER(InGameHintQuestModule)

bool InGameHintQuestModule::CanPlay() {
    auto window = GameManager::GetManager()->GetObject<InGameQuestWindow>();
    target = window ? window->WaitsForTap() : nullptr;
    return target;
}
