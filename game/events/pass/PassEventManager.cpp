/*
 * Runs a monthly event in which counted actions complete missions, missions pay mice, and mice
 * reach steps with prizes on them. Hooks set up at program start pass on what happens elsewhere,
 * and do nothing while the event isn't there. The total of mice is the one measure of progress:
 * the steps reached and the repeated prizes are worked out from it each time, and just what has
 * been received is noted. Taking missions and receiving prizes each change the progress within one
 * SaveTogether. A bought cushion is kept apart from the month's progress, so it can wait for a
 * month that has none.
 */
#include "game/events/pass/PassEventManager.h"

#include "game/board/InGameGrid.h"
#include "game/board/InGameManager.h"
#include "game/core/AppEventName.h"
#include "game/core/IntroGameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/pass/UIPopupPass.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/SpotRewardInfoManager.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/ui/UIManager.h"

MODULE(PassEventManager)
MEMBERS(PassEventData, missions, mice, received, specialReceived, repeatReceived, hasPassItem, isShowLastItemOpen,
        isCushionNew)

// None while she takes no part in the scene.
static PassEventManager* Pass() { return dynamic_cast<PassEventManager*>(LiveEvent::Find("PassEventManager")); }

static PassCatStatus StatusOfCat() {
    if (!Pass() || !Pass()->IsValidEvent()) return PassCatStatus::IDLE;
    if (!Pass()->Progress().hasPassItem) return PassCatStatus::JOIN_PASS;
    // RepeatStep() is one past the last step, so this holds when all are reached: with 30 steps it
    // is 31, and reached is 30.
    const bool isAllClear = Pass()->WayOf(Pass()->Progress().mice).reached + 1 == Pass()->RepeatStep();
    return isAllClear ? PassCatStatus::COMPLETE_50 : PassCatStatus::PURCHASE_PASS;
}

static void Renew() {
    if (Pass()) Pass()->Renew();
}

// Missions are matched by block ID as well, so the empty default reaches those that name no block.
static void Count(PassMissionKind kind, const std::string& blockID = "") {
    if (Pass()) Pass()->Count(kind, blockID);
}

static void WatchBoard(GameManager&) {
    Renew();
    auto grid = InGameGrid::Instance();
    if (!grid) return;
    grid->GetGridMap().mergeEvent.Add([](GridPoint) { Count(PassMissionKind::MERGE); });
    grid->GetGridMap().blockAddEvent.Add([](Block& block, BlockAddCause cause) {
        auto board = GameManager::GetManager<InGameManagerBase>();
        // Blocks that are put down before the board is ready, or that come back out of the
        // inventory, aren't new ones and would otherwise count again.
        const bool isNew = board && board->IsReady() && cause != BlockAddCause::Inventory;
        if (isNew && block.questAndMaterialState.IsAvailable()) Count(PassMissionKind::BLOCK, block.ID());
    });
}

// Those who go exploring and who tell their stories come after the events, but the statistics hear of it.
static void Hear(const std::string& event) {
    using enum AppEventName;
    if (event == NameOf(EXPLORE_END)) Count(PassMissionKind::EXPLORE_COMPLETE);
    if (event.starts_with(NameOf(MISSION_COMPLETE)) || event == NameOf(CHARACTER_STORY_MISSION_ClEAR) ||
        event == NameOf(DAILY_MISSION_ITEM_CLEAR))
        Count(PassMissionKind::MISSION_CLEAR);
}

// Its value is of no interest: initialising it connects the hooks before any manager has to exist.
// That is why the callbacks look the event up anew each time instead of holding a pointer.
static const bool connected = [] {
    GameManager::sceneStarted.Add(WatchBoard);
    TimeManager::dayChanged.Add(Renew);
    LiveEvent::changed.Add(Renew); // she may have moved in just now
    EnergyManager::paid.Add([] { Count(PassMissionKind::ENERGY_USE); });
    AppEventLog::sent.Add([](auto& event, auto&, auto&) { Hear(event); });
    AnimalObject::passStatus.Set(StatusOfCat);
    ShopHooks::isPassOnSale.Set([] { return Pass() && Pass()->CushionOnSale(); });
    ShopHooks::givePass.Set([] { PassEventManager::Instance().PurchasePassItem(); });
    return EnergyManager::passLeft.Set([]() -> std::optional<TimeSpan> {
        if (!Pass() || !Pass()->IsOn() || !Pass()->Progress().hasPassItem) return {};
        const DateTime midnight = Pass()->End().Date(); // the month's things wait until noon, but not the pot
        // End() is midnight or the noon after it, and Date() makes midnight of both. At six in the
        // morning of the extra half day this gives minus six hours, so the time has run out.
        return midnight - TimeManager::Instance().GetNow();
    });
}();

void PassEventManager::Init() {
    // The colons are needed: within the class, Count would be the member, which wants a block ID
    // too and skips the check whether the event is there.
    auto collected = [](auto&) { ::Count(PassMissionKind::CHANGE_CREATE_COMPLETE); };
    BlockChangerManager::Instance().onReceive.Add(collected);
    BlockCreaterManager::Instance().onReceive.Add(collected);
    SpotRewardInfoManager::Instance().received.Add([] { ::Count(PassMissionKind::GET_SPOT_REWARD); });
}

// The 17th goes back 16 days, to the 1st.
static DateTime FirstDayOf(DateTime time) { return time.Date().AddDays(1 - time.Day()); }

// From noon to noon, as she doesn't get up earlier. From midnight on nobody lives there.
std::optional<Occasion> PassEventManager::Next(DateTime now) const {
    if (GameManager::GetManager<IntroGameManager>()) return progress->current; // another progress may take its place
    // Half a day is taken off first, so the 1st at 11:00 still belongs to the old month, whose end
    // has then passed. At 12:00 the new month begins.
    const DateTime month = FirstDayOf(now.AddDays(-0.5)), end = month.AddMonths(1);
    const auto config = PassTables::Instance().ConfigOf(month);
    const std::string id = fmt::format("PASS_{}_{:02}", month.Year(), month.Month());
    if (!config || !QuestManager::Instance().IsQuestReceived(config->unlock)) return {};
    if (now < end) return Occasion{id, end};
    // Between midnight and noon the old month goes on for those who are already in it, with its
    // end moved to noon. Nobody can begin it in these hours. The id must be the same as before, or
    // it would be another occasion.
    return IsOn() && progress->id == id ? std::optional(Occasion{id, end.AddDays(0.5)}) : std::nullopt;
}

// The makers can tell from it whose clock was wrong when a month began.
PassEventData PassEventManager::BeginAnew(const PassEventData& before, DateTime now) const {
    auto wall = [](DateTime time) { return time.Text().replace(10, 1, 1, ' ').substr(0, 19); };
    AppEventLog::sent("PassEvent", before.id.empty() ? "OnReceiveQuest" : "StartTimeCheck",
                      {{"config_index", Config().index},
                       {"device_time", wall(DateTime::Now())},
                       {"server_time", wall(now)},
                       {"ConfigTimeStart", wall(Config().unlock_date_start)},
                       {"ConfigTimeEnd", wall(Config().unlock_date_end)}});
    // Mice, missions and received steps start from nothing. A cushion that hasn't been used is in
    // cushions and isn't lost with them.
    return {};
}

DateTime PassEventManager::Month() const {
    // The end lies on the 1st of the next month, at midnight or noon. A day less falls into the
    // right month in both cases.
    return FirstDayOf(IsOn() ? End().AddDays(-1) : TimeManager::Instance().GetNow());
}

bool PassEventManager::IsValidEvent() const {
    // The hour tells the two phases apart: an end at midnight means that mice still come, one at
    // noon that prizes are merely waiting to be taken.
    return IsOn() && End().Hour() == 0 && TimeManager::Instance().GetNow() < End();
}

const PassConfig& PassEventManager::Config() const {
    // Static, as a reference to it is returned. It has no steps, so callers needn't check for a
    // missing month.
    static const PassConfig none;
    auto config = PassTables::Instance().ConfigOf(Month());
    return config ? *config : none;
}

void PassEventManager::Count(PassMissionKind kind, const std::string& blockID) {
    if (!IsValidEvent()) return;
    // Missions whose time is up are replaced before counting, so that the action goes to those
    // that are there now.
    progress->missions.Renew(Config());
    progress->missions.Count(kind, blockID, progress->hasPassItem);
}

void PassEventManager::Renew() {
    if (!IsValidEvent()) return;
    // The order matters: LookIn may add a day, and the missions' Renew copies the number of days
    // into the list. The other way round the new day would show one call late.
    UseCushion();
    progress->missions.LookIn();
    progress->missions.Renew(Config());
}

const std::vector<PassMissionItemData>& PassEventManager::GetAllMissionItems() {
    Renew();
    return progress->missions.Items();
}

std::vector<const PassMissionInfo*> PassEventManager::TakeMice() {
    Renew();
    // The step he was working on before these mice came, at most the last one. All missions taken
    // together are logged with it, even if their mice reach further.
    const int step = std::min(WayOf(progress->mice).reached + 1, int(Config().steps.size()));
    std::vector<const PassMissionInfo*> done;
    // Marking missions as done and adding their mice belong together; one without the other would
    // lose the mice or pay them twice.
    SaveDataManager::Instance().SaveTogether([&] {
        done = progress->missions.Take(Config());
        for (auto info : done) AddMice(info->reward_count);
    });
    for (auto info : done)
        AppEventLog::SendEventAction(AppEventName::PASS_MISSION_COMPLETE, "", {{"mid", info->mid}, {"step", step}});
    return done;
}

void PassEventManager::AddMice(int more) {
    int step = WayOf(progress->mice).reached;
    progress->mice += more;
    // Several steps can be reached at once, and each is logged. With goals of 10 each, going from
    // 5 to 25 mice sends 1 and then 2.
    while (step < WayOf(progress->mice).reached)
        AppEventLog::SendEventAction(AppEventName::PASS_STEP_COMPLETE, "", ++step);
}

PassEventManager::Way PassEventManager::WayOf(int mice) const {
    // A goal is what its step costs by itself, not a running total. With goals of 10, 20 and 30,
    // 35 mice pay for two steps and leave 5. After the last step, rest holds all mice beyond it,
    // which RepeatsLeft shares out.
    Way way{0, mice};
    for (auto& step : Config().steps) {
        if (way.rest < step.goal) break;
        way.rest -= step.goal;
        ++way.reached;
    }
    return way;
}

Rewards PassEventManager::RewardOf(PassPrize prize) const {
    // The repeated prize has no row among the steps, so it must be dealt with before at(), which
    // would throw. Other steps count from 1.
    if (prize.step == RepeatStep()) return {.blockIDs = {Config().repeat_reward}};
    return PassTables::Instance().ToRewards(Config().steps.at(size_t(prize.step - 1)), prize.isSpecial, Month());
}

bool PassEventManager::CanReceive(PassPrize prize) const {
    // Asks IsOn() and not IsValidEvent(), so prizes can still be taken when no more mice come.
    if (!IsOn() || (prize.isSpecial && !progress->hasPassItem)) return false;
    if (prize.step < RepeatStep())
        return prize.step <= WayOf(progress->mice).reached &&
               !(prize.isSpecial ? progress->specialReceived : progress->received).contains(prize.step);
    // The repeated prize is for cushion owners alone, and there is no set to look in: how many are
    // left decides.
    return prize.isSpecial && RepeatsLeft() > 0;
}

int PassEventManager::RepeatsLeft() const {
    const Way way = WayOf(progress->mice);
    const int each = Config().repeat_require;
    // With 25 mice beyond the last step, 10 for each prize and one received, 25 / 10 - 1 leaves
    // one. A month that asks for 0 has none, which also avoids dividing by zero.
    return way.reached + 1 == RepeatStep() && each > 0 ? way.rest / each - progress->repeatReceived : 0;
}

std::vector<PassPrize> PassEventManager::Waiting() const {
    std::vector<PassPrize> waiting;
    for (int step = 1; step <= RepeatStep(); ++step)
        for (bool isSpecial : {false, true})
            if (CanReceive({step, isSpecial})) waiting.push_back({step, isSpecial});
    // The loop has put in one repeated prize, so the others follow here: of three left, two. The
    // check keeps the number from falling below zero, which would become huge as a size_t.
    if (CanReceive({RepeatStep(), true}))
        waiting.insert(waiting.end(), size_t(RepeatsLeft() - 1), {RepeatStep(), true});
    return waiting;
}

Earned PassEventManager::Receive(const std::vector<PassPrize>& prizes) {
    Earned won;
    SaveDataManager::Instance().SaveTogether([&] {
        Rewards rewards;
        for (auto prize : prizes) {
            // Asked again for each prize, after Note has entered the ones before it. A step that
            // is in the list twice, or more repeats than are left, is therefore skipped.
            if (!CanReceive(prize)) continue;
            rewards.Add(RewardOf(prize));
            Note(prize);
        }
        if (!rewards.IsEmpty()) won = Earn(rewards, EarnPlacement::PASS_EVENT, [] { return true; });
    });
    changed();
    return won;
}

void PassEventManager::Note(PassPrize prize) {
    using enum AppEventName;
    const bool isRepeat = prize.step == RepeatStep();
    if (isRepeat)
        ++progress->repeatReceived;
    else
        (prize.isSpecial ? progress->specialReceived : progress->received).insert(prize.step);
    // For a repeated prize the log gets how many he has had, as its step would be the same each
    // time.
    AppEventLog::SendEventAction(isRepeat          ? PASS_REPEAT_REWARD_GET
                                 : prize.isSpecial ? PASS_SPECIAL_REWARD_GET
                                                   : PASS_NORMAL_REWARD_GET,
                                 "", isRepeat ? progress->repeatReceived : prize.step);
}

Rewards PassEventManager::Finish() {
    // Goes first, since the mice of finished missions may reach another step, and Waiting() should
    // find its prize.
    TakeMice();
    return Receive(Waiting()).rewards;
}

const ShopInfo* PassEventManager::CushionOnSale() const {
    // A cushion that is paid for but not yet used also takes it off sale.
    if (!IsValidEvent() || progress->hasPassItem || *cushions > 0) return nullptr;
    for (auto& item : ShopInfoManager::Instance().GetShopInfoListAll())
        if (item.goods == ShopGoodsType::PASS_ITEM && item.IsUsedOnThisPlatform()) return &item;
    return nullptr;
}

void PassEventManager::PurchasePassItem() {
    // Put down as paid before anything else, so it is kept when there is no month to use it in or
    // this one has its cushion already.
    ++*cushions;
    UseCushion();
}

void PassEventManager::UseCushion() {
    if (!IsOn() || *cushions == 0 || progress->hasPassItem) return;
    --*cushions;
    // Set before changed(): Renew listens to that and comes back here, and then has to find the
    // cushion used.
    progress->hasPassItem = progress->isCushionNew = true;
    AddMice(Config().count);
    changed();
}

int PassEventManager::MiceSeen() const {
    // Leaves out the cushion's mice until SeeCushion() has been called: of 120 with 100 from the
    // cushion, 20 are seen.
    return std::max(0, progress->mice - (progress->isCushionNew ? Config().count : 0));
}

bool PassEventManager::SeeLastItemOpen() {
    // The flag is touched only when all steps are reached. Asked earlier, it stays unset for the
    // real moment.
    return WayOf(progress->mice).reached + 1 == RepeatStep() && !std::exchange(progress->isShowLastItemOpen, true);
}

int PassEventManager::News() const { return IsOn() ? progress->missions.CompleteCount() + int(Waiting().size()) : 0; }

// At first she shows where she lives.
UIPopupBase* PassEventManager::OpenPopup() {
    if (IsNew() && IsValidEvent()) return UIManager::Instance()->OpenPopup<UIPopupPassStart>();
    return UIManager::Instance()->OpenPopup<UIPopupPass>([](auto& popup) { popup.Show(); });
}

UIPopupBase* PassEventManager::OpenGoodbye(const Earned& won) {
    // Nothing was left to hand over, so no popup opens.
    if (won.rewards.IsEmpty()) return nullptr;
    return UIPopupExploreDirection::Open(ExploreDirectionType::REWARD_POSTBOX, won, "pass_left", "CHAR_WREN",
                                         "get_reward_popup_title");
}
