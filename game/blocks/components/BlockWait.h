#pragma once

#include "game/blocks/BlockComponentBase.h"
#include "game/core/Timers.h"
#include "game/economy/Pay.h"

// Something that takes a block its time, such as a chest's opening. A bar on the block shows how far it is; the player
// can pay to be done at once. The component to which it belongs saves the timer.
class BlockWait {
public:
    BlockWait(BlockComponentBase& owner, std::string bar, std::function<void()> ended)
        : owner(owner), barName(std::move(bar)), ended(std::move(ended)) {}

    std::optional<CountdownTimer> timer;

    void Begin(double seconds);
    void Load(std::optional<CountdownTimer> saved, double wholeSeconds);
    void Continue(); // with the timer as it is
    void End();
    bool IsRunning() const { return timer && !timer->IsFinished(); } // also while it stands still

    void Pause();
    void Resume();

    // As IWaitTimer has them.
    std::optional<double> GetWaitSeconds() const;
    void RemoveWaitSeconds(double seconds);

    // What the inspector shows meanwhile: how long it takes, and a button to end it for jewels.
    void ShowTime(int priority, const std::string& textKey) const;
    // The last two are for the statistics.
    void OfferEnd(int priority, const std::string& textKey, float pricePerMinute, std::optional<SpendItem> item = {},
                  const std::string& event = "");

    // As a float, since 0.4f a minute would be a little more than 24 for an hour.
    static int Jewels(double seconds, float pricePerMinute) {
        return int(std::ceil(float(seconds / 60 * pricePerMinute)));
    }

private:
    Routine Run();

    BlockComponentBase& owner;
    std::string barName;
    std::function<void()> ended;
    Ref<BlockUI> bar; // there while it runs
    RoutineHandle running;
};
