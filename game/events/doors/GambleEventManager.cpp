/*
 * Runs the event with the doors: points come from merges on the board, open doors at random, and
 * the number opened earns prizes on a shelf. The progress holds the board, the counts and the id,
 * which most lookups go by, while rows, prizes and baskets are read from yearly tables. BeginAnew
 * fills a fresh progress, Pick and ReceivePickReward change it inside the callbacks of Pay and
 * Earn, and Finish gives out what is still due. The two greetings run in order, on the board and
 * then in town, each guarded by a saved flag.
 */
#include "game/events/doors/GambleEventManager.h"

#include "game/blocks/BlockFactory.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameManager.h"
#include "game/core/AppEventName.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/SaveDataManager.h"
#include "game/core/VisitSteps.h"
#include "game/core/WeightedRandomPicker.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/doors/GamblePointBoxBlockComponent.h"
#include "game/events/doors/UIPopupSeason.h"
#include "game/events/gifts/SurvivalRewardManager.h"
#include "game/events/pass/PassTables.h"
#include "game/server/AppConfig.h"
#include "game/server/PostBoxManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/CameraController.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

MODULE(GambleEventManager)
MEMBERS(GambleBoardRewardItem, index, receive)
MEMBERS(GambleEventData, resourceID, boardRewardList, pickCount, pickRewardReceived, basketsOpened, refreshCount,
        isStarted, isStarted2, hadBefore)
MEMBERS(GambleEventInfo, eventID, resourceID, startDate, endDate, createPercentage, price, unlockQuest, popup,
        refreshprice, used)
MEMBERS(GambleBoardReward, eventID, index, grade, jsonReward, rate)
MEMBERS(GambleBoardRewardGrade, grade, minSelect, maxSelect)
MEMBERS(GambleBoardRewardPreset, eventID, rewardList)
MEMBERS(GamblePickReward, eventID, count, reward, again)
MEMBERS(GambleEventShopInfo, eventID, startDate, endDate, shopGroupID, unlockTargetEventID)

static GambleEventManager& Doors() { return GambleEventManager::Instance(); }

// Runs once when the program loads and hooks the event into board, icons, post and shop. The merge
// handler is added at each start of a scene that has a board.
static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager&) {
        if (GameManager::GetManager<InGameManagerMain>())
            InGameGrid::Instance()->GetGridMap().mergeEvent.Add([](GridPoint cell) { Doors().MergeEvent(cell); });
    });
    GoodsIconHelper::runningGamble.Set([] { return Doors().UserGambleEventInfo().resourceID; });
    PostBoxManager::isGambleEvent.Set([] { return Doors().IsOn(); });
    ShopHooks::gambleShopEnd.Set([](int groupID) { return Doors().BasketsEnd(groupID); });
    return true;
}();

// Who was away for years finds the row of another one: it comes round. A missing row is one with which nothing can be
// won.
template <class Row>
static const Row& RowOf(const YearlyTable<Row>& table, const std::string& eventID) {
    // Static, so that the reference returned for a missing row stays valid.
    static const Row none;
    auto& rows = table.Rows();
    if (auto row = FindRow(rows, &Row::eventID, eventID)) return *row;
    // Cuts off what follows the last underscore: DOORS_3 and DOORS_1 both become DOORS, so the one
    // can stand in for the other. An id without an underscore stays whole.
    auto nameOf = [](const std::string& id) { return id.substr(0, id.rfind('_')); };
    auto other = std::ranges::find(rows, nameOf(eventID), [&](auto& row) { return nameOf(row.eventID); });
    // An empty id gets the empty row, even if some row's name should also be cut down to nothing.
    return eventID.empty() || other == rows.end() ? none : *other;
}

const GambleEventInfo& GambleEventManager::Info() const { return RowOf(events, progress->id); }

// What was the cat's is as it was when she had it, the year before.
GamblePickReward GambleEventManager::ShelfOf(const std::string& eventID) const {
    // A copy, since the ids below are changed and the table must stay as it is.
    GamblePickReward shelf = RowOf(shelves, eventID);
    const int year = RowOf(events, eventID).startDate.Year();
    // An event that starts in 2031 asks for the variation of 2030, and the result is added to the
    // end of each house or animal id that begins with CAT_. Only reward is treated so, not again.
    const std::string variation = PassTables::Instance().VariationOf(year - 1);
    for (auto& reward : shelf.reward)
        for (auto ids : {&reward.houseIds, &reward.animalIds})
            for (auto& id : *ids)
                if (id.starts_with("CAT_")) id += variation;
    return shelf;
}

void GambleEventManager::Init() {
    grades = Table<GambleBoardRewardGrade>("EventExcel.Gamble", "GambleBoardRewardGrade");
}

// Which one it is follows from what is on, also if the save has lost it.
void GambleEventManager::Loaded() {
    // A running event overrules the saved id; with none running the saved id stays, so the last
    // event can still be looked up.
    if (progress->current && !progress->current->id.empty()) progress->id = progress->current->id;
    progress->resourceID = Info().resourceID;
}

// --- When

const GambleEventInfo* GambleEventManager::CurrentEvent(DateTime now) const {
    // Both ends of the period count, and the first fitting row in the table wins. The event stays
    // shut until the reward of its unlock quest has been received.
    for (auto& row : events.Rows())
        if (row.used == "Y" && row.startDate <= now && now <= row.endDate &&
            QuestManager::Instance().IsQuestReceived(row.unlockQuest))
            return &row;
    return nullptr;
}

std::optional<Occasion> GambleEventManager::Next(DateTime now) const {
    auto row = CurrentEvent(now);
    return row ? std::optional(Occasion{row->eventID, row->endDate}) : std::nullopt;
}

// The first door is free, and so are the baskets; but whoever turns his clock to and fro is welcomed only once.
GambleEventData GambleEventManager::BeginAnew(const GambleEventData&, DateTime now) const {
    GambleEventData fresh;
    // Call it only while CurrentEvent finds a row for this moment. Board and shelf are asked for
    // by the row's own id, not by the one in progress.
    auto row = CurrentEvent(now);
    fresh.resourceID = row->resourceID;
    fresh.boardRewardList = FirstBoard(row->eventID);
    const bool wasThere = over->contains(row->eventID);
    const auto shelf = ShelfOf(row->eventID);
    // Notes the steps whose prize he owned before the event, by their number of doors, so that
    // Shelf can offer the other prize. It has to happen now: later a prize won in this event would
    // look the same. On a second welcome nothing is noted, so an owned prize counts as taken and
    // is not replaced.
    for (size_t step = 0; step < shelf.again.size() && !wasThere; ++step)
        if (!shelf.again[step].IsEmpty() && IsHisAlready(shelf.reward[step])) fresh.hadBefore.insert(shelf.count[step]);
    if (!wasThere) GoodsManager::Instance().AddGoods(UserGoodsKind::GamblePoint, row->price);
    for (auto basket : ShopInfoManager::Instance().GetShopInfosByGroupId(Shop().shopGroupID, true)) {
        basket->ResetPeriod();
        // Marked as opened, so Baskets leaves it out although its period has just been reset.
        if (wasThere) fresh.basketsOpened.insert(basket->shopID);
    }
    return fresh;
}

// What he has won is his, and each point that is left is worth a coin, wherever it lies.
Rewards GambleEventManager::Finish() {
    Rewards won;
    // Steps that are not ready add nothing, as ReceivePickReward turns them down. This needs the
    // id and counts of the ending event still in progress.
    for (size_t step = 0; step < Shelf().count.size(); ++step) won.Add(ReceivePickReward(step).rewards);
    const int points = TakeLeftoverPoints();
    // BeginAnew looks here to tell a first welcome from a second.
    over->insert(progress->id);
    if (points == 0) return won;
    // The points are gone already, so there is nothing left to note and the callback simply
    // agrees.
    const Earned sold =
        Earn({.goods = {{UserGoodsKind::Coin, points}}}, EarnPlacement::SEASON_EVENT_GAMBLE, [] { return true; });
    // This decides only what is shown. With 9 points and nobody watching, the 9 coins are still
    // earned but left out of the result.
    if (points >= 10 || WasWatched()) won.Add(sold.rewards); // nobody is called away from his play for less
    return won;
}

int GambleEventManager::TakeLeftoverPoints() const {
    auto& goods = GoodsManager::Instance();
    int points = goods.GetGoods(UserGoodsKind::GamblePoint);
    goods.UseGoods(UserGoodsKind::GamblePoint, points);
    // A loose point counts as one, a box as much as it holds: 3 in the goods, 2 loose and a box
    // with 4 make 9.
    for (auto& block : BlockCountHelper::TakeAll({PointID(), BoxID()}))
        points += block.BlockID == PointID() ? 1 : GamblePointBoxBlockComponent::CountIn(block.Components);
    return points;
}

UIPopupBase* GambleEventManager::OpenGoodbye(const Earned& won) {
    const std::string& its = Last().resourceID;
    if (won.rewards.IsEmpty() || its.empty()) return nullptr; // a damaged save may have lost it
    // Coins that Finish left out are missing here too, and then the text is gamble_left.
    const bool hasCoins = FindRow(won.rewards.goods, &RewardGoodsInfo::goodsType, UserGoodsKind::Coin);
    return UIPopupExploreDirection::Open(ExploreDirectionType::GAMBLE_END, won,
                                         hasCoins ? "gamble_end_" + its : "gamble_left", "CHAR_EDEN",
                                         "gamble_name_" + its);
}

// --- Points

int GambleEventManager::Points() const { return GoodsManager::Instance().GetGoods(UserGoodsKind::GamblePoint); }

bool GambleEventManager::HasPointsOnBoard() const {
    // Looks into boxes only; points lying loose on the board do not count.
    return std::ranges::any_of(BlockCountHelper::OnBoard(BoxID()), [](auto& squirrel) {
        return GamblePointBoxBlockComponent::CountIn(squirrel.Components) > 0;
    });
}

void GambleEventManager::MergeEvent(GridPoint cell) {
    auto& map = InGameGrid::Instance()->GetGridMap();
    Block* made = map.TryGetBlock(cell);
    // Merging points must not bring forth new points.
    if (!IsOn() || !made || made->ID().starts_with("GAMBLE_POINT_")) return;
    auto& custom = AppConfig::Instance().GetGambleEventConfig().Custom;
    const auto changed = custom.find(progress->id);
    // A chance set in the config for this event id goes before the one in the table.
    const int chance = changed == custom.end() ? Info().createPercentage : changed->second;
    // The upper end is not drawn, so a chance of 30 lets 0 to 29 through, 0 lets nothing through
    // and 100 everything.
    if (Random::Shared().Range(0, 100) >= chance) return;

    auto boxes = map.GetBlocks(BoxID());
    // A new box is made only if there is none yet and a cell is free near the merge; otherwise the
    // first one found is used.
    if (auto free = map.GetEmptyGridPoints(cell, 1); boxes.empty() && !free.empty())
        boxes.push_back(BlockFactory::CreateBlockWithDelivery(made->object->WorldPosition(), BoxID(), free[0],
                                                              BlockAddCause::None));
    auto keeper = boxes.empty() || !boxes[0] ? nullptr : boxes[0]->object->Get<GamblePointBoxBlockComponent>();
    // If there is no room for him, or he has his paws full, it waits with what else the player has won.
    if (!keeper || !keeper->AddCount(made->object->WorldPosition()))
        RewardBlockBox::GetInstance("Main").AddBlock(PointID());
    else if (!progress->isStarted)
        GameManager::GetManager()->Scheduler().Enqueue([this] { return GreetOnBoard(); }, "the squirrel has come");
}

// --- Doors

const GambleBoardReward& GambleEventManager::RewardBehind(const GambleBoardRewardItem& door) const {
    // Here the id must match exactly, with no other year standing in. The empty row is how
    // IsBoardValid notices a door whose prize is gone from the table.
    static const GambleBoardReward none;
    for (auto& row : rewards.Rows())
        if (row.eventID == progress->id && row.index == door.index) return row;
    return none;
}

std::vector<GambleBoardRewardItem> GambleEventManager::FirstBoard(const std::string& eventID) const {
    std::vector<GambleBoardRewardItem> board;
    for (int index : RowOf(presets, eventID).rewardList) board.push_back({index});
    // Without a preset the first board is drawn like later ones. A preset keeps its prizes, and
    // only their places are shuffled.
    if (board.empty()) return DrawBoard(eventID);
    Random::Shared().Shuffle(board);
    return board;
}

// Grades are taken from the last to the first, so when the 16 doors run out it is the first grades
// that go short. With 14 doors filled and a count of 5, only 2 more are drawn. The board is
// smaller than 16 if counts or rows do not suffice.
std::vector<GambleBoardRewardItem> GambleEventManager::DrawBoard(const std::string& eventID) const {
    constexpr size_t doors = 16;
    std::vector<GambleBoardRewardItem> board;
    for (auto& grade : std::views::reverse(grades)) {
        std::vector<std::pair<int, int>> left; // and how likely each is
        for (auto& row : rewards.Rows())
            if (row.eventID == eventID && row.grade == grade.grade) left.emplace_back(row.index, row.rate);
        // The 1 is added because the upper end is not drawn: with a minimum of 1 and a maximum of
        // 3 this gives 1, 2 or 3.
        for (int count = Random::Shared().Range(grade.minSelect, grade.maxSelect + 1);
             count > 0 && !left.empty() && board.size() < doors; --count) {
            board.push_back({WeightedRandomPicker(left).Pick()});
            // Each prize is drawn once at most. Of rates 60, 30 and 10, once the 60 is out, the
            // others stand 3 to 1 in the next draw.
            std::erase_if(left, [&](auto& one) { return one.first == board.back().index; });
        }
    }
    // Otherwise the places would give away the grades.
    Random::Shared().Shuffle(board);
    return board;
}

// The tables may be others than when it was drawn.
bool GambleEventManager::IsBoardValid() const {
    auto& board = progress->boardRewardList;
    // An empty board counts as all received, so it is not valid either and OpenPopup draws a new
    // one.
    return !std::ranges::all_of(board, &GambleBoardRewardItem::receive) &&
           std::ranges::all_of(board, [&](auto& door) { return RewardBehind(door).eventID == progress->id; });
}

GambleEventManager::Opened GambleEventManager::Pick() {
    auto& board = progress->boardRewardList;
    // Holds the place on the board and the rate of the prize behind it. The draw among closed
    // doors goes by these rates, so the player does not choose the door.
    std::vector<std::pair<int, int>> shut;
    for (int place = 0; place < int(board.size()); ++place)
        if (!board[place].receive) shut.emplace_back(place, RewardBehind(board[place]).rate);
    if (Points() < PickPrice() || shut.empty()) return {};

    Opened opened{WeightedRandomPicker(shut).Pick(), {}};
    // Kept for the log, since the board may have been replaced by the time it is written.
    const int index = board[opened.place].index;
    auto open = [&] {
        auto note = [&] {
            ++progress->pickCount;
            return board[opened.place].receive = true;
        };
        opened.won = Earn(RewardBehind(board[opened.place]).jsonReward, EarnPlacement::SEASON_EVENT_GAMBLE, note);
        // That was the last closed door, so the next board is drawn at once. It must come after
        // Earn, which reads the old board; from then on opened.place belongs to the board before.
        if (shut.size() == 1) board = DrawBoard(progress->id);
        return true;
    };
    Pay({UserGoodsKind::GamblePoint, PickPrice()}, SpendItem::SEASON_EVENT_GAMBLE, open);
    AppEventLog::SendEventAction(AppEventName::SEASON_PICK, progress->id,
                                 {{"val", progress->pickCount}, {"idx", index}});
    changed();
    return opened;
}

bool GambleEventManager::Refresh(Price price) {
    // Count and board change only in Pay's callback. pickCount is left alone, so the way to the
    // next prize on the shelf is not lost with the old doors.
    return Pay(price, SpendItem::SEASON_BOARD_RESET, [this] {
        progress->refreshCount.Set(progress->refreshCount.Get() + 1);
        progress->boardRewardList = DrawBoard(progress->id);
        return true;
    });
}

// --- The shelf

GamblePickReward GambleEventManager::Shelf() const {
    GamblePickReward shelf = ShelfOf(progress->id);
    // Steps noted in hadBefore at the start get their other prize; the rest keep the usual one.
    for (size_t step = 0; step < shelf.again.size(); ++step)
        if (progress->hadBefore.contains(shelf.count[step])) shelf.reward[step] = shelf.again[step];
    return shelf;
}

GambleEventManager::ShelfState GambleEventManager::StateOf(size_t step) const {
    const auto shelf = Shelf();
    const int doors = shelf.count.at(step);
    // With 10 doors asked for, 9 opened means Later and the tenth makes it Ready.
    if (progress->pickCount < doors) return ShelfState::Later;
    const bool isTaken = progress->pickRewardReceived.contains(doors) || IsHisAlready(shelf.reward.at(step));
    return isTaken ? ShelfState::Taken : ShelfState::Ready;
}

// His only if nothing in it is new to him; with one new part the prize can still be taken.
bool GambleEventManager::IsHisAlready(const Rewards& reward) { return PostBoxPresents::WhatIsNew(reward).IsEmpty(); }

Earned GambleEventManager::ReceivePickReward(size_t step) {
    // Asks for the state again at the moment of booking, and the insert succeeds once per step.
    // Finish relies on this when it goes through all the steps.
    auto note = [&] {
        return StateOf(step) == ShelfState::Ready && progress->pickRewardReceived.insert(Shelf().count[step]).second;
    };
    // Only the parts he does not have yet are given.
    const Earned won =
        Earn(PostBoxPresents::WhatIsNew(Shelf().reward.at(step)), EarnPlacement::SEASONEVENT_SELECT_REWARD, note);
    if (!won) return won;
    // Step 0 logs GET_SEASON_LUCKY_1 and each further step the next value, so these names must
    // stay next to each other in the enum.
    AppEventLog::SendEventAction(AppEventName(int(AppEventName::GET_SEASON_LUCKY_1) + int(step)), progress->id);
    changed();
    return won;
}

// --- The squirrel's baskets

const GambleEventShopInfo& GambleEventManager::Shop() const {
    static const GambleEventShopInfo none;
    const DateTime now = TimeManager::Instance().GetNow();
    // The baskets go by their own dates, not by the event's; the first row that fits is taken.
    for (auto& row : shops.Rows())
        if (row.startDate <= now && now <= row.endDate) return row;
    return none;
}

std::optional<DateTime> GambleEventManager::BasketsEnd(int groupID) const {
    return Shop().shopGroupID == groupID ? std::optional(Shop().endDate) : std::nullopt;
}

std::vector<const ShopInfo*> GambleEventManager::Baskets() const {
    const auto& shop = Shop();
    // An empty unlockTargetEventID lets the baskets appear with whichever event is on.
    if (!IsOn() || (!shop.unlockTargetEventID.empty() && shop.unlockTargetEventID != progress->id)) return {};
    auto baskets = ShopInfoManager::Instance().GetShopInfosByGroupId(shop.shopGroupID, true);
    // The shop forgets when the clock jumps to the next event; this is kept with each.
    std::erase_if(baskets,
                  [&](auto basket) { return progress->basketsOpened.contains(basket->shopID) || !basket->IsOnSale(); });
    return baskets;
}

void GambleEventManager::BasketOpened(const ShopInfo& basket) {
    progress->basketsOpened.insert(basket.shopID);
    // Saved at once, so that an opened basket does not come back after a restart.
    SaveDataManager::Instance().SaveAll();
    changed();
}

static std::string CoatOf(const Rewards& reward) { return reward.animalIds.empty() ? "" : reward.animalIds[0]; }

std::vector<GambleEventManager::SecondHand> GambleEventManager::SecondHandHouses() const {
    const DateTime now = TimeManager::Instance().GetNow();
    // A copy, because rows are dropped and moved below.
    auto all = events.Rows();
    std::erase_if(all, [&](auto& row) { return row.startDate.Year() != now.Year(); });
    // Events that are not over come first, and both groups keep the order of the table: with March
    // over, June running and October to come, the list is June, October, March.
    std::ranges::stable_partition(all, [&](auto& row) { return now <= row.endDate; });
    std::vector<SecondHand> houses;
    for (auto& event : all) {
        const auto shelf = ShelfOf(event.eventID);
        for (size_t step = 0; step < shelf.reward.size(); ++step)
            for (auto& id : shelf.reward[step].houseIds)
                if (id.starts_with("CAT_")) {
                    const bool isNow = event.eventID == progress->id;
                    // The count shown stops at the goal: 14 doors opened for a house at 10 gives
                    // 10. Only the event in progress passes on its step.
                    houses.push_back({id, CoatOf(shelf.reward[step]), event.startDate, shelf.count[step],
                                      std::min(progress->pickCount, shelf.count[step]),
                                      isNow ? std::optional(step) : std::nullopt});
                }
    }
    // Houses from these parcels come last, with id and coat but no date, count or step.
    for (auto& parcel : SurvivalRewardManager::Instance().All())
        for (auto& id : parcel.reward.houseIds)
            if (id.starts_with("CAT_")) houses.push_back({id, CoatOf(parcel.reward)});
    return houses;
}

// --- What the player sees

int GambleEventManager::News() const {
    if (!IsOn()) return 0;
    // Whole doors he can pay for, plus prizes ready on the shelf: 7 points at a price of 3 and one
    // ready prize make 3.
    int ready = Points() / PickPrice();
    for (size_t step = 0; step < Shelf().count.size(); ++step) ready += StateOf(step) == ShelfState::Ready;
    return ready;
}

UIPopupBase* GambleEventManager::OpenPopup() {
    // Done before the popup opens, so that it finds a board with a closed door and a known prize
    // behind each.
    if (!IsBoardValid()) progress->boardRewardList = DrawBoard(progress->id);
    return UIManager::Instance()->OpenPopup<UIPopupSeason>(Info().popup, [&](auto& popup) { popup.Init(IsNew()); });
}

Routine GambleEventManager::GreetOnBoard() {
    // MergeEvent may queue this more than once before the first has run, and the event may have
    // ended meanwhile, so all is asked again here.
    if (!IsOn() || progress->isStarted || !Unasked::May()) co_return;
    // Set before the first wait, so that another one in the queue ends at once.
    progress->isStarted = true;
    co_await Seconds(1); // first he is seen
    co_await Until(Unasked::IsFree);
    co_await UIDialog::Play("DialogExcel.Doors, ingame_" + progress->resourceID);
    if (IsNew()) co_await WaitForPopupClose(Open());
    Unasked::Rest();
}

Routine GambleEventManager::GreetInTown() {
    // Waits for the greeting on the board: until isStarted is set, nothing is said in town.
    if (!IsOn() || !progress->isStarted || progress->isStarted2 || !Unasked::May()) co_return;
    progress->isStarted2 = true;
    // Without the fair in town the camera stays where it is and the talk goes on all the same.
    if (auto fair = HouseObject::Find(HouseKind::SEASON_2))
        co_await CameraController::Instance()->LookAt(fair->object->WorldPosition());
    co_await UIDialog::Play("DialogExcel.Doors, outgame_" + progress->resourceID);
    Unasked::Rest();
}

// Can run on each visit, as GreetInTown ends at once when no greeting is due.
VISIT_STEP(GambleLesson) { return Doors().GreetInTown(); }
