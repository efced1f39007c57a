/*
 * Damages the saves of the live events and checks that the events can still be opened and let the
 * game go on. Each case names a day on which an event is on and the key of its record. The tests
 * begin the game on that day, have the event save a whole record, spoil it in the save and let the
 * event load it again. One puts rubbish in place of the record's members, the other leaves a
 * goodbye pending for something that the list of others no longer knows.
 */
#include "game/core/LocalPreferences.h"
#include "game/events/LiveEvent.h"
#include "game/server/AppConfig.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"
#include "tests/game/board/BoardTest.h"

namespace {

// LiveEvent::Find looks for the event by its name, and the key leads to its record in the save.
// One can't be had from the other, as Anniversary_Event and GambleEvent show.
struct Case {
    DateTime day; // on which it is on
    const char *event, *key;
};

static std::vector<Case> Cases() {
    // The training event is switched on in the stored settings before the game begins for the
    // first case.
    LocalPreferences::Instance().SetString("APP_CONFIG_COMMON",
                                           ToText(AppConfigData{.Data = {{"TrainingEvent", R"({"use": true})"}}}));
    const DateTime march = DateTime::Of(2027, 3, 27, 12), june = DateTime::Of(2027, 6, 7, 12);
    return {{march, "DailyMissionManager", "DailyMission"},
            {march, "PassEventManager", "PassEvent"},
            {march, "WeekendEventManager", "WeekendEvent"},
            {march, "AttendanceMissionEventManager", "AttendanceMissionEvent"},
            {DateTime::Of(2027, 5, 11, 12), "AnniversaryEventManager", "Anniversary_Event"},
            {june, "TrainingEventManager", "TrainingEvent"},
            {june, "PolarbearEventManager", "Polarbear_Event"},
            {DateTime::Of(2027, 9, 15, 12), "GambleEventManager", "GambleEvent"}};
}

// Each member of its record is missing, or is something else. It may begin anew, but he can go there.
TEST_F(BoardTest, WhateverIsWrongWithItsSaveAnEventCanBeOpened) {
    auto& saves = SaveDataManager::Instance();
    for (const Case& each : Cases()) {
        now = each.day;
        Begin("Q_018_06");
        LiveEvent& event = *LiveEvent::Find(each.event);
        ASSERT_TRUE(event.IsOn()) << each.event;
        event.Save();
        // The whole record stays as it is and is copied for each damage, so that one fault at a
        // time is tested. flatten gives the path to each leaf.
        const Json whole = ParseJson(*saves.GetString(each.key)), leaves = whole.flatten();
        std::set<std::string> seen;
        auto damage = [&](const Json::json_pointer& place) {
            std::string kind = place.to_string();
            // Without digits /list/0/count and /list/1/count are the same kind, /list//count, and
            // only the first is damaged. Long lists would otherwise repeat the same test many
            // times over.
            std::erase_if(kind, [](char c) { return std::isdigit(c); });
            if (!seen.insert(kind).second) return;
            // A null, a text, the largest int and an empty list, each also in the place of whole
            // objects and lists.
            for (const Json& rubbish : {Json(), Json("?"), Json(INT32_MAX), Json::array()}) {
                Json damaged = whole;
                damaged[place] = rubbish;
                saves.SetString(each.key, damaged.dump());
                // The running event takes in the damaged record without a restart, and all events
                // are given a look before it is opened.
                event.Load();
                LiveEvent::LookAtAll();
                EXPECT_TRUE(Contain("Opening it", [&] { event.Open(); }))
                    << each.event << ": " << place.to_string() << " is " << rubbish;
                UIManager::Instance()->ClosePopupAll();
                Steps(1);
            }
        };
        // From each leaf the way leads up through its parents, but not to the root: /a/b/0, then
        // /a/b, then /a. Thus whole branches are damaged too, and the paths that leaves share are
        // sorted out by the set of kinds.
        for (auto& [path, value] : leaves.items())
            for (Json::json_pointer place(path); !place.empty(); place = place.parent_pointer()) damage(place);
    }
    // What was logged on the way is no failure here. The test asks only whether the event opens.
    log.errors.clear();
}

// Each has ended and begun again, and the save has lost the one of which the player is to hear, or all that was in it.
TEST_F(BoardTest, AGoodbyeToWhatIsLostHoldsUpNobody) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    auto& saves = SaveDataManager::Instance();
    for (const Case& each : Cases())
        for (const char* others : {"[]", "[{}]"}) {
            now = each.day;
            Begin("Q_018_06");
            LiveEvent& event = *LiveEvent::Find(each.event);
            event.Save();
            Json progress = ParseJson(*saves.GetString(each.key));
            // The goodbye, worth 20 coins, is written straight into the saved record, and Load
            // below takes it in.
            progress["farewell"] = ParseJson(R"({"goods": [{"goodsType": "Coin", "count": 20}]})");
            saves.SetString(each.key, progress.dump());
            saves.SetString(std::string(each.key) + "_Others", others);
            event.Load();
            GameManager::GetManager()->StartRoutine(LiveEvent::SpeakUp());
            Steps(10);
            EXPECT_EQ(ToText(log.errors), "[]") << each.event << " " << others;
            // Emptied after each round, so that an error is reported for the case that caused it
            // and not for the next ones too.
            log.errors.clear();
            UIManager::Instance()->ClosePopupAll();
            Steps(60);
        }
}

} // namespace
