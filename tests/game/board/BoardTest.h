#pragma once

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/ui/UiEvents.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameInventory.h"
#include "game/board/InGameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/town/quests/QuestManager.h"
#include "tests/game/core/GameTest.h"

// The shipped board scene, and fingers on it.
class BoardTest : public GameTest {
protected:
    using Phase = Input::Touch::Phase;
    static constexpr const char* key = "Main_Grid_MainInGame";

    BoardTest() { Screen::SetSize({720, 1560}); } // whatever window another test had

    // Blocks by name on cells in place of those of a new player: {{"OXYGEN_01", {0, 0}}, ...}
    using Blocks = std::vector<std::pair<std::string, GridPoint>>;
    static std::string Saved(const Blocks& blocks) {
        SavedBoard board;
        for (auto& [id, cell] : blocks) board.blocks.push_back({{id, true, 0, {}}, cell});
        return board.Write();
    }
    void Start(const std::string& saved) {
        SaveDataManager::Instance().SetString(key, saved);
        Start();
    }
    void Start() {
        events.emplace(*world);
        Enter("InGame");
    }
    void Enter(const std::string& board) {
        SceneManager::Instance()->SceneLoad(board);
        auto isReady = [] {
            auto scene = GameManager::GetManager<InGameManagerBase>();
            return scene && scene->IsReady() && !SceneManager::Instance()->IsSceneLoading();
        };
        for (int left = 600; left > 0 && !isReady(); --left) Steps(1);
        ASSERT_TRUE(isReady());
    }
    // He has come so far in the story, and whatever is on that day has begun.
    void Begin(const std::string& quest, const Blocks& blocks = {}) {
        Start(Saved(blocks));
        QuestManager::Instance().JumpTo(quest);
        PassHours(0);
    }
    // Events look at the clock every other second.
    void PassHours(double hours) {
        now += TimeSpan::FromHours(hours);
        Steps(130);
    }
    void PassDays(double days) { PassHours(24 * days); }
    // As if the game had been killed.
    void StartAgain() {
        events.reset();
        Restart();
        Start();
    }

    static InGameGrid& Grid() { return *InGameGrid::Instance(); }
    static InGameInventory& Bag() { return *InGameInventory::Instance(); }
    static GridMap& Map() { return Grid().GetGridMap(); }
    static std::string At(GridPoint cell) {
        Block* block = Map().TryGetBlock(cell);
        return block ? block->ID() : "";
    }

    static void Make(const std::string& id) {
        BlockFactory::CreateBlock(id, Map().FindEmptyGridPoints({0, 0}, 1).at(0), BlockAddCause::None);
    }
    static void FillBoard() {
        while (!Map().FindEmptyGridPoints({0, 0}, 1).empty()) Make("TOOL_01");
    }

    // With what can be seen and touched, as a real frame.
    void Steps(int count) {
        for (; count > 0; --count) {
            FinishBackgroundWork();
            world->Frame(1 / 60., &painter);
        }
    }
    static Vec2 Screen(GridPoint cell) { return Camera::MainView() * Grid().GridPointToWorldPosition(cell); }
    static void Touch(Phase phase, Vec2 screen, int finger = 0) { Input::Add(Input::Touch{phase, finger, screen}); }
    void Tap(GridPoint cell) {
        Touch(Phase::Down, Screen(cell));
        Steps(2);
        Touch(Phase::Up, Screen(cell));
        Steps(2);
    }
    void Drag(GridPoint from, GridPoint to, Vec2 beside = {}) {
        Touch(Phase::Down, Screen(from));
        Steps(1);
        Touch(Phase::Move, Screen(to) + beside);
        Steps(2);
        Touch(Phase::Up, Screen(to) + beside);
        Steps(30);
    }

    std::optional<UiEvents> events;
    Painter painter;
};
