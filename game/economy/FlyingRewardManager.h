#pragma once

#include "engine/scene/Callback.h"
#include "game/economy/RewardItem.h"

#include <optional>
#include <vector>

ENUM(FlyingRewardType, BLOCK, HOUSE, GOODS, INIFINITE_ENERGY, STAMP, ANIMAL)

class WaitingCounters;

// An envelope that opens and shows what is in it.
class IPostWallet {
public:
    virtual ~IPostWallet() = default;
    virtual RoutineHandle PlayBoxOpenDirection() = 0;
    virtual RewardItem FinalItem() const = 0;
    virtual std::string FinalItemID() const = 0; // its picture
    virtual Vec2 ItemPosition() const = 0;       // in the world
    virtual Vec2 ItemSize() const = 0;
};

// Something won that flies from where it is shown to the part of the HUD that stands for it.
struct FlyingRewardInfo {
    FlyingRewardType type = FlyingRewardType::BLOCK;
    std::string itemID;    // the picture, of all but goods
    RewardGoodsInfo goods; // of goods
    Vec2 startPosition;    // in the world
    Vec2 startSize, endSize;
    std::optional<Vec2> endPosition; // elsewhere than usual
    bool flipX = false;
    Callback<> onStart, onComplete;
    Callback<> onArrive;         // the first of several goods
    Ref<IPostWallet> postWallet; // of stamps: what flies is inside
    Ref<SceneObject> startRect;  // flies from wherever that is by then

    FlyingRewardInfo& SetStartSize(Vec2 size);
    FlyingRewardInfo& SetStartRect(SceneObject& rect);
};

// Lets rewards fly, one after the other: goods to their counters, which then count on, and everything else into a
// button. It belongs to the scene's UIManager.
class FlyingRewardManager : public Component {
    COMPONENT(FlyingRewardManager, Component)

public:
    struct Options {
        Callback<> onStart, onEnd; // the end comes whatever happens to the rewards, unless the scene ends first
        float delay = 0.1f;        // seconds from one to the next
        // Those that have waited for it since before it was given. Without any they wait from now on.
        std::shared_ptr<WaitingCounters> counters = {};
    };
    // Flights may run side by side, and can be awaited.
    RoutineHandle Flying(std::vector<FlyingRewardInfo> rewards, Options options);
    RoutineHandle Flying(std::vector<FlyingRewardInfo> rewards) { return Flying(std::move(rewards), Options()); }
    // For films: until nothing flies any more.
    static Routine AllLanded();

    // Those to which these will fly.
    static std::vector<UserGoodsKind> CountersOf(const std::vector<FlyingRewardInfo>& rewards);

    // That of the scene, or none.
    static FlyingRewardManager* Instance();

    // Buttons of the HUD that take rewards in. A picture of them shows above popups meanwhile.
    enum class Target { GoInGame, Post, Collection };
    Vec2 PositionOf(Target target); // the lower end of the screen if the scene has no such button
    void Show(Target target, bool shown);
    void PlayGet(Target target);

private:
    struct Flight;
    using FlightRef = std::shared_ptr<Flight>;

    void LetBoxWait(FlyingRewardInfo& reward);
    Routine Fly(FlightRef flight);
    Routine FlyOne(FlightRef flight, FlyingRewardInfo reward);
    Routine FlyStamp(FlightRef flight, FlyingRewardInfo reward);
    Routine FlySlots(FlightRef flight, FlyingRewardInfo reward);
    void FlyGoods(FlightRef flight, const FlyingRewardInfo& reward);
    void FlyInto(Target target, FlightRef flight, const FlyingRewardInfo& reward);
    void FlyPicture(const FlyingRewardInfo& reward, Vec2 to, Callback<> landed);
    SceneObject* Picture(Target target);

    int underWay = 0; // flights, which share these pictures
};
