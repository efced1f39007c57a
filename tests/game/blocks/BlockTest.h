/*
 * Gives block tests a small stand for the board and the inspector, and a fixture that connects
 * both to the game. The fixture loads the tables and hands its board and inspector to BoardScene,
 * where blocks and their factory find them. Its helpers then place blocks, move the finger and run
 * frames, so that a test can look at the map or at what the inspector was told.
 */
#pragma once

#include "engine/input/InputActions.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Button.h"
#include "game/blocks/BlockFactory.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/core/GameTest.h"

// A board without a scene around it: seven columns, ten rows, of which the last one is out of view.
class BareBoard : public Component, public IInGameGrid {
    COMPONENT(BareBoard, Component)

public:
    GridMap& GetGridMap() override { return map; }
    SceneObject& BlockRoot() override { return *object; }
    // One unit per cell, with rows going down while world height goes up. WorldToGridPoint undoes
    // this and rounds to the nearest cell.
    Vec2 GridPointToWorldPosition(GridPoint cell) const override { return {float(cell.x), float(-cell.y)}; }
    GridPoint WorldToGridPoint(Vec2 at) const override { return {int(std::lround(at.x)), int(std::lround(-at.y))}; }
    // Looks at the row only: 0 to 8 are in view, and row 9 exists in the map but can't be dropped
    // on.
    bool IsInsideGridPoint(GridPoint cell) const override { return cell.y < 9; }
    GridPoint GetMergeableBlockGridPoint(Block&, Vec2 position, Vec2) override { return WorldToGridPoint(position); }
    Block* SelectBlock() const override { return selected; }
    void SetSelectBlock(Block* block) override { selected = block; }

    GridMap map{7, 10};
    Ref<Block> selected;
};

// Remembers what blocks told it, the highest priority of each.
class BareInspector : public Component, public IInGameInspector {
    COMPONENT(BareInspector, Component)

public:
    void ConnectBlock(Block& to) override {
        // The earlier block takes its leave while it is still the connected one. That clears its
        // title, text and buttons before the new block sets its own.
        if (Block* before = block) before->OnDeselect();
        block = &to;
    }
    void DisconnectBlock() override {
        block = nullptr;
        // Sets the priorities back to 0 as well, or a high one of the last block would keep out
        // the texts of the next.
        title = text = {};
        ClearButtons();
    }
    bool IsConnectBlock(const Block& which) const override { return block == &which; }
    void Refresh() override {
        // Kept apart because deselecting empties the member. It is asked twice because deselecting
        // may also end the block, for instance a sold one.
        Ref<Block> shown = block;
        if (shown) shown->OnDeselect();
        if (shown) shown->OnSelect();
    }
    void SetIcon(int, std::shared_ptr<BlockRenderInfo>, bool, std::function<void()>) override {}
    void SetTitle(int priority, const std::string& to) override { Set(title, priority, to); }
    void SetText(int priority, const std::string& to) override { Set(text, priority, to); }
    // Shares the text with SetText, so the higher priority of the two wins. The timer itself isn't
    // followed.
    void SetExpiryTime(int priority, const CountdownTimer&, const std::string& to) override { Set(text, priority, to); }
    void AddButton(int, SceneObject& button) override { buttons.push_back(&button); }
    void ClearButtons() override {
        for (auto& button : buttons)
            if (button) button->Destroy();
        buttons.clear();
    }
    SceneObject& VolatilityRoot() override { return *object; }

    // Presses a button as the player does.
    void Press(const std::string& name) {
        // Goes through a copy, since a click may clear or refill the list. Only the first button
        // of that name is pressed.
        for (auto button : std::vector(buttons))
            if (button && button->name == name) return button->Get<Button>()->click();
        FAIL() << "no button " << name;
    }

    // The same, where he is asked whether it is worth that to him.
    void Buy(const std::string& name) {
        Press(name);
        // Not every purchase asks, so without an open popup the press alone is enough.
        if (auto question = UIManager::Instance()->GetTopPopup())
            question->object->Find("Panel/Body/Buttons/OK")->Get<Button>()->click();
    }

    Ref<Block> block;
    std::pair<int, std::string> title, text;
    std::vector<Ref<SceneObject>> buttons;

private:
    static void Set(std::pair<int, std::string>& what, int priority, const std::string& to) {
        // An equal priority replaces what is there, a lower one doesn't: after 5, a text with 3 is
        // dropped and another with 5 is taken.
        if (priority >= what.first) what = {priority, to};
    }
};

// Blocks of the shipped tables on a bare board.
class BlockTest : public GameTest {
protected:
    BlockTest() {
        BlockInfoManager::Instance().LoadTables({"BlockInfoExcel.Main"});
        board = &world->root.AddChild("Board").Add<BareBoard>();
        inspector = &world->root.AddChild("Inspector").Add<BareInspector>();
        BoardScene::grid = board;
        BoardScene::inspector = inspector;
    }

    Block& Put(const std::string& blockID, GridPoint cell, const std::vector<DecoType>& decos = {}) {
        Block* block = BlockFactory::CreateBlock(blockID, cell, BlockAddCause::None, decos);
        EXPECT_TRUE(block) << blockID;
        // Components begin with their first frame, so the block is ready to be used when it is
        // returned.
        Frames(0.1);
        return *block;
    }
    std::string At(GridPoint cell) {
        Block* block = board->map.TryGetBlock(cell);
        return block ? block->ID() : "";
    }
    void Clear() {
        while (!board->map.Blocks().empty()) board->map.Blocks().front().block->object->DestroyNow();
    }
    // What waits looks at the clock each second.
    void Pass(double seconds) {
        // The clock jumps first; the frames then last a little over a second, so that a check made
        // each second surely falls into them.
        now += TimeSpan::FromSeconds(seconds);
        Frames(1.1);
    }
    static void Point(Vec2 world) {
        // Input wants view coordinates, so the world place goes through the camera. The touch
        // takes effect only after Next and Send.
        Input::Add(Input::Touch{Input::Touch::Phase::Move, 0, Camera::MainView() * world});
        Input::Next();
        InputActions::Send();
    }
    // As a finger does: from the block's middle to another place.
    void Drag(Block& block, Vec2 to) {
        // The goal is a place in the world, not a cell. The block may be gone after the drop, so
        // it isn't touched again here, and callers who need to know hold a Ref.
        Point(block.object->WorldPosition());
        block.OnDragStart();
        Frames(0.1);
        Point(to);
        Frames(0.1);
        block.OnDragEnd();
        Frames(0.8);
    }

    BareBoard* board;
    BareInspector* inspector;
};
