#pragma once

#include "engine/ui/ScrollView.h"
#include "game/board/InGameGrid.h"
#include "game/tutorial/TutorialPlayer.h"

// The board, as lessons look at it and show it.
namespace LessonBoard {

inline InGameGrid& Grid() { return *InGameGrid::Instance(); }
inline bool HasRoom() { return Grid().HasRoom(); }
inline Vec2 PlaceOf(const Block& block) { return Grid().GridPointToWorldPosition(*block.GetGridPoint()); }

// All of it, and what stands near it if need be.
inline void OpenBoard(TutorialPlayer& stage, const SceneObject* andThis = nullptr) {
    stage.Open(*Grid().object->GetAbove<ScrollView>()->object, 21, andThis);
}

inline void OpenBlock(TutorialPlayer& stage, const Block& block) { stage.Open(*block.object, 0.52f); }

// The hand rests while the player's own pulls something.
inline void ShowPull(TutorialPlayer& stage, Vec2 from, Vec2 to) {
    if (Grid().DragBlock())
        stage.HandOff();
    else
        stage.ShowPull(from, to);
}

} // namespace LessonBoard
