#include "engine/base/Random.h"
#include "engine/ui/Button.h"
#include "game/blocks/CollectionManager.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

// Somebody new plays as people do: merges what fits, feeds and opens things, taps producers while there is energy and
// makes room when there is none, one thing a second. MINUTES=30 build/unit --gtest_filter=Player* tells how it goes.
class PlayerTest : public BoardTest {
protected:
    void Play(int minutes, bool tells) {
        Start();
        Map().mergeEvent.Add([this](GridPoint) { ++merges; });
        if (tells) fmt::print("minute  energy  level  exp  coins  jewels  free  bag  merges  seen  idle  what was new\n");
        for (int minute = 1; minute <= minutes; ++minute) {
            merges = idle = 0;
            for (int second = 0; second < 60; ++second) {
                if (!Act()) ++idle;
                Pass(1);
            }
            const auto found = LookAround();
            longestBoredom = found.empty() ? longestBoredom + 1 : 0;
            mostBoredom = std::max(mostBoredom, longestBoredom);
            mostIdle = std::max(mostIdle, idle);
            if (tells)
                fmt::print("{:6}  {:6}  {:5}  {:3}  {:5}  {:6}  {:4}  {:3}  {:6}  {:4}  {:4}  {}\n", minute,
                           Goods(UserGoodsKind::Energy), UserLevelManager::Instance().Level(),
                           Goods(UserGoodsKind::Exp), Goods(UserGoodsKind::Coin), Goods(UserGoodsKind::Jewel),
                           FreeCells(), Bag().Blocks().size(), merges, seen.size(), idle, fmt::join(found, " "));
        }
        if (tells)
            for (auto& [cell, block] : Map().Blocks())
                fmt::print("{}{}{}", block->decoState.IsAvailable() ? "~" : "", block->ID(), cell.x == 6 ? "\n" : " ");
    }

    static int Goods(UserGoodsKind kind) { return GoodsManager::Instance().GetGoods(kind); }
    static int FreeCells() { return int(Map().GetEmptyGridPoints({0, 0}, 100).size()); }

    // The clock goes with the game.
    void Pass(double seconds) {
        for (double step = 0.1, left = seconds; left > 0; left -= step) {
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

    // One thing, or false if there is nothing to do.
    bool Act() {
        if (UIManager::Instance()->IsOpenPopup()) return UIManager::Instance()->ClosePopupAll(), true;
        return LevelUp() || Merge() || Press("Open Button") || Press("Free Recharge Button") || TakeGoods(3) ||
               TakeReward() || Tap(0) || Tap(1) || MakeRoom();
    }

    static bool LevelUp() { return UserLevelManager::Instance().LevelUp(Goods(UserGoodsKind::Exp)).has_value(); }

    static bool IsFree(const Block& block) { return block.moveState.IsAvailable(); }

    // Drops something on whatever takes it. What lies under cobwebs comes first, then what is worth most.
    static bool Merge() {
        std::tuple<bool, int> best;
        Block *above = nullptr, *below = nullptr;
        for (auto& [cell, other] : Map().Blocks())
            for (auto& [from, block] : Map().Blocks()) {
                if (block == other || !IsFree(*block)) continue;
                if (!block->OnInteractionCheck(*other, *block) && !other->OnInteractionCheck(*other, *block)) continue;
                std::tuple value(!IsFree(*other), block->GetBlockInfo().level + 1);
                if (value > best) best = value, above = block, below = other;
            }
        if (!above) return false;
        return below->OnMerge(*above, true) || above->OnMerge(*below, false);
    }

    // A button that the inspector shows for some block.
    static bool Press(const std::string& name, const Block* only = nullptr) {
        auto inspector = GameManager::GetManager()->GetObject<InGameInspector>();
        for (auto& [cell, block] : Map().Blocks()) {
            if (only && block != only) continue;
            Grid().Select(block);
            if (auto button = inspector->object->Find("Enable/ButtonRoot/" + name)) return button->Get<Button>()->click(), true;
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

    // Producers and whatever else takes energy, or nothing. People stay with one for a while.
    bool Tap(int energy) {
        if (Goods(UserGoodsKind::Energy) < energy || FreeCells() == 0) return false;
        std::vector<Block*> ready;
        for (auto& [cell, block] : Map().Blocks())
            if (Costs(*block) == energy) ready.push_back(block);
        if (ready.empty()) return false;
        if (!std::ranges::count(ready, favourite.Get()) || chance.Range(0, 12) == 0)
            favourite = ready[size_t(chance.Range(0, int(ready.size())))];
        return favourite->OnDoubleTap(), true;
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

    // Takes what lies around, then sells what is worth least.
    bool MakeRoom() {
        if (FreeCells() > 0) return false;
        if (TakeGoods(1)) return true;
        ++sold;
        Block* least = nullptr;
        for (auto& [cell, block] : Map().Blocks())
            if (IsFree(*block) && block->saleState.IsAvailable() && !block->GetBlockInfo().GetComponentInfo<CreateBlockInfo_Delete>() &&
                (!least || block->GetBlockInfo().level < least->GetBlockInfo().level))
                least = block;
        if (!least || !Press("Sale Button", least)) return false;
        Grid().Select(nullptr);
        return true;
    }

    Random chance{uint64_t(testing::UnitTest::GetInstance()->random_seed()) + 1};
    Ref<Block> favourite;
    std::set<std::string> seen;
    int merges = 0, idle = 0, sold = 0, longestBoredom = 0, mostBoredom = 0, mostIdle = 0;
};

TEST_F(PlayerTest, TheFirstMinutesAreNeverEmpty) {
    const char* wanted = std::getenv("MINUTES");
    Play(wanted ? std::atoi(wanted) : 3, wanted);
    EXPECT_LT(mostIdle, 10) << "seconds of a minute without anything to do";
    EXPECT_LE(mostBoredom, 1) << "minutes without anything new";
}
