/*
 * Loads the block tables that a scene asks for and answers questions about the kinds of blocks in
 * them. LoadTable checks the rows, gathers their component records from the other sheets and only
 * then adds both to the shared blocks, with byID pointing into them. The merge chain and the
 * create index are built from these at the first request and kept, so the tables they should cover
 * have to be loaded before.
 */
#include "game/blocks/BlockInfoManager.h"

#include "game/core/GameManager.h"
#include "game/core/JsonTableAsset.h"

SINGLETON(BlockInfoManager)

MODULE_BY(BlockInfoManager, scene) {
    BlockInfoManager::Instance().LoadTables(scene.blockInfoFileKeys);
    scene.RegisterObject(&BlockInfoManager::Instance());
}

void BlockInfoManager::LoadTables(const std::vector<std::string>& keys) {
    // Scenes may share tables; loading one again would fail on its own block names.
    for (auto& key : keys)
        if (!loadedKeys.contains(key)) LoadTable(key);
}

void BlockInfoManager::LoadTable(const std::string& key) {
    JsonTableAsset table(key);
    // The lambda below refers to this variable, so it must name the sheet in hand before anything
    // can fail.
    std::string sheet;
    auto fail = [&](const std::string& place, const std::string& problem) {
        throw ContentError(Content::Path("tables", key, sheet + ".json"), place, problem);
    };
    sheet = "BlockInfo";
    auto rows = table.Read<std::vector<BlockInfo>>(sheet);
    std::set<std::string> names;
    for (auto& row : rows) {
        if (row.groupID.empty()) fail(row.blockID, "it has no groupID");
        // byID knows the blocks of earlier tables, names those of this one.
        if (byID.contains(row.blockID) || !names.insert(row.blockID).second)
            fail(row.blockID, "there is another block of this name");
    }
    std::map<std::string, decltype(BlockInfo::componentInfos)> behaviours; // also for blocks of earlier tables
    // The order of the sheets becomes the order of a block's components.
    for (auto& component : table.Sheets()) {
        if (!BlockComponentInfo::IsClass(component)) continue;
        sheet = component;
        const auto infos = table.Read<Json>(sheet);
        for (auto& [blockID, json] : infos.items()) {
            if (!names.contains(blockID) && !byID.contains(blockID)) fail(blockID, "there is no such block");
            try {
                behaviours[blockID].push_back(BlockComponentInfo::Read(json));
            } catch (const RecordError& error) {
                fail(blockID + "." + error.path, error.problem);
            }
        }
    }
    // All of it or nothing: a block that lacks a component would lose what that has saved.
    for (auto& row : rows) {
        // Pointers to the blocks are kept in byID and in both indexes, which works because a deque
        // doesn't move its elements when it grows at the end.
        auto& block = blocks.emplace_back(std::move(row));
        byID[block.blockID] = &block;
    }
    // Goes through the blocks of earlier tables too, since this one may add components to them;
    // those come after the ones they have.
    for (auto& block : blocks)
        if (auto its = behaviours.find(block.blockID); its != behaviours.end())
            std::ranges::move(its->second, std::back_inserter(block.componentInfos));
    // Comes last, so a table that failed isn't taken for loaded.
    loadedKeys.insert(key);
}

const BlockInfo* BlockInfoManager::GetBlockInfo(const std::string& blockID) const {
    auto found = byID.find(blockID);
    return found != byID.end() ? found->second : nullptr;
}

const BlockMergeChain& BlockInfoManager::GetMergeChain() {
    if (!mergeChain) mergeChain.emplace(blocks);
    return *mergeChain;
}

const BlockCreateIndex& BlockInfoManager::GetCreateIndex() {
    if (!createIndex) createIndex.emplace(blocks);
    return *createIndex;
}

BlockMergeChain::BlockMergeChain(const std::deque<BlockInfo>& blocks) {
    // emplace refuses a level that its group already has, and then points to the block that holds
    // it, which the error names.
    for (auto& block : blocks)
        if (auto other = groups[block.groupID].emplace(block.level, &block); !other.second)
            throw ContentError("BlockInfo", block.blockID,
                               fmt::format("{} has the same level", other.first->second->blockID));
    for (auto& [groupID, group] : groups) {
        Node* before = nullptr;
        for (auto& [level, block] : group) {
            // A block learns its successor only when the loop reaches that one, so the last keeps
            // null. Levels may have gaps: with 1, 2 and 4, the 4 follows the 2. The pointer leads
            // into nodes, whose elements must therefore stay put while others are added.
            if (before) before->next = block;
            before = &(nodes[block->blockID] = {block, before ? before->info : nullptr, nullptr});
        }
    }
}

const BlockMergeChain::Node* BlockMergeChain::GetNode(const std::string& blockID) const {
    auto found = nodes.find(blockID);
    return found != nodes.end() ? &found->second : nullptr;
}

int BlockMergeChain::GetLevel(const std::string& blockID) const {
    auto node = GetNode(blockID);
    return node ? node->GetLevel() : 0;
}

std::string BlockMergeChain::GetNextBlockID(const std::string& blockID) const {
    auto node = GetNode(blockID);
    // Empty for the last of a chain as well as for an unknown block.
    return node && node->next ? node->next->blockID : "";
}

std::string BlockMergeChain::GetPrevBlockID(const std::string& blockID) const {
    auto node = GetNode(blockID);
    return node && node->prev ? node->prev->blockID : "";
}

std::vector<std::string> BlockMergeChain::GetGroupBlockIDs(const std::string& blockID) const {
    std::vector<std::string> ids;
    // Includes the block itself; an unknown one gives an empty list.
    if (auto node = GetNode(blockID))
        for (auto& [level, block] : groups.at(node->info->groupID)) ids.push_back(block->blockID);
    return ids;
}

struct HideCreateRow {
    RECORD(HideCreateRow, blockID)
    std::string blockID;
};

static std::set<std::string> Hidden(const JsonTableAsset& table, const std::string& sheet) {
    std::set<std::string> ids;
    if (table.HasSheet(sheet))
        for (auto& row : table.Read<std::vector<HideCreateRow>>(sheet)) ids.insert(row.blockID);
    return ids;
}

BlockCreateIndex::BlockCreateIndex(const std::deque<BlockInfo>& blocks) {
    JsonTableAsset table("HideCreateInfoList");
    const auto hiddenCreators = Hidden(table, "HideCreateParent"), hiddenProducts = Hidden(table, "HideCreateChild");
    for (auto& block : blocks) {
        IDs made;
        // Accepts any class derived from CreateBlockInfo, while the select box below has to be of
        // exactly its class.
        if (auto producer = block.FindComponentInfo<CreateBlockInfo>())
            for (auto& [id, count] : producer->jsonCreateBlockInfos) made.insert(id);
        if (auto box = block.GetComponentInfo<SelectBoxBlockInfo>())
            made.insert(box->rewardBlockIDsJson.begin(), box->rewardBlockIDsJson.end());
        std::erase_if(made, [&](auto& id) { return hiddenProducts.contains(id); });
        if (made.empty()) continue;
        // A hidden creator is left out in this direction only. If A makes B and C, with A a hidden
        // creator and C a hidden product, products of A still has B, but creators of B doesn't
        // have A.
        if (!hiddenCreators.contains(block.blockID))
            for (auto& id : made) creators[id].insert(block.blockID);
        products[block.blockID] = std::move(made);
    }
}

const BlockCreateIndex::IDs& BlockCreateIndex::Find(const std::map<std::string, IDs>& map, const std::string& blockID) {
    // Static, because the caller gets a reference that has to outlive the call.
    static const IDs none;
    auto found = map.find(blockID);
    return found != map.end() ? found->second : none;
}

const BlockInfo* BlockResourceResolver::GetBlockInfo(const std::string& blockID) {
    return BlockInfoManager::Instance().GetBlockInfo(blockID);
}

std::string BlockResourceResolver::GetResourceID(const std::string& blockID) {
    auto info = GetBlockInfo(blockID);
    // An unknown ID comes back unchanged.
    return info ? info->GetResourceID() : blockID;
}

std::string BlockResourceResolver::ResolvePlaceholders(std::string text) {
    constexpr std::string_view token = "{CS_characterID}";
    // Replaces one token per round until none is left: "a_{CS_characterID}" becomes "a_EDEN" if
    // storyCharacter gives an empty name. The search starts from the front again, so the name put
    // in must not contain the token itself.
    for (size_t at; (at = text.find(token)) != text.npos;) {
        const std::string teller = storyCharacter();
        text.replace(at, token.size(), teller.empty() ? "EDEN" : teller);
    }
    return text;
}
