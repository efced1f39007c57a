/*
 * Plays the story's scenes in the town, on a visit and after a cleared quest. The steps close a
 * finished day with its film, receive new quests, mark the neighbour who asks and open his wishes.
 * They share OutGameManager::isQuestPopupOpen: ReceiveQuests raises it, TownMarks reads it to turn
 * the camera, and ShowWishes takes it down. InputBan and HiddenHud hold for as long as their
 * variables live, so where these are declared decides what the player sees and can touch.
 */
#include "game/town/quests/StoryVisit.h"

#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/UserInfoSaveData.h"
#include "game/core/VisitSteps.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/platform/SoundId.h"
#include "game/settings/UIPopupReview.h"
#include "game/town/CameraController.h"
#include "game/town/OutGameManager.h"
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

namespace {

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
    // After the events, which have to read the numbers of this quest before they start again for
    // the next.
    user.ResetEnergyUsePerQuest();
    user.ResetBubblePerQuest();
}

// Null without a current quest, and also when its neighbour isn't registered in the town, so
// callers check for both at once.
SceneObject* Asker() {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    auto neighbour = quest ? OutGameObjectRegistry::Instance().Find(quest->characterID) : nullptr;
    return neighbour ? &neighbour->UIRoot() : nullptr;
}

} // namespace

VISIT_STEP(Camera) {
    co_await NextFrame(); // once everything stands there
    auto asker = Asker();
    // Without an asker the view goes to CHAR_EDEN; if she isn't there either, the camera is left
    // alone.
    if (auto eden = OutGameObjectRegistry::Instance().Find("CHAR_EDEN"); eden && !asker) asker = &eden->UIRoot();
    if (asker) TownLand::Instance()->Show(*asker);
}

VISIT_STEP(DayClear) {
    auto& quests = QuestManager::Instance();
    // A day is cleared under its dayID just as a quest is under its questID; UIDaySign asks for it
    // in the same way.
    if (auto finished = quests.GetFinishedDay()) quests.ClearQuest(finished->dayID);
    const DayInfo* day = quests.GetUnseenDay();
    if (!day) co_return;
    InputBan ban;
    co_await FlyingRewardManager::AllLanded(); // into the HUD
    HiddenHud hidden;
    co_await TimelinePlayer::Instance()->Play(day->clearTimelineID);
    // After the film, so that a visit that breaks off during it leaves the day unseen.
    quests.SetDaySeen(*day);
    auto open = [day](auto& popup) { popup.Open(day->GetDayNumber()); };
    // No sound from here, because UIPopupDayComplete::Open plays its own.
    auto evening = UIManager::Instance()->OpenPopup<UIPopupDayComplete>(open, SoundId::NONE);
    co_await WaitForPopupClose(evening);
    Unasked::Rest(); // nobody sells anything on such an evening
    UIPopupReview::isDayOver = Unasked::isWanted();
    if (quests.IsAllQuestCleared()) co_await WaitForPopupClose(UIManager::Instance()->OpenPopup<UIPopupQuestInfo>());
}

VISIT_STEP(ReceiveQuests) {
    if (MissionGiver::guest()) co_return; // there would be no place for them on the washing line
    for (auto quest : QuestManager::Instance().GetReceivableQuests()) {
        // A quest that can't be received gets no film and doesn't raise the flag.
        if (!QuestManager::Instance().ReceiveQuest(quest->questID)) continue;
        OutGameManager::isQuestPopupOpen = true;
        co_await TimelinePlayer::Instance()->Play(quest->receiveTimelineID);
    }
}

VISIT_STEP(TownMarks) {
    InputBan ban;
    Ref<SceneObject> asker = Asker();
    // Who is new in asking is seen at once; later the player looks where he likes.
    if (*OutGameManager::isQuestPopupOpen || !CameraController::Instance()->IsWherePlayerWants())
        co_await TownLand::Instance()->LookBack(asker);
    // UIOutGameObjectQuestMark removes the mark before it when a new one is created, so no old one
    // has to be looked for here.
    if (asker) OutGameObjectUIRoot::Instance()->MakeUIObject(*asker, "UIOutGameObjectQuestMark");
}

static bool IsReadyToHandIn() {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    return quest && QuestManager::Instance().IsQuestClearReady(*quest);
}

// The first wishes belong to the lessons.
static bool IsBeginner() { return !QuestManager::Instance().IsQuestCleared("Q_001_04"); }

static Routine ShowWishes() {
    // Remembered and taken down in one go: the wishes are opened once for each request, and
    // QuestPopup doesn't answer it a second time.
    const bool wasAskedFor = std::exchange(*OutGameManager::isQuestPopupOpen, false);
    if (!CameraController::Instance()->IsWherePlayerWants()) { // a new house has been looked at meanwhile
        InputBan ban;
        co_await TownLand::Instance()->LookBack(Asker());
    }
    const Ref wishes = UIManager::Instance()->OpenPopup<UIPopupQuestInfo>();
    // The sign on the board raises the flag in UIQuestItem_InGame::GoHome. Who comes from there
    // with everything done needn't press the button again.
    if (wishes && wasAskedFor && IsReadyToHandIn() && !IsBeginner()) wishes->FinishSoon();
    co_await WaitForPopupClose(wishes);
}

// Who comes home with all that was wished for hands it in before anybody wants something else of him. Quick fingers
// have opened the wishes by themselves.
VISIT_STEP(HandIn) {
    // Set by isFree while it is polled, so wishes that the player opened and closed during the
    // wait still count as seen.
    bool hasLooked = false;
    auto isFree = [&hasLooked, &ui = *UIManager::Instance()] {
        hasLooked |= ui.FindPopup<UIPopupQuestInfo>() != nullptr;
        return !ui.IsOpenPopup() && ui.GetSafeArea()->Active();
    };
    if (!isFree()) co_await Until(isFree);
    // Asked after the wait, since the quest may have been handed in meanwhile.
    if (!hasLooked && IsReadyToHandIn() && !IsBeginner()) co_await ShowWishes();
}

// New ones show themselves.
VISIT_STEP(QuestPopup) {
    // Beginners see the wishes without a request. For the others a quest that is ready is left to
    // HandIn.
    if (IsBeginner() || (*OutGameManager::isQuestPopupOpen && !IsReadyToHandIn())) co_await ShowWishes();
}

// The rewards are taken by value because the routine goes on after its caller; the quest is a
// reference and has to outlive it.
Routine StoryVisit::Celebrate(const QuestInfo& quest, Earned won) {
    SendQuestClearStats(quest.questID);
    // An optional, so that the HUD can come back before the routine ends.
    std::optional<HiddenHud> hidden(std::in_place);
    co_await TimelinePlayer::Instance()->Play(quest.clearTimelineID);
    // The town stays in sight, with nothing before it.
    Away marks(OutGameObjectUIRoot::Instance()->object), icons(UIManager::Instance()->GetSafeArea()->Find("Sides"));
    auto& land = *TownLand::Instance();
    // Not awaited: the reward popup opens while the camera is still moving.
    land.StartRoutine(land.Present(quest.clearTimelineID)); // the camera moves aside meanwhile
    auto open = [&](auto& popup) { popup.Show(quest, won); };
    Ref<UIPopupQuestClear> reward = UIManager::Instance()->OpenPopup<UIPopupQuestClear>(open, SoundId::EFFECT_reward);
    co_await Seconds(0.5); // until it covers the HUD
    hidden.reset();
    co_await WaitForPopupClose(reward);
}
