#pragma once

#include "game/core/AppEventLog.h"
#include "game/core/Modules.h"
#include "game/core/Singleton.h"

// Passes on what `AppEventLog` tells: to analytics, and to attribution, which only wants to know how far players come.
// Neither hears anything before the player could say no, and attribution nothing once he has. The game's server has
// ears of its own. Once there is an account, messages from afar may come as well.
class AppServicesManager : public AutoCreatedComponentSingleton<AppServicesManager>, public IManagerModule {
    COMPONENT(AppServicesManager, AutoCreatedComponentSingleton<AppServicesManager>)

public:
    // The player has another account now.
    void SetUserId(const std::string& gameId);
    // Whether he wants messages.
    void SetEnableNotification(bool on);

private:
    void InstanceCreated() override;
    Routine Init();
    void PassOn(const std::string& event, const std::string& action, const AppEventLog::Parameters& parameters);

    bool hasAnalytics = false, hasAttribution = false;
};
