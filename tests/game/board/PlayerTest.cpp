#include "engine/base/Random.h"
#include "engine/ui/Button.h"
#include "game/blocks/CollectionManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/town/QuestManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

#include <fmt/ranges.h>

// Somebody plays as people do: merges what fits, feeds and opens things, gives the neighbours what they ask for, taps
// producers while there is energy and makes room when there is none, one thing a second. How that goes, minute by
// minute, and then visit by visit, three times a day until nothing is left to do, tells
//
//   MINUTES=30 DAYS=7 build/unit --gtest_filter=Player*First* --gtest_random_seed=3
//
// ONLY=OVEN lets him stay with one kind of producer, QUESTS=0 leave the neighbours alone.
class PlayerTest : public BoardTest {
protected:
    static int Number(const char* variable, int otherwise) {
        const char* value = std::getenv(variable);
        return value ? std::atoi(value) : otherwise;
    }

    void PlayMinute() {
        done.clear();
        for (int second = 0; second < 60; ++second) {
            ++done[Act()];
            Pass(1);
        }
        found = LookAround();
        boredom = found.empty() ? boredom + 1 : 0;
    }
    void Visit() {
        step = 1;
        int minutes = 0;
        do PlayMinute();
        while (++minutes < 20 && done["idle"] < 20);
    }
    void Tell(const std::string& when) const {
        fmt::print(
            "{}: energy {} of {}, level {}, coins {}, jewels {}, quests {}, free {}, bag {}, seen {}; {}; wants: {}; "
            "new: {}\n",
            when, Goods(UserGoodsKind::Energy), Goods(UserGoodsKind::Energy) + spent,
            UserLevelManager::Instance().Level(), Goods(UserGoodsKind::Coin), Goods(UserGoodsKind::Jewel), questsDone,
            FreeCells(), Bag().Blocks().size(), seen.size(), done, fmt::join(wanted | std::views::keys, " "),
            fmt::join(found, " "));
        std::fflush(stdout);
    }
    static void TellBoard() {
        for (int y = 0; y < Grid().GridRow(); ++y)
            for (int x = 0; x < 7; ++x) fmt::print("{:18}{}", At({x, y}), x == 6 ? "\n" : "");
    }

    static int Goods(UserGoodsKind kind) { return GoodsManager::Instance().GetGoods(kind); }
    static int FreeCells() { return int(Map().GetEmptyGridPoints({0, 0}, 100).size()); }

    // The clock goes with the game.
    void Pass(double seconds) {
        for (double left = seconds; left > 0; left -= step) {
            now += TimeSpan::FromSeconds(step);
            FinishBackgroundWork();
            world->Frame(step);
        }
    }

    // What has appeared since the last time.
    std::vector<std::string> LookAround() {
        std::vector<std::string> found;
        auto collection = GameManager::GetManager()->GetObject<CollectionManager>();
        for (auto& info : BlockInfoManager::Instance().GetBlockInfos())
            if (collection->IsDiscovered(info.blockID) && seen.insert(info.blockID).second)
                found.push_back(info.blockID);
        return found;
    }

    // Does one thing and says what.
    std::string Act() {
        if (auto popup = UIManager::Instance()->GetTopPopup()) return Answer(*popup), "popup";
        LookWhatIsWanted();
        const std::pair<const char*, std::function<bool()>> ways[]{
            {"level", LevelUp},
            {"wish", [this] { return Wish(); }},
            {"merge", [this] { return Merge(); }},
            {"open", OpenBox},
            {"refill", [] { return Press("Free Recharge Button"); }},
            {"take", [] { return TakeGoods(3); }},
            {"reward", TakeReward},
            {"repair", Repair},
            {"tap", [this] { return Tap(0) || UseEnergyItem() || Tap(1); }},
            {"tidy", TidyUp},
            {"sell", [this] { return Sell(); }},
        };
        auto way = std::ranges::find_if(ways, [](auto& each) { return each.second(); });
        return way == std::end(ways) ? "idle" : way->first;
    }

    // Gives away what is asked for. After the last one he goes home, and comes back with the next quest.
    bool Wish() {
        auto& quests = QuestManager::Instance();
        if (!helpsNeighbours) return false;
        if (auto quest = quests.GetCurrentQuest()) {
            for (auto& mission : quest->missionInfos)
                if (quests.ClearMission(mission.missionID) || FetchFromTown(mission)) return true;
            if (!quests.ClearQuest(quest->questID)) return false;
            ++questsDone;
            Pass(15);
        }
        if (auto day = quests.GetFinishedDay()) quests.ClearQuest(day->dayID);
        for (auto next : quests.GetReceivableQuests()) quests.ReceiveQuest(next->questID);
        return quests.GetCurrentQuest();
    }
    // What workshops make.
    static bool FetchFromTown(const MissionInfo& mission) {
        for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID}) {
            auto info = BlockInfoManager::Instance().GetBlockInfo(id);
            const bool isMade = info && std::ranges::count(info->category, BlockCategory::Craft);
            if (auto free = Map().FindEmptyGridPoints({3, 4}, 1);
                isMade && Map().GetBlocks(id).empty() && !free.empty() &&
                !QuestManager::Instance().IsMissionCleared(mission.missionID))
                return BlockFactory::CreateBlock(id, free[0], BlockAddCause::None);
        }
        return false;
    }
    // How many of these blocks he has beyond those that are asked for.
    int Spare(const std::string& id) const {
        auto count = wanted.find(id);
        return int(Map().GetCountedBlocks(id).size()) - (count == wanted.end() ? 0 : count->second);
    }
    void LookWhatIsWanted() {
        wanted.clear();
        if (auto quest = QuestManager::Instance().GetCurrentQuest())
            for (auto& mission : quest->missionInfos)
                if (!QuestManager::Instance().IsMissionCleared(mission.missionID))
                    ++wanted[mission.conditionFirstBlockID], ++wanted[mission.conditionSecondBlockID];
        wanted.erase("");
    }

    // Picks one of the things that are offered.
    void Answer(UIPopupBase& popup) {
        if (auto targets = popup.object->Find("Panel/Body/Targets")) {
            const auto buttons = targets->AllBelow<Button>();
            buttons[size_t(chance.Range(0, int(buttons.size())))]->click();
            popup.object->Find("Panel/Body/OK/Button")->Get<Button>()->click();
        }
        // He repairs what he can, and keeps what is rare.
        auto ok = popup.object->Find("Panel/Body/Buttons/OK");
        if (ok && ok->GetBelow<Label>()->text.find("Jewel") != std::string::npos) ok->Get<Button>()->click();
        UIManager::Instance()->ClosePopupAll();
    }

    static bool OpenBox() {
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<SelectBoxBlockInfo>() && block->selectBoxState.IsAvailable())
                return block->OnDoubleTap(), true;
        return !BoxBlockComponent::HasOpeningBox() && Press("Open Button");
    }

    static bool LevelUp() { return UserLevelManager::Instance().LevelUp(Goods(UserGoodsKind::Exp)).has_value(); }

    static bool IsFree(const Block& block) { return block.moveState.IsAvailable(); }
    static bool IsTool(const Block& block) { return block.GetBlockInfo().FindComponentInfo<ItemBlockInfo>(); }

    // Drops something on whatever takes it. What lies under cobwebs comes first, then what is worth most.
    bool Merge() {
        std::tuple<bool, int> best;
        Block *above = nullptr, *below = nullptr;
        for (auto& [cell, other] : Map().Blocks())
            for (auto& [from, block] : Map().Blocks()) {
                if (block == other || !IsFree(*block) || IsTool(*block) || Spare(block->ID()) < 1 + IsFree(*other))
                    continue;
                if (!block->OnInteractionCheck(*other, *block) && !other->OnInteractionCheck(*other, *block)) continue;
                std::tuple value(!IsFree(*other), block->GetBlockInfo().level + 1);
                if (value > best) best = value, above = block, below = other;
            }
        if (!above) return false;
        return below->OnMerge(*above, true) || above->OnMerge(*below, false);
    }

    // A button that the inspector shows for some block.
    static bool Press(const std::string& name, const Block* only = nullptr) {
        auto inspector = InGameInspector::Instance();
        for (auto& [cell, block] : Map().Blocks()) {
            if (only && block != only) continue;
            Grid().Select(block);
            if (auto button = inspector->object->Find("Enable/ButtonRoot/" + name))
                return button->Get<Button>()->click(), true;
        }
        return false;
    }

    // Coins and the like are worth more merged, so small ones lie until there is no room.
    static bool TakeGoods(int level) {
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<GoodsBlockInfo>() && block->goodsBlockGetState.IsAvailable() &&
                (block->GetBlockInfo().level >= level || Goods(UserGoodsKind::Energy) < 5))
                return block->OnDoubleTap(), true;
        return false;
    }

    static bool TakeReward() {
        auto rewards = GameManager::GetManager()->GetObject<InGameRewardBlockBoxDisplay>();
        if (rewards->RewardCount() == 0 || FreeCells() < 2) return false;
        return rewards->OnClick(), true;
    }

    static bool Repair() {
        for (auto& [cell, block] : Map().Blocks()) {
            auto broken = block->GetBlockInfo().GetComponentInfo<RepairableBlockInfo>();
            if (broken && block->repairState.IsAvailable() && Goods(UserGoodsKind::Jewel) >= broken->repairCost)
                return Press("Repair Button", block);
        }
        return false;
    }

    static bool UseEnergyItem() {
        if (Goods(UserGoodsKind::Energy) > 20 || EnergyManager::Instance()->IsInfinityState()) return false;
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<InfiniteEnergyBlockInfo>() && block->useItemState.IsAvailable())
                return block->OnDoubleTap(), true;
        return false;
    }

    // Producers and whatever else takes energy, or nothing. People stay with one for a while.
    bool Tap(int energy) {
        const bool isFree = EnergyManager::Instance()->IsInfinityState();
        if ((!isFree && Goods(UserGoodsKind::Energy) < energy) || FreeCells() == 0) return false;
        std::vector<Block*> ready;
        for (auto& [cell, block] : Map().Blocks())
            if (Costs(*block) == energy && (energy == 0 || IsHis(*block))) ready.push_back(block);
        if (ready.empty()) return false;
        if (!isFree) spent += energy;
        // Makes what is asked for, or else what makes it.
        auto goals = Lacking();
        for (int generation = 0; generation < 4 && chance.Range(0, 6) > 0; ++generation, goals = MakersOf(goals)) {
            auto helps = [&](Block* block) { return Makes(*block, goals); };
            if (std::ranges::none_of(ready, helps)) continue;
            std::erase_if(ready, std::not_fn(helps));
            break;
        }
        if (!std::ranges::count(ready, favourite.Get()) || chance.Range(0, 12) == 0)
            favourite = ready[size_t(chance.Range(0, int(ready.size())))];
        return favourite->OnDoubleTap(), true;
    }
    // If he stays with one kind of producer, as soon as he has one.
    bool IsHis(const Block& block) const {
        auto isOfThem = [&](const Block& each) { return each.ID().starts_with(only) && Costs(each) > 0; };
        return isOfThem(block) ||
               std::ranges::none_of(Map().Blocks(), [&](auto& each) { return isOfThem(*each.block); });
    }
    // All that can become what somebody asks for.
    std::set<std::string> Lacking() const {
        std::set<std::string> lacking;
        for (auto& [id, count] : wanted)
            if (Spare(id) < 0)
                for (auto& each : BlockInfoManager::Instance().GetMergeChain().GetGroupBlockIDs(id))
                    lacking.insert(each);
        return lacking;
    }
    static std::set<std::string> MakersOf(const std::set<std::string>& goals) {
        auto& table = BlockInfoManager::Instance();
        std::set<std::string> makers;
        for (auto& goal : goals)
            for (auto& maker : table.GetCreateIndex().GetCreatorBlockIDs(goal))
                for (auto& each : table.GetMergeChain().GetGroupBlockIDs(maker)) makers.insert(each);
        return makers;
    }
    static bool Makes(const Block& producer, const std::set<std::string>& goals) {
        auto& products = BlockInfoManager::Instance().GetCreateIndex().GetCreatableBlockIDs(producer.ID());
        return std::ranges::any_of(products, [&](auto& id) { return goals.contains(id); });
    }
    static int Costs(const Block& block) {
        if (block.GetBlockInfo().GetComponentInfo<ChangeByEnergyBlockInfo>())
            return block.changeByEnergyState.IsAvailable() ? 1 : -1;
        auto producer = block.object->Get<CreateBlockComponent>();
        auto info = block.GetBlockInfo().FindComponentInfo<CreateBlockInfo>();
        return producer && producer->CanCreateBlock() && IsTab(info->createType)
                   ? int(info->createType) - int(CreateType::Tab_0)
                   : -1;
    }

    // Tools wait in the bag.
    static bool Park() {
        for (auto& [cell, block] : Map().Blocks())
            if (IsFree(*block) && IsTool(*block) && !block->GetBlockInfo().GetComponentInfo<InfiniteEnergyBlockInfo>())
                return Bag().CanAdd() && Bag().Add(*block, 0);
        return false;
    }

    static bool TidyUp() { return FreeCells() == 0 && (TakeGoods(1) || Park()); }

    // What is worth least. What somebody asks for and parts of producers come last.
    bool Sell() const {
        if (FreeCells() > 0) return false;
        Block* least = nullptr;
        auto value = [lacking = Lacking()](const Block& block) {
            auto& info = block.GetBlockInfo();
            return std::tuple(std::ranges::count(info.category, BlockCategory::Produce), lacking.contains(block.ID()),
                              info.level);
        };
        for (auto& [cell, block] : Map().Blocks())
            if (IsFree(*block) && block->saleState.IsAvailable() && block->GetBlockInfo().grade < BlockGrade::Rare &&
                (!least || value(*block) < value(*least)))
                least = block;
        if (!least || !Press("Sale Button", least)) return false;
        Grid().Select(nullptr);
        return true;
    }

    Random chance{uint64_t(GTEST_FLAG_GET(random_seed)) + 1};
    Ref<Block> favourite;
    std::string only = std::getenv("ONLY") ? std::getenv("ONLY") : "";
    double step = 0.25; // seconds from frame to frame
    bool helpsNeighbours = Number("QUESTS", 1);
    std::map<std::string, int> wanted; // blocks that are asked for
    std::set<std::string> seen;
    std::vector<std::string> found; // in the last minute
    int boredom = 0;                // how many minutes without anything new
    int spent = 0, questsDone = 0;
    std::map<std::string, int> done; // in the last minute
};

TEST_F(PlayerTest, TheFirstMinutesAreNeverEmpty) {
    Random::Shared() = chance;
    Start();
    const bool tells = Number("MINUTES", 0);
    for (int minute = 1; minute <= Number("MINUTES", 5); ++minute) {
        PlayMinute();
        if (tells) Tell(fmt::format("{:2}", minute));
        EXPECT_LT(done["idle"], 5) << "seconds without anything to do in minute " << minute;
        EXPECT_LE(boredom, 1) << "minutes without anything new at minute " << minute;
    }
    if (tells) TellBoard();
    const DateTime morning = now;
    for (int visit = 1; visit < 3 * Number("DAYS", 0); ++visit) {
        now = std::max(now, morning + TimeSpan::FromHours(visit / 3 * 24 + visit % 3 * 5));
        Visit();
        Tell(fmt::format("day {}, visit {}", visit / 3 + 1, visit % 3 + 1));
    }
}

TEST_F(PlayerTest, WhoStaysWithOneProducerRunsOutOfEnergy) {
    Random::Shared() = chance;
    SaveDataManager::Instance().SetString("Main_CheckOutUserLevel", "50");
    Start(Saved({{"MAILBOX_06", {3, 4}}, {"MAILBOX_06", {3, 5}}, {"OVEN_06", {2, 4}}}));
    helpsNeighbours = false;
    int minutes = 0;
    while (Goods(UserGoodsKind::Energy) > 0 && ++minutes < 15) PlayMinute();
    EXPECT_LT(minutes, 15);
}
