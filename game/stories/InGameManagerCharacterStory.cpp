#include "game/stories/InGameManagerCharacterStory.h"

#include "engine/scene/Layout.h"
#include "game/core/ModuleLists.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardBlockBox.h"
#include "game/platform/SoundManager.h"
#include "game/stories/CharacterStoryManager.h"
#include "game/stories/StoryBoard.h"
#include "game/tutorial/LessonBoard.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

REGISTER(InGameManagerCharacterStory, letter, hour)

void InGameManagerCharacterStory::RegisterModules() {
    InGameManagerBase::RegisterModules();
    RegisterList(ModuleLists::storyBoard);
}

bool InGameManagerCharacterStory::PlayBGM() {
    SoundManager::PlayBgm(BgmId::BGM_puzzle2);
    return true;
}

void InGameManagerCharacterStory::Started() {
    InGameManagerBase::Started();
    auto& stories = CharacterStoryManager::Instance();
    quest = stories.GetReceivedQuest();
    try {
        if (!quest) throw std::runtime_error("nobody is telling one");
        LayOut();
        letter->Show(*quest);
        Styles::Apply(*hour, "StorySky/" + quest->chapterID);
    } catch (const std::exception& error) {
        // The progress may be another device's by now, or the story another version's.
        LogError("There's no story to play: {}", error.what());
        quest = nullptr;
        stories.GiveUpQuest();
        letter->object->SetActive(false);
        UIManager::Instance()->ShowMessage(TextHelper::GetText("story_lost"), {this, [this] { LeaveForList(); }});
    }
}

// The board of a story that has just begun, or whose own can't be read any more.
void InGameManagerCharacterStory::LayOut() {
    auto& grid = *InGameGrid::Instance();
    const std::string key = SavedBoard::Key(gameName, grid.gridName);
    if (const auto saved = SaveDataManager::Instance().GetString(key);
        saved && CharacterStoryManager::Instance().IsReceivedQuestPlayed()) {
        try {
            SavedBoard::Read(*saved);
            return;
        } catch (const std::exception& error) {
            SaveDataManager::Instance().KeepAside(key, error.what());
        }
    }
    grid.SetGrid(StoryBoard::Read(quest->id).Write());
    // What was bought for another one that couldn't go on waits in the town.
    if (!CharacterStoryManager::Instance().IsReceivedQuestPlayed())
        RewardBlockBox::GetInstance(gameName).MoveTo(RewardBlockBox::GetInstance("Main"));
}

// What makes things on a story's board: whoever owns it says what.
static Routine Explain(TutorialPlayer& stage, std::string blockID) {
    const auto blocks = LessonBoard::Grid().BlocksInView();
    const auto block = std::ranges::find(blocks, blockID, &Block::ID);
    if (block == blocks.end()) co_return;
    LessonBoard::Grid().SetSelectBlock(*block);
    LessonBoard::OpenBlock(stage, **block);
    co_await UIDialog::Play("DialogExcel.Tutorial_CharacterStory_Block, " + blockID);
}

void InGameManagerCharacterStory::OnBoardReady() {
    if (!quest) return;
    if (!CharacterStoryManager::Instance().IsReceivedQuestPlayed())
        Scheduler().Enqueue([this] { return Receive(); }, "how the story begins");
    for (auto& id : quest->tutorialBlockIDsJson) {
        // Each of these blocks is explained once, whichever story it is in.
        auto explain = [id](TutorialPlayer& stage) { return Explain(stage, id); };
        Scheduler().Enqueue(
            [=] {
                return TutorialPlayer::Play({"TutorialDataCharacterStoryBlock_" + id, explain});
            },
            "what " + id + " does");
    }
}

// Until he has heard it, whatever happens to the game, it begins again.
Routine InGameManagerCharacterStory::Receive() {
    co_await UIDialog::Play(quest->receiveDialogID);
    // Meanwhile the progress may have become another device's, which tells another one.
    if (CharacterStoryManager::Instance().GetReceivedQuest() != quest) co_return;
    CharacterStoryManager::Instance().MarkReceivedQuestPlayed();
    SaveDataManager::Instance().SaveAll();
}

void InGameManagerCharacterStory::LeaveForList() {
    *isListAsked = true;
    GoOutGame();
}
