#include "engine/scene/Camera.h"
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

// Does what a lesson shows, reads on where somebody talks, and taps away what only tells him something.
static void Follow(Pilot& pilot) {
    auto stage = TutorialPlayer::Instance();
    auto popup = UIManager::Instance() ? UIManager::Instance()->GetTopPopup() : nullptr;
    if (UIDialog::IsTalking()) {
        pilot.Do("tap at 360 700");
    } else if (const auto way = stage ? stage->HandsWay() : std::nullopt) {
        const std::string from = OnScreen(way->first), to = OnScreen(way->second);
        pilot.Do(from == to ? "tap " + from : fmt::format("drag {} to {} 0.4", from, to));
    } else if (popup && (popup->object->name == "UIPopupQuestClear" || popup->object->name == "UIPopupDayComplete")) {
        pilot.Do("tap at 360 700");
    } else if (popup && !stage && popup->object->FindActive("Close")) {
        pilot.Do("tap Close");
    }
}

// Plays like somebody new to it, who only does what he is shown, until it is so, in at most so many seconds: "newcomer
// 20 quest Q_001_02".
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
            pilot.Wait(0.3);
            pilot.TakePicture(fmt::format("{}{:03}.png", to, n++));
        }
    }
    throw PlayError("what he is shown doesn't lead there");
});
