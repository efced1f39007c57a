#pragma once

#include "engine/scene/SceneObject.h"
#include "game/blocks/BlockComponentInfo.h"

#include <memory>

ENUM(BlockGrade, None, Normal, Rare)
ENUM(BlockCategory, None, Goods, Produce, Material, Box, Craft)

// One kind of block: a row of the block table, and what it can do.
struct BlockInfo {
    RECORD(BlockInfo)
    std::string blockID, resourceID; // the second names its pictures if they aren't called like the block
    BlockGrade grade = BlockGrade::None;
    int level = 0; // in its group, which is the chain in which it merges
    std::string groupID;
    bool isSimpleInfoMode = false;
    std::vector<BlockCategory> category;

    // Of each class at most one, in the order in which their components act.
    std::vector<std::shared_ptr<const BlockComponentInfo>> componentInfos;

    // What the block has of exactly this class, or also of those derived from it. May be none.
    template <class T>
    const T* GetComponentInfo() const {
        for (auto& its : componentInfos)
            if (typeid(*its) == typeid(T)) return static_cast<const T*>(its.get());
        return nullptr;
    }
    template <class T>
    const T* FindComponentInfo() const {
        for (auto& its : componentInfos)
            if (auto found = dynamic_cast<const T*>(its.get())) return found;
        return nullptr;
    }

    std::string GetResourceID() const;
    bool HasCategory(BlockCategory which) const { return std::ranges::count(category, which); }
    // Those of every block first.
    void AddComponents(SceneObject& block) const;
};
