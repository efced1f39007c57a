#include "game/town/OutGameManager.h"

#include "game/core/JsonTableAsset.h"
#include "game/core/ModuleLists.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/VisitSteps.h"
#include "game/platform/SoundManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/StoryVisit.h"
#include "game/town/quests/UIPopupQuestInfo.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(OutGameManager, GoInGame, OpenPopupQuestInfo)

namespace {

// From a quest on there is other music. The last row that has come true counts.
struct OutGameBGMInfo {
    RECORD(OutGameBGMInfo, questID, questState, bgm)
    std::string questID;
    QuestHistoryState questState = QuestHistoryState::Receive;
    BgmId bgm = BgmId::BGM_area;

    bool HasCome() const {
        auto& quests = QuestManager::Instance();
        return questState == QuestHistoryState::Clear ? quests.IsQuestCleared(questID)
                                                      : quests.IsQuestReceived(questID);
    }
};

} // namespace

VISIT_STEP(Uncover) {
    // Nobody gets away to the board before he has heard what for.
    std::optional<InputBan> ban;
    if (!QuestManager::Instance().GetCurrentQuest()) ban.emplace();
    SceneManager::Instance()->isWait = false;
    co_await Until([] { return !SceneManager::Instance()->IsCovered(); });
    // At first there is nothing but the town, and time to look at it.
    if (!QuestManager::Instance().GetCurrentDayInfo()) co_await Seconds(2);
}

VISIT_STEP(Music) {
    GameManager::GetManager()->PlayBGM();
    co_return;
}

// What comes next opens by itself, but not on top of what the player has opened.
VISIT_STEP(PlayerIsFree) {
    co_await Until([] { return !UIManager::Instance()->IsOpenPopup(); });
}

void OutGameManager::RegisterModules() {
    GameManager::RegisterModules();
    RegisterList(ModuleLists::town);
}

void OutGameManager::Started() {
    GameManager::Started();
    Contain("Playing music", [this] { PlayBGM(); }); // or the cover would never lift
    Enqueue(VisitSteps::arrival);
    SceneStartScheduleCheck();
}

void OutGameManager::Enqueue(const std::vector<std::string>& steps, std::optional<int> priority) {
    for (auto& name : steps) Scheduler().Enqueue([this, name] { return TakeTurn(name); }, name, priority);
}

// A step that waits for a server, or for whatever else can't be seen, doesn't hold up the others.
Routine OutGameManager::TakeTurn(std::string name) {
    constexpr double patience = 5;
    const RoutineHandle turn = StartRoutine(Contain("The step " + name, VisitSteps::known.at(name)()));
    for (double since = Time::now; !turn.Done(); co_await NextFrame()) {
        const bool keepsCover = SceneManager::Instance()->isWait; // until one of the next steps lifts it
        if (!keepsCover && !Unasked::IsFree()) since = Time::now;
        if (Time::now - since < patience) continue;
        LogWarning("The step {} takes long, so the others go on", name);
        break;
    }
}

bool OutGameManager::PlayBGM() {
    const auto rows = Table<OutGameBGMInfo>("OutGameBGMInfoExcel.Base");
    const auto last = std::ranges::find_if(std::views::reverse(rows), &OutGameBGMInfo::HasCome);
    SoundManager::PlayBgm(last == rows.rend() ? BgmId::BGM_area : last->bgm);
    return true;
}

void OutGameManager::SceneStartScheduleCheck(std::optional<int> priority) { Enqueue(VisitSteps::news, priority); }

void OutGameManager::GoInGame() { SaveAndGo("InGame"); }

void OutGameManager::GoInGameCharacterStory() { SaveAndGo("InGameCharacterStory"); }
void OutGameManager::GoOutGameReplay() { SaveAndGo("OutGameReplay", true); }

void OutGameManager::OpenPopupQuestInfo() { UIManager::Instance()->OpenPopup<UIPopupQuestInfo>(); }

void OutGameManager::QuestClear(const QuestInfo& quest, const Earned& won) {
    constexpr int first = 100;               // before whatever else waits
    auto ban = std::make_shared<InputBan>(); // from now on, or a quick tap would take him away from it
    Scheduler().Enqueue([&quest, won, ban] { return StoryVisit::Celebrate(quest, won); }, "what it changes", first);
    SceneStartScheduleCheck(first);
}
