/*
 * Keeps blocks in a map of cells and joins that map to the finger, the view and the save. A press
 * remembers its cell, may pick the block up at once and selects it in a later frame; the tap that
 * may follow works with that cell and that selection. Update adds rows and ends drags and
 * selections that no longer fit the finger or the scrolling. Loading waits for the end of the
 * frame, and until it succeeds isLoaded is false, which keeps Save from writing an unfinished
 * board.
 */
#include "game/board/InGameGrid.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "game/blocks/BlockFactory.h"
#include "game/board/InGameGridViewSync.h"
#include "game/board/InGameManager.h"
#include "game/core/Features.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/platform/SoundManager.h"
#include "game/ui/UIManager.h"

REGISTER(InGameGrid, gridName, useDefaultGrid, cellSize, gridRow, gridColumn)

MODULE_BY(InGameGrid, scene) { scene.RegisterObject(InGameGrid::Instance(), typeid(InGameGrid)); }

void InGameGrid::Created() {
    BoardScene::grid = this;
    view = object->GetAbove<InGameGridViewSync>();
    map.emplace(gridColumn, gridRow);
    nextFrame = &NextFrameInvoker::Make(*object);
    controls.inGame.press.performed.Add(this, &InGameGrid::OnPress);
    controls.inGame.press.canceled.Add(this, [this](Vec2) { ReleaseDragBlock(); });
    controls.inGame.tap.performed.Add(this, &InGameGrid::OnTap);
}

// Places

Vec2 InGameGrid::GridPointToWorldPosition(GridPoint cell) const {
    // Rows count downwards while the world's y grows upwards, hence the minus; the half leads to
    // the middle of the cell. With cells of 0.92, cell (2, 3) lies at (2.3, -3.22) from the
    // board's corner.
    return object->WorldPlace() * (Vec2{float(cell.x) + 0.5f, -float(cell.y) - 0.5f} * cellSize);
}

GridPoint InGameGrid::WorldToGridPoint(Vec2 position) const {
    Vec2 at = object->WorldPlace().Inverse() * position / cellSize;
    // A plain cast would round towards zero and take a point just left of the board for column 0;
    // floor gives -1.
    return {int(std::floor(at.x)), int(std::floor(-at.y))};
}

GridPoint InGameGrid::ScreenToGridPoint(Vec2 screen) const {
    return WorldToGridPoint(Camera::MainView().Inverse() * screen);
}

// Only the row is compared, so a column beside the board passes too. Callers also look the block
// up in the map.
bool InGameGrid::IsInsideGridPoint(GridPoint cell) const {
    const int first = view->FirstIndex();
    return first <= cell.y && cell.y < first + view->ValidCellHeight();
}

GridPoint InGameGrid::CenterPoint() const { return {gridColumn / 2, view->FirstIndex() + view->ValidCellHeight() / 2}; }

std::vector<Block*> InGameGrid::BlocksInView() const {
    std::vector<Block*> blocks;
    for (auto& [cell, block] : map->Blocks())
        if (IsInsideGridPoint(cell)) blocks.push_back(block);
    return blocks;
}

std::pair<Block*, Block*> InGameGrid::NearestPair(const std::string& blockID, bool alsoOutOfView) const {
    std::pair<Block*, Block*> pair;
    float nearest = 1e9f;
    std::vector<Block*> blocks;
    for (auto& [cell, block] : map->Blocks())
        if (alsoOutOfView || IsInsideGridPoint(cell)) blocks.push_back(block);
    for (Block* block : blocks) {
        // The order of the pair matters: the first must be free to move and to merge, the other
        // only to merge.
        if (!block->mergeState.IsAvailable() || !block->moveState.IsAvailable()) continue;
        if (!blockID.empty() && block->ID() != blockID) continue;
        for (Block* other : blocks) {
            if (other == block || other->ID() != block->ID() || !other->mergeState.IsAvailable()) continue;
            const float distance = (other->object->WorldPosition() - block->object->WorldPosition()).Length();
            if (distance >= nearest) continue;
            pair = {block, other};
            nearest = distance;
        }
    }
    return pair;
}

void InGameGrid::BringIntoView(const Block& one, const Block& other) {
    // Both blocks must be on the board, as their cells are read without a test.
    const auto [top, bottom] = std::minmax({one.GetGridPoint()->y, other.GetGridPoint()->y});
    view->Show(top, bottom);
}

Routine InGameGrid::WaitForView(Ref<Block> one, Ref<Block> other) {
    auto isHidden = [this](const Ref<Block>& block) { return !IsInsideGridPoint(*block->GetGridPoint()); };
    auto isThere = [](const Ref<Block>& block) { return block && block->GetGridPoint(); };
    // BringIntoView moves nothing while a finger is down, so the frames are counted. Both blocks
    // are tested anew each time, since either may have gone during the wait.
    for (int frames = 60; frames > 0 && isThere(one) && isThere(other); --frames) {
        if (!isHidden(one) && !isHidden(other)) co_return;
        BringIntoView(*one, *other);
        co_await NextFrame();
    }
}

// A block that overlaps one with which it can merge needn't be dropped quite on it.
GridPoint InGameGrid::GetMergeableBlockGridPoint(Block& block, Vec2 position, Vec2 box) {
    // The box is kept 0.1 smaller than a cell. With cells of 0.92 its corners reach at most 0.41
    // from the middle, less than the 0.46 to the cell's edge, so a block dropped right in the
    // middle of a cell touches no neighbour.
    const Vec2 half{std::min(box.x, cellSize.x - 0.1f) / 2, std::min(box.y, cellSize.y - 0.1f) / 2};
    // Without a partner to merge with, this cell is the answer, even if it is taken or outside the
    // board; the caller has to deal with that.
    GridPoint best = WorldToGridPoint(position);
    float nearest = std::numeric_limits<float>::max();
    for (Vec2 corner : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, -1}, Vec2{1, 1}}) {
        const GridPoint cell = WorldToGridPoint(position + half * corner);
        Block* other = map->TryGetBlock(cell);
        if (!other || !IsInsideGridPoint(cell) || !map->CanMerge(block, *other)) continue;
        const float distance = (other->object->WorldPosition() - block.object->WorldPosition()).Length();
        if (distance < nearest) nearest = distance, best = cell;
    }
    return best;
}

// Touches

// By something that isn't part of the board.
bool InGameGrid::IsCovered(Vec2 screen) const {
    auto touched = UiEvents::At(screen);
    return !touched.empty() && touched[0]->object->GetAbove<InGameGridViewSync>() != view;
}

void InGameGrid::OnPress(Vec2 screen) {
    pressedCell.reset();
    if (GridPressBan() || IsCovered(screen)) return;
    // A second tap on what lay above it selects and uses nothing. Whoever goes on means the board.
    const bool isHasty = !UiEvents::IsMeant(screen), isMeant = !isHasty || Time::realNow - hastyAt < 1;
    // isMeant was worked out with the earlier time, so a second hasty press within a second of the
    // first does count.
    if (isHasty) hastyAt = Time::realNow;
    const GridPoint cell = ScreenToGridPoint(screen);
    Block* block = map->TryGetBlock(cell);
    if (!block && isMeant) Select(nullptr);
    if (!block || !IsInsideGridPoint(cell)) return;
    pressedCell = cell;
    // This has to be noted now, because the selection follows later and OnTap could no longer tell
    // a first tap from a second.
    wasSelected = block == selected && isMeant;
    if (block->moveState.IsAvailable()) BeginDrag(*block); // otherwise the finger may scroll the board
    if (!isMeant) return;
    // Selecting it tells the block to show itself, which takes its time; the finger has it at once.
    nextFrame->Invoke([this, block = Ref<Block>(block)] {
        if (block && map->ContainsBlock(*block)) Select(block); // a quick finger may have done something with it
    });
}

void InGameGrid::OnTap(Vec2 screen) {
    // A drag is no tap, even if it comes back.
    if (!pressedCell || Input::LeaderMoved() || IsCovered(screen) || view->IsScrolling()) return;
    Block* block = map->TryGetBlock(*pressedCell);
    // A press that wasn't meant selected nothing, so its tap ends here, unless the block had been
    // selected before; then it counts as a first tap.
    if (!block || block != selected) return;
    wasSelected ? block->OnDoubleTap() : block->OnFirstTab();
}

void InGameGrid::Update() {
    AddMissingRows();
    if (pressedCell && dragged && dragged != selected && Input::LeaderMoved()) Select(dragged); // so he does mean it
    // Leader is negative when no finger is down. This ends a drag even if no cancelled press has
    // reported it.
    if (dragged && Input::Leader() < 0) ReleaseDragBlock();
    if (selected && view->IsScrolling()) Select(nullptr); // the finger wanted to go elsewhere
}

void InGameGrid::BeginDrag(Block& block) {
    ReleaseDragBlock();
    dragged = &block;
    block.OnDragStart();
}

void InGameGrid::ReleaseDragBlock() {
    // The field is emptied before the block hears of it, so DragBlock gives none during OnDragEnd
    // and a second release does nothing.
    if (Ref<Block> block = std::exchange(dragged, {})) block->OnDragEnd();
}

// Only stores the block and tells the listeners. Select is the one that also calls OnDeselect and
// OnSelect.
void InGameGrid::SetSelectBlock(Block* block) {
    if (block == selected) return;
    selected = block;
    selectionChanged();
}

void InGameGrid::Select(Block* block) {
    if (block) {
        SceneObject& sprite = *block->GetSprite().object;
        const float size = 0.01f; // of the UI's units
        // Starting from 0.8 of the full size each time lets the block pop again when it is tapped
        // while already selected, and keeps repeated taps from adding up.
        sprite.scale = Vec2{size, size} * 0.8f;
        Tween::Scale(sprite, size, 0.25f).With(Ease::OutBack);
        if (block == selected) return;
    }
    // A selected block that has been merged or taken away is no longer in the map and isn't told.
    if (selected && map->ContainsBlock(*selected)) selected->OnDeselect();
    if (block) {
        block->OnSelect();
        Features::lightImpact();
        SoundManager::PlayEffect(SoundId::EFFECT_block_touch);
    }
    SetSelectBlock(block);
}

// Saves

std::string InGameGrid::SaveKey() const {
    return SavedBoard::Key(GameManager::GetManager<InGameManagerBase>()->gameName, gridName);
}

void InGameGrid::Loaded() {
    auto saved = SaveDataManager::Instance().GetString(SaveKey());
    // A saved text is used even if it is empty; the start board is only for a player who has no
    // save at all.
    SetGrid(saved ? *saved : useDefaultGrid ? SavedBoard::StartText(gridName) : "");
}

void InGameGrid::Save() {
    ISaveLoad::Save();
    // While a board is loading, or after that has failed, the stored text stays untouched.
    if (isLoaded) SaveDataManager::Instance().SetString(SaveKey(), MakeSaveJson());
}

std::string InGameGrid::MakeSaveJson() const {
    SavedBoard board;
    for (auto& [cell, block] : map->Blocks())
        if (auto saved = block->OnSave()) board.blocks.push_back({std::move(*saved), cell});
    // Blocks that found no place go back into the save, so that a later load can try them again.
    board.blocks.insert(board.blocks.end(), unplaced.begin(), unplaced.end());
    return board.Write();
}

void InGameGrid::SetGrid(const std::string& text) {
    // Cleared before the routine starts, so a save that comes before the blocks are in place
    // writes nothing.
    isLoaded = false;
    loading.Stop();
    loading = StartRoutine(LoadBlocks(text));
}

Routine InGameGrid::LoadBlocks(std::string text) {
    co_await EndOfFrame(); // when all others are ready to hear of the blocks
    try {
        const SavedBoard saved = SavedBoard::Read(text);
        if (!saved.problem.empty()) SaveDataManager::Instance().KeepAside(SaveKey(), saved.problem);
        Replace(saved);
        isLoaded = true;
    } catch (const std::exception& error) {
        LogError("The board {} can't be loaded and stays as it is saved: {}", gridName, error.what());
        UIManager::Instance()->OpenNetworkErrorPopup(TextHelper::GetText("scene_failed"), [] {
            if (auto scene = GameManager::GetManager<InGameManagerBase>()) scene->GoIntro(true);
        });
    }
}

void InGameGrid::AddMissingRows() {
    while (map->Rows() < GridRow()) map->AddRow();
}

void InGameGrid::Replace(const SavedBoard& saved) {
    // A copy, because Clear empties the map while the old objects still have to be destroyed.
    const auto old = map->Blocks();
    map->Clear();
    for (auto& entry : old) entry.block->object->DestroyNow();
    // The rows must be there first, or blocks saved in added rows would count as outside.
    AddMissingRows();
    std::vector<BlockOnGridSaveData> homeless;
    for (BlockOnGridSaveData block : saved.blocks) {
        // Version 0 counted rows from the bottom: with 10 rows, its row 0 becomes row 9.
        if (saved.version == 0) block.GridPoint.y = GridRow() - 1 - block.GridPoint.y;
        const bool isFree = !map->IsOutside(block.GridPoint) && !map->HasBlock(block.GridPoint);
        if (!isFree || !BlockFactory::CreateBlock(block)) homeless.push_back(std::move(block));
    }
    // Whose cell is taken or gone gets the nearest free one.
    unplaced.clear();
    // This waits until the others stand in their own cells; otherwise a displaced block could take
    // the cell of one that comes later in the list.
    for (auto& block : homeless) {
        // The search starts from a cell on the board: with 7 columns, a saved column 8 becomes 6.
        // If it fails, the block is kept with its saved cell, not this one.
        const GridPoint inside{std::clamp(block.GridPoint.x, 0, gridColumn - 1),
                               std::clamp(block.GridPoint.y, 0, map->Rows() - 1)};
        const auto free = map->FindEmptyGridPoints(inside, 1);
        if (free.empty() || !BlockFactory::CreateBlock({block, free[0]})) unplaced.push_back(std::move(block));
    }
}
