/*
 * Tries out how the game deals with ads, consent, analytics, reminders, sign-in and pictures. A
 * test uses StandIns::Order() to say how a service answers: late, with an error or not at all. It
 * lets time run with Frames() and then reads from the journal, through Calls(), what the game has
 * asked for. Calls() gives an entry once for each name it is asked under, so the order of the
 * looks matters as much as that of the steps.
 */
#include "engine/app/App.h"
#include "engine/scene/Layout.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/AdsManager.h"
#include "game/platform/AppServicesManager.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/NativeManager.h"
#include "game/platform/SocialManager.h"
#include "game/platform/SoundManager.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/economy/EconomyTest.h"

#include <fstream>

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class ServicesTest : public EconomyTest {
protected:
    ServicesTest() { LocalizationManager::Instance().LoadTextTables({"Common"}); }

    // What has been called since the last look, of functions that begin like this.
    std::vector<Json> Calls(const std::string& function) {
        std::vector<Json> calls;
        std::ifstream journal(StandIns::Journal());
        int line = 0;
        for (std::string text; std::getline(journal, text); ++line)
            if (Json call = ParseJson(text); line >= seen[function] && std::string(call["call"]).starts_with(function))
                calls.push_back(call["arguments"]);
        // How far the journal was read is remembered for each name, so "Ads" and "Ads.show" don't
        // disturb each other, and the first look under a name starts at the beginning. After a
        // look at 5 lines the next one starts at index 5.
        seen[function] = line;
        return calls;
    }
    std::map<std::string, int> seen;
};

class AdsTest : public ServicesTest {
protected:
    static AdsManager& Ads() { return *AdsManager::Instance(); }
    // Tells whether the film has paid. By the end of the given seconds the answer must be there
    // and the sound back, so they have to outlast whatever was ordered.
    bool Watch(double seconds = 2.5) {
        auto watched = Ads().ShowRewardVideo("SPOT_REWARD");
        Frames(seconds);
        EXPECT_TRUE(watched.Done());
        EXPECT_FALSE(SoundManager::IsSoundMute());
        return *watched;
    }
};

TEST_F(AdsTest, AFilmIsForThoseWhoWatchIt) {
    EXPECT_FALSE(Ads().IsLoadRewardVideo());
    EXPECT_FALSE(Watch());
    Ads().InitAds();
    Frames(0.2);
    EXPECT_FALSE(Ads().IsConsentGDPR());
    EXPECT_TRUE(Watch());
    StandIns::Order("Ads.reward").silent = true;
    EXPECT_FALSE(Watch());
    // Assigning a whole order also takes back the silence set before.
    StandIns::Order("Ads.reward") = {.after = 0.5};
    EXPECT_TRUE(Watch());
    // Nobody reports the end, so the manager has to stop waiting by itself within the 32 seconds,
    // and the reward that did come still counts.
    StandIns::Order("Ads.end").silent = true;
    EXPECT_TRUE(Watch(32)) << "nobody says that it's over";

    // A film that breaks off after a second pays nothing. For the next one the clock is pushed on
    // by 20 seconds before the break, and it counts as seen.
    StandIns::Order("Ads.end") = StandIns::Order("Ads.reward") = {.fail = "broken", .after = 1};
    EXPECT_FALSE(Watch());
    auto watched = Ads().ShowRewardVideo("SPOT_REWARD");
    Frames(0.5);
    EXPECT_TRUE(SoundManager::IsSoundMute());
    now += TimeSpan::FromSeconds(20);
    Frames(1);
    EXPECT_TRUE(*watched) << "it broke off at its very end";

    StandIns::Order("Ads.end") = StandIns::Order("Ads.reward") = {};
    Frames(2);
    StandIns::Order("Ads.show").fail = "broken";
    EXPECT_FALSE(Watch()) << "nobody has seen anything";
    // Now neither a new film nor an answer to the showing comes, and within ten seconds that has
    // to end in a no. Once ads are removed until tomorrow, the reward comes although both orders
    // still stand.
    StandIns::Order("Ads.load").fail = "none left";
    StandIns::Order("Ads.show") = {.silent = true};
    watched = Ads().ShowRewardVideo("SPOT_REWARD");
    Frames(10);
    EXPECT_TRUE(watched.Done() && !*watched);
    EXPECT_FALSE(Ads().IsLoadRewardVideo());
    Ads().SetRemoveAdsEndDate(DateTime::Now().AddDays(1));
    EXPECT_TRUE(Ads().IsLoadRewardVideo());
    EXPECT_TRUE(Watch());
}

// The reward comes when it has run; then he looks for the way out.
TEST_F(AdsTest, AFilmIsOverWhenItIsGone) {
    Ads().InitAds();
    Frames(0.2);
    for (double length : {20., 65.}) {
        StandIns::Order("Ads.reward").after = length;
        // For 20 seconds the reward comes at 20 and the end at 28: at 27 the film is still on, at
        // 30 it is over. The 65 seconds check that a long film isn't given up before its reward.
        StandIns::Order("Ads.end").after = length + 8;
        auto watched = Ads().ShowRewardVideo("SPOT_REWARD");
        Frames(length + 7);
        EXPECT_TRUE(SoundManager::IsSoundMute());
        EXPECT_FALSE(watched.Done());
        Frames(3);
        EXPECT_TRUE(watched.Done() && *watched) << length;
        EXPECT_EQ(Calls("Analytics.event").size(), 1) << "what it was worth";
    }
}

TEST_F(AdsTest, WhatIsEarnedTooLatePaysForTheNextFilm) {
    Ads().InitAds();
    // Either the reward comes after the film's end, or the film starts after the manager has given
    // up. Nothing is paid within 9 seconds; the 2 after that bring the late answer, which is kept
    // for the next time.
    for (auto& [service, seconds] : {std::pair("Ads.reward", 4), {"Ads.show", 10}}) {
        Frames(2);
        StandIns::Order(service).after = seconds;
        EXPECT_FALSE(Watch(9)) << service;
        StandIns::Order(service) = {};
        Frames(2);
        // The result isn't needed: this moves the place in the journal forward, so the next look
        // sees only what the following film calls.
        Calls("Ads.show");
        EXPECT_TRUE(Watch(0.1)) << service;
        EXPECT_THAT(Calls("Ads.show"), IsEmpty()) << "he has seen one";
        EXPECT_TRUE(Watch());
        EXPECT_EQ(Calls("Ads.show").size(), 1) << "once";
    }
}

TEST_F(AdsTest, AfterATunnelThereAreFilmsAtOnce) {
    StandIns::Order("Ads.load").fail = "no network";
    Ads().InitAds();
    // Loading has failed for 200 seconds. The first Watch() still gets nothing but sets off a new
    // load, so the second has its film.
    Frames(200);
    StandIns::Order("Ads.load") = {};
    EXPECT_FALSE(Watch()) << "it is only now being asked for";
    EXPECT_TRUE(Watch());
}

TEST_F(AdsTest, ANewDayBringsNewOnes) {
    auto hurry = [&](const char* workshop) {
        const bool can = Ads().CanAdsReduceBlockCreate(workshop);
        if (can) Ads().AddAdsReduceBlockCreate(workshop);
        return can;
    };
    Ads().Load();
    for (int day = 0; day < 2; ++day, now += TimeSpan::FromDays(1)) {
        EXPECT_TRUE(Ads().CanAdsView(AdsViewKind::SHOP_BLOCK_RESET));
        Ads().AddAdsView(AdsViewKind::SHOP_BLOCK_RESET);
        EXPECT_FALSE(Ads().CanAdsView(AdsViewKind::SHOP_BLOCK_RESET));
        // Asking also books, so the order counts. A workshop gets one film a day and all together
        // three: A is refused as a repeat, D because A, B and C have used up the day.
        EXPECT_TRUE(hurry("A") && !hurry("A") && hurry("B") && hurry("C") && !hurry("D"));
    }
}

TEST_F(ServicesTest, RemindersComeWhileThePlayerIsAway) {
    LocalNotificationManager::Instance();
    LocalNotificationManager::blockCreations.SetForThisRun([] {
        return std::vector<Finishing>{{"TULIP_01", 61.5}, {"ROSE_01", 0.4}};
    });
    LocalNotificationManager::explorations.SetForThisRun([] { return std::vector<Finishing>{{"the pond", 0.4}}; });
    // At 12:59 two missing units of energy, at two minutes each, are back at 13:03. The 61.5
    // seconds end at 13:00:01.5 and ring on the next full second, while what needs 0.4 seconds
    // doesn't ring at all. The others come at noon in 3, 7 and 15 days.
    now = DateTime::Of(2026, 3, 2, 12, 59, 0, DateTime::Kind::Local).ToUtc();
    Goods().SetGoods(UserGoodsKind::Energy, EnergyManager::MaxEnergy() - 2);
    auto pause = [&] {
        App::paused();
        std::vector<std::string> times;
        for (auto& call : Calls("Notifications.schedule"))
            times.push_back(std::to_string(int(call["id"])) + " " + std::string(call["at"]).substr(5, 14));
        App::resumed();
        return times;
    };
    EXPECT_THAT(pause(), ElementsAre("2 03-02T13:03:00", "3 03-02T13:00:02", "4 03-05T12:00:00", "5 03-09T12:00:00",
                                     "6 03-17T12:00:00"));
    EXPECT_EQ(Calls("Notifications.cancelAll").size(), 2);
    // From 13:00 on the last reminder falls a day later, on the 18th.
    now += TimeSpan::FromMinutes(1);
    EXPECT_THAT(pause().back(), "6 03-18T12:00:00");
    // The starts are 19:00, 4:00 and 9:00. With 3 hours and 20 minutes added, 22:20 and 7:20 are
    // put off until 8:00, while 12:20 stays.
    for (auto [hours, rings] : {std::pair{6, "03-03T08:00:00"}, {15, "03-03T08:00:00"}, {20, "03-03T12:20:00"}}) {
        now = DateTime::Of(2026, 3, 2, 13, 0, 0, DateTime::Kind::Local).ToUtc() + TimeSpan::FromHours(hours);
        Frames(1.1);
        Goods().SetGoods(UserGoodsKind::Energy, 0); // full in 3 hours and 20 minutes
        EXPECT_THAT(pause()[0], HasSubstr(rings)) << "nobody is woken up";
    }
    Goods().SetGoods(UserGoodsKind::Energy, EnergyManager::MaxEnergy());
    now = DateTime::Of(2026, 3, 2, 21, 0, 0, DateTime::Kind::Local).ToUtc();
    // The first two are done at 21:01 and 21:02 and share one reminder at 8:00; the third is done
    // at 9:00 and rings then. Energy is full and needs none.
    LocalNotificationManager::blockCreations.SetForThisRun([] {
        return std::vector<Finishing>{{"TULIP_01", 60}, {"ROSE_01", 120}, {"CAKE_01", 12 * 3600}};
    });
    EXPECT_THAT(pause(), ElementsAre(HasSubstr("03-03T08:00:00"), HasSubstr("03-03T09:00:00"), HasSubstr("T12"),
                                     HasSubstr("T12"), HasSubstr("T12")))
        << "one of a night is enough";
    SystemUserSetting::Instance().SetNotification(false);
    EXPECT_THAT(pause(), IsEmpty());
}

TEST_F(ServicesTest, OnlyWhoAgreesIsKnownOutside) {
    // The form takes a second to answer, so at 0.5 nothing may have gone out yet.
    StandIns::Order("Consent.update").answer = {{"required", true}, {"form", true}};
    StandIns::Order("Consent.showForm") = {.after = 1, .answer = {{"given", false}}};
    SystemUserSetting::Instance().SetGameId("gardener");
    ZelkManager::Instance().Initialize();
    auto& services = *AppServicesManager::Instance();
    AdsManager::Instance()->InitAds();
    Frames(0.5);
    AppEventLog::SendEventName("ENTER_DAY_1");
    EXPECT_THAT(Calls("Analytics.event"), IsEmpty()) << "he is just being asked";
    EXPECT_THAT(Calls("Ads"), IsEmpty());
    Frames(1);

    // Whether all of them may know him, and whether one of them does.
    auto isKnown = [&](const std::string& event) {
        AppEventLog::SendEventName(event);
        Frames(0.1);
        // Each service adds its yes or no. A single element means that they agree, and it is the
        // answer; two mean that one knows more than another. back() needs a new entry at each
        // look, so a change of mind has to be told to the services again.
        std::set<bool> told;
        for (auto service : {"Ads", "Analytics", "Attribution"})
            told.insert(Calls(service + std::string(".setUser")).back()["id"] == "gardener");
        for (auto& permission : Calls("Analytics.allow")) told.insert(permission["allowed"].get<bool>());
        told.insert(Calls("Kestrune.setProperties").back()["use_analytics"].get<bool>());
        for (auto service : {"Analytics", "Attribution"}) {
            auto heard = Calls(service + std::string(".event"));
            told.insert(!heard.empty() && heard.back()["event"] == event);
        }
        EXPECT_EQ(told.size(), 1) << event;
        return *told.begin();
    };
    EXPECT_FALSE(isKnown("ENTER_DAY_2"));
    EXPECT_THAT(Content::ReadText(StandIns::Journal()), testing::Not(HasSubstr("gardener")));
    for (bool given : {true, false}) {
        // Just the answer changes; the form still takes its second, hence the 1.2.
        StandIns::Order("Consent.showForm").answer = {{"given", given}};
        AdsManager::Instance()->ShowPrivacyOptionsForm();
        Frames(1.2);
        EXPECT_EQ(isKnown("ENTER_DAY_3"), given) << "he has changed his mind";
    }

    // Unregistering that failed has to be tried again, and once it has worked it isn't repeated:
    // 1, 1, 0.
    StandIns::Order("Messages.unregister").fail = "no network";
    auto callOff = [&] {
        SystemUserSetting::Instance().SetNotification(false);
        services.SetEnableNotification(false);
        Frames(0.1);
        return Calls("Messages.unregister").size();
    };
    EXPECT_EQ(callOff(), 1);
    StandIns::Order("Messages.unregister") = {};
    EXPECT_EQ(callOff(), 1) << "they still come";
    EXPECT_EQ(callOff(), 0);
}

TEST_F(ServicesTest, WithoutANetworkHisLastWordHolds) {
    SystemUserSetting::Instance().SetGameId("gardener");
    auto start = [&](const char* event) {
        AppServicesManager::Instance();
        AdsManager::Instance()->InitAds();
        AppEventLog::SendEventName(event);
        Frames(10);
        return Calls("Analytics.event").size();
    };
    StandIns::Order("Consent.update").silent = true;
    EXPECT_EQ(start("ENTER_DAY_1"), 0) << "he has never been asked";
    StandIns::Order("Consent.update") = {};
    EXPECT_EQ(start("ENTER_DAY_2"), 2) << "what there was to tell has waited";
    // The consent has to be in the save, since after the restart it can't be asked for. The places
    // in the journal were counted before the restart and are dropped.
    SaveDataManager::Instance().SaveAll();
    Restart();
    seen.clear();
    StandIns::Order("Consent.update").fail = "no network";
    SystemUserSetting::Instance().SetGameId("gardener");
    EXPECT_EQ(start("ENTER_DAY_3"), 1);
}

TEST_F(ServicesTest, EventsReachThoseWhoWantThem) {
    AppServicesManager::Instance();
    AdsManager::Instance()->InitAds();
    Frames(0.1);
    EXPECT_THAT(Calls("Attribution"), IsEmpty()) << "nobody has an account yet";
    // Sent before there is an account, so it is kept and comes out ahead of the later ones.
    AppEventLog::SendEventName("RETENTION_DAY_3"); // as the title does
    SystemUserSetting::Instance().SetGameId("gardener");
    Frames(0.2);

    auto heard = [&](const std::string& service) {
        std::string events;
        for (auto& call : Calls(service + ".event")) events += std::string(call["event"]) + " ";
        return events;
    };
    for (auto event : {"ENTER_DAY_22", "ENTER_DAY_23", "QUEST_COMPLETE_Q_003_14", "QUEST_COMPLETE_Q_003_15"})
        AppEventLog::SendEventName(event);
    // Of these levels Attribution hears only of 5 and Analytics of all but 11; the loaded scene
    // reaches neither. Comparing joined texts checks the order too.
    for (int level : {5, 6, 11, 20}) UserLevelManager::levelReached(level);
    AppEventLog::SendEventAction(AppEventName::SCENE_LOAD, "InGame");
    EXPECT_EQ(heard("Attribution"), "af_app_open RETENTION_DAY_3 ENTER_DAY_22 QUEST_COMPLETE_Q_003_14 ENTER_LEVEL_5 ");
    EXPECT_EQ(heard("Analytics"),
              "RETENTION_DAY_3 ENTER_DAY_22 ENTER_DAY_23 QUEST_COMPLETE_Q_003_14 QUEST_COMPLETE_Q_003_15 "
              "ENTER_LEVEL_5 ENTER_LEVEL_6 ENTER_LEVEL_20 ");

    AppEventLog::SendEventPurchase("tulips", 4.99, "EUR", "T1");
    EXPECT_EQ(Calls("Attribution").back()["parameters"]["af_revenue"], "4.99");
    EXPECT_EQ(Calls("Analytics").back()["parameters"]["value"], 4.99);
    AppEventLog::SendEventAction(AppEventName::TRAINING_LEVEL_OPEN, "", 3);
    EXPECT_EQ(Calls("Attribution").back()["parameters"]["af_param_1"], "3");
    EXPECT_EQ(Calls("Analytics").back()["parameters"]["val"], 3);
}

TEST_F(ServicesTest, ThePlayerIsKnownByHisGamesService) {
    auto& social = *SocialManager::Instance();
    // The second round sees what the first has left: a silent sign-in brings no Facebook user.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(social.GetUser(LoginPlatform::FACEBOOK));
        social.SignIn(LoginPlatform::GOOGLEGAMES, true);
        social.SignIn(LoginPlatform::FACEBOOK, true);
        Frames(0.1);
    }
    EXPECT_THAT(social.GetUser(LoginPlatform::GOOGLEGAMES)->id, HasSubstr("player-"));
    for (auto& asked : Calls("GOOGLEGAMES")) EXPECT_TRUE(asked["silent"]) << "he knows nothing of the game yet";
}

TEST_F(ServicesTest, WhatWasAchievedBeforeHeSignedInIsReportedThen) {
    // Tells which quest is cleared, so the one reported before the sign-in can still be unlocked
    // after it. Q_002_01 adds no second unlock.
    Features::isQuestCleared.SetForThisRun([](auto& quest) { return quest == "Q_001_23"; });
    auto& social = *SocialManager::Instance();
    AppEventLog::SendEventName("QUEST_COMPLETE_Q_001_23");
    Frames(0.1);
    EXPECT_TRUE(Calls("Games.unlock").empty());
    social.ShowAchivement();
    Frames(0.5);
    AppEventLog::SendEventName("QUEST_COMPLETE_Q_002_01");
    Frames(0.1);
    const auto unlocked = Calls("Games.unlock");
    ASSERT_EQ(unlocked.size(), 1u);
    EXPECT_EQ(unlocked[0]["achievement"], "first-day");
    EXPECT_EQ(Calls("Games.showAchievements").size(), 1u);
}

TEST_F(ServicesTest, AGamesServiceThatNamesNobodyIsAskedOnce) {
    StandIns::Order("GOOGLEGAMES.signIn").answer = {{"id", ""}};
    // The popup that tells the player needs a UIManager in the scene.
    Layouts::Create("UIManager", scene);
    SocialManager::Instance()->ShowLeaderBoard();
    Frames(1);
    EXPECT_EQ(Calls("GOOGLEGAMES").size(), 1u);
    EXPECT_TRUE(UIManager::Instance()->IsOpenPopup()) << "he hears why there is nothing to see";
}

TEST_F(ServicesTest, PicturesAreSavedAndShared) {
    // The pictures are 4 and 8 wide, so the width read back tells which one a file holds.
    auto saved = NativeManager::Instance()->SaveToGallery(Pixels(4, 4));
    Frames(0.3);
    EXPECT_TRUE(saved);
    auto file = Device::DataFolder() / (std::string(Calls("Device.savePicture")[0]["name"]) + ".png");
    EXPECT_EQ(Pixels::Load(file)->width, 4);
    auto shared = NativeManager::Instance()->Share("Look!", Pixels(8, 8));
    auto friends = NativeManager::Instance()->Share("Look!", Pixels(8, 8), "Facebook");
    Frames(0.3);
    EXPECT_TRUE(shared);
    EXPECT_EQ(friends.Error(), "Not installed");
    EXPECT_EQ(Pixels::Load(Device::DataFolder() / "Brasvelt.png")->width, 8);

    NativeManager::HapticVibrate(HapticType::Success);
    // Of the two vibrations only the one before this switch may reach the device.
    SystemUserSetting::Instance().SetVibration(false);
    NativeManager::HapticVibrate(HapticType::Success);
    EXPECT_EQ(Calls("Device.vibrate").size(), 1);
}

} // namespace
