/*
 * Checks that the story tables and the album's art fit together: a paper style for each chapter, a
 * layout and a picture for each quest, and a picture for each stamp.
 */
#include "engine/draw/Picture.h"
#include "engine/scene/Layout.h"
#include "game/stories/CharacterStoryManager.h"
#include "tests/game/economy/EconomyTest.h"

namespace {

class AlbumTest : public EconomyTest {};

TEST_F(AlbumTest, EachStoryFillsItsPage) {
    auto& stories = CharacterStoryManager::Instance();
    for (auto& chapter : stories.GetChapters()) {
        EXPECT_TRUE(Styles::Find("Paper/" + chapter.id)) << chapter.id;
        EXPECT_EQ(chapter.GetQuests().size(), 4) << chapter.id;
        // Summed over the whole chapter, so its quests may share the 4 unevenly.
        size_t stamps = 0;
        for (auto quest : chapter.GetQuests()) {
            stamps += quest->conditionStampIDsJson.size();
            EXPECT_TRUE(Layouts::Exists("album/" + quest->id)) << quest->id;
            EXPECT_TRUE(Pictures::Has("album/" + quest->id)) << quest->id;
        }
        EXPECT_EQ(stamps, 4) << chapter.id;
    }
    for (auto& stamp : stories.GetStampInfos()) EXPECT_TRUE(Pictures::Has("stamp_" + stamp.id)) << stamp.id;
}

} // namespace
