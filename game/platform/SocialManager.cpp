/*
 * Signs the player in by the service named after the platform, keeps who he is there, and tells
 * the games service of his level and quests. A successful sign-in stores the user first and
 * reports afterwards, because reports go out only while a games user is stored. New levels and
 * finished quests send them again later.
 */
#include "game/platform/SocialManager.h"

#include "engine/scene/UntilDone.h"
#include "game/core/AppEventLog.h"
#include "game/core/Features.h"
#include "game/core/TextHelper.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"
#include "game/ui/UIManager.h"

REGISTER(SocialManager)
MEMBERS(SocialManager::User, id, name)

static constexpr LoginPlatform games = LoginPlatform::GOOGLEGAMES;

void SocialManager::InstanceCreated() {
    UserLevelManager::levelReached.Add(this, &SocialManager::ReportLevel);
    // The event only says when to look: ReportAchievements goes through the whole list, and
    // `unlocked` keeps out what was sent before.
    AppEventLog::sent.Add(this, [this](auto& event, auto&, auto&) {
        if (event.starts_with("QUEST_COMPLETE_")) ReportAchievements();
    });
}

Answer<SocialManager::User> SocialManager::SignIn(LoginPlatform platform, bool silent) {
    auto user = OutsideServices::call(NameOf(platform) + ".signIn", {{"silent", silent}}).Read([](const Json& json) {
        User user;
        ReadValue(json, user);
        return user;
    });
    user.Then(this, [this, platform](auto& user) {
        // An answer without an id counts as no sign-in, and a user stored earlier stays.
        if (!user || user->id.empty()) return;
        users[platform] = *user;
        ReportLevel(UserLevelManager::Instance().Level());
        ReportAchievements();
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

// Also those of the time before he signed in.
void SocialManager::ReportAchievements() {
    for (auto& [quest, achievement] : OutsideSettings::Instance().achievements)
        if (Features::isQuestCleared(quest)) UnlockAchievement(achievement);
}

void SocialManager::UnlockAchievement(const std::string& achievement) {
    // The user is checked first, so what was earned before the sign-in isn't marked as unlocked
    // and still goes out after it.
    if (GetUser(games) && unlocked.insert(achievement).second)
        OutsideServices::call("Games.unlockAchievement", {{"achievement", achievement}, {"progress", 100}});
}

void SocialManager::ShowLeaderBoard() { StartRoutine(Show("Games.showLeaderBoard")); }

void SocialManager::ShowAchivement() {
    ReportAchievements();
    StartRoutine(Show("Games.showAchievements"));
}

// While he waits for it, or not at all: later he plays.
Routine SocialManager::Show(std::string what) {
    if (!GetUser(games)) {
        // The cover lasts as long as this block, so it is gone before the page or the message
        // appears. What decides then is whether a user is stored, not how the wait ended.
        const ProgressCover cover;
        co_await UntilDone(SignIn(games), 8);
    }
    if (GetUser(games))
        OutsideServices::call(what, {});
    else if (auto ui = UIManager::Instance())
        ui->ShowMessage(TextHelper::GetText("fail_googleplaygame"));
}
