/*
 * Finds the name of a block's pictures and gives a new block its components, the common ones and
 * those its table records ask for.
 */
#include "game/blocks/BlockInfo.h"

#include "game/blocks/BlockInfoManager.h"

// componentInfos isn't a column: BlockInfoManager fills it from the other sheets.
MEMBERS(BlockInfo, blockID, resourceID, grade, level, groupID, isSimpleInfoMode, category)

std::string BlockInfo::GetResourceID() const {
    return resourceID.empty() ? blockID : BlockResourceResolver::ResolvePlaceholders(resourceID);
}

void BlockInfo::AddComponents(SceneObject& block) const {
    std::vector<std::string_view> names{"MoveBlockComponent",  "DragBlockComponent",        "SelectBlockComponent",
                                        "FocusBlockComponent", "WantedCheckBlockComponent", "UniqueIDBlockComponent"};
    for (auto& info : componentInfos) names.push_back(info->component);
    for (auto name : names) {
        auto type = ComponentType::Named(name);
        // The components named before this one are already on the block by then.
        if (!type) throw std::logic_error(fmt::format("{} needs a {}, and there is none", blockID, name));
        block.Add(*type);
    }
}
