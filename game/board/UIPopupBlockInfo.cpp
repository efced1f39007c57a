/*
 * Fills the popup that explains a block, and the small pictures of blocks in it. SetBlockID
 * rebuilds everything: the heading, the chain, the products, the producers and the ways through
 * the town. A tap on a picture can call it again on the same popup, so each list is emptied before
 * it is filled. What a tap does depends on the state that Initialization and LeadToBoard have left
 * in the picture.
 */
#include "game/board/UIPopupBlockInfo.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/blocks/CollectionManager.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardIcons.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupBlockInfo, panel, picture, levelRoot, level, description, chain, products, producers, town)
REGISTER(UIBlockInfo, selectBackground, picture, levelText, notOpenImg, rubyImg, nextArrow, onBoard, OnClick)

static const bool connected = UIRewardIcon::tellAboutBlock.Set([](const std::string& blockID) {
    UIManager::Instance()->ClosePopup<UIPopupBlockInfo>();
    UIManager::Instance()->OpenPopup<UIPopupBlockInfo>([&](auto& popup) { popup.SetBlockID(blockID); });
});

static CollectionManager& Collection() { return *GameManager::GetManager()->GetObject<CollectionManager>(); }

// The blocks that the popup shows together with this one.
static std::vector<std::string> ChainOf(const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    auto info = blocks.GetBlockInfo(blockID);
    // A block in simple info mode stands alone, whatever chain it belongs to.
    return info && info->isSimpleInfoMode ? std::vector{blockID} : blocks.GetMergeChain().GetGroupBlockIDs(blockID);
}

// Asks for the whole chain and not just this block, because the popup shows the jewels of all of
// them.
bool UIPopupBlockInfo::HasReward(const std::string& blockID) {
    return std::ranges::any_of(ChainOf(blockID), [](auto& id) { return Collection().HasReward(id); });
}

// A heading and pictures; nothing without blocks.
static void ShowBlocks(SceneObject& section, const std::set<std::string>& blockIDs) {
    SceneObject& list = *section.Find("List");
    list.DestroyChildren();
    section.SetActive(!blockIDs.empty());
    for (auto& id : blockIDs)
        Layouts::Create("UIBlockInfo", &list).Get<UIBlockInfo>()->Initialization(id, false, false);
}

void UIPopupBlockInfo::SetBlockID(const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    auto info = blocks.GetBlockInfo(blockID);
    // An unknown block closes the popup before anything in it has changed.
    if (!info) return Close();

    SetTitle(TextHelper::GetText("block_name_" + blockID));
    description->text = TextHelper::GetText("block_concept_" + blockID);
    levelRoot->SetActive(info->level > 0);
    level->text = TextHelper::GetText("level") + std::to_string(info->level);
    picture->SetPicture(BlockResourceResolver::GetResourceID(blockID));
    picture->grey = !Collection().IsDiscovered(blockID);

    // It keeps its first size, so that nothing jumps while the player goes through a chain.
    if (chain->ChildCount() > 0) panel->SetEnabled(false);
    const auto group = ChainOf(blockID);
    // The chain may be emptied only after its children were counted above; otherwise each call
    // would look like the first one.
    chain->DestroyChildren();
    const size_t columns = size_t(chain->Get<GridLayout>()->columns);
    for (size_t i = 0; i < group.size(); ++i) {
        auto& item = *Layouts::Create("UIBlockInfo", chain).Get<UIBlockInfo>();
        const bool isSelected = group[i] == blockID;
        // Only the others in the chain can be riddles. The selected block shows its picture even
        // if it is undiscovered, though in grey.
        item.Initialization(group[i], isSelected, !isSelected && !Collection().IsDiscovered(group[i]));
        // No arrow follows the last block or the end of a row: with 4 columns and 6 blocks,
        // indexes 3 and 5 have none. The remainder needs at least one column.
        item.SetActiveNextArrow(i + 1 < group.size() && (i + 1) % columns != 0);
    }

    auto& index = blocks.GetCreateIndex();
    ShowBlocks(*products, index.GetCreatableBlockIDs(blockID));
    // Lower levels lead to it too. Higher ones only tell where the chain comes from if nothing else does.
    std::set<std::string> creators;
    // This counts on the group running from the lowest level up. For B in a chain A, B, C it
    // gathers the creators of A and B and stops there if B has any of its own; if not, those of C
    // are added too.
    for (auto& id : group) {
        auto& its = index.GetCreatorBlockIDs(id);
        creators.insert(its.begin(), its.end());
        if (id == blockID && !its.empty()) break;
    }
    creators.erase(blockID); // producers drop parts of themselves
    ShowBlocks(*producers, creators);
    // Only the producers look for themselves on the board. In the chain and among the products no
    // producer is set, so a tap there moves the popup on to that block.
    for (auto item : producers->AllBelow<UIBlockInfo>()) item->LeadToBoard();
    ShowTown(blockID);
}

static std::string PictureOf(const std::string& blockID) {
    return blockID.empty() ? "" : BlockResourceResolver::GetResourceID(blockID);
}

void UIPopupBlockInfo::ShowTown(const std::string& blockID) {
    SceneObject& list = *town->Find("List");
    list.DestroyChildren();
    // Only the game called "Main" asks for ways through the town. Elsewhere the list is empty,
    // which hides the section.
    const auto ways =
        GameManager::GetManager()->gameName == "Main" ? BlockInTown::ways(blockID) : std::vector<BlockInTown>();
    town->SetActive(!ways.empty());
    for (auto& way : ways) {
        SceneObject& row = Layouts::Create("UIBlockInTown", &list,
                                           {{"text", way.name},
                                            {"sign", way.sign},
                                            {"first", PictureOf(way.materials.first)},
                                            {"second", PictureOf(way.materials.second)},
                                            {"takes", way.materials.first.empty() ? "false" : "true"},
                                            {"product", PictureOf(way.product)}});
        row.name = way.name;
        auto& post = *row.Find("Post")->Get<Button>();
        // A way that has no go yet still gets its row, but its button can't be used.
        post.usable = bool(way.go);
        post.click.Add(this, way.go);
    }
    if (std::ranges::any_of(ways, &BlockInTown::isReady)) StartRoutine(ShowLast());
}

// There is something to do in the town.
Routine UIPopupBlockInfo::ShowLast() {
    // The rows were made in this very frame, so it waits for the next one before it scrolls.
    co_await NextFrame();
    town->GetAbove<ScrollView>()->SetPosition(Axis::Vertical, 0);
}

void UIBlockInfo::Initialization(const std::string& id, bool selected, bool isRiddle) {
    blockID = id;
    isSelected = selected;
    const int level = BlockInfoManager::Instance().GetMergeChain().GetLevel(id);
    selectBackground->SetActive(selected);
    picture->SetPicture(isRiddle ? "" : BlockResourceResolver::GetResourceID(id));
    picture->grey = !Collection().IsDiscovered(id);
    levelText->text = level > 0 ? std::to_string(level) : "";
    notOpenImg->SetActive(isRiddle);
    rubyImg->SetActive(Collection().HasReward(id));
    // A riddle can't be tapped, so the chain doesn't lead the player on to blocks that he hasn't
    // seen.
    object->Get<Button>()->SetEnabled(!isRiddle);
}

void UIBlockInfo::LeadToBoard() {
    auto grid = InGameGrid::Instance();
    // Without a grid there is nothing to find: the producer becomes null and its mark is hidden.
    const auto there = grid ? grid->GetGridMap().GetBlocks(blockID) : std::vector<Block*>();
    // What he has just sold would go with the tap.
    auto isFree = [](Block* block) { return !block->decoState.IsAvailable() && block->saveState.IsAvailable(); };
    const auto found = std::ranges::find_if(there, isFree);
    producer = found == there.end() ? nullptr : *found;
    onBoard->SetActive(producer);
}

// So that the player finds it among the others.
static Routine Swell(Ref<Block> block) {
    co_await InGameGrid::Instance()->WaitForView(block, block);
    // The block can vanish during the wait, so the reference is checked again before its object is
    // used.
    if (block) Tween::Scale(*block->object, 1.2f, 0.25f).Yoyo(6);
}

// One tap does one thing. A waiting reward comes first, then the producer on the board, and only
// then does the popup change to this block. A picture with a reward therefore needs a second tap
// to lead anywhere, and the selected one has nowhere further to lead.
void UIBlockInfo::OnClick() {
    if (const Earned won = Collection().TakeFirstReward(blockID)) {
        rubyImg->SetActive(false);
        won.Fly(rubyImg->WorldCentre());
    } else if (producer) {
        object->GetAbove<UIPopupBlockInfo>()->Close();
        producer->InspectorSetBlock();
        // The grid runs the routine, since this picture goes away with the popup that has just
        // been closed.
        InGameGrid::Instance()->StartRoutine(Swell(producer));
    } else if (!isSelected) {
        object->GetAbove<UIPopupBlockInfo>()->SetBlockID(blockID);
    }
}
