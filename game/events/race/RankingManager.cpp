/*
 * Keeps the player's race: joining, wishes, notes, the shelf of steps, the end and its prize, and
 * the talk with the server. The points are the Memo goods; gains during a race also queue in
 * unsent until SendNotes has delivered them. progress is the race being run, info the server's
 * round and dates, board the list as it stands, and result the last finished race. Finish turns
 * progress into result, Count gives it a place, and RecieveReward pays it out once. KeepInTouch
 * calls Talk over and over, which does one errand at a time.
 */
#include "game/events/race/RankingManager.h"

#include "engine/base/Crypto.h"
#include "engine/base/Random.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameManager.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/IntroGameManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/economy/FlyingRewardManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/events/race/UIPopupRanking.h"
#include "game/events/race/UIPopupRankingEnd.h"
#include "game/events/race/UIPopupRankingNickname.h"
#include "game/platform/RewardVideo.h"
#include "game/server/NetworkManager.h"
#include "game/shop/ShopHooks.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/Unasked.h"

MODULE(RankingManager)
MEMBERS(CRankingInfo, round, isPlaying, nickName, iconId, joinCount, preRankingNo, preGroupTotalPoint, myBestPoint,
        isShowGiveup, isStepTaken, missions, receiveMissionCount)
MEMBERS(SentNotes, round, name, points)
MEMBERS(RaceResult, round, isTaken, total, place, nickName, iconId, shelf, list)
MEMBERS(RankingManager::Prize, rank, score, round_limit, jsonRewards)

static const bool connected = [] {
    ShopHooks::isRacing.Set([] { return RankingManager::Instance().IsPlaying(); });
    MissionGiver::guest.Set([]() -> MissionGiver* {
        auto& race = RankingManager::Instance();
        return race.IsPlaying() ? &race : nullptr;
    });
    MissionGiver::points.Add([](auto& mission) {
        const int notes = RankingManager::Instance().NotesFor(mission);
        std::vector<MissionPoints> points;
        if (notes > 0)
            points.push_back({"MEMO_01", notes,
                              [=] {
                                  for (int i = 0; i < notes; ++i)
                                      RewardBlockBox::GetInstance("Main").AddBlock("MEMO_01");
                              },
                              [] {
                                  using enum FlyingRewardManager::Target;
                                  return FlyingRewardManager::Instance()->PositionOf(GoInGame);
                              }});
        return points;
    });
    return true;
}();

void RankingManager::Init() {
    const JsonTableAsset tables("RankingMissionInfoExcel");
    for (auto& row : tables.Read<std::vector<Json>>("RankingCharacter")) characters.push_back(row.at("name"));
    missions = tables.Read<std::vector<MissionInfo>>("MissionInfo");
    // The notes are taken out of the reward and counted apart: a mission listing MEMO_01 twice
    // keeps its other things and gets 2 here. They reach the player through the points hook above.
    for (auto& mission : missions) notes[mission.missionID] = int(std::erase(mission.jsonRewards.blockIDs, "MEMO_01"));
    personal = tables.Read<std::vector<Prize>>("RankingPersonalReward");
    shelf = tables.Read<std::vector<Prize>>("RankingMissionReward");
    // Gains of Memo goods are reported to AddPoint from here, so whoever hands them out needn't
    // queue them for the server.
    GoodsManager::Instance().AddGainListener(UserGoodsKind::Memo, nullptr, [this](int points) { AddPoint(points); });
}

void RankingManager::Loaded() {
    wantsInfo = true;
    if (info->Round == 0) *info = {};             // damaged, and the server says it again
    progress->isStepTaken.resize(Shelf().size()); // there may be more on it since the last version
}

int RankingManager::TotalPoint() const { return GoodsManager::Instance().GetGoods(UserGoodsKind::Memo); }

// Others may have somebody whom this version doesn't know yet.
std::string RankingManager::CharacterPicture(int iconId) const {
    return "RUNNER_" + characters[size_t(iconId) < characters.size() ? iconId : 0];
}

// Prizes with a limit that still holds push out the ones without. With limits 5 and 8, round 6
// gets the one for 8, and round 9 those without any. A limit has to be a number, or stoi throws.
std::vector<const RankingManager::Prize*> RankingManager::ForRound(const std::vector<Prize>& prizes, int round) const {
    std::vector<const Prize*> found, others;
    for (auto& prize : prizes)
        if (prize.round_limit.empty())
            others.push_back(&prize);
        else if (std::stoi(prize.round_limit) >= round)
            found.push_back(&prize);
    return found.empty() ? others : found;
}

// Whoever has joined stays in it, also if the story goes on.
std::optional<Occasion> RankingManager::Next(DateTime now) const {
    // It ends where the notes that still lie about can be counted. The title and the stories don't reach them.
    auto scene = GameManager::GetManager();
    if (scene->gameName != "Main" || dynamic_cast<IntroGameManager*>(scene)) return progress->current;
    const int64_t utc = now.ToUtc().ticks;
    const bool isIn = progress->round == info->Round && progress->isPlaying;
    if (result->round == info->Round && result->isTaken) return {}; // the clock was wrong for a while
    if (utc < info->StartDate || info->EndDate <= utc) return {};
    if (!isIn && !QuestManager::Instance().IsAllQuestCleared()) return {};
    return Occasion{std::to_string(info->Round), DateTime{info->EndDate, DateTime::Kind::Utc}.ToLocal()};
}

std::optional<DateTime> RankingManager::NextStart() const {
    const DateTime start{info->StartDate, DateTime::Kind::Utc};
    return start > TimeManager::Instance().GetUtcNow() ? std::optional(start.ToLocal()) : std::nullopt;
}

// Name, runner, number of races and best result go over; apart from the steps below, the rest
// starts from its defaults.
CRankingInfo RankingManager::BeginAnew(const CRankingInfo& before, DateTime) const {
    CRankingInfo next;
    next.round = info->Round;
    next.nickName = before.nickName;
    next.iconId = before.iconId;
    next.joinCount = before.joinCount;
    next.myBestPoint = before.myBestPoint;
    for (auto prize : ForRound(shelf, next.round)) // he has the podium already, and won't get another one
        next.isStepTaken.push_back(PostBoxPresents::WhatIsNew(prize->jsonRewards).IsEmpty());
    return next;
}

void RankingManager::Join(const std::string& name, int iconId) {
    progress->isPlaying = true;
    progress->nickName = name;
    progress->iconId = iconId;
    progress->preRankingNo = progress->preGroupTotalPoint = 0;
    // TotalPoint is simply the Memo goods he holds, so they go back to zero for the new race.
    GoodsManager::Instance().SetGoods(UserGoodsKind::Memo, 0);
    DrawMissions();
    wantsBoard = true;
    AppEventLog::SendEventAction(AppEventName::END_CONTENTS_JOIN_COUNT, std::to_string(progress->round),
                                 ++progress->joinCount);
    SaveDataManager::Instance().SaveAll();
    changed();
}

void RankingManager::Leave() {
    // What he has reached comes first, as ReceiveStep refuses once isPlaying is false. Steps not
    // reached or already taken give nothing there.
    for (int step = 0; step < int(Shelf().size()); ++step) ReceiveStep(step);
    TakeNotes(); // Reed has them now
    // Otherwise Talk would go on sending notes for a race he has left.
    std::erase_if(*unsent, [this](auto& notes) { return notes.round == progress->round; });
    StopRunning();
    SaveDataManager::Instance().SaveAll();
    changed();
}

void RankingManager::StopRunning() {
    progress->myBestPoint = BestPoint();
    progress->isPlaying = false;
    progress->missions.clear();
    *board = {};
    WantedBlocks::changed();
}

bool RankingManager::CanLeave() const {
    return IsPlaying() && GameManager::GetManager()->IsHome() && !QuestManager::Instance().IsAllQuestCleared();
}

// The flag is set only if he can leave, so the question isn't used up before it could be asked.
bool RankingManager::AsksToLeave() { return CanLeave() && !std::exchange(progress->isShowGiveup, true); }

// The wishes.

std::vector<const MissionInfo*> RankingManager::GetOpenMissions() const {
    std::vector<const MissionInfo*> open;
    for (auto& mission : missions)
        if (std::ranges::count(progress->missions, mission.missionID)) open.push_back(&mission);
    std::ranges::sort(open, {}, [this](auto mission) {
        return std::ranges::find(progress->missions, mission->missionID) - progress->missions.begin();
    });
    return open;
}

int RankingManager::NotesFor(const MissionInfo& mission) const {
    auto found = notes.find(mission.missionID);
    return found == notes.end() ? 0 : found->second;
}

// In each race they come in an order of its own, over and over again.
void RankingManager::DrawMissions() {
    static constexpr int atATime = 7;
    std::vector<std::string> order;
    for (auto& mission : missions) order.push_back(mission.missionID);
    // Seeded with the round, so each call gets the same order from the same table, and
    // receiveMissionCount alone tells how far he is.
    Random(uint64_t(progress->round)).Shuffle(order);
    auto& open = progress->missions;
    // With ten missions and the count at 9, the next two looked at are order[9] and order[0].
    // Wishes that are still open are skipped. While fewer are open than there are missions, one is
    // left to find, so the loop ends; with an empty table it doesn't start.
    while (open.size() < std::min<size_t>(atATime, order.size())) {
        const std::string& next = order[progress->receiveMissionCount++ % order.size()];
        if (!std::ranges::count(open, next)) open.push_back(next);
    }
    WantedBlocks::changed();
}

void RankingManager::SetCleared(const MissionInfo& mission) {
    std::erase(progress->missions, mission.missionID);
    DrawMissions();
}

DateTime RankingManager::NextReset() const {
    const DateTime now = TimeManager::Instance().GetNow();
    // With resets left it is the end of the pause since the last one, else midnight.
    return ResetsLeft() > 0 ? now + lastReset->GetLeft() : DailyResetHelper::GetNextMidnight(now);
}

bool RankingManager::NeedsFilm() const { return !*isResetPaid && !RewardVideo::sign().empty(); }

void RankingManager::PayReset() {
    *isResetPaid = true;
    SaveDataManager::Instance().SaveAll();
}

void RankingManager::ResetMission() {
    if (!IsPlaying() || !CanReset()) return;
    *isResetPaid = false;
    // Cleared first, so that a full set is drawn. It goes on in the same order: if ten missions
    // have given their first seven, the next draw brings the three others and four of the old.
    progress->missions.clear();
    DrawMissions();
    resets->Set(resets->Get() + 1);
    *lastReset = CountdownTimer(2 * 60 * 60);
    SaveDataManager::Instance().SaveAll();
}

// The notes.

void RankingManager::AddPoint(int points) {
    // The random name marks this one gain, so that SendNotes can strike it off and a second
    // sending goes under the same name. What is gained outside a race isn't queued.
    if (progress->isPlaying) unsent->push_back({progress->round, RandomLetters(8), points});
}

// Those that still lie about when the race ends.
int RankingManager::TakeNotes() {
    // They are gone from the board afterwards; Finish adds their points, Leave lets them go.
    int points = 0;
    for (auto& note :
         BlockCountHelper::TakeAll(BlockInfoManager::Instance().GetMergeChain().GetGroupBlockIDs("MEMO_01")))
        points += BlockInfoManager::Instance().GetBlockInfo(note.BlockID)->GetComponentInfo<GoodsBlockInfo>()->count;
    return points;
}

Earned RankingManager::ReceiveStep(int step) {
    // Earn gets the lambda to ask whether the prize is due. Checking and marking happen together
    // there, so a second tap wins nothing.
    return Earn(Shelf().at(step)->jsonRewards, EarnPlacement::RANKING_MY_RECORD, [&] {
        if (!progress->isPlaying || !IsReached(step) || IsTaken(step)) return false;
        progress->isStepTaken[step] = true;
        return true;
    });
}

int RankingManager::News() const {
    if (Result()) return 1;
    if (!IsPlaying()) return 0;
    int ready = 0;
    for (int step = 0; step < int(Shelf().size()); ++step) ready += IsReached(step) && !IsTaken(step);
    return ready;
}

std::string RankingManager::Picture() const { return IsPlaying() ? CharacterPicture(progress->iconId) : "1f3c5"; }

const RankBoardData* RankingManager::Mine() const {
    return board->UserRank ? FindRow(board->RankList, &RankBoardData::GameID, board->UserRank->GameID) : nullptr;
}

// The place is counted from 0 there.
static void TellOfPrize(int place, const Rewards& prize) {
    AppEventLog::Parameters told{{"rank", std::to_string(place - 1)}};
    for (auto ids : {&prize.blockIDs, &prize.houseIds})
        for (auto& id : *ids) told[id] = "1";
    for (auto& [kind, count] : prize.GetGoodsCounts()) told[kind] = std::to_string(count);
    AppEventLog::sent("RankingEnd", "personal", told);
}

Rewards RankingManager::Finish() {
    if (!progress->isPlaying) return {};
    sawEnd = WasWatched();
    // The order matters from here on. The old prize is paid before result is overwritten, the
    // notes are added while isPlaying still holds so that AddPoint queues them, the total and the
    // steps are worked out with them, and StopRunning comes last because ReceiveStep needs a
    // running race.
    if (Result()) RecieveReward(); // he never came to take it
    GoodsManager::Instance().AddGoods(UserGoodsKind::Memo, TakeNotes());
    *result = {progress->round, false, TotalPoint(), 0, progress->nickName, progress->iconId};
    for (int step = 0; step < int(Shelf().size()); ++step)
        if (const Earned won = ReceiveStep(step)) result->shelf.push_back(won.rewards);
    StopRunning();
    return {}; // the result has it
}

Rewards RankingManager::ResultPrize() const {
    const auto prizes = PersonalRewards(result->round);
    // Place 0, not counted yet, wraps round to a huge index and so gives no prize; place 1 takes
    // the first.
    const size_t place = result->place - 1;
    return place < prizes.size() ? prizes[place]->jsonRewards : Rewards();
}

Earned RankingManager::RecieveReward() {
    // exchange marks it as taken and answers whether it was free, so a second call earns nothing.
    const Earned won =
        Earn(ResultPrize(), EarnPlacement::RANKING_MY_RECORD, [this] { return !std::exchange(result->isTaken, true); });
    if (won) TellOfPrize(result->place, won.rewards);
    progress->isSeen = progress->isPlaying; // what he has looked at wasn't the next one
    return won;
}

// The server.

static NetworkManager& Server() { return *NetworkManager::Instance(); }

static const bool talks = [] {
    GameManager::sceneStarted.Add([](GameManager& scene) { scene.StartRoutine(RankingManager::KeepInTouch()); });
    return true;
}();

Routine RankingManager::KeepInTouch() {
    // A second's pause between errands, 31 if the last one got nowhere.
    for (;; co_await Seconds(Instance().isServerSilent ? 31 : 1)) co_await Instance().Talk();
}

// It isn't over after all: the clock was ahead.
void RankingManager::RunOn() {
    result->isTaken = true;
    // Next gives no race if result names this round as taken, so the round goes to 0. StopRunning
    // had cleared the wishes; they are drawn again below.
    result->round = 0;
    progress->isPlaying = true;
    DrawMissions();
    changed();
}

void RankingManager::Count(const ApiRankBoardGroupNotify& group) {
    auto& list = result->list = group.RankList;
    if (group.UserRank) {
        result->place = group.UserRank->No;
        result->total = group.UserRank->Total; // of all his phones
    } else { // The server has lost him. So he stands where his notes lead, and the last one gives way.
        // Room is made only in a full group: with 50 prizes a list of 50 shrinks to 49 and is 50
        // again with him.
        if (list.size() >= PersonalRewards(result->round).size()) list.pop_back();
        // This relies on a list that runs from most to least. He comes behind his equals: 70 among
        // 90, 70, 70 and 40 makes place 4.
        auto him = std::ranges::find_if(list, [this](auto& other) { return other.Total < result->total; });
        result->place = int(him - list.begin()) + 1;
        list.insert(him, {.Name = result->nickName, .Kind = result->iconId, .Total = result->total});
        for (int i = 0; i < int(list.size()); ++i) list[i].No = i + 1;
    }
    AppEventLog::SendEventAction(AppEventName::END_CONTENTS_RESULT_TOTAL_POINT, std::to_string(result->round),
                                 result->total);
}

// He has been told that it is over, so how it went comes before anything else.
static PerRun<bool> isCalled;
static UIPopupBase* Call() {
    *isCalled = true;
    return UIManager::Instance()->OpenPopup<UIPopupSystem>([](auto& box) {
        box.Tell(TextHelper::GetText("end_ingame_timeout_popup"), {});
        box.SetTitle(TextHelper::GetText("end_ingame_timeout_popup_title"));
    });
}

// Its popup has just gone from before his eyes, and it may take a while until all have been counted.
UIPopupBase* RankingManager::OpenGoodbye(const Earned&) {
    // sawEnd is used up here even if nothing is opened. If Result has nothing yet, he is told that
    // the race is over, and the rest follows later.
    if (!std::exchange(sawEnd, false) || result->isTaken || !GameManager::GetManager()->IsHome()) return nullptr;
    return Result() ? Open() : Call();
}

// Whoever is on the board is called to the town.
static Routine CallHome() {
    if (!Unasked::May() || !GameManager::GetManager<InGameManagerMain>()) co_return;
    co_await Until(Unasked::IsFree);
    co_await WaitForPopupClose(Call());
    GameManager::GetManager()->GoOutGame();
}

// In an empty one everybody would be the first.
static bool HasRunners(const ApiAnswer<ApiRankBoardGroupNotify>& answer) {
    return answer.notify && !answer.notify->RankList.empty();
}

// One thing at a time, in this order: a place counts only once all notes have arrived.
Routine RankingManager::Talk() {
    isServerSilent = false;
    // Comes before the question whether he is online, since it needs no server: the race is on,
    // yet result holds it as finished.
    if (IsOn() && !result->isTaken && result->round == progress->round) RunOn();
    if (!Server().IsOnline()) co_return;
    // How it ended is asked only when info names another round than result, so AskWhenNextIs has
    // to bring that first.
    if (IsNextUnknown())
        co_await AskWhenNextIs();
    else if (!unsent->empty())
        co_await SendNotes();
    else if (!result->isTaken && result->list.empty() && result->round != info->Round)
        co_await AskHowItEnded();
    else if (wantsBoard && IsPlaying())
        co_await AskHowItStands();
}

bool RankingManager::IsNextUnknown() const {
    const int64_t now = TimeManager::Instance().GetUtcNow().ticks;
    const bool isForMe = progress->isPlaying || !result->isTaken || QuestManager::Instance().IsAllQuestCleared();
    // Before it begins, too: whoever had turned his clock on would wait for one that is far off.
    return isForMe && (info->EndDate <= now || (wantsInfo && now < info->StartDate));
}

Routine RankingManager::AskWhenNextIs() {
    const auto answer = co_await Server().GetRankBoardInfo();
    if (answer->notify) *info = *answer->notify;
    wantsInfo = !answer->notify;
    // Dates that are over already count as no answer, or they would be asked for every second.
    isServerSilent = wantsInfo || info->EndDate <= TimeManager::Instance().GetUtcNow().ticks;
    changed();
}

Routine RankingManager::SendNotes() {
    SaveDataManager::Instance().SaveAll(); // or after a crash he would earn them again, under another name
    // A copy, because AddPoint may add to unsent during the wait. Each is struck off by its name,
    // not by its position.
    for (const SentNotes& notes : std::vector(*unsent)) {
        const auto answer = co_await Server().SetAddPointList(notes.round, std::vector(1, notes.points), notes.name);
        isServerSilent = *answer == RankBoardStateResult::FAIL;
        if (isServerSilent) co_return;
        std::erase_if(*unsent, [&](auto& each) { return each.name == notes.name; });
    }
    wantsBoard = true;
}

Routine RankingManager::AskHowItEnded() {
    const int over = result->round;
    const auto answer = co_await Server().GetRankBoardGroup(over, false);
    isServerSilent = !HasRunners(*answer);
    // During the wait he may have taken it, or another race may have ended; then the answer
    // belongs to nothing any more.
    if (isServerSilent || result->isTaken || result->round != over) co_return;
    Count(*answer->notify);
    GameManager* scene = GameManager::GetManager();
    scene->Scheduler().Enqueue(scene->IsHome() ? VisitSteps::known.at("Ranking") : CallHome, "Ranking");
}

Routine RankingManager::AskHowItStands() {
    const auto answer = co_await Server().GetRankBoardGroup(progress->round, false);
    isServerSilent = !HasRunners(*answer);
    if (isServerSilent || !IsPlaying()) co_return;
    wantsBoard = false;
    *board = *answer->notify;
    auto& mine = board->UserRank;
    // Lost means that he isn't in the group, or stands at 0 although he has points and none are on
    // their way.
    if (!mine || (!mine->Total && TotalPoint() > 0 && unsent->empty())) {
        // It has lost him. He joins again, and brings all that he has.
        if (!*co_await Server().SetNickName(progress->round, progress->nickName, progress->iconId)) co_return;
        *unsent = {{progress->round, "all", TotalPoint()}}; // once, whichever of his phones is first
    } else if (unsent->empty()) {
        // Only with nothing unsent: if he has 50 here and 5 of them are still to be sent, the
        // server's 45 would take them from him.
        GoodsManager::Instance().SetGoods(UserGoodsKind::Memo, mine->Total); // of all phones
    }
    changed();
}

// What the player sees.

UIPopupBase* RankingManager::OpenPopup() {
    wantsBoard = true;
    if (Result()) return UIManager::Instance()->OpenPopup<UIPopupRankingEnd>([](auto& popup) { popup.Init(); });
    if (IsPlaying()) return UIManager::Instance()->OpenPopup<UIPopupRanking>([](auto& popup) { popup.Init(); });
    return UIManager::Instance()->OpenPopup<UIPopupRankingNickname>([](auto& popup) { popup.Init(); });
}

VISIT_STEP(Ranking) {
    if (!RankingManager::Instance().Result()) co_return;
    auto open = [] { return RankingManager::Instance().Open(); };
    // After Call he has been told already, so the result just waits for a free moment here instead
    // of going through Unasked::Show.
    if (std::exchange(*isCalled, false)) {
        co_await Until(Unasked::IsFree);
        co_await WaitForPopupClose(open());
        Unasked::Rest();
    } else {
        co_await Unasked::Show(open);
    }
}
