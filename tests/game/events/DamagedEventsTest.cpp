#include "game/core/LocalPreferences.h"
#include "game/events/LiveEvent.h"
#include "game/server/AppConfig.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/BoardTest.h"

namespace {

// Each member of its record is missing, or is something else. It may begin anew, but he can go there.
TEST_F(BoardTest, WhateverIsWrongWithItsSaveAnEventCanBeOpened) {
    struct Case {
        DateTime day;
        const char *event, *key;
    };
    LocalPreferences::Instance().SetString("APP_CONFIG_COMMON",
                                           ToText(AppConfigData{.Data = {{"TrainingEvent", R"({"use": true})"}}}));
    auto& saves = SaveDataManager::Instance();
    const DateTime march = DateTime::Of(2027, 3, 27, 12), june = DateTime::Of(2027, 6, 7, 12);
    for (Case each : {Case{march, "DailyMissionManager", "DailyMission"},
                      {march, "PassEventManager", "PassEvent"},
                      {march, "WeekendEventManager", "WeekendEvent"},
                      {march, "AttendanceMissionEventManager", "AttendanceMissionEvent"},
                      {DateTime::Of(2027, 5, 11, 12), "AnniversaryEventManager", "Anniversary_Event"},
                      {june, "TrainingEventManager", "TrainingEvent"},
                      {june, "PolarbearEventManager", "Polarbear_Event"},
                      {DateTime::Of(2027, 9, 15, 12), "GambleEventManager", "GambleEvent"}}) {
        now = each.day;
        Begin("Q_018_06");
        LiveEvent& event = *LiveEvent::Find(each.event);
        ASSERT_TRUE(event.IsOn()) << each.event;
        event.Save();
        const Json whole = ParseJson(*saves.GetString(each.key)), leaves = whole.flatten();
        std::set<std::string> seen;
        auto damage = [&](const Json::json_pointer& place) {
            std::string kind = place.to_string();
            std::erase_if(kind, [](char c) { return std::isdigit(c); });
            if (!seen.insert(kind).second) return;
            for (const Json& rubbish : {Json(), Json("?"), Json(INT32_MAX), Json::array()}) {
                Json damaged = whole;
                damaged[place] = rubbish;
                saves.SetString(each.key, damaged.dump());
                event.Load();
                LiveEvent::LookAtAll();
                EXPECT_TRUE(Contain("Opening it", [&] { event.Open(); }))
                    << each.event << ": " << place.to_string() << " is " << rubbish;
                UIManager::Instance()->ClosePopupAll();
                Steps(1);
            }
        };
        for (auto& [path, value] : leaves.items())
            for (Json::json_pointer place(path); !place.empty(); place = place.parent_pointer()) damage(place);
    }
    log.errors.clear();
}

// The hotel has ended and begun again, and the save has lost the weekend of which the player is to hear.
TEST_F(BoardTest, AGoodbyeToWhatIsLostHoldsUpNobody) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    now = DateTime::Of(2027, 3, 27, 12);
    Begin("Q_018_06");
    LiveEvent& hotel = *LiveEvent::Find("WeekendEventManager");
    hotel.Save();
    auto& saves = SaveDataManager::Instance();
    Json weekend = ParseJson(*saves.GetString("WeekendEvent"));
    weekend["farewell"] = Json::object();
    saves.SetString("WeekendEvent", weekend.dump());
    saves.SetString("WeekendEvent_Others", "[]");
    hotel.Load();
    GameManager::GetManager()->StartRoutine(LiveEvent::SpeakUp());
    Steps(10);
}

} // namespace
