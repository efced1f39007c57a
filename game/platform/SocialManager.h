#pragma once

#include "engine/scene/Answer.h"
#include "game/core/SystemUserSetting.h"

#include <set>

// Who the player is elsewhere: with the device's games service, or a social network. By that he finds his town again on
// another device.
class SocialManager : public AutoCreatedComponentSingleton<SocialManager> {
    COMPONENT(SocialManager, AutoCreatedComponentSingleton<SocialManager>)

public:
    // His name there, and the id that never changes.
    struct User {
        RECORD(User)
        std::string id, name;
    };
    // Silently only who has been there before comes back, and nobody is asked.
    Answer<User> SignIn(LoginPlatform platform, bool silent = false);
    // None if he isn't signed in.
    const User* GetUser(LoginPlatform platform) const;
    // Until it has answered nobody knows whether he is.
    bool IsAsking(LoginPlatform platform) const;

    void ReportScore(const std::string& board, int64_t score);
    void UnlockAchievement(const std::string& achievement);
    // He signs in first if need be.
    void ShowLeaderBoard();
    void ShowAchivement();

private:
    void InstanceCreated() override;
    void ReportLevel(int level);
    void ReportAchievements();
    Routine Show(std::string what);

    std::map<LoginPlatform, User> users;
    std::map<LoginPlatform, Answer<User>> asked;
    std::set<std::string> unlocked; // in this run
};
