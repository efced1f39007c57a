/*
 * Holds the story tables against the texts, figures, boards, shop and town quests they refer to,
 * so that no story asks for what a player cannot get. The long test walks from chapter to quest to
 * mission to target. For each quest ChainsOnBoard collects what the board's makers bring, and both
 * the shop's wares and the missions' targets must belong to it. HasText and IsTalk check the words
 * and figures met on the way.
 */
#include "game/core/JsonTableAsset.h"
#include "game/core/LocalizationManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/StoryBoard.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIDialog.h"
#include "tests/game/blocks/BlockTest.h"

namespace {

// What the stories' tables, boards and dialogues promise each other.
class StoryContentTest : public BlockTest {
protected:
    StoryContentTest() { texts.LoadTextTables({"Common", "Dialog", "Stories"}); }

    void HasText(const std::string& key) { EXPECT_TRUE(texts.TryGetText(key).first) << "no text " << key; }
    void IsTalk(const std::string& dialogue) {
        const auto lines = UIDialog::Read(dialogue);
        EXPECT_FALSE(lines.empty()) << dialogue;
        for (auto& line : lines) {
            HasText(line.nameKey);
            HasText(line.mainTextKey);
            // The next line needs the figure to exist. This ends only the helper, so the walk goes
            // on with the next dialogue.
            ASSERT_TRUE(Figure::Exists(line.spineName)) << dialogue << ": " << line.spineName;
            EXPECT_TRUE(Figure::Find(line.spineName).clips.contains(line.spineAnimation)) << dialogue;
        }
    }
    // Gathers group IDs, not block IDs: a maker of one block counts for the whole group. Only
    // makers standing on the board at its start are asked; what a made block could make in turn is
    // not followed.
    std::set<std::string> ChainsOnBoard(const std::string& questID) {
        std::set<std::string> chains;
        for (auto& block : StoryBoard::Read(questID).blocks) {
            auto info = table.GetBlockInfo(block.BlockID);
            EXPECT_TRUE(info) << "no block " << block.BlockID;
            if (auto maker = info ? info->FindComponentInfo<CreateBlockInfo>() : nullptr)
                for (auto& [id, count] : maker->jsonCreateBlockInfos) chains.insert(table.GetBlockInfo(id)->groupID);
        }
        return chains;
    }

    BlockInfoManager& table = BlockInfoManager::Instance();
    LocalizationManager& texts = LocalizationManager::Instance();
    CharacterStoryManager& stories = CharacterStoryManager::Instance();
};

TEST_F(StoryContentTest, EveryStoryIsWhole) {
    std::map<std::string, int> month; // in which order the town's wishes come
    // Gives each town quest its place in the table, 0 for the first and 1 for the next, to compare
    // which comes sooner.
    for (auto& quest : QuestManager::Instance().GetQuestInfos()) month.emplace(quest.questID, int(month.size()));
    // Quests and missions share one set, so a mission may not bear the ID of a quest either.
    std::set<std::string> ids, stampsAskedFor;
    for (auto& chapter : stories.GetChapters()) {
        HasText(chapter.TitleKey());
        EXPECT_TRUE(Figure::Exists(chapter.FigureName()));
        // Starts empty for each chapter, since its first story follows no other.
        const CharacterStoryQuestInfo* before = nullptr;
        for (auto quest : chapter.GetQuests()) {
            SCOPED_TRACE(quest->id);
            EXPECT_TRUE(ids.insert(quest->id).second);
            for (auto& key : {quest->TitleKey(), quest->AlbumTitleKey(), quest->AlbumTextKey()}) HasText(key);
            // Must stop here: the lookups by brackets below would quietly add an unknown ID with
            // place 0 and compare that.
            ASSERT_TRUE(month.contains(quest->conditionClearedMainQuestID));
            if (before) {
                EXPECT_EQ(quest->conditionClearedCharacterStoryQuestID, before->id);
                // Strictly later, so two stories of one chapter cannot wait for the same town
                // quest.
                EXPECT_GT(month[quest->conditionClearedMainQuestID], month[before->conditionClearedMainQuestID]);
            }
            before = quest;
            for (auto& stamp : quest->conditionStampIDsJson) {
                EXPECT_TRUE(stories.GetStampInfo(stamp)) << stamp;
                stampsAskedFor.insert(stamp);
            }
            IsTalk(quest->receiveDialogID);
            IsTalk(quest->clearDialogID);
            for (auto& id : quest->tutorialBlockIDsJson) IsTalk("DialogExcel.Tutorial_CharacterStory_Block, " + id);
            for (auto& id : quest->rewardsJson.blockIDs) EXPECT_TRUE(table.GetBlockInfo(id)) << id;

            const auto made = ChainsOnBoard(quest->id);
            const auto sold = ShopInfoManager::Instance().GetShopCharacterStoryBlockList(quest->id);
            EXPECT_FALSE(sold.empty());
            for (auto ware : sold) {
                ASSERT_TRUE(table.GetBlockInfo(ware->blockID)) << ware->blockID;
                // A ware of a group that this board does not make would be of no use for the
                // story.
                EXPECT_TRUE(made.contains(table.GetBlockInfo(ware->blockID)->groupID)) << ware->blockID;
            }
            EXPECT_GE(quest->GetMissionCount(), 3);
            for (auto& mission : quest->missionInfos) {
                EXPECT_TRUE(ids.insert(mission.id).second);
                HasText(mission.TitleKey());
                IsTalk(mission.clearDialogID);
                for (auto& target : mission.targetInfosJson) {
                    ASSERT_TRUE(table.GetBlockInfo(target.targetBlockID)) << target.targetBlockID;
                    EXPECT_TRUE(made.contains(table.GetBlockInfo(target.targetBlockID)->groupID))
                        << "nothing on its board makes " << target.targetBlockID;
                }
            }
        }
    }
    // The other way round: a stamp that no story asks for would be collected for nothing.
    for (auto& stamp : stories.GetStampInfos()) EXPECT_TRUE(stampsAskedFor.contains(stamp.id)) << stamp.id;
    auto bringsStamp = [](auto& quest) { return !quest.jsonRewards.stampBoxes.empty(); };
    EXPECT_GE(std::ranges::count_if(QuestManager::Instance().GetQuestInfos(), bringsStamp), 13) << "Reed has some, too";
}

TEST_F(StoryContentTest, TheFirstStoryCanBeginAsSoonAsThereIsTheButton) {
    // At least one story must wait for nothing but the quest that brings the button, or the button
    // could lead to no story at all.
    EXPECT_TRUE(std::ranges::any_of(stories.GetQuestInfos(), [](auto& quest) {
        return quest.conditionClearedMainQuestID == CharacterStoryManager::storyButtonQuestID &&
               quest.conditionStampIDsJson.empty() && quest.conditionClearedCharacterStoryQuestID.empty();
    }));
}

} // namespace
