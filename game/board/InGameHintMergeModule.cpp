/*
 * Picks two blocks for the merge hint and leans them toward each other. Blocks added once the grid
 * has loaded leave their IDs in a list, CanPlay turns the list into a stored pair, and PlayRoutine
 * and Lean work on that pair.
 */
#include "game/board/InGameHintMergeModule.h"

#include "game/blocks/components/FocusBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/platform/SoundManager.h"

REGISTER(InGameHintMergeModule, alsoOutOfView)

void InGameHintMergeModule::Started() {
    auto& grid = *InGameGrid::Instance();
    grid.GetGridMap().blockAddEvent.Add(this, [this, &grid](Block& block, BlockAddCause) {
        if (grid.IsLoaded()) recentBlockIDs.push_back(block.ID()); // those that the scene begins with are no news
    });
}

bool InGameHintMergeModule::CanPlay() {
    // An ID without a pair is dropped for good; one that gives a pair stays at the back and is
    // tried first again next time.
    for (; !recentBlockIDs.empty(); recentBlockIDs.pop_back())
        if (PickPair(recentBlockIDs.back())) return true;
    return PickPair("");
}

bool InGameHintMergeModule::PickPair(const std::string& blockID) {
    std::tie(first, second) = InGameGrid::Instance()->NearestPair(blockID, alsoOutOfView);
    return first;
}

void InGameHintMergeModule::Lean(bool on) {
    // Leaning back skips the move check, since a block may have lost its freedom to move while it
    // leaned.
    for (auto [block, other] : {std::pair(first, second), std::pair(second, first)})
        if (block && (!on || block->moveState.IsAvailable()))
            block->object->Get<FocusBlockComponent>()->LeanTo(on ? other.Get() : nullptr);
}

Routine InGameHintMergeModule::PlayRoutine() {
    co_await InGameGrid::Instance()->WaitForView(first, second);
    SoundManager::PlayEffect(SoundId::EFFECT_help);
    for (int times = 0; times < 3; ++times) {
        Lean(true);
        co_await Seconds(0.4);
        Lean(false);
        co_await Seconds(0.3);
    }
}
