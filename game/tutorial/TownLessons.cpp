#include "game/core/AppEventName.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIPopupQuestInfo.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIManager.h"

// What the town teaches with the first quests: the way to the board and back.

namespace {

UIPopupQuestInfo* Wishes() { return UIManager::Instance()->FindPopup<UIPopupQuestInfo>(); }

// Everything is there that was asked for.
Routine GuideToFinish(TutorialPlayer& stage) {
    auto show = [&] {
        auto wishes = Wishes();
        stage.LetWisherSpeak();
        return wishes && stage.ShowButton(wishes->object->Find("Panel/Body/Quest/Finish/Button"), "lesson_finish");
    };
    co_await stage.GuideWhile(show);
}

// By way of the wishes, or of the town's own button once they are closed.
Routine GuideToBoard(TutorialPlayer& stage) {
    auto show = [&] {
        auto wishes = Wishes();
        if (!wishes)
            return stage.ShowButton(UIManager::Instance()->object->FindActive("GoInGameButton"), "lesson_board");
        if (auto done = wishes->object->FindActive("Done"); stage.ShowButton(done, "lesson_give")) {
            stage.Open(*done->GetAbove<UIMissionItem>()->object, 0); // it says what for
            return true;
        }
        SceneObject* merge = wishes->object->FindActive("Merge");
        if (!merge) return false;
        stage.Open(*wishes->object);
        stage.Say(""); // they are to be read
        stage.ShowTap(*merge);
        return true;
    };
    co_await stage.GuideWhile(show);
}

} // namespace

LESSON(TutorialDataGoInGame, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_GO_INGAME);
    stage.Dim(); // or there would be two of her
    co_await stage.Talk("GoInGame_01");
    co_await GuideToBoard(stage);
}

LESSON(TutorialDataGoOutGame, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_GO_OUTGAME);
    co_await GuideToFinish(stage);
}

LESSON(TutorialDataGetReward, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_GET_REWARD);
    co_await GuideToBoard(stage);
}

LESSON(TutorialDataMerge2End, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_2_END);
    co_await GuideToFinish(stage);
}

LESSON(TutorialDataGoInGame3, .canSkip = false) { co_await GuideToBoard(stage); }

LESSON(TutorialDataMerge3End, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_3_END);
    co_await GuideToFinish(stage);
}

LESSON(TutorialDataGoInGame4, .canSkip = false) { co_await GuideToBoard(stage); }

LESSON(TutorialDataMerge4End, .canSkip = false) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_4_END);
    co_await GuideToFinish(stage); // then the shop opens, which has a lesson of its own
}

// With the wishes of the first quests comes what to do about them. No lesson waits for the visit's steps, since those
// wait for lessons.
static void TeachWishes() {
    struct Lessons {
        const Lesson *ready, *open;
    };
    static const std::map<std::string, Lessons> lessons{
        {"Q_001_01", {&TutorialDataGoOutGame, &TutorialDataGoInGame}},
        {"Q_001_02", {&TutorialDataMerge2End, &TutorialDataGetReward}},
        {"Q_001_03", {&TutorialDataMerge3End, &TutorialDataGoInGame3}},
        {"Q_001_04", {&TutorialDataMerge4End, &TutorialDataGoInGame4}},
    };
    auto quest = QuestManager::Instance().GetCurrentQuest();
    if (!quest || !Wishes() || !lessons.contains(quest->questID)) return;
    auto& [ready, open] = lessons.at(quest->questID);
    if (auto lesson = QuestManager::Instance().IsQuestClearReady(*quest) ? ready : open)
        TutorialPlayer::Launch(*lesson);
}

static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager& scene) {
        if (dynamic_cast<OutGameManager*>(&scene)) UIManager::Instance()->addPopupEvent.Add(&scene, TeachWishes);
    });
    return true;
}();
