#pragma once

#include "engine/animation/Tween.h"
#include "game/blocks/Block.h"
#include "game/board/InGameHintPlayer.h"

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

// What helps a player without energy: drinks, sparks that can be taken, and presents that cost none.
class InGameHintEnergyModule : public InGameHintSwellModule {
    COMPONENT(InGameHintEnergyModule, InGameHintSwellModule)
    Block* Find() const override;
};

// Coins and the like that can be taken, the most valuable ones first.
class InGameHintGoodsModule : public InGameHintSwellModule {
    COMPONENT(InGameHintGoodsModule, InGameHintSwellModule)
    Block* Find() const override;
};

// A present that can be unpacked, or a chest that could be opened, as long as no other one is opening.
class InGameHintBoxModule : public InGameHintSwellModule {
    COMPONENT(InGameHintBoxModule, InGameHintSwellModule)
    Block* Find() const override;
};
