/*
 * Runs the weekly lesson: Next finds whether one is on, BeginAnew draws a teacher and one mission
 * for each level, and the lists are then worked off in their order. The first list without its
 * reward is the open one, and SetMissionBlock, ReceiveReward, News and WantedBlocks all go by it.
 * Things are paid one by one, the whole list once more, and both tell the listeners through
 * changed. The tables are read in Init, and the other methods count on them.
 */
#include "game/events/apprentice/TrainingEventManager.h"

#include "engine/base/Random.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/apprentice/UIPopupTraining.h"
#include "game/server/AppConfig.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

MODULE(TrainingEventManager)
MEMBERS(TrainingRoundData, round, mid, missionBlocks, stepCoinReward, reward, isRewarded)
MEMBERS(TrainingEventData, teacher, rounds, haveTaught)
MEMBERS(TrainingEventManager::TrainingConfig, limitDate, index, startday, endday, starttime, endtime, unlock,
        trainingcount)
MEMBERS(TrainingEventManager::TrainingMission, index, level, mid, unlock, missionblock, stepcoinreward, completereward)
MEMBERS(TrainingEventManager::TrainingCharacter, character, unlock)

int TrainingRoundData::CurrentStep() const {
    // The number of things brought is also the index of the next pay in stepCoinReward.
    return int(std::ranges::count_if(missionBlocks, [](auto& block) { return block.second; }));
}

bool TrainingRoundData::IsRemainMissionBlock(const std::string& blockID) const {
    return missionBlocks.contains(blockID) && !missionBlocks.at(blockID);
}

void TrainingEventManager::Init() {
    const JsonTableAsset tables("EventExcel.Training");
    configs = tables.Read<std::vector<TrainingConfig>>("TrainingConfig");
    missions = tables.Read<std::vector<TrainingMission>>("TrainingMission");
    characters = tables.Read<std::vector<TrainingCharacter>>("TrainingCharacter");
}

// Without its teacher or a part of its lists the lesson begins anew.
void TrainingEventManager::Loaded() {
    // A list with more things than pays would run past the end of stepCoinReward.
    auto isWhole = [](const TrainingRoundData& list) {
        return !list.missionBlocks.empty() && list.missionBlocks.size() <= list.stepCoinReward.size();
    };
    if (!FindRow(characters, &TrainingCharacter::character, progress->teacher) || progress->rounds.empty() ||
        !std::ranges::all_of(progress->rounds, isWhole))
        *progress = {};
}

const TrainingEventManager::TrainingConfig& TrainingEventManager::ConfigAt(DateTime now) const {
    // The rows must stand in the order of their dates, as the first match wins. With none left the
    // last row serves, so the table needs at least one.
    auto found = std::ranges::find_if(configs, [&](auto& config) { return now < config.limitDate; });
    return found == configs.end() ? configs.back() : *found;
}

std::vector<const TrainingEventManager::TrainingMission*> TrainingEventManager::MissionsFor(
    const TrainingConfig& config, int level) const {
    // The pointers lead into the missions table and hold only as long as it isn't read again.
    std::vector<const TrainingMission*> found;
    for (auto& mission : missions)
        if (mission.index == config.index && mission.level == level &&
            QuestManager::Instance().IsQuestReceived(mission.unlock))
            found.push_back(&mission);
    return found;
}

std::optional<Occasion> TrainingEventManager::Next(DateTime now) const {
    const TrainingConfig& config = ConfigAt(now);
    if (!AppConfig::Instance().GetTrainingEventConfig().use) return {};
    if (!QuestManager::Instance().IsQuestReceived(config.unlock)) return {};
    // Days since Monday, with Sunday as 0: on a Wednesday (3 + 6) % 7 = 2 days are taken off, on a
    // Sunday 6.
    const DateTime monday{now.Date().AddDays(-(now.DayOfWeek() + 6) % 7).ticks}; // the same in every time zone
    // The same count forwards: Thursday is 4 and lies 3 days after Monday, Sunday is 0 and lies 6
    // days after it, at the end of the week.
    auto at = [&](Weekday day, TimeSpan time) { return monday.AddDays((int(day) + 6) % 7) + time; };
    const DateTime start = at(config.startday, config.starttime), end = at(config.endday, config.endtime);
    // The start belongs to the lesson, the end no longer does.
    if (now < start || end <= now) return {};
    // BeginAnew picks a mission for each level, so a single level without one that is unlocked
    // calls the whole lesson off.
    for (int level = 1; level <= config.trainingcount; ++level)
        if (MissionsFor(config, level).empty()) return {};
    return Occasion{start.Text(), end};
}

TrainingEventData TrainingEventManager::BeginAnew(const TrainingEventData& before, DateTime now) const {
    TrainingEventData next;

    std::vector<std::string> willing;
    for (auto& each : characters)
        if (QuestManager::Instance().IsQuestReceived(each.unlock)) willing.push_back(each.character);
    // Those who haven't taught yet come first. With A, B and C willing and A and B in haveTaught,
    // C is next. After that nobody is rested, so all three may be drawn again and haveTaught
    // starts over with the one chosen.
    auto rested = willing;
    std::erase_if(rested, [&](auto& each) { return std::ranges::count(before.haveTaught, each) > 0; });
    if (!rested.empty()) next.haveTaught = before.haveTaught;
    next.teacher = Random::Shared().Pick(rested.empty() ? willing : rested);
    next.haveTaught.push_back(next.teacher);

    const TrainingConfig& config = ConfigAt(now);
    for (int level = 1; level <= config.trainingcount; ++level) {
        const auto missions = MissionsFor(config, level);
        const TrainingMission& mission = *Random::Shared().Pick(missions);
        TrainingRoundData round{level, mission.mid, {}, mission.stepcoinreward, mission.completereward};
        // A block that the table names twice becomes one entry here, to be brought once.
        for (auto& blockID : mission.missionblock) round.missionBlocks[blockID] = false;
        next.rounds.push_back(round);
    }
    return next;
}

const TrainingRoundData* TrainingEventManager::CurrentRoundData() const {
    // The pointer leads into progress, so it mustn't be kept beyond a new lesson. The popup also
    // compares it by address to tell the open list from the others.
    auto found = std::ranges::find(progress->rounds, false, &TrainingRoundData::isRewarded);
    return found == progress->rounds.end() ? nullptr : &*found;
}

std::vector<std::string> TrainingEventManager::WantedBlocks() const {
    std::vector<std::string> wanted;
    if (auto round = CurrentRoundData())
        for (auto& [blockID, isBrought] : round->missionBlocks)
            if (!isBrought) wanted.push_back(blockID);
    return wanted;
}

int TrainingEventManager::News() const {
    auto round = IsOn() ? CurrentRoundData() : nullptr;
    if (!round) return 0;
    // A complete list is one piece of news, its reward. Otherwise each wanted kind that is on hand
    // counts once, however many of it there are.
    return round->IsComplete() ? 1 : int(std::ranges::count_if(WantedBlocks(), BlockCountHelper::CountUsableBlocks));
}

Earned TrainingEventManager::SetMissionBlock(const std::string& blockID) {
    auto round = const_cast<TrainingRoundData*>(CurrentRoundData());
    if (!round || !round->IsRemainMissionBlock(blockID)) return {};
    // Consumes the block first and marks it only if that worked, so a thing that can't be taken
    // stays wanted. The assignment gives true, which makes the whole a success.
    auto note = [&] {
        return BlockCountHelper::TryConsumeBlocks({{blockID, 1}}) && (round->missionBlocks[blockID] = true);
    };
    // Must be read before note runs, for its mark raises CurrentStep. With one thing brought the
    // index is 1, the second pay.
    const int coins = round->stepCoinReward.at(round->CurrentStep());
    const Earned won = Earn({.goods = {{UserGoodsKind::Coin, coins}}}, EarnPlacement::TRAINING, note);
    if (won && round->IsComplete()) AppEventLog::SendEventAction(AppEventName::TRAINING_LEVEL_CLEAR, "", round->round);
    changed();
    return won;
}

Earned TrainingEventManager::ReceiveReward() {
    auto round = const_cast<TrainingRoundData*>(CurrentRoundData());
    if (!round || !round->IsComplete()) return {};
    // Once this is set the next list is the open one, so a second call finds that one and gives
    // nothing unless it is complete too.
    const Earned won = Earn(round->reward, EarnPlacement::TRAINING, [&] { return round->isRewarded = true; });
    AppEventLog::SendEventAction(AppEventName::TRAINING_LEVEL_OPEN, "", round->round + 1);
    changed();
    return won;
}

// Of all the lists only the open one can be complete and unpaid, so one call is enough. It gives
// empty rewards when things are still lacking.
Rewards TrainingEventManager::Finish() { return ReceiveReward().rewards; }

UIPopupBase* TrainingEventManager::OpenPopup() {
    // The first list is logged here, the later ones in ReceiveReward when the list before them is
    // paid.
    if (IsNew()) AppEventLog::SendEventAction(AppEventName::TRAINING_LEVEL_OPEN, "", 1);
    return UIManager::Instance()->OpenPopup<UIPopupTraining>([](auto& popup) { popup.Init(); });
}

// Whoever brought a list's last thing and was away then gets its prize now, and with the last list the last words.
UIPopupBase* TrainingEventManager::OpenGoodbye(const Earned& won) {
    const bool isLost = Last().teacher.empty() || Last().rounds.empty(); // from a damaged save
    if (won.rewards.IsEmpty() || isLost) return nullptr;
    // What follows the first underscore. Without one, npos + 1 wraps round to 0 and the whole id
    // stays.
    const std::string name = Last().teacher.substr(Last().teacher.find('_') + 1);
    // The farewell is said only if the last list has been paid; otherwise the text is empty and
    // just the prize is shown.
    return UIPopupExploreDirection::Open(ExploreDirectionType::REWARD_TRAINING_ROUND_ALLCLEAR, won,
                                         Last().rounds.back().isRewarded ? "apprentice_bye_" + name : "",
                                         "CHAR_" + name);
}
