/*
 * Holds a list of block ids for each game, whose end is the top of the pile. AddBlock puts a block
 * on top, InsertBlock at the bottom, and TakeBlock goes through TakeBlockAt with the last index.
 * Changes are told to the listeners before they are reported to the statistics.
 */
#include "game/economy/RewardBlockBox.h"

#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/Run.h"

#include <ranges>
#include <set>

// Whatever is won goes into the first one, and the stories' shop delivers to the second.
MODULE_BY(RewardBlockBox, scene) {
    // The set drops doubles, so a scene of "Main" registers that box once.
    for (auto& game : std::set<std::string>{"Main", "CharacterStory", scene.gameName})
        scene.RegisterObject(&RewardBlockBox::GetInstance(game));
}

RewardBlockBox& RewardBlockBox::GetInstance(const std::string& gameName) {
    static PerRun<std::map<std::string, std::shared_ptr<RewardBlockBox>>> boxes;
    // The first request for a name creates its box; later ones in the same run share it.
    auto& box = (*boxes)[gameName];
    if (!box) box = std::make_shared<RewardBlockBox>(gameName);
    return *box;
}

void RewardBlockBox::Report(AppEventName event, const std::string& id, int index) const {
    AppEventLog::SendEventAction(event, id,
                                 {{"index", std::to_string(index)}, {"count", std::to_string(blockIDs->size())}});
}

void RewardBlockBox::AddBlock(const std::string& id) {
    blockIDs->push_back(id);
    changed();
    Report(AppEventName::REWARD_BLOCK_BOX_ADD, id, int(blockIDs->size()) - 1);
}

void RewardBlockBox::InsertBlock(const std::string& id) {
    blockIDs->insert(blockIDs->begin(), id);
    changed();
    Report(AppEventName::REWARD_BLOCK_BOX_ADD, id, 0);
}

std::string RewardBlockBox::TakeBlock() { return blockIDs->empty() ? "" : TakeBlockAt(blockIDs->size() - 1); }

std::string RewardBlockBox::TakeBlockAt(size_t index) {
    // Copied, because erasing destroys the original. The index must be below the size. The count
    // reported afterwards no longer includes this block.
    const std::string id = (*blockIDs)[index];
    blockIDs->erase(blockIDs->begin() + int(index));
    changed();
    Report(AppEventName::REWARD_BLOCK_BOX_REMOVE, id, int(index));
    return id;
}

bool RewardBlockBox::RemoveBlock(const std::string& id) {
    auto found = std::ranges::find(*blockIDs, id);
    if (found == blockIDs->end()) return false;
    blockIDs->erase(found);
    return true;
}

void RewardBlockBox::Clear() {
    if (blockIDs->empty()) return;
    blockIDs->clear();
    changed();
}

void RewardBlockBox::MoveTo(RewardBlockBox& other) {
    // Going backwards keeps the order: [a, b] moved to [x] gives [b, x], then [a, b, x]. The other
    // box must not be this one, whose list would change during the loop.
    for (auto& id : std::views::reverse(*blockIDs)) other.InsertBlock(id);
    Clear();
}

void RewardBlockBox::Load() {
    auto before = *blockIDs;
    ISaveLoad::Load();
    if (*blockIDs != before) changed();
}
