#include "game/town/OutGameManager.h"

#include "game/core/AppEventLog.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/ModuleLists.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/UserInfoSaveData.h"
#include "game/core/VisitSteps.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIPopupDayComplete.h"
#include "game/town/quests/UIPopupQuestClear.h"
#include "game/town/quests/UIPopupQuestInfo.h"
#include "game/ui/OutGameObjectUIRoot.h"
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

// How hard the quest was.
void SendQuestClearStats(const std::string& questID) {
    auto& user = UserInfoSaveData::Instance();
    auto send = [&](AppEventName event, AppEventLog::Parameters values) {
        AppEventLog::SendEventAction(event, questID, values);
    };
    auto text = [](int number) { return std::to_string(number); };
    send(AppEventName::ENERGY_USE, {{"energy_Use_Per_Quest", text(user.GetEnergyUsePerQuest())},
                                    {"energe_Total_Use", text(user.GetEnergyTotalUse())}});
    send(AppEventName::BUUBLE_TOTAL_GET, {{"bubble_Total_Get", text(user.GetBubbleTotalGet())}});
    send(AppEventName::BUBBLE_GET_ADS, {{"bubble_Get_Ads_Per_Quest", text(user.GetBubbleAdsPerQuest())},
                                        {"bubble_Total_Get_Ads", text(user.GetBubbleTotalAds())}});
    send(AppEventName::BUBBLE_GET_JEWEL, {{"bubble_Get_Jewel_Per_Quest", text(user.GetBubbleJewelPerQuest())},
                                          {"bubble_Total_Get_Jewel", text(user.GetBubbleTotalJewel())}});
    user.ResetEnergyUsePerQuest();
    user.ResetBubblePerQuest();
}

// Out of sight for as long as this lives.
class Away {
public:
    explicit Away(SceneObject* its) : thing(its) {
        if (thing) thing->SetActive(false);
    }
    Away(const Away&) = delete;
    Away& operator=(const Away&) = delete;
    ~Away() {
        if (thing) thing->SetActive(true);
    }

private:
    Ref<SceneObject> thing;
};

OutGameObject* Asker() {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    return quest ? OutGameObjectRegistry::Instance().Find(quest->characterID) : nullptr;
}

} // namespace

VISIT_STEP(Camera) {
    co_await NextFrame(); // once everything stands there
    auto asker = Asker();
    if (!asker) asker = OutGameObjectRegistry::Instance().Find("CHAR_EDEN");
    if (asker) TownLand::Instance()->Show(asker->UIRoot());
}

// Nobody gets away to the board before he has heard what for.
VISIT_STEP(Uncover) {
    std::optional<InputBan> ban;
    if (!QuestManager::Instance().GetCurrentQuest()) ban.emplace();
    SceneManager::Instance()->isWait = false;
    co_await Until([] { return !SceneManager::Instance()->IsCovered(); });
}

VISIT_STEP(DayClear) {
    auto& quests = QuestManager::Instance();
    if (auto finished = quests.GetFinishedDay()) quests.ClearQuest(finished->dayID);
    const DayInfo* day = quests.GetUnseenDay();
    if (!day) co_return;
    HiddenHud hidden;
    co_await TimelinePlayer::Instance()->Play(day->clearTimelineID);
    quests.SetDaySeen(*day);
    auto open = [day](auto& popup) { popup.Open(day->GetDayNumber()); };
    auto evening = UIManager::Instance()->OpenPopup<UIPopupDayComplete>(open, SoundId::NONE);
    TownLand::Instance()->SetLand(); // some things were there for a day only
    co_await WaitForPopupClose(evening);
    Unasked::Rest(); // nobody sells anything on such an evening
    if (quests.IsAllQuestCleared()) co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupQuestInfo>());
}

VISIT_STEP(ReceiveQuests) {
    for (auto quest : QuestManager::Instance().GetReceivableQuests()) {
        if (!QuestManager::Instance().ReceiveQuest(quest->questID)) continue;
        OutGameManager::isQuestPopupOpen = true;
        co_await TimelinePlayer::Instance()->Play(quest->receiveTimelineID);
    }
}

VISIT_STEP(Music) {
    GameManager::GetManager()->PlayBGM();
    co_return;
}

VISIT_STEP(TownMarks) {
    InputBan ban;
    Ref<OutGameObject> neighbour = Asker();
    co_await TownLand::Instance()->LookBack(neighbour ? &neighbour->UIRoot() : nullptr);
    if (neighbour) OutGameObjectUIRoot::Instance()->MakeUIObject(neighbour->UIRoot(), "UIOutGameObjectQuestMark");
}

// What comes next opens by itself, but not on top of what the player has opened.
VISIT_STEP(PlayerIsFree) {
    co_await Until([] { return !UIManager::Instance()->IsOpenPopup(); });
}

// New quests show themselves, and so do those that are ready to be handed in. The first ones belong to the lessons.
VISIT_STEP(QuestPopup) {
    auto& quests = QuestManager::Instance();
    auto quest = quests.GetCurrentQuest();
    const bool isReady = quest && quests.IsQuestClearReady(*quest);
    if (!std::exchange(*OutGameManager::isQuestPopupOpen, false) && !isReady && quests.IsQuestCleared("Q_001_04"))
        co_return;
    co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupQuestInfo>());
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
    for (auto& name : steps)
        if (auto step = VisitSteps::known.find(name); step != VisitSteps::known.end())
            Scheduler().Enqueue([this, step] { return TakeTurn(step->first, step->second()); }, name, priority);
}

// A step that waits for a server, or for whatever else can't be seen, doesn't hold up the others.
Routine OutGameManager::TakeTurn(std::string name, Routine step) {
    constexpr double patience = 5;
    const RoutineHandle turn = StartRoutine(Contain("The step " + name, std::move(step)));
    for (double since = Time::now; !turn.Done(); co_await NextFrame()) {
        const bool isCovered = SceneManager::Instance()->IsCovered() && !SceneManager::Instance()->isWait;
        if (isCovered || !Unasked::IsFree()) since = Time::now;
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

void OutGameManager::OpenPopupQuestInfo() { UIManager::Instance()->OpenPopup<UIPopupQuestInfo>(); }

void OutGameManager::QuestClear(const QuestInfo& quest) {
    SendQuestClearStats(quest.questID);
    constexpr int first = 100;               // before whatever else waits
    auto ban = std::make_shared<InputBan>(); // from now on, or a quick tap would take him away from it
    Scheduler().Enqueue([this, &quest, ban] { return Celebrate(quest); }, "what it changes", first);
    SceneStartScheduleCheck(first);
}

Routine OutGameManager::Celebrate(const QuestInfo& quest) {
    std::optional<HiddenHud> hidden(std::in_place);
    co_await TimelinePlayer::Instance()->Play(quest.clearTimelineID);
    // The town stays in sight, with nothing before it.
    Away marks(OutGameObjectUIRoot::Instance()->object), icons(UIManager::Instance()->GetSafeArea()->Find("Sides"));
    co_await TownLand::Instance()->Present(quest.clearTimelineID);
    auto open = [&quest](auto& popup) { popup.Show(quest); };
    Ref<UIPopupQuestClear> reward = UIManager::Instance()->OpenPopup<UIPopupQuestClear>(open, SoundId::EFFECT_reward);
    co_await Seconds(0.5); // until it covers the HUD
    hidden.reset();
    co_await WaitForPopupClose(reward);
}
