#include "engine/base/Random.h"
#include "engine/ui/Button.h"
#include "game/blocks/CollectionManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/board/BlockCountHelper.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/town/QuestManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

#include <fmt/ranges.h>

// Somebody plays as people do: merges what fits, feeds and opens things, does what the neighbours ask for, taps
// producers while there is energy and makes room when there is none, one thing a second.
//
//   MINUTES=30 build/unit --gtest_filter=Player* tells how it goes, minute by minute. Then he comes back three times a
//   day: DAYS=7 tells of that too. WISHES=1 lets him do quests, ONLY=OVEN tap one kind of producer.
class PlayerTest : public BoardTest {
protected:
    static int Wanted(const char* name) {
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : 0;
    }

    void Minute(const std::string& when, bool tells) {
        done.clear();
        for (int second = 0; second < 60; ++second) {
            ++done[Act()];
            Pass(1);
        }
        const auto found = LookAround();
        boredom = found.empty() ? boredom + 1 : 0;
        if (tells) Tell(when, found);
    }
    void Tell(const std::string& when, const std::vector<std::string>& found) const {
        fmt::print("{}: energy {} (spent {}, free taps {}), level {}, exp {}, coins {}, jewels {}, free {}, bag {}, seen {}; {}; new: {}\n", when,
                   Goods(UserGoodsKind::Energy), spent, freeTaps, UserLevelManager::Instance().Level(), Goods(UserGoodsKind::Exp), Goods(UserGoodsKind::Coin),
                   Goods(UserGoodsKind::Jewel), FreeCells(), Bag().Blocks().size(), seen.size(), done,
                   fmt::join(found, " "));
        std::fflush(stdout);
    }
    static void TellBoard() {
        for (int y = 0; y < Grid().GridRow(); ++y)
            for (int x = 0; x < 7; ++x) fmt::print("{:18}{}", At({x, y}), x == 6 ? "\n" : "");
    }
    // Comes back three times a day, each time until nothing is left to do.
    void Days(int days) {
        const DateTime morning = now;
        pace = 0.5;
        for (int visit = 1; visit < 3 * days; ++visit) {
            now = std::max(now, morning + TimeSpan::FromHours(visit / 3 * 24 + visit % 3 * 5));
            Pass(1);
            int minutes = 0;
            do Minute("", false);
            while (++minutes < 20 && done["idle"] < 20);
            Tell(fmt::format("day {}, visit {}, {} min", visit / 3 + 1, visit % 3 + 1, minutes), {});
        }
    }

    static int Goods(UserGoodsKind kind) { return GoodsManager::Instance().GetGoods(kind); }
    static int FreeCells() { return int(Map().GetEmptyGridPoints({0, 0}, 100).size()); }

    // The clock goes with the game.
    void Pass(double seconds) {
        for (double step = pace, left = seconds; left > 0; left -= step) {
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
        const std::pair<const char*, std::function<bool()>> ways[]{
            {"level", LevelUp},
            {"wish", [this] { return fulfilsWishes && FulfilWish(); }},
            {"merge", [this] { return Merge(); }},
            {"open", OpenBox},
            {"refill", [] { return Press("Free Recharge Button"); }},
            {"take", [] { return TakeGoods(3); }},
            {"reward", TakeReward},
            {"repair", Repair},
            {"tap", [this] { return Tap(0) || UseEnergyItem() || Tap(1); }},
            {"tidy", TidyUp},
            {"sell", Sell},
        };
        auto way = std::ranges::find_if(ways, [](auto& each) { return each.second(); });
        return way == std::end(ways) ? "idle" : way->first;
    }

    // Picks one of the things that are offered.
    void Answer(UIPopupBase& popup) {
        if (auto targets = popup.object->Find("Panel/Targets")) {
            const auto buttons = targets->AllBelow<Button>();
            buttons[size_t(chance.Range(0, int(buttons.size())))]->click();
            popup.object->Find("Panel/OK/Button")->Get<Button>()->click();
        }
        UIManager::Instance()->ClosePopupAll();
    }

    static bool OpenBox() {
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<SelectBoxBlockInfo>() && block->selectBoxState.IsAvailable())
                return block->OnDoubleTap(), true;
        return !BoxBlockComponent::HasOpeningBox() && Press("Open Button");
    }

    static bool LevelUp() { return UserLevelManager::Instance().LevelUp(Goods(UserGoodsKind::Exp)).has_value(); }

    // What no board makes comes from the town's workshops.
    static bool FulfilWish() {
        auto& quests = QuestManager::Instance();
        if (auto day = quests.GetFinishedDay()) return quests.ClearQuest(day->dayID);
        for (auto quest : quests.GetReceivableQuests()) return quests.ReceiveQuest(quest->questID);
        auto quest = quests.GetCurrentQuest();
        if (!quest) return false;
        if (quests.IsQuestClearReady(*quest)) return quests.ClearQuest(quest->questID);
        for (auto& mission : quest->missionInfos) {
            if (quests.IsMissionCleared(mission.missionID)) continue;
            for (auto& id : {mission.conditionFirstBlockID, mission.conditionSecondBlockID})
                if (!id.empty() && IsFromWorkshop(id) && FreeCells() > 0 && BlockCountHelper::CountUsableBlocks(id) == 0)
                    BlockFactory::CreateBlock(id, Map().GetEmptyGridPoints({0, 0}, 1)[0], BlockAddCause::None);
            if (quests.ClearMission(mission.missionID)) return true;
        }
        return false;
    }
    static bool IsFromWorkshop(const std::string& id) {
        auto& infos = BlockInfoManager::Instance();
        return infos.GetMergeChain().GetPrevBlockID(id).empty() && infos.GetCreateIndex().GetCreatorBlockIDs(id).empty();
    }

    static bool IsFree(const Block& block) { return block.moveState.IsAvailable(); }
    static bool IsTool(const Block& block) { return block.GetBlockInfo().FindComponentInfo<ItemBlockInfo>(); }

    // Drops something on whatever takes it. What lies under cobwebs comes first, then what is worth most.
    bool Merge() const {
        std::tuple<bool, int> best;
        Block *above = nullptr, *below = nullptr;
        for (auto& [cell, other] : Map().Blocks())
            for (auto& [from, block] : Map().Blocks()) {
                if (block == other || !IsFree(*block) || IsTool(*block)) continue;
                if (fulfilsWishes && QuestManager::Instance().IsWanted(block->ID()) &&
                    BlockCountHelper::CountUsableBlocks(block->ID()) < 3)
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
        (isFree ? freeTaps : spent) += energy;
        if (fulfilsWishes && std::ranges::any_of(ready, [](Block* block) { return Helps(*block); }))
            std::erase_if(ready, [](Block* block) { return !Helps(*block); });
        if (!std::ranges::count(ready, favourite.Get()) || chance.Range(0, 12) == 0)
            favourite = ready[size_t(chance.Range(0, int(ready.size())))];
        return favourite->OnDoubleTap(), true;
    }
    // As soon as he has one of those with which he stays.
    bool IsHis(const Block& block) const {
        return block.ID().starts_with(only) || std::ranges::none_of(Map().Blocks(), [&](auto& each) {
                   return each.block->ID().starts_with(only) && Costs(*each.block) > 0;
               });
    }
    // It makes what is asked for.
    static bool Helps(const Block& producer) {
        auto& infos = BlockInfoManager::Instance();
        return std::ranges::any_of(infos.GetCreateIndex().GetCreatableBlockIDs(producer.ID()), [&](auto& id) {
            return std::ranges::any_of(infos.GetMergeChain().GetGroupBlockIDs(id),
                                       [](auto& its) { return QuestManager::Instance().IsWanted(its); });
        });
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

    // What is worth least.
    static bool Sell() {
        if (FreeCells() > 0) return false;
        Block* least = nullptr;
        for (auto& [cell, block] : Map().Blocks())
            if (IsFree(*block) && block->saleState.IsAvailable() && block->GetBlockInfo().grade < BlockGrade::Rare &&
                (!least || block->GetBlockInfo().level < least->GetBlockInfo().level))
                least = block;
        if (!least || !Press("Sale Button", least)) return false;
        Grid().Select(nullptr);
        return true;
    }

    Random chance{uint64_t(GTEST_FLAG_GET(random_seed)) + 1};
    Ref<Block> favourite;
    std::set<std::string> seen;
    bool fulfilsWishes = Wanted("WISHES");
    std::string only = std::getenv("ONLY") ? std::getenv("ONLY") : "";
    double pace = 0.25;
    int boredom = 0, spent = 0, freeTaps = 0;
    std::map<std::string, int> done;
};

TEST_F(PlayerTest, TheFirstMinutesAreNeverEmpty) {
    Random::Shared() = chance;
    Start();
    const bool tells = Wanted("MINUTES");
    for (int minute = 1; minute <= (tells ? Wanted("MINUTES") : 5); ++minute) {
        Minute(std::to_string(minute), tells);
        EXPECT_LT(done["idle"], 5) << "seconds without anything to do in minute " << minute;
        EXPECT_LE(boredom, 1) << "minutes without anything new";
    }
    if (tells) TellBoard();
    Days(Wanted("DAYS"));
}
