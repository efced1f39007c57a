#pragma once

#include "game/blocks/BlockComponentBase.h"

// Coins, energy and the like that lie on the board until the player takes them. They fly to where they are counted.
class GoodsBlockComponent : public BlockComponentBase, public IOnSelect, public IOnDoubleTap {
    COMPONENT(GoodsBlockComponent, BlockComponentBase)

public:
    bool CanGetGoods() const { return !taken && block->goodsBlockGetState.IsAvailable(); }
    void Collect();
    void OnSelect() override;
    void OnDoubleTab() override { Collect(); }

private:
    void Initialize() override { Raise(block->goodsBlockGetState); }
    const GoodsBlockInfo& Info() const { return *block->GetBlockInfo().GetComponentInfo<GoodsBlockInfo>(); }

    bool taken = false;
};
