/*
 * Ties a block to its grid and passes what happens to it on to its components through the
 * registry. SetBlockInfo has to come first, since ID and OnSave read info without asking whether
 * it is there. ConnectGrid and DisconnectGrid keep the grid's map and the block's own pointer in
 * step, and Vanish and Destroyed both leave the board through DisconnectGrid. The On methods
 * dispatch to the components; OnMerge, OnInteractionCheck and OnSave also gather their answers.
 */
#include "game/blocks/Block.h"

#include "engine/animation/Tween.h"
#include "game/blocks/BlockComponentBase.h"
#include "game/blocks/components/FocusBlockComponent.h"
#include "game/blocks/components/UniqueIDBlockComponent.h"

REGISTER(Block, sprite, uiRoot)

bool Block::SetBlockInfo(const BlockInfo& its) {
    if (info) return false;
    // Only the address is kept, so the info must outlive the block. It is set before the
    // components are added, so that they can already ask for it.
    info = &its;
    sprite->SetBlockRenderInfo(std::make_shared<BlockRenderInfo>(info->blockID));
    info->AddComponents(*object);
    return true;
}

std::string Block::UniqueID() const {
    auto component = object->Get<UniqueIDBlockComponent>();
    return component ? component->UniqueID() : "";
}

std::optional<GridPoint> Block::GetGridPoint() const {
    return grid ? grid->GetGridMap().TryGetGridPoint(*this) : std::nullopt;
}

bool Block::ConnectGrid(IInGameGrid& to, std::optional<GridPoint> cell, bool animate, BlockAddCause cause) {
    if (!cell) cell = to.WorldToGridPoint(object->WorldPosition());
    // The map may refuse, so it is asked before anything on the block changes.
    if (!to.GetGridMap().Add(*cell, *this, cause)) return false;
    grid = &to;
    // It keeps its place in the world, so that an animated move starts where it is seen.
    object->SetParent(&to.BlockRoot(), SceneObject::Keep::World);
    object->scale = {1, 1};
    SetGridPosition(animate);
    registry.Dispatch<IOnGrid>([&](auto& component) { component.OnConnect(to); });
    return true;
}

void Block::DisconnectGrid() {
    // A second call does nothing, as when a block that has vanished is destroyed.
    if (!grid) return;
    // Told while grid is still set, so that components can ask for board and cell.
    registry.Dispatch<IOnGrid>([](auto& component) { component.OnDisconnect(); });
    if (grid->SelectBlock() == this) grid->SetSelectBlock(nullptr);
    if (auto inspector = BoardScene::inspector.Get(); inspector && inspector->IsConnectBlock(*this))
        inspector->DisconnectBlock();
    grid->GetGridMap().Remove(*this);
    grid = nullptr;
}

void Block::SetGridPosition(bool animate) {
    auto cell = GetGridPoint();
    if (!cell) return;
    Vec2 position = grid->GridPointToWorldPosition(*cell);
    // A block that can't move now is still put on its cell, but at once.
    if (animate && moveState.IsAvailable())
        OnMove(position, 0.1f);
    else
        object->SetWorldPosition(position);
}

void Block::Bounce() {
    // Up in 0.12 seconds and down in 0.2. Land is called on the FocusBlockComponent, which the
    // block must have by then.
    Tween::Scale(*object, 1.35f, 0.12f).Then([this] {
        Tween::Scale(*object, 1, 0.2f).With(Ease::InQuad).Then([this] { object->Get<FocusBlockComponent>()->Land(); });
    });
}

void Block::Vanish(std::optional<Vec2> taker) {
    DisconnectGrid();
    const float seconds = taker ? 0.3f : 0.2f;
    if (taker) {
        OnFocusIn(false); // above everything else
        // The top lies above the middle of the way: from (0, 0) to (2, 0) it is (1, 0.6).
        const Vec2 top = (object->WorldPosition() + *taker) / 2 + Vec2{0, 0.6f};
        Tween::Fly(*object, {top, *taker}, seconds);
    }
    // Lasts as long as the flight, so the object is destroyed on arrival.
    Tween::Scale(*object, taker ? 0.4f : 0, seconds).Then([object = object] { object->Destroy(); });
}

void Block::InspectorSetBlock() { StartRoutine(Select()); }

Routine Block::Select() {
    co_await EndOfFrame();
    // It may have left its grid while it waited for the frame's end.
    if (!grid) co_return;
    grid->SetSelectBlock(this);
    OnSelect();
}

void Block::OnDragStart() {
    registry.Dispatch<IOnDrag>([](auto& component) { component.OnDragStart(); });
}

void Block::OnDragEnd() {
    registry.Dispatch<IOnDrag>([](auto& component) { component.OnDragEnd(); });
}

void Block::OnFocusIn(bool smooth) {
    registry.Dispatch<IOnFocus>([&](auto& component) { component.OnFocusIn(smooth); });
}

void Block::OnFocusOut(bool smooth) {
    registry.Dispatch<IOnFocus>([&](auto& component) { component.OnFocusOut(smooth); });
}

void Block::OnMove(Vec2 position, float seconds) {
    registry.Dispatch<IOnMove>([&](auto& component) { component.OnMove(position, seconds); });
}

bool Block::OnMerge(Block& other, bool isOwner) {
    bool merged = false;
    // With |= a yes doesn't keep the later handlers from being called, and one yes is enough.
    registry.Dispatch<IOnMerge>([&](auto& component) { merged |= component.OnMerge(other, isOwner); });
    return merged;
}

void Block::OnMergeSuccess(Block& made) {
    registry.Dispatch<IOnMergeSuccess>([&](auto& component) { component.OnMergeSuccess(made); });
}

void Block::OnSelect() {
    registry.Dispatch<IOnSelect>([](auto& component) { component.OnSelect(); });
}

void Block::OnDeselect() {
    registry.Dispatch<IOnDeselect>([](auto& component) { component.OnDeselect(); });
}

void Block::OnFirstTab() {
    registry.Dispatch<IOnFirstTab>([](auto& component) { component.OnFirstTab(); });
}

void Block::OnDoubleTap() {
    registry.Dispatch<IOnDoubleTap>([](auto& component) { component.OnDoubleTab(); });
}

void Block::OnPause() {
    registry.Dispatch<IOnTimer>([](auto& component) { component.OnPause(); });
}

void Block::OnResume() {
    registry.Dispatch<IOnTimer>([](auto& component) { component.OnResume(); });
}

void Block::OnChangeGridPoint(GridPoint before, GridPoint after) {
    registry.Dispatch<IOnChangeGridPoint>([&](auto& component) { component.OnChangeGridPoint(before, after); });
}

bool Block::OnInteractionCheck(Block& below, Block& dragged) {
    bool fits = false;
    registry.Dispatch<IOnInteraction>([&](auto& component) { fits |= component.OnInteractionCheck(below, dragged); });
    return fits;
}

std::optional<BlockSaveData> Block::OnSave() {
    // What came of one that is used up is saved already, though it is there until the frame's end.
    if (object->Destroying() || !saveState.IsAvailable()) return {};
    BlockSaveData data{info->blockID, questAndMaterialState.IsAvailable(), questAndMaterialPriority, {}};
    registry.Dispatch<IOnSaveAndLoad>([&](auto& component) {
        if (auto saved = component.OnSave()) data.Components.Merge(*saved);
    });
    return data;
}

void Block::OnLoad(const ComponentSaveData& data) {
    // What can't be read must not be saved over, so whoever makes the block hears of it.
    for (auto& component : registry.Handlers<IOnSaveAndLoad>())
        if (component) component->OnLoad(data);
}

void Block::Destroyed() {
    // Listeners are told first, while the grid is still known if the block stands on one. IsGone
    // turns true only after DisconnectGrid, so components told there still see it false.
    onDestroyEvent();
    DisconnectGrid();
    isGone = true;
}
