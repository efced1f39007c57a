/*
 * Plays the first lesson on the main board, while the first quest is the current one. When such a
 * scene starts, PlayLesson is queued, waits for the board and launches the tutorial, which then
 * points at a wish to tap or at two blocks to merge. The hints follow from the state of the board
 * in each frame, not from a fixed list of steps, so the player may do things in his own order.
 */
#include "engine/scene/Time.h"
#include "engine/ui/ScrollView.h"
#include "game/board/InGameGrid.h"
#include "game/core/AppEventLog.h"
#include "game/core/InGameManager.h"
#include "game/town/InGameQuestWindow.h"
#include "game/town/QuestManager.h"
#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/TutorialPlayer.h"

// The first wish: merge two, give what came of it away, and go home once all is done.
class TutorialDataMerge1 : public TutorialDataBase {
    COMPONENT(TutorialDataMerge1, TutorialDataBase)

private:
    // Tries the wish first and the merge second in every frame. A hint shown at 10.0 keeps the
    // lesson alive until 10.5, and another at 10.3 moves that to 10.8. Half a second without one
    // ends it.
    Routine Play() override;
    bool ShowWish();
    bool ShowMerge();
};

REGISTER(TutorialDataMerge1)

Routine TutorialDataMerge1::Play() {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_MERGE_1);
    // For a moment after a merge there may be nothing to do.
    for (double idleSince = Time::now; Time::now - idleSince < 0.5; co_await NextFrame())
        if (ShowWish() || ShowMerge())
            idleSince = Time::now;
        else
            Player().HandOff();
}

bool TutorialDataMerge1::ShowWish() {
    auto& wishes = *GameManager::GetManager()->GetObject<InGameQuestWindow>();
    SceneObject* next = wishes.WaitsForTap();
    if (!next) return false;
    // If the neighbour herself waits for the tap, the wishes are done and the words are about
    // going home.
    const bool isDone = next == &wishes.Neighbour();
    Player().Open(*next, isDone ? 0 : 8); // she stands at the edge of the screen
    Player().Say(isDone ? "lesson_home" : "lesson_wish");
    Player().ShowTap(next->WorldCentre());
    return true;
}

bool TutorialDataMerge1::ShowMerge() {
    auto& grid = *InGameGrid::Instance();
    // The pair of OXYGEN_02 goes first, and OXYGEN_01 is asked for only without one. An empty
    // first means there is no pair, and the second isn't read then.
    auto [first, second] = grid.NearestPair("OXYGEN_02");
    if (!first) std::tie(first, second) = grid.NearestPair("OXYGEN_01");
    if (!first) return false;
    Player().Open(*grid.object->GetAbove<ScrollView>()->object, 21);
    Player().Say("lesson_merge");
    // While the player drags, the hand gets out of the way. The result is still true, so a long
    // drag doesn't count as idle time.
    if (grid.DragBlock())
        Player().HandOff();
    else
        Player().ShowPull(grid.GridPointToWorldPosition(*first->GetGridPoint()),
                          grid.GridPointToWorldPosition(*second->GetGridPoint()));
    return true;
}

static bool HasLesson() {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    return quest && quest->questID == "Q_001_01" && TutorialManager::Instance().CanPlay("TutorialDataMerge1");
}

// Stays until the lesson is over, so that the scheduler's job lasts as long as the lesson does.
static Routine PlayLesson(InGameManagerMain& board) {
    co_await Until([&board] { return board.IsReady(); });
    co_await Seconds(0.5); // the wishes are being hung out
    TutorialPlayer::Launch<TutorialDataMerge1>();
    co_await Until([] { return !TutorialPlayer::IsPlaying(); });
}

static const bool connected = [] {
    GameManager::sceneStarted.Add([](GameManager& scene) {
        // The quest is checked only on the main board, when the scene starts. A quest that becomes
        // current later has to wait for the next start.
        if (auto board = dynamic_cast<InGameManagerMain*>(&scene); board && HasLesson())
            board->Scheduler().Enqueue([board] { return PlayLesson(*board); }, "lesson");
    });
    return true;
}();
