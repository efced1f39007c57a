/*
 * Fills the view of one stamp from its info and from what CharacterStoryManager knows of it.
 */
#include "game/stories/UIStoryStamp.h"

#include "engine/scene/Layout.h"
#include "game/stories/CharacterStoryManager.h"

REGISTER(UIStoryStamp, paper, pictures, has, lacks, done, count, newMark, countText)

void UIStoryStamp::Show(const CharacterStoryStampInfo& stamp) {
    auto& stories = CharacterStoryManager::Instance();
    // The search doesn't stop at a match, so among several quests that ask for the stamp the last
    // one decides the paper.
    for (auto& quest : stories.GetQuestInfos())
        if (std::ranges::count(quest.conditionStampIDsJson, stamp.id))
            Styles::Apply(*paper, "Paper/" + quest.chapterID);
    for (auto& picture : pictures) picture->SetPicture("stamp_" + stamp.id);
    const int owned = stamp.GetOwnedCount();
    has->SetActive(owned > 0);
    // With 3 of 4 pieces the strip is 0.75 of the full width.
    has->size.x = object->size.x * float(owned) / float(stamp.maxCount);
    lacks->SetActive(!stamp.IsComplete());
    done->SetActive(stamp.IsComplete());
    count->SetActive(!stamp.IsComplete());
    countText->text = fmt::format("{}/{}", owned, stamp.maxCount);
    newMark->SetActive(stories.IsNewStamp(stamp.id));
}
