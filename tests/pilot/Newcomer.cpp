/*
 * Plays by what the game itself shows. Follow is called again and again; each time DoNext looks at
 * the screen afresh and does at most one thing: dialogue and the tutorial's hand come first, then
 * popups, then free play on the board, and last the large buttons. The count of empty rounds
 * decides how far down that list he goes. Taps and drags become lines for Pilot::Do, and callers
 * must let time pass between rounds, as Idle does.
 */
#include "tests/pilot/Newcomer.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"
#include "game/blocks/components/ConditionLockBlockComponent.h"
#include "game/blocks/components/CreateBlockComponent.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/board/InGameGrid.h"
#include "game/board/InGameHintHandModules.h"
#include "game/board/InGameHintSwellModules.h"
#include "game/board/InGameInventory.h"
#include "game/board/InGameManager.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/core/SceneManager.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/town/quests/InGameQuestWindow.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/quests/UIPopupQuestInfo.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "tests/pilot/Pilot.h"

// The view and the lines of commands count y from opposite edges, so it is turned round: on a
// screen 1280 high, 300 becomes 980.
static std::string OnScreen(Vec2 world) {
    const Vec2 at = Camera::MainView() * world;
    return fmt::format("at {} {}", at.x, Screen::size.y - at.y);
}

// The order of the names is the order of preference. A name whose thing lies in an untouchable
// group is passed over for the next name, and without a UIManager nothing is found.
bool TapOneOf(Pilot& pilot, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        auto ui = UIManager::Instance();
        SceneObject* thing = ui ? ui->object->FindActive(name) : nullptr;
        if (!thing) continue;
        if (auto group = thing->GetAbove<CanvasGroup>(); group && !group->touchable) continue; // it is hidden
        pilot.Do("tap " + OnScreen(thing->WorldCentre()));
        return true;
    }
    return false;
}

static void TapAt(Pilot& pilot, const SceneObject& thing) { pilot.Do("tap " + OnScreen(thing.WorldCentre())); }

static void Drag(Pilot& pilot, const SceneObject& thing, const SceneObject& to) {
    pilot.Do(fmt::format("drag {} to {} 0.2", OnScreen(thing.WorldPosition()), OnScreen(to.WorldPosition())));
}

// Tries each lock in view with each available block and stops at the first pair that the lock
// accepts. One drag is enough, since the next round looks at the board anew.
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
        pilot.Wait(1); // it may have to come into view
        if (!swelling->Target()) return;
        // Kept as text, so that all nine taps fall on the same spot even if the block moves or
        // goes after the first.
        const auto at = OnScreen(swelling->Target()->object->WorldPosition());
        pilot.Do("tap " + at);
        pilot.Wait(0.2);
        for (int times = 0; times < 8; ++times) pilot.Do("tap " + at);
        TapOneOf(pilot, {"Open Button"});
    } else if (auto bag = dynamic_cast<InGameHintInventoryModule*>(&hint)) {
        Drag(pilot, *bag->Target()->object, *InGameInventory::Instance()->button);
    } else if (auto pointing = dynamic_cast<InGameHintHandModule*>(&hint)) {
        pilot.Do("tap " + OnScreen(pointing->Hand().WorldPosition()));
    }
}

// What brings the least, and nobody wants.
static bool SellSomething(Pilot& pilot) {
    SaleBlockComponent* least = nullptr;
    for (Block* block : InGameGrid::Instance()->BlocksInView()) {
        auto sale = block->object->Get<SaleBlockComponent>();
        if (!sale || !sale->IsForSale() || !block->questAndMaterialState.IsAvailable()) continue;
        // Blocks that create others are kept, as are those that a quest wants.
        if (block->object->Get<CreateBlockComponent>() || QuestManager::Instance().IsWanted(block->ID())) continue;
        // Strictly less, so the first of equals stays: of prices 5, 3 and 3 it is the second
        // block.
        if (!least || sale->GetSalePrice() < least->GetSalePrice()) least = sale;
    }
    if (!least) return false;
    TapAt(pilot, *least->object);
    pilot.Wait(0.3);
    if (!TapOneOf(pilot, {"Sale Button"})) return false;
    pilot.Wait(0.6);
    TapOneOf(pilot, {"OK"}); // what took a while to make is asked for
    return true;
}

// What he has learned: to give what is wished for, take what lies in the reward box, open locks, merge, and sell what
// is in the way. For all else he waits for the board's hints.
static bool PlayOn(Pilot& pilot) {
    auto board = dynamic_cast<InGameManagerMain*>(GameManager::GetManager());
    if (!board || !board->IsReady() || UIManager::Instance()->IsOpenPopup()) return false;
    auto& box = *board->GetObject<InGameRewardBlockBoxDisplay>();
    auto& grid = *InGameGrid::Instance();
    if (SceneObject* wish = board->GetObject<InGameQuestWindow>()->WaitsForTap()) return TapAt(pilot, *wish), true;
    // With no room on the board the box is left alone, and the steps below, down to selling, have
    // to make some.
    if (box.RewardCount() > 0 && grid.HasRoom()) return TapAt(pilot, *box.object), true;
    if (FeedLock(pilot)) return true;
    if (auto [block, twin] = grid.NearestPair(""); block) return Drag(pilot, *block->object, *twin->object), true;
    for (auto hint : UIManager::Instance()->object->AllBelow<InGameHintModule>())
        if (hint->IsPlaying()) return FollowHint(pilot, *hint), true;
    return !grid.HasRoom() && SellSomething(pilot);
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
    // The hand goes from one place to another. If both come out as the same text it is a tap,
    // otherwise a drag.
    if (const auto way = stage ? stage->HandsWay() : std::nullopt) {
        const std::string from = OnScreen(way->first), to = OnScreen(way->second);
        pilot.Do(from == to ? "tap " + from : fmt::format("drag {} to {} 0.4", from, to));
        return true;
    }
    if (ui->IsOpenPopup()) {
        if (TapOneOf(pilot, {"UIPopupQuestClear", "UIPopupDayComplete", "UIPopupExploreDirection", "UIPopupExploreBack",
                             "UIPopupFindNewArea"}))
            return true;
        if (CanLevelUp() && TapOneOf(pilot, {"LevelUp"})) return true;
    }
    // idle is the number of empty rounds before this one: up to 2 he only waits, from 3 he plays
    // freely if there is no tutorial stage, and from 8 he goes on to the buttons below.
    if (!stage && idle > 2 && PlayOn(pilot)) return true;
    if (idle < 8) return false;
    auto wishes = ui->FindPopup<UIPopupQuestInfo>();
    // Outside a lesson the quest popup stays open, because its finish button may be wanted below.
    if (auto popup = ui->GetTopPopup(); popup && (stage || popup != wishes)) // it covers what he needs
        if (SceneObject* close = popup->object->FindActive("Close")) return TapAt(pilot, *close), true;
    if (!ui->object->FindActive("Goods")) return false;
    auto quest = QuestManager::Instance().GetCurrentQuest();
    if (wishes && quest && QuestManager::Instance().IsQuestClearReady(*quest))
        return TapAt(pilot, *wishes->object->Find("Panel/Body/Quest/Finish/Button")), true;
    return TapOneOf(pilot, {"Take", "Done", "Merge", "Close", "GoInGameButton"});
}

bool Follow(Pilot& pilot) {
    // Kept between calls and shared by all callers, so a new command goes on with the old counts.
    static int idle = 0, tired = 0;
    static std::string scene;
    if (const std::string now = SceneManager::Instance()->CurrentScene(); scene != now) scene = now, idle = 0;
    // A minute without energy, and he puts the game away for some hours.
    tired = EnergyManager::HasEnergy() ? 0 : tired + 1;
    // With 0.4 seconds between calls, 150 rounds make 60 seconds. Comparing for equality lets the
    // clock jump only once, until energy has come back and run out again.
    if (tired == 150) pilot.SetNow(pilot.Now() + TimeSpan::FromSeconds(3 * 3600));
    idle = DoNext(pilot, idle) ? 0 : idle + 1;
    return idle == 0;
}

void Idle(Pilot& pilot, double seconds) {
    constexpr int length = 3;
    // A frame is 3/60 or 0.05 seconds, so 0.4 seconds take about 8 frames instead of 24. The end
    // is looked at between frames, so the last one may run past it.
    for (double end = Time::realNow + seconds; Time::realNow < end;) pilot.Step(length);
}
