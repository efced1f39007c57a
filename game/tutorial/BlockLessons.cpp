/*
 * Teaches selling, locked boxes, gifts and condition locks when a fitting block is on the board. A
 * block added to the grid starts Teach, which pairs lessons with finders and queues a lesson if it
 * can be played and its finder returns a block. The lesson calls the finder again when it begins,
 * since the board may have changed in the queue. Blocks are held by Ref across waits and checked
 * afterwards, because the player can move, sell or merge them meanwhile.
 */
#include "engine/scene/Time.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/blocks/components/GiftBlockComponents.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameManager.h"
#include "game/core/AppEventName.h"
#include "game/tutorial/LessonBoard.h"
#include "game/tutorial/TutorialManager.h"

// Lessons about kinds of blocks. Each comes when there is the first such block on a board.

using namespace LessonBoard;

namespace {

// Takes the first fit among the blocks in view, so a lesson never points at something off the
// screen. Null if there is none.
Block* FindBlock(bool (*fits)(const Block&)) {
    const auto blocks = Grid().BlocksInView();
    const auto found = std::ranges::find_if(blocks, [&](Block* block) { return fits(*block); });
    return found == blocks.end() ? nullptr : *found;
}

// Once it lies where it belongs, or after a moment.
Routine TalkAbout(TutorialPlayer& stage, Ref<Block> block, std::string sheet) {
    auto lies = [&] { return (block->object->WorldPosition() - PlaceOf(*block)).Length() < 0.01f; };
    const double end = Time::now + 1;
    // Ends when the block is gone, has left the grid, lies within 0.01 of its place, or a second
    // has passed. The order matters, as lies() reads the block and its grid point.
    co_await Until([&] { return !block || !block->GetGridPoint() || lies() || Time::now > end; });
    // This also catches callers that pass null because their finder found nothing.
    if (!block || !block->GetGridPoint()) co_return stage.Postpone();
    OpenBlock(stage, *block);
    co_await stage.Talk(sheet);
}

// First the block is tapped, then a button of the card that describes it.
bool ShowButtonOf(TutorialPlayer& stage, Block& block, const char* button, const char* select, const char* press) {
    // The button alone isn't enough, since the card may describe another block. So the player is
    // sent back to the block until it is the selected one. The result is true in either case,
    // which lets callers put this at the end of a condition.
    SceneObject* found = InGameInspector::Instance()->object->FindActive(button);
    if (Grid().SelectBlock() != &block || !found) {
        OpenBlock(stage, block);
        stage.Say(select);
        stage.ShowTap(PlaceOf(block));
    } else {
        stage.Open(*found);
        stage.Say(press);
        stage.ShowTap(*found);
    }
    return true;
}

// On this board.
bool IsWished(const std::string& id) {
    return std::ranges::count(WantedBlocks::wishes(GameManager::GetManager()->gameName), id) > 0;
}

// Something that nobody wishes for, nor for what becomes of it.
bool IsSpare(const Block& block) {
    // The whole merge group is checked: if a wish asks for the third level, the first level isn't
    // spare either.
    const auto group = BlockInfoManager::Instance().GetMergeChain().GetGroupBlockIDs(block.ID());
    return block.saleState.IsAvailable() && block.questAndMaterialState.IsAvailable() &&
           !block.decoState.IsAvailable() && block.GetBlockInfo().grade <= BlockGrade::Normal &&
           std::ranges::none_of(group, IsWished);
}

// What brings the least. While there is room nobody needs to sell.
Block* FindSpare() {
    constexpr size_t fewCells = 6;
    // Asks for up to six empty cells. Six found mean there is room and no lesson, while with five
    // the search goes on.
    if (Grid().GetGridMap().FindEmptyGridPoints({0, 0}, fewCells).size() == fewCells) return nullptr;
    auto spare = Grid().BlocksInView();
    std::erase_if(spare, [](Block* block) { return !IsSpare(*block); });
    auto price = [](Block* block) { return block->object->Get<SaleBlockComponent>()->GetSalePrice(); };
    // Among equal prices the first is taken: 5, 3, 3 gives the first 3. An empty list gives the
    // end, and so null.
    const auto cheapest = std::ranges::min_element(spare, {}, price);
    return cheapest == spare.end() ? nullptr : *cheapest;
}

// Null as long as any box is opening, even if closed ones lie about. The box lesson uses this to
// notice that the player has started one.
Block* FindClosedBox() {
    if (BoxBlockComponent::HasOpeningBox()) return nullptr;
    return FindBlock([](const Block& block) {
        auto box = block.object->Get<BoxBlockComponent>();
        return box && block.boxState.IsAvailable() && block.questAndMaterialState.IsAvailable() &&
               box->CurrentBoxState() == BoxBlockComponent::BoxOpenState::Closed;
    });
}

Block* FindGift() {
    return FindBlock([](const Block& block) { return block.object->Get<GiftDecoBlockComponent>() != nullptr; });
}

// What a lock still asks for, and is in view and to spare.
Block* FindKey(const Block& block) {
    // The lock component has to be there and its state and the quest state available, or there is
    // no key to look for.
    auto lock = block.object->Get<ConditionLockBlockComponent>();
    if (!lock || !block.conditionLockState.IsAvailable() || !block.questAndMaterialState.IsAvailable()) return nullptr;
    for (auto& id : lock->WantedBlockIDs())
        for (Block* key : Grid().GetGridMap().GetCountedBlocks(id))
            if (key->moveState.IsAvailable() && Grid().IsInsideGridPoint(*key->GetGridPoint()) && !IsWished(id))
                return key;
    return nullptr;
}

// A lock counts only if a key for it is at hand, so that the lesson has something to show.
Block* FindLock() {
    return FindBlock([](const Block& block) { return FindKey(block) != nullptr; });
}

} // namespace

LESSON(TutorialDataSellBlock) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_SELL_BLOCK);
    const Ref<Block> block = FindSpare();
    co_await TalkAbout(stage, block, "SellBlock_01");
    // The button to cancel a sale is the sign that the block has been sold and can still be taken
    // back.
    auto regret = [] { return InGameInspector::Instance()->object->FindActive("Sale Cancel Button"); };
    auto sell = [&] {
        return block && block->GetGridPoint() && !regret() &&
               ShowButtonOf(stage, *block, "Sale Button", "lesson_select", "lesson_sell");
    };
    co_await stage.GuideWhile(sell);
    // If the player didn't sell, there is nothing to take back and the rest is left out.
    if (!block || !regret()) co_return;
    co_await stage.Talk("SellBlock_02");
    auto takeBack = [&] {
        return regret() && ShowButtonOf(stage, *block, "Sale Cancel Button", "lesson_select", "lesson_keep");
    };
    co_await stage.GuideWhile(takeBack);
    co_await stage.Talk("SellBlock_03");
}

LESSON(TutorialDataLockBlock) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_LOCK_BLOCK);
    const Ref<Block> box = FindClosedBox();
    co_await TalkAbout(stage, box, "LockBlock_01");
    // Stops showing once the box is gone or off the grid, or when FindClosedBox returns nothing
    // because a box is opening.
    auto open = [&] {
        return box && box->GetGridPoint() && FindClosedBox() &&
               ShowButtonOf(stage, *box, "Open Button", "lesson_select", "lesson_open");
    };
    co_await stage.GuideWhile(open);
    if (BoxBlockComponent::HasOpeningBox()) co_await TalkAbout(stage, box, "LockBlock_02");
}

LESSON(TutorialDataBubble) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_BUBBLE);
    co_await TalkAbout(stage, FindGift(), "Bubble_01");
}

// It only shows how: what the lock asks for may have better uses.
LESSON(TutorialDataConditionLock) {
    const Ref<Block> lock = FindLock();
    if (!lock) co_return stage.Postpone();
    // Puts the lock on the inspector's card first, as its list of wanted blocks is looked up there
    // below.
    lock->InspectorSetBlock();
    co_await TalkAbout(stage, lock, "ConditionLock_01");
    if (!lock || !lock->GetGridPoint()) co_return;
    if (auto asks = InGameInspector::Instance()->object->GetBelow<UIConditionLockInfo>()) {
        stage.Open(*asks->object);
        co_await Seconds(2.2);
    }
    co_await stage.Talk("ConditionLock_02");
    // The pull is shown for four seconds at most, counted from here, and not while the player is
    // dragging a block.
    const double end = Time::now + 4;
    auto show = [&] {
        // The key is looked up anew on each call, because the player may have moved or used the
        // last one.
        Block* key = lock && lock->GetGridPoint() && Time::now < end ? FindKey(*lock) : nullptr;
        if (!key || Grid().DragBlock()) return false;
        OpenBoard(stage);
        stage.Say("lesson_lock");
        stage.ShowPull(PlaceOf(*key), PlaceOf(*lock));
        return true;
    };
    co_await stage.GuideWhile(show);
}

static Routine Teach(InGameManagerBase& board) {
    struct Kind {
        const Lesson& lesson;
        Block* (*find)();
    };
    // The order is the order in which the lessons are tried. The finders are the same ones the
    // lessons use, so both agree on what fits.
    static const Kind kinds[]{{TutorialDataSellBlock, FindSpare},
                              {TutorialDataLockBlock, FindClosedBox},
                              {TutorialDataBubble, FindGift},
                              {TutorialDataConditionLock, FindLock}};
    co_await NextFrame(); // once the block is whole
    // The finder runs last, as it searches the board and the other checks may already rule the
    // lesson out.
    for (auto& [lesson, find] : kinds)
        // Whoever is busy isn't held up; the next block brings it.
        if (board.IsReady() && board.Scheduler().IsIdle() && TutorialManager::Instance().CanPlay(lesson.id) && find())
            board.Scheduler().Enqueue([&lesson] { return TutorialPlayer::Play(lesson); }, lesson.id);
}

// Runs at program start and hooks into the start of scenes. Scenes without a merge board or
// without a grid are passed over.
static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager& scene) {
        auto board = dynamic_cast<InGameManagerBase*>(&scene);
        if (!board || !InGameGrid::Instance()) return;
        // This fires per block, so several blocks added together start several routines. Teach's
        // checks for an idle scheduler and a playable lesson are made in each of them.
        Grid().GetGridMap().blockAddEvent.Add(board,
                                              [board](Block&, BlockAddCause) { board->StartRoutine(Teach(*board)); });
    });
    return true;
}();
