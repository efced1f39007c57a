#include "game/board/InGameHintMergeModule.h"

#include "game/blocks/components/FocusBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/platform/SoundManager.h"

REGISTER(InGameHintMergeModule)

void InGameHintMergeModule::Started() {
    auto& grid = *InGameGrid::Instance();
    grid.GetGridMap().blockAddEvent.Add(this, [this, &grid](Block& block, BlockAddCause) {
        if (grid.IsLoaded()) recentBlockIDs.push_back(block.ID()); // those that the scene begins with are no news
    });
}

bool InGameHintMergeModule::CanPlay() {
    for (; !recentBlockIDs.empty(); recentBlockIDs.pop_back())
        if (PickPair(recentBlockIDs.back())) return true;
    return PickPair("");
}

// The two that are nearest to each other, since what moves far apart isn't seen together. At least one of them has to
// be free to go to the other. Without an ID any kind will do.
bool InGameHintMergeModule::PickPair(const std::string& blockID) {
    first = second = nullptr;
    float nearest = 1e9f;
    const auto blocks = InGameGrid::Instance()->BlocksInView();
    for (Block* block : blocks) {
        if (!block->mergeState.IsAvailable() || !block->moveState.IsAvailable()) continue;
        if (!blockID.empty() && block->ID() != blockID) continue;
        for (Block* other : blocks) {
            if (other == block || other->ID() != block->ID() || !other->mergeState.IsAvailable()) continue;
            const float distance = (other->object->WorldPosition() - block->object->WorldPosition()).Length();
            if (distance >= nearest) continue;
            first = block;
            second = other;
            nearest = distance;
        }
    }
    return first;
}

void InGameHintMergeModule::Lean(bool on) {
    for (auto [block, other] : {std::pair(first, second), std::pair(second, first)})
        if (block && (!on || block->moveState.IsAvailable()))
            block->object->Get<FocusBlockComponent>()->LeanTo(on ? other.Get() : nullptr);
}

Routine InGameHintMergeModule::PlayRoutine() {
    SoundManager::PlayEffect(SoundId::EFFECT_help);
    for (int times = 0; times < 3; ++times) {
        Lean(true);
        co_await Seconds(0.4);
        Lean(false);
        co_await Seconds(0.3);
    }
}
