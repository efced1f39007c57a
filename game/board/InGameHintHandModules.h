#pragma once

#include "game/blocks/Block.h"
#include "game/board/InGameHintPlayer.h"
#include "game/ui/SmoothActiver.h"

// A hand that comes and shows what to do.
class InGameHintHandModule : public InGameHintModule {
    COMPONENT(InGameHintHandModule, InGameHintModule)

public:
    SceneObject& Hand() const { return *hand->object; }

protected:
    void ShowHand(bool show) { hand->SetSmoothActive(show); }
    // It taps on something for a while, and goes with it. The offset is in the world's units.
    Routine PointTo(Ref<SceneObject> target, Vec2 offset);
    void Reset() override { hand->SetForcedActive(false); }

private:
    void Created() override { Reset(); }

    Ref<SmoothActiver> hand;
};

// The next level can be had.
class InGameHintLevelModule : public InGameHintHandModule {
    COMPONENT(InGameHintLevelModule, InGameHintHandModule)

public:
    bool CanPlay() override;

private:
    Routine PlayRoutine() override;
};

// The board is full and the bag is not: the hand carries a block there.
class InGameHintInventoryModule : public InGameHintHandModule {
    COMPONENT(InGameHintInventoryModule, InGameHintHandModule)

public:
    bool CanPlay() override;
    Block* Target() const { return block; }

private:
    Routine PlayRoutine() override;
    void Reset() override;

    Ref<BlockRenderer> carried; // in the hand
    Ref<Block> block;
};
