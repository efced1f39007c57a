#pragma once

#include "engine/animation/Tween.h"
#include "game/blocks/Block.h"
#include "game/core/MainControls.h"
#include "game/ui/SmoothActiver.h"

// One kind of thing that the player may have overlooked.
class InGameHintModule : public Component {
    COMPONENT(InGameHintModule, Component)

public:
    // Whether there is such a thing now, which it then remembers.
    virtual bool CanPlay() = 0;
    void Play();
    void Stop();
    bool IsPlaying() const { return !playing.Done(); }

protected:
    virtual Routine PlayRoutine() = 0;
    // Puts back whatever the hint has changed.
    virtual void Reset() = 0;

private:
    Routine PlayAndReset();
    RoutineHandle playing;
};

// Points to something useful while the player leaves the board alone: the first of the modules on its object that has
// something to show. If nothing comes of it the next one has its turn, after ever longer pauses. Any touch ends it.
class InGameHintPlayer : public Component {
    COMPONENT(InGameHintPlayer, Component)

public:
    float waitTime = 2;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void StopHints();
    void RestartHints();
    Routine WaitAndPlay();

    MainControls controls;
    RoutineHandle waiting;
    Ref<InGameHintModule> current;
};

// Two blocks that can merge lean to each other. Those of a kind that has just come onto the board go first.
class InGameHintMergeModule : public InGameHintModule {
    COMPONENT(InGameHintMergeModule, InGameHintModule)

public:
    bool CanPlay() override;
    Block* First() const { return first; }
    Block* Second() const { return second; }

private:
    void Started() override;
    Routine PlayRoutine() override;
    void Reset() override { Lean(false); }
    bool PickPair(const std::string& blockID);
    void Lean(bool on);

    std::vector<std::string> recentBlockIDs; // the newest last
    Ref<Block> first, second;
};

// Something on the board that swells a little, twice.
class InGameHintSwellModule : public InGameHintModule {
    COMPONENT(InGameHintSwellModule, InGameHintModule)

public:
    bool CanPlay() override { return (target = Find()); }
    Block* Target() const { return target; }

protected:
    virtual Block* Find() const = 0;

private:
    Routine PlayRoutine() override;
    void Reset() override;

    Ref<Block> target;
    std::optional<Tween> swelling;
};

// Coins and the like that can be taken, the most valuable ones first.
class InGameHintGoodsModule : public InGameHintSwellModule {
    COMPONENT(InGameHintGoodsModule, InGameHintSwellModule)
    Block* Find() const override;
};

// A chest that could be opened, as long as no other one is opening.
class InGameHintBoxModule : public InGameHintSwellModule {
    COMPONENT(InGameHintBoxModule, InGameHintSwellModule)
    Block* Find() const override;
};

// A hand that comes and shows what to do.
class InGameHintHandModule : public InGameHintModule {
    COMPONENT(InGameHintHandModule, InGameHintModule)

protected:
    void ShowHand(bool show) { hand->SetSmoothActive(show); }
    // It taps on something for a while, and goes with it. The offset is in the world's units.
    Routine PointTo(Ref<SceneObject> target, Vec2 offset);
    void Reset() override { hand->SetForcedActive(false); }
    SceneObject& Hand() const { return *hand->object; }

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

private:
    Routine PlayRoutine() override;
    void Reset() override;

    Ref<BlockRenderer> carried; // in the hand
    Ref<Block> block;
};
