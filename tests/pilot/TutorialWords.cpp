#include "engine/base/Random.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "engine/ui/Label.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"
#include "tests/pilot/Newcomer.h"
#include "tests/pilot/Pilot.h"
#include "tests/pilot/Words.h"

// From now on things open that he hasn't asked for: events, offers.
static const Command unasked("unasked", [](Pilot&, Words&) { Unasked::isWanted.SetForThisRun([] { return true; }); });

// Whether a lesson is under way.
static const Query lesson("lesson", [](Words&) { return TutorialPlayer::IsPlaying() ? "true" : "false"; });

// What somebody has said to the end, or else the popup in front of him.
static std::string Said() {
    auto textOf = [](SceneObject& where, const char* path) { return where.Find(path)->Get<Label>()->text; };
    if (UIDialog::IsTalking()) {
        SceneObject& dialogue = *UIDialog::Current()->object;
        return dialogue.Find("Root/Panel/Arrow")->Active() ? textOf(dialogue, "Root/Panel/Text") : "";
    }
    auto stage = TutorialPlayer::Instance();
    if (stage && stage->HandsWay()) return textOf(*stage->object, "Scenery/Speech/Bubble/Text");
    auto ui = UIManager::Instance();
    return ui && ui->IsOpenPopup() ? ui->GetTopPopup()->object->name : "";
}

// For those who look at lessons: with SHOTS=/tmp/shot in the environment there is a picture of each thing that is said
// or opens.
static void TakePicture(Pilot& pilot, const std::string& said) {
    static const char* to = std::getenv("SHOTS");
    static std::string last;
    static int n = 0;
    auto file = [] { return fmt::format("{}{:02}.png", to, n); };
    if (!to || said.empty() || std::exchange(last, said) == said) return;
    while (std::filesystem::exists(file())) ++n; // the game may have started again
    pilot.TakePicture(file());
}

// Plays like somebody new to it, who only does what he is shown, until it is so, in at most so many seconds: "newcomer
// 20 quest Q_001_02".
static const Command newcomer("newcomer", [](Pilot& pilot, Words& words) {
    const double end = Time::realNow + Next<double>(words);
    const std::string wanted = Rest(words);
    while (Time::realNow < end) {
        Idle(pilot, 0.4);
        Words question(wanted);
        const std::string found = Query::Get(Next<std::string>(question))(question);
        if (found == Rest(question)) return;
        TakePicture(pilot, Said());
        Follow(pilot);
    }
    TakePicture(pilot, "stuck");
    throw PlayError("what he is shown doesn't lead there");
});

// Does so many things that he is shown.
static const Command follow("follow", [](Pilot& pilot, Words& words) {
    const double end = Time::realNow + 60;
    for (int left = Next<int>(words); left > 0; left -= Follow(pilot)) {
        if (Time::realNow > end) throw PlayError("he is shown nothing");
        Idle(pilot, 0.4);
    }
});

// Plays like somebody who taps and pulls wherever he likes, for so many seconds, at times with a thumb on the screen.
// He skips lessons, walks out of them, and now and then does what he is shown.
static const Command rascal("rascal", [](Pilot& pilot, Words& words) {
    using Phase = Input::Touch::Phase;
    const double end = Time::realNow + Next<double>(words);
    Random chance(uint64_t(pilot.Now().ticks));
    auto anywhere = [&] { return Vec2{chance.Range(0.f, Screen::size.x), chance.Range(0.f, Screen::size.y)}; };
    auto somewhere = [&] {
        const Vec2 at = anywhere();
        return fmt::format("at {} {}", at.x, at.y);
    };
    std::optional<Vec2> thumb;
    auto moveThumb = [&] { // to the screen, or away from it
        const Vec2 at = thumb ? *thumb : anywhere();
        Input::Add(Input::Touch{thumb ? Phase::Up : Phase::Down, 1, at});
        thumb = thumb ? std::nullopt : std::optional(at);
    };
    while (Time::realNow < end) {
        pilot.Wait(chance.Range(0.f, 0.5f));
        const int mood = chance.Range(0, 13);
        if (mood < 5)
            pilot.Do("tap " + somewhere());
        else if (mood < 7)
            pilot.Do("drag " + somewhere() + " to " + somewhere());
        else if (mood == 7)
            TapOneOf(pilot, {"Skip", "GoOutGameButton", "GoInGameButton"});
        else if (mood == 8)
            moveThumb();
        else
            Follow(pilot);
    }
    if (thumb) moveThumb();
});
