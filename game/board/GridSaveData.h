#pragma once

#include "engine/scene/Event.h"
#include "game/board/SavedBoard.h"
#include "game/core/Modules.h"

#include <map>

// The main board for those in the town, where only its saved text is there. What is delivered from the town is taken
// from that text. Blocks that don't count for quests don't count here.
class GridSaveData : public ISaveLoad {
public:
    explicit GridSaveData(std::string gameName) : gameName(std::move(gameName)) {}

    bool HasBlock(const std::string& blockID) { return !GetBlocks(blockID).empty(); }
    // The second one may be empty.
    bool HasBlocks(const std::string& first, const std::string& second) {
        return HasBlock(first) && (second.empty() || HasBlock(second));
    }
    // Those that are taken first come first.
    std::vector<BlockOnGridSaveData*> GetBlocks(const std::string& blockID);
    // Of items that lie in a stack each one counts.
    int GetItemCount(const std::string& blockID);

    // False if there is none.
    bool ConsumeOne(const std::string& blockID);
    bool TakeBlock(const std::string& blockID);
    // Hears when the last one has been taken.
    void AddBlockListener(Object* owner, const std::string& blockID, std::function<void()> listener) {
        lastTaken[blockID].Add(owner, std::move(listener));
    }
    void RemoveBlockListener(Object* owner, const std::string& blockID) { lastTaken[blockID].Remove(owner); }

    void Load() override;
    void Save() override;

private:
    bool Take(const BlockOnGridSaveData& block);

    static constexpr const char* gridName = "MainInGame";

    std::string gameName;
    SavedBoard board;
    std::map<std::string, Event<>> lastTaken;
};
