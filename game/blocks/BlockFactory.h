#pragma once

#include "game/blocks/Block.h"

// The only maker of blocks. What can't be made, for want of a place or since there is no such kind, gives none.
struct BlockFactory {
    // Without a place yet.
    static Block* InstantiateBlock(const std::string& blockID, const std::vector<DecoType>& decos = {});
    static Block* InstantiateBlock(const BlockSaveData& saved);

    // On the scene's board.
    static Block* CreateBlock(const std::string& blockID, GridPoint cell, BlockAddCause cause,
                              const std::vector<DecoType>& decos = {});
    static Block* CreateBlock(const BlockOnGridSaveData& saved);
    // It has its cell at once, and flies there from a place in the world.
    static Block* CreateBlockWithDelivery(Vec2 from, const std::string& blockID, GridPoint cell, BlockAddCause cause,
                                          const std::vector<DecoType>& decos = {});
    // A block becomes another one, which is selected. If there is no such kind, it stays as it is.
    static Block* Replace(Block& block, const std::string& blockID);
};
