#pragma once

#include "engine/scene/Event.h"
#include "game/core/AppEventLog.h"
#include "game/core/Saved.h"

#include <string>
#include <vector>

// The blocks that the player has won on one of the boards and not placed there yet. The last one comes out first.
class RewardBlockBox : public ISaveLoad {
public:
    explicit RewardBlockBox(const std::string& gameName) : blockIDs(*this, gameName + "_RewardBlockBox") {}
    static RewardBlockBox& GetInstance(const std::string& gameName);

    void AddBlock(const std::string& id);
    void InsertBlock(const std::string& id); // comes out after all others
    std::string TakeBlock();                 // empty if there is none
    std::string TakeBlockAt(size_t index);   // before its turn
    bool RemoveBlock(const std::string& id); // the first one of that id; tells nobody
    void Clear();
    void MoveTo(RewardBlockBox& other); // where all of it comes out after what is there
    const std::vector<std::string>& GetBlockIDs() const { return *blockIDs; }

    void AddChangedListener(Object* owner, std::function<void()> listener) { changed.Add(owner, listener); }
    void RemoveChangedListener(Object* owner) { changed.Remove(owner); }

    void Load() override;

private:
    void Report(AppEventName event, const std::string& id, int index) const;

    Saved<std::vector<std::string>> blockIDs;
    Event<> changed;
};
