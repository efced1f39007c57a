#pragma once

#include "game/core/AppEventLog.h"
#include "game/core/Modules.h"
#include "game/core/Singleton.h"

// Passes on what `AppEventLog` tells: to analytics, and to attribution, which only wants to know how far players come.
// Neither hears anything of a player who hasn't agreed, or who has changed his mind. The game's server has ears of its
// own. Once there is an account, messages from afar may come as well.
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
    void Obey(bool consent);
    void PassOn(const std::string& event, const std::string& action, const AppEventLog::Parameters& parameters);

    bool isReady = false, hasAnalytics = false, isOpened = false;
    std::vector<std::function<void()>> early; // what was to be told before it was ready
};
