#include "engine/base/Random.h"
#include "engine/scene/Camera.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameHintSwellModules.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/core/InGameManager.h"
#include "game/town/InGameQuestWindow.h"
#include "game/town/QuestManager.h"
#include "game/town/UIPopupQuestInfo.h"
#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "tests/pilot/Pilot.h"
#include "tests/pilot/Words.h"

// From now on, until the game ends, the player is taught.
static const Command lessons("lessons",
                             [](Pilot&, Words&) { TutorialManager::isTeaching.SetForThisRun([] { return true; }); });

// Whether a lesson is under way.
static const Query lesson("lesson", [](Words&) { return TutorialPlayer::IsPlaying() ? "true" : "false"; });

static std::string OnScreen(Vec2 world) {
    const Vec2 at = Camera::MainView() * world;
    return fmt::format("at {} {}", at.x, Screen::size.y - at.y);
}

static bool TapOneOf(Pilot& pilot, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        auto ui = UIManager::Instance();
        if (!ui || !ui->object->FindActive(name)) continue;
        pilot.Do("tap " + OnScreen(ui->object->FindActive(name)->WorldCentre()));
        return true;
    }
    return false;
}

static void TapAt(Pilot& pilot, const SceneObject& thing) { pilot.Do("tap " + OnScreen(thing.WorldCentre())); }

static void Drag(Pilot& pilot, const Block& block, const Block& to) {
    pilot.Do(fmt::format("drag {} to {} 0.2", OnScreen(block.object->WorldPosition()),
                         OnScreen(to.object->WorldPosition())));
}

static bool FeedLock(Pilot& pilot) {
    const auto blocks = InGameGrid::Instance()->BlocksInView();
    for (Block* locked : blocks)
        if (auto lock = locked->object->Get<ConditionLockBlockComponent>())
            for (Block* key : blocks)
                if (key->moveState.IsAvailable() && lock->OnInteractionCheck(*locked, *key))
                    return Drag(pilot, *key, *locked), true;
    return false;
}

// What he has learned: to give what is wished for, take what lies in the reward box, open locks, and merge. For all
// else he waits for the board's hints.
static bool PlayOn(Pilot& pilot) {
    auto board = dynamic_cast<InGameManagerMain*>(GameManager::GetManager());
    if (!board || !board->IsReady() || UIManager::Instance()->IsOpenPopup()) return false;
    auto& box = *board->GetObject<InGameRewardBlockBoxDisplay>();
    auto& grid = *InGameGrid::Instance();
    if (SceneObject* wish = board->GetObject<InGameQuestWindow>()->WaitsForTap()) return TapAt(pilot, *wish), true;
    if (box.RewardCount() > 0 && !grid.GetGridMap().FindEmptyGridPoints({0, 0}, 1).empty())
        return TapAt(pilot, *box.object), true;
    if (FeedLock(pilot)) return true;
    if (auto [block, twin] = grid.NearestPair(""); block) return Drag(pilot, *block, *twin), true;
    for (auto hint : UIManager::Instance()->object->AllBelow<InGameHintSwellModule>())
        if (Block* block = hint->IsPlaying() ? hint->Target() : nullptr) {
            const auto at = OnScreen(block->object->WorldPosition());
            for (int times = 0; times < 12; ++times) pilot.Do("tap " + at);
            return true;
        }
    return false;
}

// Does what a lesson shows, reads on where somebody talks, and taps away what only tells him something. Left alone for
// long, he tries the large buttons.
static void Follow(Pilot& pilot) {
    static int idle = 0;
    auto stage = TutorialPlayer::Instance();
    const bool isPopupOpen = UIManager::Instance() && UIManager::Instance()->IsOpenPopup();
    const auto way = stage ? stage->HandsWay() : std::nullopt;
    if (UIDialog::IsTalking()) {
        pilot.Do("tap at 360 700");
    } else if (way) {
        const std::string from = OnScreen(way->first), to = OnScreen(way->second);
        pilot.Do(from == to ? "tap " + from : fmt::format("drag {} to {} 0.4", from, to));
    } else if (isPopupOpen && TapOneOf(pilot, {"UIPopupQuestClear", "UIPopupDayComplete"})) {
    } else if (!stage && idle > 2 && PlayOn(pilot)) {
    } else if (UIManager::Instance() && UIManager::Instance()->object->FindActive("Goods") && ++idle > 8) {
        auto quest = QuestManager::Instance().GetCurrentQuest();
        auto wishes = UIManager::Instance()->FindPopup<UIPopupQuestInfo>();
        if (wishes && quest && QuestManager::Instance().IsQuestClearReady(*quest))
            TapAt(pilot, *wishes->object->Find("Panel/Body/Quest/Finish/Button"));
        else
            TapOneOf(pilot, {"Done", "Merge", "Close", "GoInGameButton"});
    } else {
        return;
    }
    idle = 0;
}

// Plays like somebody new to it, who only does what he is shown, until it is so, in at most so many seconds: "newcomer
// 20 quest Q_001_02". With SHOTS=/tmp/shot in the environment there is a picture of each step.
static const Command newcomer("newcomer", [](Pilot& pilot, Words& words) {
    const DateTime end = pilot.Now() + TimeSpan::FromSeconds(Next<double>(words));
    const std::string wanted = Rest(words);
    while (pilot.Now() < end) {
        pilot.Wait(0.4);
        Words question(wanted);
        const std::string found = Query::Get(Next<std::string>(question))(question);
        if (found == Rest(question)) return;
        Follow(pilot);
        if (auto to = std::getenv("SHOTS")) {
            static int n = 0;
            pilot.TakePicture(fmt::format("{}{:03}.png", to, n++));
        }
    }
    if (auto to = std::getenv("SHOTS")) pilot.TakePicture(fmt::format("{}stuck.png", to));
    throw PlayError("what he is shown doesn't lead there");
});

// Plays like somebody who taps and pulls wherever he likes, for so many seconds. He skips lessons, walks out of them,
// and now and then does what he is shown.
static const Command rascal("rascal", [](Pilot& pilot, Words& words) {
    const DateTime end = pilot.Now() + TimeSpan::FromSeconds(Next<double>(words));
    Random chance(uint64_t(pilot.Now().ticks));
    auto somewhere = [&] {
        return fmt::format("at {} {}", chance.Range(0.f, Screen::size.x), chance.Range(0.f, Screen::size.y));
    };
    while (pilot.Now() < end) {
        pilot.Wait(chance.Range(0.f, 0.5f));
        const int mood = chance.Range(0, 12);
        if (mood < 5)
            pilot.Do("tap " + somewhere());
        else if (mood < 7)
            pilot.Do("drag " + somewhere() + " to " + somewhere());
        else if (mood == 7)
            TapOneOf(pilot, {"Skip", "GoOutGameButton", "GoInGameButton"});
        else
            Follow(pilot);
    }
});
