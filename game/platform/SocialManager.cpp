#include "game/platform/SocialManager.h"

#include "game/core/LocalPreferences.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"

REGISTER(SocialManager)
MEMBERS(SocialManager::User, id, name)

static constexpr LoginPlatform games = LoginPlatform::GOOGLEGAMES;

void SocialManager::InstanceCreated() { UserLevelManager::levelReached.Add(this, &SocialManager::ReportLevel); }

Answer<SocialManager::User> SocialManager::SignIn(LoginPlatform platform, bool silent) {
    auto& local = LocalPreferences::Instance();
    constexpr const char* askedBefore = "GpgsSingInNo";
    if (silent && platform == games && !local.GetInt(askedBefore)) {
        silent = false;
        local.SetInt(askedBefore, 1);
        local.Commit();
    }
    auto user = OutsideServices::call(NameOf(platform) + ".signIn", {{"silent", silent}}).Read([](const Json& json) {
        User user;
        ReadValue(json, user);
        return user;
    });
    user.Then(this, [this, platform](auto& user) {
        if (!user || user->id.empty()) return;
        users[platform] = *user;
        ReportLevel(UserLevelManager::Instance().Level());
    });
    return asked[platform] = user;
}

bool SocialManager::IsAsking(LoginPlatform platform) const {
    const auto last = asked.find(platform);
    return last != asked.end() && !last->second.Done();
}

const SocialManager::User* SocialManager::GetUser(LoginPlatform platform) const {
    auto user = users.find(platform);
    return user == users.end() ? nullptr : &user->second;
}

void SocialManager::ReportLevel(int level) { ReportScore(OutsideSettings::Instance().levelBoard, level); }

void SocialManager::ReportScore(const std::string& board, int64_t score) {
    if (GetUser(games)) OutsideServices::call("Games.reportScore", {{"board", board}, {"score", score}});
}

void SocialManager::ShowLeaderBoard() {
    if (GetUser(games))
        OutsideServices::call("Games.showLeaderBoard", {});
    else
        SignIn(games).Then(this, [this](auto&) {
            if (GetUser(games)) ShowLeaderBoard(); // it may have named nobody
        });
}
