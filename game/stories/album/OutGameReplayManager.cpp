/*
 * Shows the films of a town quest again, in a town set back to the state before it. Replay reads
 * the quest from questID, which has to be set before the scene starts, then prepares land and
 * houses, lifts the cover, plays the films and asks the player how to go on. His answer repeats
 * the round, moves questID to the following quest or ends the loop and leaves the scene.
 */
#include "game/stories/album/OutGameReplayManager.h"

#include "game/core/SceneManager.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/stories/album/UIPopupNextLog.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/TownLand.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/quests/QuestManager.h"

REGISTER(OutGameReplayManager)

std::vector<const TimelineInfo*> OutGameReplayManager::TimelinesBefore(const std::string& id) {
    auto& quests = QuestManager::Instance();
    std::vector<const TimelineInfo*> timelines;
    auto add = [&](const std::string& id) {
        if (auto timeline = quests.GetTimelineInfo(id)) timelines.push_back(timeline);
    };
    // If the first day has quests A and B and the second has C, then C yields the films of A and B
    // and the first day's own. The id of the first day itself yields those of A and B alone, since
    // the loop breaks before the day's film is added.
    for (auto& day : quests.GetDayInfos()) {
        for (auto& questID : day.questIDs) {
            if (questID == id) return timelines;
            auto earlier = quests.GetQuestInfo(questID);
            add(earlier->receiveTimelineID);
            add(earlier->clearTimelineID);
        }
        if (day.dayID == id) break;
        add(day.clearTimelineID);
    }
    return timelines;
}

// The one that comes after it, also on the next day, if the player has come that far.
static std::string NextQuestID(const std::string& questID) {
    auto& quests = QuestManager::Instance();
    // The flag outlives the inner loop, so the last quest of a day leads to the first of the next
    // day. Only the direct follower is looked at: if it isn't cleared, there is none to offer.
    bool isNext = false;
    for (auto& day : quests.GetDayInfos())
        for (auto& id : day.questIDs) {
            if (isNext) return quests.IsQuestCleared(id) ? id : "";
            isNext = id == questID;
        }
    return "";
}

static Routine Uncover() {
    SceneManager::Instance()->isWait = false;
    co_await Until([] { return !SceneManager::Instance()->IsCovered(); });
}

bool OutGameReplayManager::PlayBGM() {
    SoundManager::PlayBgm(BgmId::BGM_area);
    return true;
}

void OutGameReplayManager::Started() {
    PlayBGM();
    StartRoutine(Replay());
}

Routine OutGameReplayManager::Replay() {
    co_await NextFrame(); // once everything stands there
    while (auto quest = QuestManager::Instance().GetQuestInfo(*questID)) {
        // Needed in each round, because the films just played have changed the town.
        TownLand::Instance()->SetLand(TimelinesBefore(quest->questID));
        for (HouseObject* plot : HouseObject::All())
            plot->SetStep(HouseInfoManager::Instance().GetHouseOf(plot->houseKind, quest->questID));
        if (auto cat = AnimalObject::Find(AnimalKind::CAT)) cat->SetRandomPos();
        if (auto asker = OutGameObjectRegistry::Instance().Find(quest->characterID))
            TownLand::Instance()->Show(asker->UIRoot());
        co_await Uncover();
        co_await Play(*quest);
        const std::string next = NextQuestID(*questID);
        const auto choice = co_await UIPopupNextLog::Ask(TextHelper::GetText(quest->TitleKey()),
                                                         TextHelper::GetText("daily_log_end"), !next.empty());
        if (!choice) break;
        // Any other answer leaves questID alone, and the same quest starts over.
        if (*choice == UIPopupNextLog::Next) *questID = next;
    }
    co_await Uncover(); // or nobody gets away
    GoOutGame();
}

Routine OutGameReplayManager::Play(const QuestInfo& quest) {
    auto player = TimelinePlayer::Instance();
    const DayInfo* day = QuestManager::Instance().GetDayInfo(quest.dayID);
    co_await player->Play(quest.receiveTimelineID);
    // A skip ends the whole round, not just the film that is running.
    if (player->WasSkipped()) co_return;
    co_await player->Play(quest.clearTimelineID);
    if (player->WasSkipped() || !day || day->questIDs.back() != quest.questID) co_return;
    co_await player->Play(day->clearTimelineID, false);
}
