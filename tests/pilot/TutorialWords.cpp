#include "engine/base/Random.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "engine/ui/Label.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameHintHandModules.h"
#include "game/board/InGameHintSwellModules.h"
#include "game/board/InGameInventory.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/core/InGameManager.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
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

static void Drag(Pilot& pilot, const SceneObject& thing, const SceneObject& to) {
    pilot.Do(fmt::format("drag {} to {} 0.2", OnScreen(thing.WorldPosition()), OnScreen(to.WorldPosition())));
}

static bool FeedLock(Pilot& pilot) {
    const auto blocks = InGameGrid::Instance()->BlocksInView();
    for (Block* locked : blocks)
        if (auto lock = locked->object->Get<ConditionLockBlockComponent>())
            for (Block* key : blocks)
                if (key->moveState.IsAvailable() && lock->OnInteractionCheck(*locked, *key))
                    return Drag(pilot, *key->object, *locked->object), true;
    return false;
}

static void FollowHint(Pilot& pilot, InGameHintModule& hint) {
    if (auto swelling = dynamic_cast<InGameHintSwellModule*>(&hint)) {
        const auto at = OnScreen(swelling->Target()->object->WorldPosition());
        pilot.Do("tap " + at);
        pilot.Wait(0.2);
        for (int times = 0; times < 8; ++times) pilot.Do("tap " + at);
        TapOneOf(pilot, {"Open Button"});
    } else if (auto bag = dynamic_cast<InGameHintInventoryModule*>(&hint)) {
        Drag(pilot, *bag->Target()->object, *InGameInventory::Instance()->button);
    } else if (dynamic_cast<InGameHintHandModule*>(&hint)) {
        pilot.Do("tap " + OnScreen(hint.object->Find("Hand")->WorldPosition()));
    }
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
    if (auto [block, twin] = grid.NearestPair(""); block) return Drag(pilot, *block->object, *twin->object), true;
    for (auto hint : UIManager::Instance()->object->AllBelow<InGameHintModule>())
        if (hint->IsPlaying()) return FollowHint(pilot, *hint), true;
    return false;
}

static bool CanLevelUp() {
    return UserLevelManager::Instance().CanLevelUp(GoodsManager::Instance().GetGoods(UserGoodsKind::Exp));
}

// Does what a lesson shows, reads on where somebody talks, and taps away what only tells him something. Left alone for
// long, he tries the large buttons. Tells if he did anything.
static bool DoNext(Pilot& pilot, int idle) {
    auto ui = UIManager::Instance();
    if (!ui) return false;
    if (UIDialog::IsTalking()) return pilot.Do("tap at 360 700"), true;
    auto stage = TutorialPlayer::Instance();
    if (const auto way = stage ? stage->HandsWay() : std::nullopt) {
        const std::string from = OnScreen(way->first), to = OnScreen(way->second);
        pilot.Do(from == to ? "tap " + from : fmt::format("drag {} to {} 0.4", from, to));
        return true;
    }
    if (ui->IsOpenPopup()) {
        if (TapOneOf(pilot, {"UIPopupQuestClear", "UIPopupDayComplete", "UIPopupExploreDirection"})) return true;
        if (CanLevelUp() && TapOneOf(pilot, {"LevelUp"})) return true;
    }
    if (!stage && idle > 2 && PlayOn(pilot)) return true;
    if (idle < 8 || !ui->object->FindActive("Goods")) return false;
    auto quest = QuestManager::Instance().GetCurrentQuest();
    auto wishes = ui->FindPopup<UIPopupQuestInfo>();
    if (wishes && quest && QuestManager::Instance().IsQuestClearReady(*quest))
        return TapAt(pilot, *wishes->object->Find("Panel/Body/Quest/Finish/Button")), true;
    return TapOneOf(pilot, {"Done", "Merge", "Close", "GoInGameButton"});
}

// Tells if he did anything.
static bool Follow(Pilot& pilot) {
    static int idle = 0, tired = 0;
    // A minute without energy, and he puts the game away for some hours.
    tired = EnergyManager::HasEnergy() ? 0 : tired + 1;
    if (tired == 150) pilot.SetNow(pilot.Now() + TimeSpan::FromSeconds(3 * 3600));
    idle = DoNext(pilot, idle) ? 0 : idle + 1;
    return idle == 0;
}

// In long frames, which make long plays short.
static void Idle(Pilot& pilot, double seconds) {
    constexpr int length = 3;
    for (double end = Time::realNow + seconds; Time::realNow < end;) pilot.Step(length);
}

// What somebody has said to the end.
static std::string Said() {
    auto textOf = [](SceneObject& where, const char* path) { return where.Find(path)->Get<Label>()->text; };
    if (UIDialog::IsTalking()) {
        SceneObject& dialogue = *UIDialog::Current()->object;
        return dialogue.Find("Root/Panel/Arrow")->Active() ? textOf(dialogue, "Root/Panel/Text") : "";
    }
    auto stage = TutorialPlayer::Instance();
    return stage ? textOf(*stage->object, "Scenery/Speech/Bubble/Text") : "";
}

// For those who look at lessons: with SHOTS=/tmp/shot in the environment there is a picture of each thing that is said.
static void TakePicture(Pilot& pilot, const std::string& said) {
    static const char* to = std::getenv("SHOTS");
    static std::string last;
    static int n = 0;
    if (to && !said.empty() && std::exchange(last, said) != said)
        pilot.TakePicture(fmt::format("{}{:02}.png", to, n++));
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
