#pragma once

#include "game/blocks/BlockInfo.h"
#include "game/core/Hook.h"
#include "game/core/Modules.h"
#include "game/core/Singleton.h"

#include <deque>
#include <map>
#include <set>

// The groups of blocks that follow each other by level. What a merge really makes says its `MergeBlockInfo`.
class BlockMergeChain {
public:
    explicit BlockMergeChain(const std::deque<BlockInfo>& blocks);

    struct Node {
        const BlockInfo* info;
        const BlockInfo *prev, *next; // none at the chain's ends

        int GetLevel() const { return info->level; }
        bool IsLast() const { return !next; }
    };
    // All of these know nothing of a block that isn't in the table.
    const Node* GetNode(const std::string& blockID) const;
    int GetLevel(const std::string& blockID) const; // 0 then
    std::string GetNextBlockID(const std::string& blockID) const;
    std::string GetPrevBlockID(const std::string& blockID) const;
    // The whole chain in which the block stands, from the lowest level up.
    std::vector<std::string> GetGroupBlockIDs(const std::string& blockID) const;

private:
    std::map<std::string, std::map<int, const BlockInfo*>> groups;
    std::map<std::string, Node> nodes;
};

// Which blocks come out of which producers and select boxes, apart from what the player shouldn't be told.
class BlockCreateIndex {
public:
    explicit BlockCreateIndex(const std::deque<BlockInfo>& blocks);

    using IDs = std::set<std::string>;
    const IDs& GetCreatableBlockIDs(const std::string& creatorID) const { return Find(products, creatorID); }
    const IDs& GetCreatorBlockIDs(const std::string& productID) const { return Find(creators, productID); }

private:
    static const IDs& Find(const std::map<std::string, IDs>& map, const std::string& blockID);

    std::map<std::string, IDs> products, creators;
};

// All kinds of blocks there are. Each scene names the tables that it needs; what has been read stays for the run.
class BlockInfoManager : public Singleton<BlockInfoManager>, public IManagerModule {
public:
    void LoadTables(const std::vector<std::string>& keys);

    // In the order of the table.
    const std::deque<BlockInfo>& GetBlockInfos() const { return blocks; }
    const BlockInfo* GetBlockInfo(const std::string& blockID) const;

    // Both are made of the tables that are there when they are first asked for.
    const BlockMergeChain& GetMergeChain();
    const BlockCreateIndex& GetCreateIndex();

private:
    void LoadTable(const std::string& key);

    std::set<std::string> loadedKeys;
    std::deque<BlockInfo> blocks;
    std::map<std::string, BlockInfo*> byID;
    std::optional<BlockMergeChain> mergeChain;
    std::optional<BlockCreateIndex> createIndex;
};

// How blocks are shown.
struct BlockResourceResolver {
    static const BlockInfo* GetBlockInfo(const std::string& blockID);
    // The block's own id if it isn't in the table.
    static std::string GetResourceID(const std::string& blockID);

    // In a resource's name "{CS_characterID}" is whose story is played, or else Eden.
    static std::string ResolvePlaceholders(std::string text);
    inline static Hook<std::string()> storyCharacter;
};
