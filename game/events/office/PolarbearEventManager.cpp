/*
 * Keeps the state of a yearly event in which missions earn ice cubes and ice pays for reading
 * notes. Init reads the tables, then Loaded fits the saved notes to them, and the later lookups by
 * category rely on that fit. Each claim goes through Earn with a lambda that tests whether it is
 * due and marks it as taken in the same step, so repeating a claim brings nothing. When an
 * occasion ends, Finish collects unclaimed rewards and may turn ice into coins, and OpenGoodbye
 * decides whether to tell the player.
 */
#include "game/events/office/PolarbearEventManager.h"

#include "engine/base/Random.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/events/EventIcon.h"
#include "game/events/office/UIPopupPolarBear.h"
#include "game/events/office/UIPopupPolarBearEnd.h"
#include "game/platform/SoundId.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"

MODULE(PolarbearEventManager)
MEMBERS(PolarbearConfig, sdate, edate, unlock_quest, share_limit, share_reward, complete_reward)
MEMBERS(PolarbearData, category, require_scores, bg_index, reward)
MEMBERS(PolarbearDisplayPosition, vertical, horizontal)
MEMBERS(PolarbearTipData, category, isReceiveReward, ownList, displayDatas)
MEMBERS(PolarbearEventData, tipData, shareCount, polarbearReceiveReward, myPoint, isClosed, isShowFirstHelp)
MEMBERS(PolarbearOccasion, iceSold)
MEMBERS(PolarbearEventManager::PolarbearPickRewardData, category, index, reward)
MEMBERS(PolarbearEventManager::PolarbearPointInfo, dayID, point)

static const bool connected = [] {
    MissionGiver::points.Add([](const MissionInfo& mission) -> std::vector<MissionPoints> {
        auto& office = PolarbearEventManager::Instance();
        // Zero stands for three cases alike: the event is off, ice has no more use, or the tables
        // give this mission nothing.
        const int ice = office.IsOn() && office.NeedsIce() ? office.GetMissionPoint(mission.missionID) : 0;
        if (ice == 0) return {};
        // The amount is captured by value, so what is added later is what was announced here, even
        // if the current quest has moved on.
        return {{"IceCube", ice, [ice] { PolarbearEventManager::Instance().AddPoint(ice); },
                 [] { return EventIcon::PlaceOf("PolarbearEventManager"); }}};
    });
    return HouseObject::openPolarBear.Set([] { PolarbearEventManager::Instance().Open(); });
}();

void PolarbearEventManager::Init() {
    const JsonTableAsset table("EventExcel.Polarbear");
    // The order counts: a subject's position is also a row of the wall, and the number of subjects
    // is the wall's height and width.
    subjects = table.Read<std::vector<PolarbearData>>("PolarbearData");
    pickRewards = table.Read<std::vector<PolarbearPickRewardData>>("PolarbearPickRewardData");
    points = table.Read<std::vector<PolarbearPointInfo>>("PolarbearPointInfo");
}

// Each note has a place of its own, also when the tables have changed or a part of the save was damaged.
void PolarbearEventManager::Loaded() {
    auto isOnWall = [this](int place) { return place >= 0 && place < int(subjects.size()); };
    std::set<std::pair<int, int>> places;
    for (auto& subject : subjects) {
        auto& tips = TipData(subject.category);
        // Notes new to the tables start unread, and flags beyond the end of the list are dropped.
        tips.ownList.resize(subject.require_scores.size());
        if (tips.displayDatas.size() == tips.ownList.size())
            for (auto& at : tips.displayDatas)
                if (isOnWall(at.vertical) && isOnWall(at.horizontal)) places.emplace(at.vertical, at.horizontal);
    }
    // The set drops places used twice and the loop skips bad ones, so the numbers agree only if
    // each note has a valid place to itself. With 16 notes of which two share a place, the set
    // holds 15 and the whole wall is hung anew.
    if (int(places.size()) != TipCount()) HangUp();
}

// First a row in which there is room, then a place in it.
void PolarbearEventManager::HangUp() {
    auto& random = Random::Shared();
    const int size = int(subjects.size());
    std::vector<std::vector<int>> free(size);
    for (auto& row : free)
        for (int x = 0; x < size; ++x) row.push_back(x);
    // There must be at least as many places as notes (the square of the number of subjects),
    // because the search below goes on until it meets a row with room.
    for (auto& subject : subjects) {
        auto& tips = TipData(subject.category);
        tips.displayDatas.clear();
        for (size_t i = 0; i < tips.ownList.size(); ++i) {
            int y = random.Range(0, size);
            while (free[y].empty()) y = random.Range(0, size);
            const auto x = free[y].begin() + random.Range(0, int(free[y].size()));
            tips.displayDatas.push_back({y, *x});
            // Erasing invalidates x, so its column had to be copied into displayDatas first.
            free[y].erase(x);
        }
    }
}

// Finds the entry or appends an empty one. Appending can move the list, so a reference from an
// earlier call mustn't be kept across a call that may add. Once Loaded has run, the subjects of
// the tables have their entries and asking for them adds nothing.
PolarbearTipData& PolarbearEventManager::TipData(const std::string& category) {
    auto& all = notes->tipData;
    auto tips = std::ranges::find(all, category, &PolarbearTipData::category);
    return tips == all.end() ? all.emplace_back(PolarbearTipData{category}) : *tips;
}

// The result of the search is used unchecked: the category must be one from the tables, for which
// Loaded has made an entry.
const PolarbearTipData& PolarbearEventManager::GetTipData(const std::string& category) const {
    return *FindRow(notes->tipData, &PolarbearTipData::category, category);
}

const PolarbearData& PolarbearEventManager::GetBoardInfo(const std::string& category) const {
    return *FindRow(subjects, &PolarbearData::category, category);
}

// Goes by the subjects in the tables, not by the saved entries, so a saved category that the
// tables no longer have can't upset the comparison with TipCount.
int PolarbearEventManager::OwnTipCount() const {
    int count = 0;
    for (auto& subject : subjects) count += GetTipData(subject.category).OwnCount();
    return count;
}

int PolarbearEventManager::TipCount() const {
    int count = 0;
    for (auto& subject : subjects) count += int(subject.require_scores.size());
    return count;
}

// A wish of the story brings what its day says.
int PolarbearEventManager::GetMissionPoint(const std::string& missionID) const {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    const bool isOfStory = quest && FindRow(quest->missionInfos, &MissionInfo::missionID, missionID);
    // Without a current quest isOfStory is false, so quest isn't touched here and the row "D_ALL"
    // is used, as for missions outside the story.
    auto row = FindRow(points, &PolarbearPointInfo::dayID, isOfStory ? quest->dayID : "D_ALL");
    return row ? row->point : 0;
}

Earned PolarbearEventManager::SetTip(const std::string& category, int index) {
    auto& tips = TipData(category);
    const int cost = GetBoardInfo(category).require_scores.at(index);
    // Few rows are needed here: a note without one is turned all the same, with empty rewards.
    auto pick =
        std::ranges::find_if(pickRewards, [&](auto& row) { return row.category == category && row.index == index; });
    const Earned won =
        Earn(pick == pickRewards.end() ? Rewards() : pick->reward, EarnPlacement::ANNIVERSARY_EVENT, [&] {
            // Everything is tested before anything is paid. With 30 ice and a cost of 20, the
            // first call leaves 10 and marks the note; a second one stops at the mark and takes no
            // ice.
            if (!IsOn() || tips.ownList.at(index) || MyPoint() < cost) return false;
            AddPoint(-cost);
            // Assigning to a vector<bool> element yields a proxy, and the cast makes both returns
            // of the lambda a plain bool.
            return bool(tips.ownList[index] = true);
        });
    if (!won) return won;
    AppEventLog::sent("polarbear", "tip_get", {{"category", category}, {"index", std::to_string(index)}});
    // A success always turns an unread note, so this is reached with a full list only for the
    // subject's last one.
    if (tips.IsAllClear()) AppEventLog::sent("polarbear", "category_clear", {{"category", category}});
    // AddPoint has already called changed, but before the note was marked. This call reports the
    // finished state, on which the share prize depends.
    changed();
    return won;
}

Earned PolarbearEventManager::ReceiveCategoryReward(const std::string& category) {
    auto& tips = TipData(category);
    // The flag is touched only when the subject is complete, so asking too early doesn't use up
    // the reward. Unlike SetTip this doesn't ask IsOn, which lets Finish claim too.
    const Earned won = Earn(GetBoardInfo(category).reward, EarnPlacement::ANNIVERSARY_EVENT,
                            [&] { return tips.IsAllClear() && !std::exchange(tips.isReceiveReward, true); });
    if (won) changed();
    return won;
}

Earned PolarbearEventManager::ReceiveCompleteReward() {
    const Earned won = Earn(Config().complete_reward, EarnPlacement::ANNIVERSARY_EVENT, [&] {
        return CanReceiveCompleteReward() && !std::exchange(notes->polarbearReceiveReward, true);
    });
    if (won) changed();
    return won;
}

Earned PolarbearEventManager::Share(const std::string& app) {
    AppEventLog::SendEventAction(app == "Twitter" ? AppEventName::POLARBEAR_EVENT_SHARE_TWITTER
                                                  : AppEventName::POLARBEAR_EVENT_SHARE_INSTA);
    // shareCount counts paid shares only. The increment must come before the value is read: from 0
    // it yields 1, which is true, where a postfix one would yield 0 and refuse the first share.
    const Earned won = Earn(Config().share_reward, EarnPlacement::POLARBEAR_EVENT_SHARE,
                            [&] { return CanReceiveShareReward() && ++notes->shareCount; });
    changed();
    return won;
}

bool PolarbearEventManager::CanRead() const {
    for (auto& subject : subjects)
        for (size_t i = 0; i < subject.require_scores.size(); ++i)
            if (!GetTipData(subject.category).ownList[i] && subject.require_scores[i] <= MyPoint()) return true;
    return false;
}

int PolarbearEventManager::WaitingRewards() const {
    return int(std::ranges::count_if(subjects,
                                     [this](auto& subject) { return GetTipData(subject.category).IsRewardWaiting(); }));
}

int PolarbearEventManager::News() const {
    // CanRead adds 1 however many notes are within reach. One or more of those and two subjects
    // with waiting rewards make 3.
    return IsOn() ? CanRead() + WaitingRewards() + CanReceiveCompleteReward() : 0;
}

std::string PolarbearEventManager::Savings() const {
    return IsOn() && NeedsIce() ? fmt::format("{}<sprite name=IceCube>", MyPoint()) : "";
}

std::optional<Occasion> PolarbearEventManager::Next(DateTime now) const {
    // Both ends of the period belong to it, and the first row that fits wins. Until the unlocking
    // quest has been received there is no occasion at all.
    for (auto& row : config.Rows())
        if (row.sdate <= now && now <= row.edate && QuestManager::Instance().IsQuestReceived(row.unlock_quest))
            return Occasion{std::to_string(row.sdate.Year()), row.edate};
    return {};
}

Rewards PolarbearEventManager::Finish() {
    Rewards won;
    for (auto& subject : subjects) won.Add(ReceiveCategoryReward(subject.category).rewards);
    won.Add(ReceiveCompleteReward().rewards);

    // With no ice the exchange is skipped and isClosed stays as it was, so a player who had
    // nothing to sell can still sell in a later year. Once it is set, ice is kept.
    const bool sellsIce = MyPoint() > 0 && !std::exchange(notes->isClosed, true);
    progress->iceSold = sellsIce ? std::exchange(notes->myPoint, 0) : 0;
    if (!sellsIce) return won;
    // One coin for each cube: 12 left over give 12 coins and a balance of 0.
    const Rewards coins{.goods = {{UserGoodsKind::Coin, progress->iceSold}}};
    won.Add(Earn(coins, EarnPlacement::ANNIVERSARY_EVENT, [] { return true; }).rewards);
    return won;
}

UIPopupBase* PolarbearEventManager::OpenPopup() {
    return UIManager::Instance()->OpenPopup<UIPopupPolarBear>({}, SoundId::NONE); // its first page is heard
}

// Who has never turned a note round, or hasn't been there this June, needn't hear of it.
UIPopupBase* PolarbearEventManager::OpenGoodbye(const Earned& won) {
    if ((OwnTipCount() == 0 || !Last().isSeen) && Last().iceSold == 0) return nullptr;
    // With no note read, the test above lets through only those whose ice was sold, so the melted
    // ice is the one thing to tell.
    if (OwnTipCount() == 0) // ice comes with each wish, also to those who never looked in
        return UIManager::Instance()->OpenPopup<UIPopupSystem>([](auto& box) {
            box.Tell(TextHelper::GetText("office_ice_melted"), {});
            box.SetTitle(TextHelper::GetText("polarbear_title"));
        });
    return UIManager::Instance()->OpenPopup<UIPopupPolarBearEnd>(
        [&](auto& popup) { popup.InitPopup(Last().iceSold, won); });
}
