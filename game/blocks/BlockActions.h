#pragma once

#include "game/blocks/BlockSaveData.h"

#include "engine/base/Math.h"

#include <optional>

class Block;
class IInGameGrid;

// What can happen to a block. Components that have something to do then implement the interface; the block calls all of
// them, whatever the others answer.

struct IOnGrid {
    virtual ~IOnGrid() = default;
    virtual void OnConnect(IInGameGrid& grid) = 0;
    virtual void OnDisconnect() = 0;
};
struct IOnChangeGridPoint {
    virtual ~IOnChangeGridPoint() = default;
    virtual void OnChangeGridPoint(GridPoint before, GridPoint after) = 0;
};
// To a place in the world.
struct IOnMove {
    virtual ~IOnMove() = default;
    virtual void OnMove(Vec2 position, float seconds) = 0;
};
struct IOnDrag {
    virtual ~IOnDrag() = default;
    virtual void OnDragStart() = 0;
    virtual void OnDragEnd() = 0;
};
// Lifted above the others, and put back. Smoothly, or at once.
struct IOnFocus {
    virtual ~IOnFocus() = default;
    virtual void OnFocusIn(bool smooth) = 0;
    virtual void OnFocusOut(bool smooth) = 0;
};
// A dragged block hovers over another: whether dropping it there would do something.
struct IOnInteraction {
    virtual ~IOnInteraction() = default;
    virtual bool OnInteractionCheck(Block& below, Block& dragged) = 0;
};
// A dragged block was dropped on another. The lower one is asked first, as the owner. True if something came of it.
struct IOnMerge {
    virtual ~IOnMerge() = default;
    virtual bool OnMerge(Block& other, bool isOwner) = 0;
};
struct IOnMergeSuccess {
    virtual ~IOnMergeSuccess() = default;
    virtual void OnMergeSuccess(Block& made) = 0;
};
struct IOnSelect {
    virtual ~IOnSelect() = default;
    virtual void OnSelect() = 0;
};
struct IOnDeselect {
    virtual ~IOnDeselect() = default;
    virtual void OnDeselect() = 0;
};
// A tap on a block that has only just been selected.
struct IOnFirstTab {
    virtual ~IOnFirstTab() = default;
    virtual void OnFirstTab() = 0;
};
// A tap on a block that was selected before.
struct IOnDoubleTap {
    virtual ~IOnDoubleTap() = default;
    virtual void OnDoubleTab() = 0;
};
// Time stands still for blocks in the bag.
struct IOnTimer {
    virtual ~IOnTimer() = default;
    virtual void OnPause() = 0;
    virtual void OnResume() = 0;
};
// Something that takes the block its time, which items can shorten.
struct IWaitTimer {
    virtual ~IWaitTimer() = default;
    virtual std::optional<double> GetWaitSeconds() const = 0; // none if nothing runs now
    virtual void RemoveWaitSeconds(double seconds) = 0;
};
// Loading comes before `Initialize`.
struct IOnSaveAndLoad {
    virtual ~IOnSaveAndLoad() = default;
    virtual std::optional<ComponentSaveData> OnSave() = 0;
    virtual void OnLoad(const ComponentSaveData& data) = 0;
};
