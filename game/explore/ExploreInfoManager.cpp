/*
 * Sends characters to areas, brings them home with finds and now and then opens a new area. Tables
 * give the areas and characters, while two saved records hold who is where and who rests until
 * when. An area goes from READY to EXPLORING in StartExplore, counts as COMPLETE once its time is
 * up or paid for, and is READY again after CompleteExplore, which sends the character to rest.
 * Init has to load the tables before Loaded sets the saved records right against them.
 */
#include "game/explore/ExploreInfoManager.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/WeightedRandomPicker.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/SocialManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/workshops/WorkshopInfo.h"

MODULE(ExploreInfoManager)

MEMBERS(CAreaInfo, id, index, time, now_cost, detect_ratio, jsonExplore_char, jsonReward_count, jsonReward_blockid)
MEMBERS(CAreaInfo::Find, blockID, ratio)
MEMBERS(CCharacterInfo, characterID, unlock_quest, empty_seat)
MEMBERS(CCharacterInfo::EmptySeat, emptyData)
MEMBERS(ExploreArea, id, exploreCharacter, completeExploreTime, status, findStatus, isOpen)
MEMBERS(ExploreSaveData, AreaData, isOpenExploreMenu, exploreCompleteCount, newAreaExploreFailCount)
MEMBERS(ExplorerRecord, id, restTime, isFree)
MEMBERS(ExplorerSaveData, characterData)

static Instant In(double seconds) { return Instant::Now() + TimeSpan::FromSeconds(seconds); }
// A time that has passed gives 0 and not a negative number, which GetStatus relies on to see that
// a trip is over.
static double SecondsTo(int64_t ticks) { return std::max(0., (Instant{ticks} - Instant::Now()).TotalSeconds()); }

std::string CAreaInfo::Name() const { return TextHelper::GetText(id + "_title"); }

// One of each thing that can be found there, whatever its odds, while DrawRewards draws what is
// really brought home.
Rewards CAreaInfo::GetAllRewards() const {
    Rewards all;
    for (auto& find : jsonReward_blockid) all.Add(find.blockID);
    return all;
}

bool CCharacterInfo::IsUnlockCharacter() const {
    return unlock_quest == "NONE" || QuestManager::Instance().IsQuestCleared(unlock_quest);
}

bool CCharacterInfo::IsEmptySeat() const {
    auto& quests = QuestManager::Instance();
    // A seat is empty from the moment the first quest of a span is received until its last one is
    // cleared. Empty spans are skipped, as they have no front or back to ask for.
    return std::ranges::any_of(empty_seat.emptyData, [&](auto& span) {
        return !span.empty() && quests.IsQuestReceived(span.front()) && !quests.IsQuestCleared(span.back());
    });
}

std::string CCharacterInfo::Name() const { return TextHelper::GetText(characterID + "_title"); }

void ExploreInfoManager::Init() {
    // Areas and characters are later handed out as pointers into these tables and compared by
    // address, so the tables must stay put once loaded.
    areas = Table<CAreaInfo>("ExploreExcel", "CAreaInfo");
    characters = Table<CCharacterInfo>("ExploreExcel", "CCharacterInfo");
}

// Also in a record that nobody can read.
static bool NamesAsOpen(const std::string& record, const CAreaInfo& area) {
    // An area that isn't in the record gives npos, and then both searches below give npos too,
    // which counts as not open.
    const size_t its = record.find('"' + area.id + "\":");
    // The flag must come before the area's closing brace. In
    // {"A":{"isOpen":false},"B":{"isOpen":true}} the search for A meets B's flag, but after A's
    // brace, so A stays closed.
    return record.find("\"isOpen\":true", its) < record.find('}', its);
}

void ExploreInfoManager::Loaded() {
    const std::string record = SaveDataManager::Instance().GetString("Main_ExploreArea").value_or("");
    double longest = 0;
    for (auto& area : areas) {
        ExploreArea& its = Find(area);
        its.id = area.id;
        // What is open stays open; this can add to it but not take away.
        its.isOpen |= area.IsFindNew() || area.id == CAreaInfo::MainCamp || NamesAsOpen(record, area);
        // Whoever was there may have gone from the tables, and a clock may have been wrong.
        if (!GetExplorer(area)) its.status = ExploreStatus::READY;
        // A ready area must name nobody, or its character would be found there and could not be
        // sent out again.
        if (its.status == ExploreStatus::READY) its.exploreCharacter.clear();
        // A trip can't have more left than it takes in all: with an area time of 3600 seconds, at
        // most an hour from now.
        its.completeExploreTime = std::min(its.completeExploreTime, In(area.time).ticks);
        longest = std::max(longest, area.time);
    }
    // The rest record doesn't say which area it came from, so the longest trip of all is the
    // limit.
    for (auto& [id, record] : explorers->characterData) record.restTime = std::min(record.restTime, In(longest).ticks);
}

const ExploreArea& ExploreInfoManager::Find(const CAreaInfo& area) const {
    // An area without a record counts as this blank one. It is static because a reference to it is
    // returned.
    static const ExploreArea closed;
    auto its = data->AreaData.find(area.id);
    return its == data->AreaData.end() ? closed : its->second;
}

ExploreStatus ExploreInfoManager::GetStatus(const CAreaInfo& area) const {
    const ExploreStatus status = Find(area).status;
    // Nothing is written when the time runs out: the record still says EXPLORING, and it is read
    // as COMPLETE from then on.
    return status == ExploreStatus::EXPLORING && GetSecondsLeft(area) == 0 ? ExploreStatus::COMPLETE : status;
}

double ExploreInfoManager::GetSecondsLeft(const CAreaInfo& area) const {
    auto& its = Find(area);
    return its.status == ExploreStatus::EXPLORING ? SecondsTo(its.completeExploreTime) : 0;
}

ExploreStatus ExploreInfoManager::GetStatus(const CCharacterInfo& character) const {
    // The order matters: whoever is away has the status of his area, even if his seat is empty by
    // now. Rest is looked at last, when he is unlocked and at home.
    if (auto area = IsExploreingCharacter(character)) return GetStatus(*area);
    if (!character.IsUnlockCharacter()) return ExploreStatus::NOT_OWN;
    if (character.IsEmptySeat()) return ExploreStatus::EMPTY_SEAT;
    return GetRestSeconds(character) > 0 ? ExploreStatus::REST : ExploreStatus::READY;
}

const CAreaInfo* ExploreInfoManager::IsExploreingCharacter(const CCharacterInfo& character) const {
    auto area = std::ranges::find_if(areas, [&](auto& area) { return GetExplorer(area) == &character; });
    return area == areas.end() ? nullptr : &*area;
}

double ExploreInfoManager::GetRestSeconds(const CCharacterInfo& character) const {
    auto record = explorers->characterData.find(character.characterID);
    return record == explorers->characterData.end() ? 0 : SecondsTo(record->second.restTime);
}

int ExploreInfoManager::TotalCurrentExploringCount() const {
    // Those who are back but not yet unpacked count, too, since their area isn't ready.
    return int(std::ranges::count_if(areas, [&](auto& area) { return GetStatus(area) != ExploreStatus::READY; }));
}

bool ExploreInfoManager::CanGo(const CCharacterInfo& character, const CAreaInfo& area) const {
    // Both sides must be ready and the area must list the character. A trip in search of new areas
    // also needs one that is still closed.
    return IsOpen(area) && GetStatus(area) == ExploreStatus::READY && GetStatus(character) == ExploreStatus::READY &&
           std::ranges::count(area.jsonExplore_char, character.characterID) && (!area.IsFindNew() || CanFindNewArea());
}

bool ExploreInfoManager::StartExplore(const CAreaInfo& area, const CCharacterInfo& character) {
    if (!CanGo(character, area) || !CanExploreStart()) return false;
    // The area and the explorer change in one save, so that neither is stored without the other.
    SaveDataManager::Instance().SaveTogether([&] {
        ExploreArea& its = Find(area);
        its.status = ExploreStatus::EXPLORING;
        its.exploreCharacter = character.characterID;
        its.completeExploreTime = In(area.time).ticks;
        ExplorerRecord& record = explorers->characterData[character.characterID];
        record.id = character.characterID;
        // The area is already marked as exploring here, so a count of 1 means this trip alone. The
        // first trip is free to finish at once if none has been completed and no other is under
        // way.
        record.isFree = data->exploreCompleteCount == 0 && TotalCurrentExploringCount() == 1;
        // The events count it, too.
        AppEventLog::SendEventAction(AppEventName::EXPLORE_START, "start_explore",
                                     {{"area", area.id}, {"character", character.characterID}, {"cost", "0"}});
    });
    return true;
}

Price ExploreInfoManager::GetNowCompleteCost(const CAreaInfo& area) const {
    auto record = explorers->characterData.find(Find(area).exploreCharacter);
    // An empty price for the free trip; the others pay by the time left.
    if (record != explorers->characterData.end() && record->second.isFree) return {};
    return GetCompletePrice(GetSecondsLeft(area), area.now_cost);
}

bool ExploreInfoManager::NowComplete(const CAreaInfo& area, Price price) {
    // The status is looked at again as part of the payment, because the trip may end by itself
    // while the player makes up his mind.
    auto arrive = [&] {
        if (GetStatus(area) != ExploreStatus::EXPLORING) return false;
        Find(area).status = ExploreStatus::COMPLETE;
        return true;
    };
    if (!Pay(price, SpendItem::EXPLORE_COMPLETE_NOW, arrive)) return false;
    AppEventLog::SendEventAction(AppEventName::EXPLORE_COMPLETE_IMMEDIATELY, "", price.amount);
    return true;
}

bool ExploreInfoManager::GetExistCompleteExplore() const {
    return std::ranges::any_of(areas, [&](auto& area) { return GetStatus(area) == ExploreStatus::COMPLETE; });
}

Rewards ExploreInfoManager::DrawRewards(const CAreaInfo& area) const {
    std::vector<std::pair<std::string, int>> finds;
    for (auto& find : area.jsonReward_blockid) finds.emplace_back(find.blockID, find.ratio);
    const WeightedRandomPicker picker(std::move(finds));
    Rewards rewards;
    // Both ends count: with 2 and 4 in the table, two to four things are drawn. Each pick is made
    // from the full list, so the same thing can come twice.
    for (int left = Random::Shared().Range(area.jsonReward_count.front(), area.jsonReward_count.back() + 1); left > 0;
         --left)
        rewards.Add(picker.Pick());
    return rewards;
}

ExploreInfoManager::Homecoming ExploreInfoManager::CompleteExplore(const CAreaInfo& area) {
    // The character is looked up now because unpack wipes his name from the area.
    Homecoming home{.character = GetExplorer(area), .area = &area};
    auto unpack = [&] {
        // A second call finds the area ready and earns nothing.
        if (GetStatus(area) != ExploreStatus::COMPLETE) return false;
        ExploreArea& its = Find(area);
        its.status = ExploreStatus::READY;
        its.exploreCharacter.clear();
        its.completeExploreTime = 0;
        // He rests as long as the area's full time, even if the trip was cut short by paying.
        // Loaded makes areas without a known explorer ready, so a complete one has somebody here.
        explorers->characterData[home.character->characterID].restTime = In(area.time).ticks;
        ++data->exploreCompleteCount;
        AppEventLog::Parameters parameters{{"area", area.id}, {"character", home.character->characterID}};
        if (area.IsFindNew()) {
            home.found = FindNewArea();
            parameters["find_new_area"] = home.found ? home.found->id : "";
        }
        AppEventLog::SendEventAction(AppEventName::EXPLORE_END, "end_explore", parameters);
        return true;
    };
    // The finds are drawn first, but nothing is booked unless unpack agrees. Status, rest, count
    // and new area change there together with the earning.
    home.won = Earn(DrawRewards(area), EarnPlacement::SPOT, unpack);
    if (home.won) SocialManager::Instance()->ReportScore("expeditions", data->exploreCompleteCount);
    return home;
}

bool ExploreInfoManager::CanFindNewArea() const {
    return !std::ranges::all_of(areas, [&](auto& area) { return IsOpen(area); });
}

const CAreaInfo* ExploreInfoManager::FindNewArea() {
    std::vector<const CAreaInfo*> closed, found;
    // One throw from 0 to 99 serves all areas. A ratio of 30 is met by 0 to 29, and whatever finds
    // that area also finds those with higher ratios.
    const int luck = Random::Shared().Range(0, 100);
    for (auto& area : areas) {
        if (IsOpen(area)) continue;
        closed.push_back(&area);
        if (area.detect_ratio > float(luck)) found.push_back(&area);
    }
    // With nothing left to find, this must not count as a failure.
    if (closed.empty()) return nullptr;
    // The count goes up just when nothing was found. If surelyFindsAt were 5, four misses would
    // return empty-handed and the fifth would go on to pick from all closed areas.
    if (found.empty() && ++data->newAreaExploreFailCount < surelyFindsAt) return nullptr;
    if (found.empty()) found = closed;
    data->newAreaExploreFailCount = 0;
    auto area = Random::Shared().Pick(found);
    Find(*area).isOpen = true;
    // Marks it as news until SetSeen is called; GetUnseenAreas gathers areas by this.
    Find(*area).findStatus = ExploreFindStatus::FIRST_FIND;
    return area;
}

std::vector<const CAreaInfo*> ExploreInfoManager::GetUnseenAreas() const {
    std::vector<const CAreaInfo*> unseen;
    for (auto& area : areas)
        if (Find(area).findStatus == ExploreFindStatus::FIRST_FIND) unseen.push_back(&area);
    return unseen;
}

void ExploreInfoManager::SetSeen(const CAreaInfo& area) {
    Find(area).findStatus = ExploreFindStatus::SHOW_COMPLETE;
    SaveDataManager::Instance().SaveAll();
}

void ExploreInfoManager::SetExploreMenuOpen() {
    data->isOpenExploreMenu = true;
    SaveDataManager::Instance().SaveAll();
}

// Who comes back while the game is closed says so, if the player wants that.
static const bool connected = LocalNotificationManager::explorations.Set([] {
    auto& explore = ExploreInfoManager::Instance();
    std::vector<Finishing> away;
    // Zero seconds means nobody is there or he is already back, so just those still on the way are
    // announced.
    for (auto& area : explore.GetAreaInfos())
        if (const double seconds = explore.GetSecondsLeft(area); seconds > 0)
            away.push_back({area.IsFindNew() ? TextHelper::GetText("explore_mist_place") : area.Name(), seconds});
    return away;
});
