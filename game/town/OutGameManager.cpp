#include "game/town/OutGameManager.h"

#include "game/core/ModuleLists.h"
#include "game/core/SceneManager.h"
#include "game/platform/SoundManager.h"
#include "game/town/QuestManager.h"
#include "game/town/TownLand.h"
#include "game/town/UIPopupDayComplete.h"
#include "game/town/UIPopupQuestClear.h"
#include "game/town/UIPopupQuestInfo.h"
#include "game/ui/UIManager.h"

REGISTER(OutGameManager, GoInGame, OpenPopupQuestInfo)

void OutGameManager::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::town);
}

void OutGameManager::Started() {
    GameManager::Started();
    PlayBGM();
    Scheduler().Enqueue([] { SceneManager::Instance()->isWait = false; }, "uncover");
    SceneStartScheduleCheck();
}

bool OutGameManager::PlayBGM() {
    SoundManager::PlayBgm(BgmId::BGM_area);
    return true;
}

void OutGameManager::SceneStartScheduleCheck() {
    Scheduler().Enqueue([this] { return DayClearRoutine(); }, "end of the day");
    Scheduler().Enqueue([this] { return ReceiveQuests(); }, "next quest");
    Scheduler().Enqueue([this] { return QuestPopupRoutine(); }, "quest popup");
}

Routine OutGameManager::DayClearRoutine() {
    auto day = QuestManager::Instance().GetFinishedDay();
    if (!day) co_return;
    QuestManager::Instance().ClearQuest(day->dayID);
    TownLand::Instance()->SetLand(); // some things were there for a day only
    auto open = [day](auto& popup) { popup.Open(day->GetDayNumber()); };
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupDayComplete>(open, SoundId::NONE));
}

Routine OutGameManager::ReceiveQuests() {
    for (auto quest : QuestManager::Instance().GetReceivableQuests()) {
        if (!QuestManager::Instance().ReceiveQuest(quest->questID)) continue;
        isQuestPopupOpen = true;
        co_await TownLand::Instance()->Grow(quest->receiveTimelineID);
    }
}

// New quests show themselves, and so do those that are ready to be handed in. The first ones belong to the lessons.
Routine OutGameManager::QuestPopupRoutine() {
    auto& quests = QuestManager::Instance();
    auto quest = quests.GetCurrentQuest();
    const bool isReady = quest && quests.IsQuestClearReady(*quest);
    if (!std::exchange(*isQuestPopupOpen, false) && !isReady && quests.IsQuestCleared("Q_001_04")) co_return;
    OpenPopupQuestInfo();
    co_await Until([] { return !UIManager::Instance()->FindPopup<UIPopupQuestInfo>(); });
}

void OutGameManager::OpenPopupQuestInfo() { UIManager::Instance()->OpenPopup<UIPopupQuestInfo>(); }

void OutGameManager::QuestClear(const QuestInfo& quest) {
    Scheduler().Enqueue([&quest] { return TownLand::Instance()->Grow(quest.clearTimelineID); }, "what it changes");
    Scheduler().Enqueue([this, &quest] { return OpenPopupReward(quest); }, "reward");
    SceneStartScheduleCheck();
}

Routine OutGameManager::OpenPopupReward(const QuestInfo& quest) {
    co_await Seconds(0.5);
    auto open = [&quest](auto& popup) { popup.Show(quest); };
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupQuestClear>(open, SoundId::EFFECT_reward));
}
