#include "game/town/InGameHintQuestModule.h"

#include "game/core/GameManager.h"
#include "game/town/InGameQuestWindow.h"
#include "game/town/QuestManager.h"

REGISTER(InGameHintQuestModule)

bool InGameHintQuestModule::CanPlay() {
    auto window = GameManager::GetManager()->GetObject<InGameQuestWindow>();
    auto quest = QuestManager::Instance().GetCurrentQuest();
    if (!window || !quest) return false;
    auto items = window->MissionItems(); // those that are ready hang first
    target = !items.empty() && items[0]->IsClearReady()           ? items[0]->object
             : QuestManager::Instance().IsQuestClearReady(*quest) ? &window->Neighbour()
                                                                  : nullptr;
    return target;
}
