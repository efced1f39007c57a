/*
 * Checks the shipped data instead of the code: tables, texts, pictures and the first board have to
 * agree with each other. The fixture adds the texts to the tables already loaded by BlockTest, and
 * its small helpers report each missing name without stopping, so one run shows all gaps. Further
 * tests follow the merge chains, reckon how much energy producers give back, and build the first
 * board from its saved form.
 */
#include "engine/draw/Picture.h"
#include "game/core/LocalizationManager.h"
#include "tests/game/blocks/BlockTest.h"

using testing::IsEmpty;

namespace {

// What the shipped tables, texts, pictures and the first board promise each other.
class BlockContentTest : public BlockTest {
protected:
    BlockContentTest() { texts.LoadTextTables({"Common", "Block", "Board"}); }

    void IsBlock(const std::string& id) { EXPECT_TRUE(table.GetBlockInfo(id)) << "no block " << id; }
    void HasText(const std::string& key) { EXPECT_TRUE(texts.TryGetText(key).first) << "no text " << key; }
    void HasPicture(const std::string& name) { EXPECT_TRUE(Pictures::Has(name)) << "no picture " << name; }

    BlockInfoManager& table = BlockInfoManager::Instance();
    LocalizationManager& texts = LocalizationManager::Instance();
};

TEST_F(BlockContentTest, EveryBlockIsWhole) {
    const Json pictures = Content::ReadJson(Content::Path("pictures.json"));
    std::map<std::string, std::string> shown; // which block shows a picture
    for (auto& block : table.GetBlockInfos()) {
        SCOPED_TRACE(block.blockID);
        for (auto part : {"name", "info", "concept"}) HasText(fmt::format("block_{}_{}", part, block.blockID));

        // An entry may be just the name of another picture. The names are followed until something
        // is reached that isn't a further name in the file, so two blocks that share a drawing
        // under different names are still found.
        Json picture = block.GetResourceID();
        while (picture.is_string() && pictures.contains(picture)) picture = pictures[picture.get<std::string>()];
        HasPicture(block.GetResourceID());
        // An entry that exists is left as it is, so on a clash this names the block that had the
        // picture first.
        auto [other, isNew] = shown.emplace(picture.dump(), block.blockID);
        EXPECT_TRUE(isNew) << "it looks like " << other->second;
    }
}

TEST_F(BlockContentTest, ChainsHaveNoGapsAndMergesFollowThem) {
    auto& chain = table.GetMergeChain();
    for (auto& block : table.GetBlockInfos()) {
        SCOPED_TRACE(block.blockID);
        auto next = chain.GetNode(block.blockID)->next;
        // The last of a chain has nothing to compare and passes. Otherwise the levels rise by
        // exactly 1: after level 3 comes 4, and 5 would be a gap.
        EXPECT_EQ(next ? next->level : block.level + 1, block.level + 1);
        auto merge = block.GetComponentInfo<MergeBlockInfo>();
        // A block that can merge needs a successor, and its own record must name the same one as
        // the chain. A block with a successor but without a merge record is allowed.
        EXPECT_TRUE(!merge || (next && merge->nextBlockID == next->blockID));
    }
}

TEST_F(BlockContentTest, EveryRecordMakesSense) {
    for (auto& block : table.GetBlockInfos()) {
        SCOPED_TRACE(block.blockID);
        // Records name their component by text, so a misspelled one would otherwise be noticed
        // only when such a block is made.
        for (auto& info : block.componentInfos) EXPECT_TRUE(ComponentType::Named(info->component)) << info->component;
        if (auto producer = block.FindComponentInfo<CreateBlockInfo>()) {
            EXPECT_NE(producer->createType, CreateType::None);
            EXPECT_GT(producer->createCount, 0);
            // EnergyWorth divides by this size, so an empty bag would spoil the reckoning there
            // too.
            EXPECT_GT(producer->BagSize(), 0);
            for (auto& [id, count] : producer->jsonCreateBlockInfos) {
                IsBlock(id);
                EXPECT_GT(count, 0) << id;
            }
            EXPECT_FALSE(block.GetComponentInfo<SelectBoxBlockInfo>());
            // Of the others more and more would lie about, since parts of them keep coming.
            EXPECT_TRUE(block.FindComponentInfo<SaleBlockInfo>() ||
                        !block.GetComponentInfo<CreateBlockInfo_Recharge>());
        }
        if (auto its = block.GetComponentInfo<CreateBlockInfo_Change>()) IsBlock(its->changeBlockID);
        if (auto its = block.GetComponentInfo<CreateBlockInfo_CountRecharge>()) IsBlock(its->changeBlockID);
        if (auto its = block.GetComponentInfo<RepairableBlockInfo>()) IsBlock(its->changeBlockID);
        if (auto its = block.GetComponentInfo<ChangeByEnergyBlockInfo>()) IsBlock(its->changedBlockID);
        if (auto its = block.GetComponentInfo<CreateGiftInfo>()) IsBlock(its->createBlockID);
        if (auto its = block.GetComponentInfo<SelectBoxBlockInfo>()) {
            // With fewer choices than selectCount the player could never complete the selection.
            EXPECT_GE(int(its->rewardBlockIDsJson.size()), its->selectCount);
            for (auto& id : its->rewardBlockIDsJson) IsBlock(id);
        }
        if (auto its = block.GetComponentInfo<GoodsBlockInfo>()) {
            EXPECT_NE(its->goodsType, UserGoodsKind::None);
            EXPECT_GT(its->count, 0);
            EXPECT_GE(block.level, 1);
        }
        if (auto its = block.GetComponentInfo<WaitTimeRemoverBlockInfo>()) {
            EXPECT_GE(its->maxNestedCount, its->defaultSeconds);
        }
        if (auto its = block.GetComponentInfo<ConditionLockBlockInfo>()) {
            IsBlock(its->firstConditionBlockID);
            // The second condition may be left empty, the first may not.
            if (!its->secondConditionBlockID.empty()) IsBlock(its->secondConditionBlockID);
            HasText(its->lockInspectorTextKey);
        }
        if (auto its = block.GetComponentInfo<BoxBlockInfo>()) {
            HasText(its->closeInspectorTextKey);
            // Pictures of special states are found by the block's id and an ending, with no entry
            // in the table that would show one is missing. The same holds for the endings below.
            HasPicture(block.blockID + "_open");
        }
        if (block.GetComponentInfo<TimeLockBlockInfo>()) HasPicture(block.blockID + "_asleep");
        if (block.GetComponentInfo<GamblePointBoxBlockInfo>())
            for (auto state : {"_empty", "_full"}) HasPicture(block.blockID + state);
    }
    // The numbers start at 1: DECO_SEAL_1 to DECO_SEAL_6, and four of each other kind.
    for (auto [kind, count] : {std::pair("SEAL", 6), {"HINDRANCE", 4}, {"CH_SEAL", 4}, {"CH_HINDRANCE", 4}})
        for (int i = 1; i <= count; ++i) HasPicture(fmt::format("DECO_{}_{}", kind, i));
    HasPicture("DECO_GIFT");
}

// The energy that a block brings to somebody who makes the most of it: as it is, or merged on and on.
class EnergyWorth {
public:
    // Works its way through presents, choices and merges by calling itself, and keeps each result,
    // so a block is reckoned only once however many others lead to it.
    double Of(const std::string& id) {
        if (auto known = worth.find(id); known != worth.end()) return known->second;
        // Entered before going deeper: a block met again within its own reckoning counts as 0, and
        // the calls come to an end.
        worth[id] = 0; // some presents bring parts of what they come from
        const auto info = BlockInfoManager::Instance().GetBlockInfo(id);
        if (!info) return 0; // another test names it
        auto& block = *info;
        double here = 0;
        if (auto goods = block.GetComponentInfo<GoodsBlockInfo>(); goods && goods->goodsType == UserGoodsKind::Energy)
            here = goods->count;
        // Each unit of infiniteTime is counted as one energy.
        if (auto drink = block.GetComponentInfo<InfiniteEnergyBlockInfo>()) here = drink->infiniteTime;
        // Raises another block by one level, so it is worth what the best such step gains.
        if (block.GetComponentInfo<LevelUpBlockInfo>()) here = Of("BATTERY_05") - Of("BATTERY_04");
        if (auto presents = block.GetComponentInfo<CreateBlockInfo_Delete>())
            here = presents->createCount * OfProductsOf(*presents);
        // The player picks, so the best choice counts, not the average.
        if (auto gift = block.GetComponentInfo<SelectBoxBlockInfo>())
            for (auto& choice : gift->rewardBlockIDsJson) here = std::max(here, Of(choice));
        // Two blocks go into one merge, so each is worth half of the result: if the next is worth
        // 10, this one is worth at least 5. Merging is a choice too, hence the larger value.
        if (auto merge = block.GetComponentInfo<MergeBlockInfo>()) here = std::max(here, Of(merge->nextBlockID) / 2);
        return worth[id] = here;
    }
    // The average worth of one product. With a bag of 4 that holds three products worth 0 and one
    // worth 4, it is 4 / 4 = 1.
    double OfProductsOf(const CreateBlockInfo& producer) {
        double sum = 0;
        for (auto& [id, count] : producer.jsonCreateBlockInfos) sum += count * Of(id);
        return sum / producer.BagSize();
    }

private:
    std::map<std::string, double> worth;
};

TEST_F(BlockContentTest, EnergyRunsOut) {
    EnergyWorth worth;
    for (auto& block : table.GetBlockInfos())
        if (auto its = block.FindComponentInfo<CreateBlockInfo>(); its && its->createType > CreateType::Tab_0) {
            // The types above Tab_0 are taken as numbered by their cost, so the distance is the
            // energy for one tap. Tab_0 itself is left out above, which also keeps the divisor at
            // 1 or more.
            const int cost = int(its->createType) - int(CreateType::Tab_0);
            // At a cost of 2, products worth 0.5 on average give back 0.25 and pass; with 0.8 it
            // would be 0.4, too much. Staying well below 1 means that tapping can't feed itself.
            EXPECT_LE(worth.OfProductsOf(*its) / cost, 0.3) << block.blockID << " gives back too much";
        }
}

TEST_F(BlockContentTest, TheFirstBoardHasWhatTheLessonsRelyOn) {
    const std::string text = Content::ReadText(Content::Path("boards", "StartGrid_MainInGame.txt"));
    // The file is a list of saved blocks in JSON, then a bar and a number. Only the part before
    // the bar can be parsed.
    const size_t cut = text.find('|');
    ASSERT_EQ(text.substr(cut), "|1");
    const auto saved = FromText<std::vector<BlockOnGridSaveData>>(text.substr(0, cut));
    // Goes the same way as a saved game, so ids, covers and cells that don't fit show up here.
    for (auto& block : saved) EXPECT_TRUE(BlockFactory::CreateBlock(block)) << ToText(block);
    Frames(0.1);

    struct Cell {
        GridPoint cell;
        const char* id;
        bool covered;
    };
    for (auto& [cell, id, covered] : {Cell{{3, 4}, "OXYGEN_01", false},
                                      {{4, 4}, "OXYGEN_01", false},
                                      {{2, 3}, "SEED_A_01", true},
                                      {{3, 2}, "SEED_A_02", true},
                                      {{4, 3}, "SEED_A_03", true},
                                      {{4, 2}, "TOOL_BOX_01", true},
                                      {{2, 6}, "TOOL_BOX_02", true},
                                      {{5, 2}, "TOOL_BOX_03", true},
                                      {{1, 6}, "TOOL_BOX_04", true}}) {
        SCOPED_TRACE(id);
        ASSERT_EQ(At(cell), id);
        Block& block = *board->map.TryGetBlock(cell);
        // Covered blocks in this list are already half uncovered: the cover is still there, but an
        // equal block can be merged into them.
        EXPECT_EQ(block.decoState.IsAvailable(), covered);
        EXPECT_TRUE(block.mergeState.IsAvailable());
    }
    // Five on the board are enough; the 1 added stands for the one still to come.
    EXPECT_GE(board->map.GetCountedBlocks("OXYGEN_01").size() + 1, 6u) << "the first quest takes six";
    for (auto id : {"GARDEN_BOX_01", "GARDEN_BOX_02"}) EXPECT_EQ(board->map.GetBlocks(id).size(), 1u) << id;
    // None of these may lie on the board at the start, or a lesson would find its result already
    // there.
    for (auto id : {"CLEANING_TOOL_01", "CLEANING_TOOL_02", "CLEANING_TOOL_03", "TOOL_03", "OXYGEN_03", "GARDEN_BOX_03",
                    "SEED_A_04", "TOOL_BOX_05"})
        EXPECT_THAT(board->map.GetBlocks(id), IsEmpty()) << id << " comes too early";
    ASSERT_EQ(At({5, 3}), "OXYGEN_02");
    // Unlike the covered blocks above, this one can't be merged with yet.
    EXPECT_FALSE(board->map.TryGetBlock({5, 3})->mergeState.IsAvailable());
}

} // namespace
