/*
 * Gathers the events of the game's log and hands them to the outside services that may have them.
 * It listens as soon as the instance exists, but what it hears is queued until the routine started
 * there knows the player's choice about consent, his game id and whether analytics can be used.
 * Then the services are told of consent and id, the queue is replayed, and later events go
 * straight through the same filter. A change of consent runs the same telling again.
 */
#include "game/platform/AppServicesManager.h"

#include "engine/scene/UntilDone.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/AdsManager.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"

#include <set>

REGISTER(AppServicesManager)
MODULE(AppServicesManager)

static void Tell(const std::string& service, const std::string& event, const Json& parameters = Json::object()) {
    OutsideServices::call(service + ".event", {{"event", event}, {"parameters", parameters}});
}

static void SendState() {
    auto goods = [](UserGoodsKind kind) { return std::to_string(GoodsManager::Instance().GetGoods(kind)); };
    auto& account = SystemUserSetting::Instance();
    AppEventLog::SendEventAction(
        AppEventName::SID, "SERVER_SAVE",
        {{"sid", std::to_string(account.GetSaveId())}, {"last_sid", std::to_string(account.GetLastSaveId())}});
    AppEventLog::SendEventAction(AppEventName::CURRENT_GOODS, "SERVER_SAVE",
                                 {{"jewel", goods(UserGoodsKind::Jewel)},
                                  {"coin", goods(UserGoodsKind::Coin)},
                                  {"energy", goods(UserGoodsKind::Energy)},
                                  {"exp", goods(UserGoodsKind::Exp)}});
}

void AppServicesManager::InstanceCreated() {
    AppEventLog::sent.Add(this, &AppServicesManager::PassOn);
    SaveDataManager::serverSaving.Add(this, SendState);
    SceneManager::sceneLoading.Add(this,
                                   [](auto& scene) { AppEventLog::SendEventAction(AppEventName::SCENE_LOAD, scene); });
    UserInfoSaveData::retentionReached.Add(
        this, [](int day) { AppEventLog::SendEventName(fmt::format("RETENTION_DAY_{}", day)); });
    // Levels 1 to 10 are all told, after that only every tenth: 20 and 30 are, 15 isn't.
    UserLevelManager::levelReached.Add(this, [](int level) {
        if (level <= 10 || level % 10 == 0) AppEventLog::SendEventName(fmt::format("ENTER_LEVEL_{}", level));
    });
    StartRoutine(Init());
}

Routine AppServicesManager::Init() {
    const auto analytics = OutsideServices::call("Analytics.check", {});
    // `Consent` is an optional, tested here for having a value: a no ends the wait as well as a
    // yes.
    co_await Until([] { return AdsManager::Consent() && !SystemUserSetting::Instance().GetGameId().empty(); });
    co_await UntilDone(analytics, 8);
    // Set nowhere else, so what the check has said by now holds for the whole run.
    hasAnalytics = bool(analytics);
    // The order matters. `SetUserId` does nothing before `isReady`, and `Obey` has to tell the
    // services what is allowed and whose events these are before the queue is replayed.
    isReady = true;
    AdsManager::consentChanged.Add(this, &AppServicesManager::Obey);
    Obey(*AdsManager::Consent());
    // The queue is emptied first. Each entry then runs `PassOn` again, which judges it by the
    // consent of now, not of the time when it was logged.
    for (auto& tell : std::exchange(early, {})) tell();
    SetEnableNotification(SystemUserSetting::Instance().GetNotification());
}

// All of them hear at once what he allows, and forget who he is if he doesn't.
void AppServicesManager::Obey(bool consent) {
    if (hasAnalytics)
        for (auto what : {"analytics", "crash_reports", "analytics_storage", "ad_storage"})
            OutsideServices::call("Analytics.allow", {{"what", what}, {"allowed", consent}});
    // If he has refused, this sends an empty id, so it has to come before the return below.
    SetUserId(SystemUserSetting::Instance().GetGameId()); // whose is all that follows
    if (!consent) return void(OutsideServices::call("Attribution.stop", {}));
    OutsideServices::call("Attribution.start", {{"dev_key", OutsideSettings::Instance().attributionKey}});
    // Once per run: if he withdraws his consent and gives it again, attribution starts again but
    // isn't told of a second opening.
    if (std::exchange(isOpened, true)) return;
    Tell("Attribution", "af_app_open");
    if (hasAnalytics && SystemUserSetting::Instance().isNewAccount) Tell("Analytics", NameOf(AppEventName::FIRST_OPEN));
}

void AppServicesManager::SetUserId(const std::string& gameId) {
    if (!isReady) return;
    const Json user = {{"id", AdsManager::Consent() == true ? gameId : ""}};
    for (auto service : {"Ads", "Attribution"}) OutsideServices::call(service + std::string(".setUser"), user);
    if (hasAnalytics) OutsideServices::call("Analytics.setUser", user);
}

// Messages come until they have been called off, which may take until a later run.
void AppServicesManager::SetEnableNotification(bool on) {
    constexpr const char* mayCome = "MessagesMayCome";
    auto& local = LocalPreferences::Instance();
    if (on) {
        // Noted before the call, so that the flag is there whatever comes of it. `Init` ends with
        // this method, and while the flag stands and messages are unwanted, it tries again to call
        // them off.
        local.SetInt(mayCome, true);
        OutsideServices::call("Messages.register", {});
    } else if (local.GetInt(mayCome)) {
        // The answer may come late. If he has switched messages on again meanwhile, the flag must
        // stay, or the next switching off would unregister nothing.
        OutsideServices::call("Messages.unregister", {}).Then(this, [&local](auto& done) {
            if (done && !SystemUserSetting::Instance().GetNotification()) local.Delete(mayCome);
        });
    }
}

// How far players come, in the first days of the story and in what comes later.
static std::set<std::string> AttributionEvents() {
    std::set<std::string> events{"ANNIVERSARY_1",        "COMEBACK_15",          "DAILY_MISSION_ALLCLEAR",
                                 "EXPLORE_START",        "INAPP_PURCHASE_START", "RETENTION_DAY_3",
                                 "RETENTION_DAY_7",      "RETENTION_DAY_15",     "RETENTION_DAY_30",
                                 "TRAINING_LEVEL_OPEN",  "TRAINING_LEVEL_CLEAR", "TUTORIAL_ALL_SKIP_ON",
                                 "TUTORIAL_ALL_SKIP_OFF"};
    // The loops add 22 days, 5 levels and 23 + 15 + 14 = 52 quests, the first of them
    // QUEST_COMPLETE_Q_001_01. `PassOn` compares whole names, so they must match the logged ones
    // exactly.
    for (int day = 1; day <= 22; ++day) events.insert(fmt::format("ENTER_DAY_{}", day));
    for (int level = 1; level <= 5; ++level) events.insert(fmt::format("ENTER_LEVEL_{}", level));
    for (auto [day, quests] : {std::pair{1, 23}, {2, 15}, {3, 14}})
        for (int quest = 1; quest <= quests; ++quest)
            events.insert(fmt::format("QUEST_COMPLETE_Q_{:03}_{:02}", day, quest));
    return events;
}

// It takes only texts, and has a name of its own for an amount.
static Json ForAttribution(const Json& parameters) {
    Json texts = Json::object();
    // The number 5 under "val" becomes "5" under "af_param_1". What is text already stays as it
    // is, without a second pair of quotes.
    for (auto& [name, value] : parameters.items())
        texts[name == "val" ? "af_param_1" : name] = value.is_string() ? value : Json(DumpJson(value));
    return texts;
}

void AppServicesManager::PassOn(const std::string& event, const std::string& action,
                                const AppEventLog::Parameters& parameters) {
    if (!isReady) { // for a newcomer without a network it may take for ever
        // Beyond 1000 the newest are dropped, not the oldest. The lambda copies its arguments,
        // since the caller's references may be gone when it runs.
        if (early.size() < 1000) early.push_back([=, this] { PassOn(event, action, parameters); });
        return;
    }
    if (AdsManager::Consent() != true) return;
    if (event == "ERROR") return void(OutsideServices::call("CrashReports.log", {{"line", DumpJson(parameters)}}));
    if (event == NameOf(AppEventName::SCENE_LOAD)) { // where a crash finds him
        OutsideServices::call("CrashReports.setKey", {{"key", "scene"}, {"value", action}});
        OutsideServices::call("CrashReports.setKey", {{"key", "day"}, {"value", Features::currentDayNumber()}});
    }
    static const auto forAttribution = AttributionEvents();
    // Of use only to those who look for something lost.
    static const std::set<std::string> forServer{
        "SCENE_LOAD", "SID", "CURRENT_GOODS", "INVENTORY_BLOCK_ADD", "INVENTORY_BLOCK_REMOVE", "ADS_REWARD_FAIL"};
    Json all = Json::object();
    if (!action.empty()) all["action"] = action;
    for (auto& [name, value] : parameters) all[name] = value;
    const bool isPurchase = event == NameOf(AppEventName::INAPP_PURCHASE);
    if (isPurchase)
        Tell("Attribution", "af_purchase",
             {{"af_currency", all["currency"]},
              {"af_content_id", all["product"]},
              {"af_content", all["product"]},
              {"af_quantity", "1"},
              {"af_revenue", all["revenue"]}});
    else if (forAttribution.contains(event))
        Tell("Attribution", event, ForAttribution(all));
    if (!hasAnalytics || forServer.contains(event)) return;
    // The revenue has to be a string that holds a number: "4.99" goes out as `value` 4.99 and
    // stays text under its own name.
    if (isPurchase) all["value"] = ParseJson(all["revenue"].get<std::string>()); // as a number
    Tell("Analytics", event, all);
}
