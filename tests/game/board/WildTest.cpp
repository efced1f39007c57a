#include "engine/base/Random.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/economy/RewardBlockBox.h"
#include "game/town/quests/MissionGiver.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

// Somebody does whatever comes to mind with up to three fingers, as fast as frames go, while the game saves, is ended,
// killed and changes scenes. WILD=20000 build/unit --gtest_filter=Wild* makes so many moves instead of a few.
class WildTest : public BoardTest {
protected:
    // What things of each chain are worth, counted in the first of them: merges don't change that.
    using Worth = std::map<std::string, long>;

    // Of those that nobody uses up, collects or sells by a mere touch.
    static void Count(Worth& worth, const std::string& blockID) {
        const BlockInfo& info = *BlockInfoManager::Instance().GetBlockInfo(blockID);
        static const std::set<std::string> things{"OXYGEN", "CLEANING_TOOL", "FLOWER", "TOOL"};
        if (things.contains(info.groupID)) worth[info.groupID] += 1L << (info.level - 1);
    }
    // With what a locked one has been given.
    static void Count(Worth& worth, const BlockSaveData& block) {
        Count(worth, block.BlockID);
        auto given = block.Components.Read<ConditionLockSaveData>("ConditionLockBlockComponent");
        if (!given) return;
        auto& lock =
            *BlockInfoManager::Instance().GetBlockInfo(block.BlockID)->GetComponentInfo<ConditionLockBlockInfo>();
        for (int i = 0; i < given->firstConditionBlockCount; ++i) Count(worth, lock.firstConditionBlockID);
        for (int i = 0; i < given->secondConditionBlockCount; ++i) Count(worth, lock.secondConditionBlockID);
    }
    static Worth OnBoardAndWaiting() {
        Worth worth;
        for (auto& [cell, block] : Map().Blocks()) Count(worth, *block->OnSave());
        for (Block* block : Bag().Blocks()) Count(worth, *block->OnSave());
        for (auto& id : Rewards().GetBlockIDs()) Count(worth, id);
        return worth;
    }
    static RewardBlockBox& Rewards() { return RewardBlockBox::GetInstance("Main"); }
    static std::vector<BlockSaveData> Saved() {
        const auto bag = SaveDataManager::Instance().GetString("Main_InventorySaveData").value_or("[]");
        auto saved = FromText<std::vector<BlockSaveData>>(bag);
        for (auto& block : SavedBoard::Read(SavedBoard::Text("Main", "MainInGame")).blocks) saved.push_back(block);
        const auto rewards = SaveDataManager::Instance().GetString("Main_RewardBlockBox").value_or("[]");
        for (auto& id : FromText<std::vector<std::string>>(rewards)) saved.push_back({id, true, 0, {}});
        return saved;
    }

    // Nobody takes what a finger hands in.
    struct : MissionGiver {
        std::vector<const MissionInfo*> GetOpenMissions() const override { return {}; }
        void SetCleared(const MissionInfo&) override {}
    } nobody;

    void Begin() {
        MissionGiver::guest.SetForThisRun([this] { return &nobody; });
        Start();
        // What is sold is gone, so nobody sells here.
        InGameInspector::Instance()->object->Find("Enable/ButtonRoot")->SetActive(false);
        worth = OnBoardAndWaiting();
        Map().mergeEvent.Add([this](GridPoint) { ++merges; });
        // Whatever comes other than from merges, the bag and the rewards has its reason.
        Map().blockAddEvent.Add([this](Block& block, BlockAddCause cause) {
            fromBag += cause == BlockAddCause::Inventory;
            if (cause != BlockAddCause::Merge && cause != BlockAddCause::Inventory && cause != BlockAddCause::RewardBox)
                Count(worth, block.ID());
        });
    }
    // A finger has found the button that leads to the town.
    void ComeBack() {
        const Worth before = worth;
        down = {};
        while (SceneManager::Instance()->IsSceneLoading()) Steps(1);
        Begin();
        EXPECT_EQ(worth, before);
    }
    void BeginAgain() {
        events.reset();
        Restart();
        const auto blocks = Saved();
        Begin();
        Worth saved;
        for (auto& block : blocks) Count(saved, block);
        EXPECT_EQ(worth, saved);
    }

    // Mostly a block that has a twin, then its twin; now and then the bag, or anywhere.
    Vec2 AnyPlace() {
        const Vec2 beside{chance.Range(-25.f, 25.f), chance.Range(-25.f, 25.f)};
        if (chance.Range(0, 12) == 0) return {chance.Range(-50.f, 770.f), chance.Range(-50.f, 1600.f)};
        if (chance.Range(0, 20) == 0 && !Rewards().GetBlockIDs().empty())
            return Camera::MainView() *
                   world->root.GetBelow<InGameRewardBlockBoxDisplay>(true)->object->WorldPosition();
        if (down[0] && chance.Range(0, 12) == 0) return Camera::MainView() * Bag().button->WorldPosition();
        if ((down[0] || !Bag().Blocks().empty()) && chance.Range(0, down[0] || Grid().SelectBlock() ? 20 : 2) == 0) {
            const SceneObject& slots = *Bag().object->Find("Content");
            return Camera::MainView() *
                       slots.Child(chance.Range(0, down[0] ? 5 : int(Bag().Blocks().size())))->WorldCentre() +
                   beside;
        }
        std::vector<GridPoint> cells;
        for (auto& [cell, block] : Map().Blocks()) {
            if (!Grid().IsInsideGridPoint(cell)) continue;
            const bool isTwin = cell != aim && block->ID() == At(aim);
            if (isTwin || (Map().GetBlocks(block->ID()).size() > 1 && block->moveState.IsAvailable()))
                cells.insert(cells.end(), isTwin ? 20 : 1, cell);
        }
        aim = {chance.Range(0, 7), chance.Range(0, 10)};
        if (!cells.empty() && chance.Range(0, 4)) aim = cells[size_t(chance.Range(0, int(cells.size())))];
        return Screen(aim) + beside;
    }
    void Lift(int finger) {
        if (std::exchange(down[finger], false))
            Touch(chance.Range(0, 20) ? Phase::Up : Phase::Cancel, at[finger], finger);
    }
    void Move() {
        if (chance.Range(0, 10) == 0) UIManager::Instance()->ClosePopupAll();
        if (!down[0] && chance.Range(0, 20) == 0) {
            Grid().Select(nullptr); // so that the bag's slots can be seen
            Steps(10);
            if (!BoardScene::grid) return;
        }
        const int finger = chance.Range(0, 8) ? 0 : chance.Range(1, 3);
        if (!down[finger]) {
            Touch(Phase::Down, at[finger] = AnyPlace(), finger);
            down[finger] = true;
        } else {
            if (chance.Range(0, 5)) Touch(Phase::Move, at[finger] = AnyPlace(), finger);
            if (finger || chance.Range(0, 4)) Steps(chance.Range(0, 2)), Lift(finger);
        }
        Steps(chance.Range(0, 6) ? chance.Range(0, 4) : chance.Range(0, 30));
    }
    void Rest() {
        for (int finger : {2, 1, 0}) Lift(finger);
        UIManager::Instance()->ClosePopupAll();
        Steps(90);
    }

    void Refill() {
        if (GameManager::GetManager()->IsSceneChanging()) return; // all is saved
        Rewards().AddBlock("FLOWER_02");
        Count(worth, "FLOWER_02");
        for (const char* id : {"OXYGEN_01", "CLEANING_TOOL_01", "FLOWER_01", "TOOL_01"})
            for (GridPoint cell : Map().GetEmptyGridPoints({chance.Range(0, 7), chance.Range(0, 10)}, 2))
                BlockFactory::CreateBlock(id, cell, BlockAddCause::CreateBlock);
    }

    void ExpectOrder() {
        EXPECT_EQ(OnBoardAndWaiting(), worth);
        EXPECT_FALSE(Grid().DragBlock());
        std::set<std::pair<int, int>> cells;
        for (auto& [cell, block] : Map().Blocks()) {
            EXPECT_TRUE(cells.emplace(cell.x, cell.y).second);
            Vec2 way = block->object->WorldPosition() - Grid().GridPointToWorldPosition(cell);
            EXPECT_LT(way.Length(), 0.001f) << block->ID() << " is stuck beside " << cell.x << " " << cell.y;
            EXPECT_NEAR(block->object->scale.x, 1, 0.001f) << block->ID();
        }
        EXPECT_EQ(Grid().object->AllBelow<Block>(true).size(), cells.size()) << "blocks without a cell";
    }

    Random chance{Seed()};
    Worth worth;
    int merges = 0, fromBag = 0;
    GridPoint aim;
    std::array<bool, 3> down{};
    std::array<Vec2, 3> at;
};

TEST_F(WildTest, NoBlockIsLostDoubledOrStuck) {
    Random::Shared() = chance;
    SaveDataManager::Instance().SetString(std::string(key) + "_ExpandInfo", "2"); // so it scrolls
    Begin();
    for (int move = 1, moves = Number("WILD", 1000); move <= moves && !HasFailure(); ++move) {
        SCOPED_TRACE(move);
        Move();
        if (!BoardScene::grid) ComeBack();
        ASSERT_EQ(OnBoardAndWaiting(), worth);
        if (move % 40 == 0) Refill();
        if (move % 50 == 0) Rest();
        if (!BoardScene::grid) ComeBack();
        if (move % 50 == 0) ExpectOrder();
        if (chance.Range(0, 40) == 0) SaveDataManager::Instance().SaveAll();
        if (move % 150 != 0) continue;
        if (chance.Range(0, 2)) SaveDataManager::Instance().SaveAll();
        down = {};
        BeginAgain();
    }
    EXPECT_GT(merges, 20);
    EXPECT_GT(fromBag, 0);
}
