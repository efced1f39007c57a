#include "game/events/LiveEvent.h"

#include "engine/base/Content.h"
#include "engine/base/Random.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/EventTargetBlockListManager.h"
#include "game/board/InGameGrid.h"
#include "game/core/GameManager.h"
#include "game/core/ModuleLists.h"
#include "game/core/SaveDataManager.h"
#include "game/core/VisitSteps.h"
#include "game/shop/UIPopupStall.h"
#include "game/town/quests/MissionGiver.h"
#include "game/ui/UILayoutControl.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/Unasked.h"

MEMBERS(Occasion, id, end)
MEMBERS(EventProgress, current, id, isSeen, farewell)

static PerRun<std::vector<LiveEvent*>> events;

void ReadField(const Attribute& attribute, SceneObject&, EventClass& value) {
    const auto modules = ModuleLists::All();
    if (!attribute.text.empty() && !std::ranges::count(modules, attribute.text) && !LiveEvent::Find(attribute.text))
        attribute.Fail("ModuleLists.h names no such event; near are " + Closest(attribute.text, modules));
    value.assign(attribute.text);
}

LiveEvent::~LiveEvent() { std::erase(*events, this); }

void LiveEvent::Load() {
    if (popup) popup->object->DestroyNow(); // it shows what was
    std::erase(*events, this);              // what can't be read takes no part
    ISaveLoad::Load();
    events->push_back(this);
    scene = GameManager::GetManager();
}

std::vector<LiveEvent*> LiveEvent::All() {
    auto all = *events;
    std::erase_if(all, [](LiveEvent* event) { return !event->scene; });
    return all;
}

LiveEvent* LiveEvent::Find(const std::string& className) {
    for (LiveEvent* event : All())
        if (ClassName(typeid(*event)) == className) return event;
    return nullptr;
}

UIPopupBase* LiveEvent::Open() {
    GiveWay(); // it doesn't while it's open
    popup = OpenPopup();
    if (popup && !std::exchange(State().isSeen, true))
        SaveDataManager::Instance().SaveAll(); // it won't open by itself again
    changed();
    return popup;
}

// What stands on it, such as its help, goes first. It may take a while if it is busy, or if the player is buying
// something or being asked: that isn't the event's to close.
bool LiveEvent::CloseItsPopup() {
    if (!popup) return true;
    wasWatched = true;
    auto isHis = [this](UIPopupBase* other) {
        return other != popup && (dynamic_cast<UIPopupStall*>(other) || dynamic_cast<UIPopupSystem*>(other));
    };
    auto& ui = *UIManager::Instance();
    if (std::ranges::none_of(ui.PopupRoot()->AllBelow<UIPopupBase>(), isHis)) ui.ClosePopup();
    return !popup;
}

// Who has been away for weeks doesn't come back for a handful of coins, which he has all the same. What else there is
// to say, such as in the hotel's guest book, he hears.
static Rewards WorthSaying(Rewards won, TimeSpan sinceEnd) {
    auto isHandful = [](auto& goods) { return goods.goodsType == UserGoodsKind::Coin && goods.count <= 10; };
    if (sinceEnd >= TimeSpan::FromDays(14)) std::erase_if(won.goods, isHandful);
    return won;
}

// The one that has ended under the player's eyes. Of several it's the first to say so.
static PerRun<LiveEvent*> watched;

bool LiveEvent::Look(DateTime now) {
    const auto next = Next(now);
    const std::string was = IsOn() ? Current()->id : "";
    const bool isOver = IsOn() && (!next || next->id != was);
    if (isOver && !CloseItsPopup()) return false;
    if (isOver) {
        SaveDataManager::Instance().SaveTogether([this, now] {
            Rewards won;
            Contain("Finishing an event", [&] { won = Finish(); }); // once, whatever becomes of it
            // An older one that he hasn't heard would be said in the name of this one.
            State().farewell = WorthSaying(won, now - Current()->end);
            State().current.reset();
        });
        if (std::exchange(wasWatched, false)) *watched = this;
    }
    const bool begins = next && !IsOn();
    if (begins) Begin(*next, now);
    State().current = next;
    return isOver || begins;
}

UIPopupBase* LiveEvent::SayGoodbye() {
    const auto farewell = std::exchange(State().farewell, {});
    auto goodbye = farewell ? OpenGoodbye(Earned::Before(*farewell)) : nullptr;
    if (goodbye) SaveDataManager::Instance().SaveAll(); // he won't hear it again
    return goodbye;
}

bool LiveEvent::LookAtAll() {
    bool haveChanged = false, haveOtherNews = false;
    const DateTime now = TimeManager::Instance().GetNow();
    for (LiveEvent* event : All())
        Contain([&] { return ClassName(typeid(*event)); },
                [&] {
                    const DateTime end = event->End(); // on the wall, which is another one after a flight
                    haveChanged |= event->Look(now);
                    haveOtherNews |= event->End() != end;
                    haveOtherNews |= event->GiveWay();
                    const int news = event->News();
                    haveOtherNews |= std::exchange(event->newsBefore, news) != news;
                });
    if (haveChanged || haveOtherNews) changed();
    return haveChanged;
}

std::string LiveEvent::GiveWayToStory(const std::string& blockID, std::vector<std::string> others) {
    const auto wanted = MissionGiver::Current().GetWantedBlocks();
    auto isWanted = [&](auto& id) { return std::ranges::count(wanted, id) > 0; };
    if (!isWanted(blockID)) return blockID;
    std::erase_if(others, isWanted);
    if (others.empty()) return blockID;
    auto levelOf = [](auto& id) { return BlockInfoManager::Instance().GetBlockInfo(id)->level; };
    auto distance = [&](const std::string& id) { return std::abs(levelOf(id) - levelOf(blockID)); };
    const int nearest = distance(std::ranges::min(others, {}, distance));
    std::erase_if(others, [&](auto& id) { return distance(id) > nearest; });
    return Random::Shared().Pick(others);
}

// There may be other wishes than when it was drawn. True if it asks for something else now.
bool LiveEvent::GiveWay() {
    const auto before = IsOn() && !popup ? WantedBlocks() : std::vector<std::string>();
    const auto wishes = before.empty() ? before : MissionGiver::Current().GetWantedBlocks();
    if (std::ranges::find_first_of(before, wishes) == before.end()) return false;
    LeaveStoryAlone();
    return WantedBlocks() != before;
}

// On the board that is only a goodbye. Who it is turns out once the player is free, as one may end while he is busy:
// who leaves comes first, since the others are still there later.
Routine LiveEvent::SpeakUp() {
    auto wantsToOpen = [isInTown = GameManager::GetManager()->IsHome()](LiveEvent* event) {
        return isInTown && event->IsOn() && event->WantsToOpen();
    };
    const std::function<UIPopupBase*()> open = [=]() -> UIPopupBase* {
        LookAtAll();
        auto all = All();
        std::ranges::stable_partition(all, [](LiveEvent* event) { return event == *watched; });
        for (LiveEvent* event : all)
            if (auto goodbye = event->SayGoodbye()) return goodbye;
        for (LiveEvent* event : All())
            if (wantsToOpen(event))
                if (auto popup = event->Open()) return popup;
        return nullptr;
    };
    auto speaks = [=](LiveEvent* event) { return event->State().farewell || wantsToOpen(event); };
    if (std::ranges::any_of(All(), speaks)) co_await Unasked::Show(open);
}

VISIT_STEP(LiveEvents) { return LiveEvent::SpeakUp(); }

Routine LiveEvent::Watch(GameManager* scene) {
    // At first the town's list has a turn for them.
    for (bool hasTurn = scene->IsHome();; hasTurn = false, co_await Seconds(1)) {
        // What ends counts what is left of it on the board.
        while (InGameGrid::Instance() && !InGameGrid::Instance()->IsLoaded()) co_await NextFrame();
        if (LookAtAll() && !hasTurn) scene->Scheduler().Enqueue(SpeakUp, "LiveEvents");
    }
}

static std::vector<std::string> WantedByAll() {
    std::vector<std::string> wanted;
    for (LiveEvent* event : LiveEvent::All())
        if (event->IsOn())
            for (auto& blockID : event->WantedBlocks()) wanted.push_back(blockID);
    return wanted;
}

const bool LiveEvent::connected = [] {
    changed.Add([] {
        UILayoutControl::SetDirtyLayout();
        EventTargetBlockListManager::Instance()->Refresh();
    });
    GameManager::sceneStarted.Add([](GameManager& scene) {
        static PerRun<bool> isSource;
        if (!std::exchange(*isSource, true)) EventTargetBlockListManager::sources->push_back(WantedByAll);
        scene.StartRoutine(Watch(&scene));
    });
    return true;
}();
