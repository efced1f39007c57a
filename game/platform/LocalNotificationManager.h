#pragma once

#include "engine/scene/Answer.h"
#include "game/core/Hook.h"
#include "game/core/Modules.h"
#include "game/core/Singleton.h"

#include <set>

// Something that gets done while the player is away.
struct Finishing {
    std::string name;
    double seconds; // that are left
};

// Reminds him of it, and of the town, but lets him sleep. While the game is open there are no reminders.
class LocalNotificationManager : public AutoCreatedComponentSingleton<LocalNotificationManager>, public IManagerModule {
    COMPONENT(LocalNotificationManager, AutoCreatedComponentSingleton<LocalNotificationManager>)

public:
    // Who has something under way says so: places that are explored, blocks that workshops make.
    inline static Hook<std::vector<Finishing>()> explorations, blockCreations, blockChanges;

    // The player wants to be reminded, or doesn't. The phone may ask him, too.
    void Enable(bool on);
    // From now. What falls into the night waits for the morning.
    void Remind(const std::string& text, int64_t seconds);

private:
    void InstanceCreated() override;
    Routine AskToRemind();
    void RegistLocalNotification();
    void RemindOfWork();

    RoutineHandle asking;
    int id = 0;                  // of the last one
    std::set<std::string> times; // at which something rings
};
