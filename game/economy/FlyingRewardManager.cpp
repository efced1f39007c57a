/*
 * Animates rewards on their way to counters and buttons, with one shared Flight for each call of
 * Flying. Fly sends them off in order, and FlyOne picks the path by type. A landing calls
 * Complete, and Fly waits until there are at least as many completions as rewards, so a path that
 * can't show a picture must still complete, or the flight would never end. Flights running side by
 * side share the button pictures, which underWay keeps visible until the last one is done.
 */
#include "game/economy/FlyingRewardManager.h"

#include "engine/animation/Animator.h"
#include "engine/base/Finally.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/core/GoodsIconHelper.h"
#include "game/economy/GoodsIconFlight.h"
#include "game/economy/UIFlyingReward.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/UIManager.h"

REGISTER(FlyingRewardManager)

FlyingRewardInfo& FlyingRewardInfo::SetStartSize(Vec2 size) {
    // Sets both sizes, so an end size of one's own has to be set afterwards. A picture of 80 by 80
    // arrives at 48 by 48.
    startSize = size;
    endSize = size * 0.6f;
    return *this;
}

FlyingRewardInfo& FlyingRewardInfo::SetStartRect(SceneObject& rect) {
    startRect = &rect;
    // Fly reads the place again when the reward's turn comes; this one serves if the object is
    // gone by then.
    startPosition = rect.WorldCentre();
    return SetStartSize(rect.RectSize());
}

// Held jointly by the routine and the landing callbacks, so it outlasts whichever of them ends
// first.
struct FlyingRewardManager::Flight {
    std::vector<FlyingRewardInfo> rewards;
    Options options;
    size_t completed = 0;
    std::optional<GoodsDisplaysAbovePopups> counters; // from the first goods on

    void LiftCounters() {
        if (!counters) counters.emplace(std::vector{UserGoodsKind::Coin, UserGoodsKind::Energy, UserGoodsKind::Jewel});
    }
    void Complete(const FlyingRewardInfo& reward) {
        completed++;
        reward.onComplete();
    }
};

FlyingRewardManager* FlyingRewardManager::Instance() {
    auto ui = UIManager::Instance();
    // Added to the UIManager's object on first use. Without a UIManager there is none, which
    // callers have to expect.
    return ui ? &ui->object->GetOrAdd<FlyingRewardManager>() : nullptr;
}

// The box of rewards above the board counts a block when it has arrived.
void FlyingRewardManager::LetBoxWait(FlyingRewardInfo& reward) {
    const Ref box = InGameRewardBlockBoxDisplay::OfRewards();
    if (!box || reward.type != FlyingRewardType::BLOCK) return;
    box->SetDisplayPause(true);
    // Wraps the caller's own callback: the box goes on first, then the caller hears of it. The box
    // is tested again, as it may have gone during the flight.
    reward.onComplete = {this, [box, complete = std::move(reward.onComplete)] {
                             if (box) box->SetDisplayPause(false);
                             complete();
                         }};
}

// Lists a kind once for each reward, so two rewards of coins give Coin twice. A stamp adds
// nothing, since what its envelope holds is only read in FlyStamp.
std::vector<UserGoodsKind> FlyingRewardManager::CountersOf(const std::vector<FlyingRewardInfo>& rewards) {
    std::vector<UserGoodsKind> kinds;
    for (auto& reward : rewards) {
        if (reward.type == FlyingRewardType::GOODS) kinds.push_back(reward.goods.goodsType);
        if (reward.type == FlyingRewardType::INIFINITE_ENERGY) kinds.push_back(UserGoodsKind::InfiniteEnergy);
    }
    return kinds;
}

RoutineHandle FlyingRewardManager::Flying(std::vector<FlyingRewardInfo> rewards, Options options) {
    for (auto& reward : rewards) LetBoxWait(reward);
    auto flight = std::make_shared<Flight>();
    flight->rewards = std::move(rewards);
    flight->options = std::move(options);
    // Has to be filled before Fly starts, because the landing callbacks use it without a test.
    if (auto& counters = flight->options.counters; !counters)
        counters = std::make_shared<WaitingCounters>(CountersOf(flight->rewards));
    return StartRoutine(Fly(std::move(flight)));
}

Routine FlyingRewardManager::AllLanded() {
    // Held as a Ref, so that the wait also ends if the manager goes away with its scene.
    auto isDone = [flights = Ref(Instance())] { return !flights || flights->underWay == 0; };
    if (!isDone()) co_await Until(isDone);
}

Routine FlyingRewardManager::Fly(FlightRef flight) {
    flight->options.onStart();
    {
        ++underWay;
        // Runs at the end of this block, but also if the routine is destroyed halfway, so the
        // count can't stay too high. With two flights under way, the first to finish takes it from
        // 2 to 1 and leaves the pictures; the second hides them.
        const Finally landed([this] {
            if (--underWay > 0 || !object->ActiveInTree()) return; // the scene may be ending
            for (auto target : {Target::GoInGame, Target::Post, Target::Collection}) Show(target, false);
        });
        for (auto& reward : flight->rewards) {
            reward.onStart();
            if (reward.startRect) reward.startPosition = reward.startRect->WorldCentre();
            // For most types this returns once the picture is on its way, so the next follows
            // after the delay. Bag places hold up the queue until they have landed, and envelopes
            // until they have opened.
            co_await FlyOne(flight, reward);
            co_await Seconds(flight->options.delay);
        }
        // An empty list fulfils this at once, so onEnd still comes.
        auto allLanded = [flight] { return flight->completed >= flight->rewards.size(); };
        co_await Until(allLanded);
    }
    co_await Seconds(0.2);
    // The counters stay above popups a little longer than the flight, so that the last arrival can
    // be seen.
    flight->counters.reset();
    flight->options.onEnd();
}

// Takes the reward by value: the routine needs its own copy across the waits, and FlyStamp passes
// in a changed one.
Routine FlyingRewardManager::FlyOne(FlightRef flight, FlyingRewardInfo reward) {
    switch (reward.type) {
        case FlyingRewardType::BLOCK:
            FlyInto(Target::GoInGame, flight, reward);
            break;
        case FlyingRewardType::HOUSE:
        case FlyingRewardType::ANIMAL:
            co_await EndOfFrame(); // its letter may only just have brought the post box's icon
            FlyInto(Target::Post, flight, reward);
            break;
        case FlyingRewardType::GOODS:
            flight->LiftCounters();
            if (reward.goods.goodsType == UserGoodsKind::InvenSlot)
                co_await FlySlots(flight, reward);
            else
                FlyGoods(flight, reward);
            break;
        case FlyingRewardType::INIFINITE_ENERGY: {
            flight->LiftCounters();
            auto display = UIGoodsDisplay::Find(UserGoodsKind::Energy);
            // Shared by both ways out: without an energy display it is called directly, so the
            // counter is released and the reward still completes.
            Callback<> landed(this, [flight, reward] {
                flight->options.counters->Arrive(UserGoodsKind::InfiniteEnergy);
                flight->Complete(reward);
            });
            if (display)
                FlyPicture(reward, display->IconPosition(), landed);
            else
                landed();
            break;
        }
        case FlyingRewardType::STAMP:
            co_await FlyStamp(flight, reward);
            break;
    }
}

// What was in the envelope flies in its place.
Routine FlyingRewardManager::FlyStamp(FlightRef flight, FlyingRewardInfo reward) {
    if (!reward.itemID.empty()) co_return FlyInto(Target::Collection, flight, reward); // one that came without
    if (reward.postWallet) co_await reward.postWallet->PlayBoxOpenDirection();
    // Catches a stamp without an envelope as well as an envelope that went away while it was
    // opening. Completing it keeps Fly from waiting for ever.
    if (!reward.postWallet) {
        flight->Complete(reward);
        co_return;
    }
    const RewardItem item = reward.postWallet->FinalItem();
    reward.itemID = reward.postWallet->FinalItemID();
    reward.startPosition = reward.postWallet->ItemPosition();
    reward.SetStartSize(reward.postWallet->ItemSize());
    switch (item.kind) {
        case RewardItemKind::BLOCK:
            // A count of 0 still flies one picture.
            for (int i = 0; i < std::max(item.count, 1); i++) {
                FlyInto(Target::GoInGame, flight, reward);
                if (item.count > 1) co_await Seconds(flight->options.delay);
            }
            co_return;
        case RewardItemKind::HOUSE:
        case RewardItemKind::ANIMAL:
            // Animals too, since both types take the same way to the post box.
            reward.type = FlyingRewardType::HOUSE;
            break;
        case RewardItemKind::GOODS:
            reward.type = FlyingRewardType::GOODS;
            reward.goods = {item.GoodsKind(), item.count};
            break;
        case RewardItemKind::INFINITE_ENERGY:
            reward.type = FlyingRewardType::INIFINITE_ENERGY;
            break;
        case RewardItemKind::STAMP_BOX:
        case RewardItemKind::MASTER_POINT:
            FlyInto(Target::Collection, flight, reward);
            co_return;
    }
    // Goes back through FlyOne under the new type. None of the cases that get here leaves it as
    // STAMP, so this doesn't come round again.
    co_await FlyOne(flight, reward);
}

// Room in the bag, one after the other.
Routine FlyingRewardManager::FlySlots(FlightRef flight, FlyingRewardInfo reward) {
    reward.itemID = GoodsIconHelper::GetGoodsIcon(UserGoodsKind::InvenSlot);
    // Asked before the picture is shown, because PositionOf also moves it onto the HUD's button.
    Vec2 to = PositionOf(Target::GoInGame);
    Show(Target::GoInGame, true);
    // Counts pictures apart from the flight's rewards: three places fly as three pictures but
    // complete one reward. With a count of 0 the wait below ends at once.
    auto arrived = std::make_shared<int>(0);
    for (int i = 0; i < reward.goods.count; i++) {
        FlyPicture(reward, to, {this, [arrived] { ++*arrived; }});
        co_await Seconds(0.2);
    }
    auto allArrived = [arrived, count = reward.goods.count] { return *arrived >= count; };
    co_await Until(allArrived);
    flight->Complete(reward);
    PlayGet(Target::GoInGame);
}

void FlyingRewardManager::FlyGoods(FlightRef flight, const FlyingRewardInfo& reward) {
    auto kind = reward.goods.goodsType;
    // The first icon to land sets the display counting, the last one completes the reward. The
    // display is looked up anew on landing, since it may have changed during the flight.
    Callback<> arrive(this, [reward, kind] {
        reward.onArrive();
        if (auto display = UIGoodsDisplay::Find(kind)) display->ApplyChangedValue();
    });
    Callback<> complete(this, [flight, reward, kind] {
        flight->options.counters->Arrive(kind);
        flight->Complete(reward);
    });
    auto display = UIGoodsDisplay::Find(kind);
    // With nowhere to fly, both callbacks run now, in the order in which they would have come.
    if (!display && !reward.endPosition) {
        arrive();
        complete();
        return;
    }
    GoodsIconFlight icons;
    icons.picture = GoodsIconHelper::GetGoodsIcon(kind);
    // The number of pictures, not the amount: 3 coins fly as 3, 500 as 5, and 0 as 1.
    icons.count = std::clamp(reward.goods.count, 1, 5);
    icons.from = reward.startPosition;
    icons.to = reward.endPosition ? *reward.endPosition : display->IconPosition();
    icons.onFirstEnd = arrive;
    icons.onEnd = complete;
    GoodsIconFlight::PlayUI(*this, std::move(icons));
}

void FlyingRewardManager::FlyInto(Target target, FlightRef flight, const FlyingRewardInfo& reward) {
    Vec2 to = PositionOf(target);
    // With a place of its own the reward doesn't bring up the button's picture.
    if (reward.endPosition)
        to = *reward.endPosition;
    else
        Show(target, true);
    FlyPicture(reward, to, {this, [this, target, flight, reward] {
                                flight->Complete(reward);
                                PlayGet(target);
                            }});
}

void FlyingRewardManager::FlyPicture(const FlyingRewardInfo& reward, Vec2 to, Callback<> landed) {
    auto flying =
        AddressableInstantiator::Instantiate<UIFlyingReward>("FlyingReward", UIManager::Instance()->FlyingParent());
    // Without a picture the reward counts as landed, so that the flight can still end.
    if (!flying) return landed();
    RewardFlight way{reward.itemID, reward.startPosition, to, reward.startSize, reward.endSize, std::move(landed)};
    flying->Flying(std::move(way), false, reward.flipX);
}

// The HUD's button, and its picture above popups.
static const std::pair<const char*, const char*> targetNames[] = {
    {"GoInGameButton", "GoInGameButton_BG_Image"},
    {"PostBoxIcon", "Post_Image"},
    {"CharacterStoryCollectionButton", "Collection_Image"},
};

SceneObject* FlyingRewardManager::Picture(Target target) {
    // The table is indexed by the enum's value, so its rows must stay in the order GoInGame, Post,
    // Collection.
    return UIManager::Instance()->FlyingParent()->Find(targetNames[int(target)].second);
}

// Not just a question: if the scene has both the picture and an active button, the picture is
// first laid over the button's icon in place and size. Call it before Show, or the picture appears
// where it was last.
Vec2 FlyingRewardManager::PositionOf(Target target) {
    SceneObject* picture = Picture(target);
    SceneObject& hud = *UIManager::Instance()->GetSafeArea();
    if (!picture) {
        // On the town's board blocks go into the box above it, and from other boards home.
        auto box = InGameRewardBlockBoxDisplay::OfRewards();
        // Only blocks and bag places have a substitute: the box if there is one, otherwise the way
        // home. For the other targets, or if that is missing too, it is the middle of the lower
        // edge.
        auto place = target != Target::GoInGame ? nullptr : box ? box->object : hud.FindActive("GoOutGameButton");
        return place ? place->WorldCentre()
                     : object->WorldPlace() * Vec2{object->LocalRect().Centre().x, object->LocalRect().min.y};
    }
    if (auto button = hud.FindActive(targetNames[int(target)].first)) {
        SceneObject* part = button->Find("Icon");
        SceneObject& icon = part ? *part : *button;
        picture->SetWorldPosition(icon.WorldCentre());
        picture->SetRectSize(icon.RectSize());
    }
    return picture->WorldPosition();
}

void FlyingRewardManager::Show(Target target, bool shown) {
    if (auto picture = Picture(target)) picture->SetActive(shown);
}

void FlyingRewardManager::PlayGet(Target target) {
    if (auto picture = Picture(target)) picture->Get<Animator>()->SetTrigger("Get");
}
