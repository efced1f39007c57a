/*
 * Drops items such as wildcards, scissors and time removers on other blocks, and checks what is
 * spent, what is made and that the blocks end up in their places. A use has a fixed order: the
 * drag ends on a target, a popup may ask, the answer is clicked, and then frames must run before
 * the result is there. ItemTest has the helpers for these steps, and EveryItemTest tries them on
 * one block of each kind. Other tests disturb the sequence, for example by filling the board or
 * removing the target while the question is open.
 */
#include "engine/scene/Layout.h"
#include "engine/ui/Groups.h"
#include "game/blocks/components/ItemBlockComponent.h"
#include "game/economy/EnergyManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/blocks/BlockTest.h"

namespace {

// A bare board, with popups in which the player answers.
class ItemTest : public BlockTest {
protected:
    ItemTest() { Layouts::Create("UIManager"); }

    static int Count(const Block& block) {
        // Blocks that cannot be stacked have no such component and count as one, so callers may
        // pass them too.
        auto items = block.object->Get<ItemBlockComponent>();
        return items ? items->NestedCount() : 1;
    }
    Block& PutItem(const std::string& itemID, GridPoint cell, int count) {
        Block& item = Put(itemID, cell);
        item.object->Get<ItemBlockComponent>()->SetNestedCount(count);
        return item;
    }
    // Whether there was a question.
    static bool Answer(bool ok) {
        // The result tells whether a popup was there, not which button was pressed. Without a
        // popup nothing is clicked.
        auto popup = UIManager::Instance()->GetTopPopup();
        if (popup) popup->object->Find(ok ? "Panel/Body/Buttons/OK" : "Panel/Body/Buttons/No")->Get<Button>()->click();
        return popup;
    }
    void Use(Block& item, Vec2 on) {
        Drag(item, on);
        EXPECT_TRUE(Answer(true));
        Frames(1.5);
    }

    BlockInfoManager& table = BlockInfoManager::Instance();
};

// Drops every kind of item on every kind of block. Blocks are of one kind if they have the same components and the same
// place in their chains.
class EveryItemTest : public ItemTest {
protected:
    EveryItemTest() {
        std::map<std::vector<std::string_view>, std::string> kinds;
        for (auto& block : table.GetBlockInfos()) {
            // Those that work by themselves would fill the board.
            auto producer = block.FindComponentInfo<CreateBlockInfo>();
            if (producer && producer->createType == CreateType::Auto) continue;
            auto node = table.GetMergeChain().GetNode(block.blockID);
            // Both places are filled even when there is no neighbour, so the key begins with the
            // position in the chain and the component names follow.
            std::vector<std::string_view> kind{node->prev ? "has a previous one" : "", node->next ? "has a next" : ""};
            for (auto& info : block.componentInfos) kind.push_back(info->component);
            // emplace fails for a kind seen before, so the first block in the table stands for its
            // kind.
            if (!kinds.emplace(kind, block.blockID).second) continue;
            blocks.push_back(block.blockID);
            if (block.FindComponentInfo<ItemBlockInfo>()) items.push_back(block.blockID);
        }
    }

    // What stands there, stacked items one by one.
    std::vector<std::string> Things() const {
        std::vector<std::string> things;
        for (auto& [cell, block] : board->map.Blocks()) {
            // A time remover counts seconds, so its count is divided by what one holds at first:
            // 120 seconds at 60 each would be listed as two. Stacking two of them therefore leaves
            // the list as it was.
            auto time = block->GetBlockInfo().GetComponentInfo<WaitTimeRemoverBlockInfo>();
            things.insert(things.end(), size_t(Count(*block) / (time ? time->defaultSeconds : 1)), block->ID());
        }
        return things;
    }
    // What an item makes of the block for which it is used.
    std::vector<std::string> Result(const BlockInfo& item, const std::string& target) const {
        if (item.GetComponentInfo<LevelUpBlockInfo>()) return {table.GetMergeChain().GetNextBlockID(target)};
        // This is count and value, so the list has two equal entries, one for each half.
        if (item.GetComponentInfo<LevelDownBlockInfo>()) return {2, table.GetMergeChain().GetPrevBlockID(target)};
        if (item.GetComponentInfo<RepairToolBlockInfo>())
            return {table.GetBlockInfo(target)->GetComponentInfo<RepairableBlockInfo>()->changeBlockID};
        return {target};
    }
    void ExpectOrder() const {
        // Checked after refused drops too, since whatever lifting, fading and shrinking a drag
        // brought has to be undone.
        for (auto& [cell, block] : board->map.Blocks()) {
            EXPECT_EQ(block->object->WorldPosition(), board->GridPointToWorldPosition(cell)) << block->ID();
            EXPECT_NEAR(block->object->scale.x, 1, 0.001) << block->ID();
            EXPECT_EQ(block->GetSprite().height, 0) << block->ID() << " is still lifted";
            EXPECT_EQ(block->GetSprite().object->GetOrAdd<CanvasGroup>().alpha, 1) << block->ID() << " is still pale";
        }
    }
    void DropOn(const std::string& itemID, const std::string& targetID, DecoType cover, bool agree) {
        SCOPED_TRACE(fmt::format("{} on {} under {}, {}", itemID, targetID, NameOf(cover), agree));
        BlockFactory::CreateBlock(targetID, {1, 0}, BlockAddCause::None, {cover});
        Block& item = Put(itemID, {0, 0});
        // Taken before the drag, because a drop that is refused, or that asks nothing, must leave
        // exactly these things.
        auto expected = Things();
        Drag(item, {1, 0});
        const bool asked = Answer(agree);
        if (asked) Frames(1.5);
        // Only a use that was agreed to changes the list: the item is gone, and the target is
        // replaced by what the item makes of it.
        if (asked && agree) {
            expected = Result(*table.GetBlockInfo(itemID), targetID);
            uses.insert(itemID);
        }
        EXPECT_THAT(Things(), testing::UnorderedElementsAreArray(expected));
        ExpectOrder();
        Clear();
    }

    std::vector<std::string> blocks, items;
    std::set<std::string> uses;
};

TEST_F(EveryItemTest, NothingIsLostWhateverIsDroppedOnWhatever) {
    for (auto& item : items)
        for (auto& target : blocks) {
            DropOn(item, target, DecoType::None, false);
            for (auto cover : {DecoType::None, DecoType::Hindrance, DecoType::Seal}) DropOn(item, target, cover, true);
            if (HasFailure()) return;
        }
    // The set is sorted, so the names stand in alphabetical order. An item missing here would mean
    // that no target ever led to an agreed use of it.
    EXPECT_THAT(uses, testing::ElementsAre("REPAIR_CARD_01", "SCISSORS_01", "TIME_REMOVER_01", "WILDCARD_01"));
}

TEST_F(ItemTest, OneOfAStackIsUsedAtATime) {
    Block& jokers = PutItem("WILDCARD_01", {0, 0}, 3);
    Put("FLOWER_03", {4, 4});
    Use(jokers, {4, -4});
    EXPECT_EQ(At({4, 4}), "FLOWER_04");
    EXPECT_EQ(At({0, 0}), "WILDCARD_01");
    EXPECT_EQ(Count(jokers), 2);
}

TEST_F(ItemTest, AFullStackSurvivesASave) {
    for (auto& info : table.GetBlockInfos()) {
        auto items = info.FindComponentInfo<ItemBlockInfo>();
        if (!items) continue;
        const auto saved = PutItem(info.blockID, {0, 0}, items->maxNestedCount).OnSave();
        EXPECT_EQ(Count(*BlockFactory::InstantiateBlock(*saved)), items->maxNestedCount) << info.blockID;
        Clear();
    }
}

TEST_F(ItemTest, WhatIsNoGoodForAnItemGoesPaleWhileItIsCarried) {
    Block& joker = Put("WILDCARD_01", {0, 0});
    auto alpha = [](Block& block) { return block.GetSprite().object->GetOrAdd<CanvasGroup>().alpha; };
    Block &tulip = Put("FLOWER_03", {1, 0}), &basket = Put("BASKET_03", {2, 0}), &other = Put("WILDCARD_01", {3, 0});
    joker.OnDragStart();
    Frames(0.5);
    EXPECT_NEAR(alpha(basket), 0.4, 0.001);
    EXPECT_EQ(alpha(tulip), 1);
    EXPECT_EQ(alpha(other), 1) << "they stack";
    joker.OnDragEnd();
    Frames(0.5);
    EXPECT_EQ(alpha(basket), 1);
}

TEST_F(ItemTest, ScissorsNeedRoomUntilTheyAreDone) {
    std::vector<Block*> stones;
    for (int i = 0; i < 70; ++i)
        stones.push_back(BlockFactory::CreateBlock("TOY_01", {i % 7, i / 7}, BlockAddCause::None));
    auto free = [&](GridPoint cell) { board->map.TryGetBlock(cell)->object->DestroyNow(); };
    // The two cells are filled again at once by the scissors and the flower. As the scissors are a
    // stack of two, using one does not empty their cell, so the second half has nowhere to go.
    for (GridPoint cell : {GridPoint{0, 0}, {3, 3}}) free(cell);
    Block& scissors = PutItem("SCISSORS_01", {0, 0}, 2);
    Put("FLOWER_03", {3, 3});
    Use(scissors, {3, -3});
    EXPECT_EQ(At({3, 3}), "FLOWER_03") << "the board is full";

    free({6, 8});
    Drag(scissors, {3, -3});
    Answer(true);
    while (scissors.object->scale.x > 0) Frames(1 / 60.);
    // The cell was free when the player agreed, and is taken when the scissors have shrunk to
    // nothing but the cut is not yet made. So room has to be checked at the end as well, and the
    // stack must come back whole.
    Put("TOY_02", {6, 8});
    Frames(1);
    EXPECT_EQ(At({3, 3}), "FLOWER_03") << "somebody was faster";
    EXPECT_EQ(Count(scissors), 2);
    EXPECT_EQ(scissors.object->scale.x, 1);
    EXPECT_EQ(scissors.object->WorldPosition(), Vec2());

    free({6, 8});
    Use(scissors, {3, -3});
    EXPECT_EQ(At({3, 3}) + At({6, 8}), "FLOWER_02FLOWER_02");
    EXPECT_EQ(Count(scissors), 1);
}

TEST_F(ItemTest, AnItemComesHomeIfItsTargetHasGone) {
    Block& joker = Put("WILDCARD_01", {0, 0});
    Block& flower = Put("FLOWER_03", {1, 0});
    Drag(joker, {1, 0});
    // The question is still open here. Nothing may use flower after this line.
    flower.object->DestroyNow();
    Answer(true);
    Frames(1);
    EXPECT_EQ(joker.object->WorldPosition(), Vec2());
    EXPECT_EQ(Count(joker), 1);
}

TEST_F(ItemTest, TimeThatNobodyNeededIsKept) {
    struct Case {
        int held;
        double wait;
        int left; // none: it is used up
    };
    // In the first case 100.7 of 3600 seconds are needed, which leaves 3499.3, and 3500 are kept.
    // In the second the owl still waits for 300 - 60 = 240 seconds. In the third both end
    // together.
    for (auto& its : std::vector<Case>{{3600, 100.7, 3500}, {60, 300, 0}, {600, 600, 0}}) {
        Ref<Block> glass = &PutItem("TIME_REMOVER_02", {0, 0}, its.held);
        Block& owl = Put("OWL_01", {1, 0});
        auto lock = owl.object->Get<IWaitTimer>();
        // The owl starts with its full time, so all but the wanted wait is taken off first.
        lock->RemoveWaitSeconds(*lock->GetWaitSeconds() - its.wait);
        Use(*glass, {1, 0});
        EXPECT_EQ(glass ? Count(*glass) : 0, its.left);
        EXPECT_NEAR(lock->GetWaitSeconds().value_or(0), std::max(0., its.wait - its.held), 0.001);
        EXPECT_EQ(owl.createBlockState.IsAvailable(), its.held >= its.wait);
        Clear();
    }
}

TEST_F(ItemTest, ADrinkIsDrunkOnceAndLastsAsLongAsAllOfIt) {
    auto& energy = *EnergyManager::Instance();
    Block& covered = Put("INFINITE_ENERGY_01", {3, 3}, {DecoType::Hindrance});
    covered.OnDoubleTap();
    covered.OnSelect();
    EXPECT_THAT(inspector->buttons, testing::IsEmpty());

    Block& drinks = PutItem("INFINITE_ENERGY_01", {0, 0}, 2);
    drinks.OnSelect();
    inspector->Press("Use Button");
    // The stack has left the board but no frame has run, so the same block can still be tapped.
    // The 600 seconds must not be given a second time.
    drinks.OnDoubleTap();
    EXPECT_EQ(At({0, 0}), "");
    EXPECT_EQ(energy.GetInfinityLeftTime(), 600);
    EXPECT_EQ(At({3, 3}), "INFINITE_ENERGY_01");
}

} // namespace
