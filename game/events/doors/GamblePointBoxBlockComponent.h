#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/economy/UIGoodsDisplay.h"

// The squirrel on the board, who looks after the points that merging brings. With each double tap he puts one down.
class GamblePointBoxBlockComponent : public BlockComponentBase, public IOnSaveAndLoad, public IOnDoubleTap {
    COMPONENT(GamblePointBoxBlockComponent, BlockComponentBase)

public:
    static int CountIn(const ComponentSaveData& saved);

    // One more, which comes from a place in the world. False if he can't hold it.
    bool AddCount(Vec2 from);
    void OnDoubleTab() override;

    std::optional<ComponentSaveData> OnSave() override;
    void OnLoad(const ComponentSaveData& data) override;

private:
    void Initialize() override;
    void SetCount(int count);

    static constexpr int most = 100;
    int count = 0;
    std::string look; // in place of the usual one: empty, or with his paws full
};

// On the board the points have no counter: they fly to where the event waits.
class GamblePointTarget : public UIGoodsDisplay {
    COMPONENT(GamblePointTarget, UIGoodsDisplay)

public:
    UserGoodsKind GoodsType() const override { return UserGoodsKind::GamblePoint; }

private:
    void ShowValue(int, bool) override {}
};
