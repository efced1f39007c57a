#pragma once

#include "engine/animation/Tween.h"
#include "game/blocks/Block.h"
#include "game/core/MainControls.h"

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
// something to show. Any touch ends it.
class InGameHintPlayer : public Component {
    COMPONENT(InGameHintPlayer, Component, waitTime)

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

// Something of the HUD that swells a little, twice.
class InGameHintSwellModule : public InGameHintModule {
    COMPONENT(InGameHintSwellModule, InGameHintModule)

protected:
    virtual SceneObject* Target() const = 0;

private:
    Routine PlayRoutine() override;
    void Reset() override;

    std::optional<Tween> swelling;
    Ref<SceneObject> swollen;
};

// The board is full and the bag is not.
class InGameHintInventoryModule : public InGameHintSwellModule {
    COMPONENT(InGameHintInventoryModule, InGameHintSwellModule)

public:
    bool CanPlay() override;

private:
    SceneObject* Target() const override;
};

// The next level can be had.
class InGameHintLevelModule : public InGameHintSwellModule {
    COMPONENT(InGameHintLevelModule, InGameHintSwellModule)

public:
    bool CanPlay() override;

private:
    SceneObject* Target() const override;
};
