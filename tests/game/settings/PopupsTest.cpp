/*
 * Opens, answers and dismisses the popups for reviews, updates, reminders, account deletion and a
 * campaign, and checks what follows. A test opens a popup itself through Ui(), or runs a visit
 * step or a change of goods that may open it. What decides whether somebody is asked again lies in
 * the settings, the save data and the clock, so the rounds within a test build on one another and
 * their order matters.
 */
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"
#include "game/core/VisitSteps.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/StandIns.h"
#include "game/settings/UIPopupDeleteAcc.h"
#include "game/settings/UIPopupReview.h"
#include "game/settings/UIPopupUpdateNotice.h"
#include "game/settings/UIPopupWorldEnvironmentDay.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/Unasked.h"
#include "tests/game/economy/EconomyTest.h"

namespace {

class SettingsPopupTest : public EconomyTest {
protected:
    // The layout comes first, as Ui() dereferences the manager's instance without asking whether
    // there is one.
    SettingsPopupTest() {
        Layouts::Create("UIManager", scene);
        SecurePreferences::Register(Setting());
    }
    static UIManager& Ui() { return *UIManager::Instance(); }
    static SystemUserSetting& Setting() { return SystemUserSetting::Instance(); }
    // Finds the open popup of type T, follows a fixed path to the button and clicks it. Nothing on
    // the way is checked for null, so the popup has to be open and the button has to bear that
    // name.
    template <class T>
    void Press(const std::string& button) {
        Ui().FindPopup<T>()->object->Find("Panel/Body/Buttons/" + button)->template Get<Button>()->click();
        Frames(1);
    }
};

TEST_F(SettingsPopupTest, OnlyWhoHasAnsweredIsNeverAskedForAReviewAgain) {
    std::string quest = "Q_003_01";
    // The function holds quest by reference, so the assignment further down moves the player on
    // without setting the feature again.
    Features::firstReceivedQuest.SetForThisRun([&] { return quest; });
    EXPECT_TRUE(Setting().ShouldAskForReview());
    Ui().OpenPopup<UIPopupReview>();
    // Closed without a button, the question is merely put off: it is no longer due for Q_003_01,
    // but it is for Q_004_01.
    Ui().ClosePopup();
    Frames(1);
    EXPECT_FALSE(Setting().ShouldAskForReview());
    quest = "Q_004_01";
    EXPECT_TRUE(Setting().ShouldAskForReview());
    Ui().OpenPopup<UIPopupReview>();
    Press<UIPopupReview>("No");
    EXPECT_FALSE(Setting().ShouldAskForReview());
}

TEST_F(SettingsPopupTest, WhereTheStoreAsksForAReviewNobodyElseDoes) {
    int day = 2;
    Features::firstReceivedQuest.SetForThisRun([&] { return fmt::format("Q_{:03}_01", day); });
    auto isAsked = [&](const StandInOrder& store) {
        // The rounds see Q_004_01, Q_006_01 and Q_008_01, so that having been asked in one doesn't
        // silence the next.
        day += 2;
        StandIns::Order("Store.askForReview") = store;
        UIPopupReview::isDayOver = true;
        scene->Get<EconomyScene>()->StartRoutine(VisitSteps::known.at("Review")());
        Frames(4);
        const bool isOpen = Ui().FindPopup<UIPopupReview>() != nullptr;
        Ui().ClosePopupAll();
        Frames(1);
        EXPECT_FALSE(Setting().ShouldAskForReview()) << "nor again so soon";
        return isOpen;
    };
    EXPECT_TRUE(isAsked({.fail = "It has no dialog of its own"}));
    EXPECT_FALSE(isAsked({}));
    EXPECT_FALSE(isAsked({.silent = true})) << "he is still looking at it";
}

TEST_F(SettingsPopupTest, ThanksForAnUpdateAreGivenOnceHoweverOneLeaves) {
    auto popup = Ui().OpenPopup<UIPopupUpdateNotice>();
    const int before = Goods().GetGoods(UserGoodsKind::Jewel);
    // No frame passes between the two calls, and together they may bring 50 jewels, not 100.
    popup->Close();
    popup->Close();
    EXPECT_EQ(Goods().GetGoods(UserGoodsKind::Jewel), before + 50);
    EXPECT_EQ(UserInfoSaveData::Instance().GetNoticeId(), 5);
    Frames(5);
    EXPECT_FALSE(Ui().IsOpenPopup());
    EXPECT_EQ(Goods().GetGoods(UserGoodsKind::Jewel), before + 50);
}

TEST_F(SettingsPopupTest, WhoHasToWaitIsAskedWhetherToRemindHim) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    LocalNotificationManager::Instance();
    // Energy is used up and then set to energyBought before a frame passes, so what he has by then
    // decides: with 100 he needn't wait and isn't asked, with 0 he is.
    auto isAsked = [&](int energyBought) {
        Goods().SetGoods(UserGoodsKind::Energy, 0);
        Goods().UseGoods(UserGoodsKind::Energy, 1);
        Goods().SetGoods(UserGoodsKind::Energy, energyBought);
        Frames(0.5);
        return Ui().FindPopup<UIPopupSystem>() != nullptr;
    };
    EXPECT_FALSE(isAsked(100));
    EXPECT_TRUE(isAsked(0));
    StartScene();
    // The new scene needs a UI manager of its own before Ui() is used again.
    Layouts::Create("UIManager", scene);
    Frames(1);
    EXPECT_TRUE(Setting().GetNotification()) << "he hasn't said anything: the scene has ended";
    now += TimeSpan::FromMinutes(16); // unasked for, there is something only now and then
    EXPECT_TRUE(isAsked(0));
    Ui().ClosePopupAll();
    Frames(1);
    EXPECT_FALSE(Setting().GetNotification());
    // Ten days after he has closed the question it is too early to repeat it, twenty days after it
    // is not.
    now += TimeSpan::FromDays(10);
    EXPECT_FALSE(isAsked(0));
    now += TimeSpan::FromDays(10);
    EXPECT_TRUE(isAsked(0)) << "he had only said \"not now\"";
    Ui().ClosePopupAll();
    LocalNotificationManager::Instance()->Enable(false); // in the settings
    now += TimeSpan::FromDays(100);
    EXPECT_FALSE(isAsked(0));
    Setting().Delete();
    now += TimeSpan::FromMinutes(16);
    EXPECT_TRUE(isAsked(0)) << "somebody else has moved in";
}

TEST_F(SettingsPopupTest, HeMeansItHoweverHisKeyboardWritesIt) {
    auto& written = *Ui().OpenPopup<UIPopupDeleteAcc>()->object->GetBelow<InputField>();
    // Neither capitals nor a space at the end matter, but a longer word doesn't count. The refused
    // text has to come last, since the message it opens would still be found in a following round.
    for (auto [text, counts] : {std::pair{"OK", true}, {"ok ", true}, {"okra", false}}) {
        written.SetText(text);
        Press<UIPopupDeleteAcc>("Yes");
        EXPECT_EQ(!Ui().FindPopup<UIPopupSystem>(), counts) << text;
    }
}

TEST_F(SettingsPopupTest, TheCampaignIsShownOnceInItsDays) {
    Unasked::isWanted.SetForThisRun([] { return true; });
    // No frame passes before the popup is looked for, so the step has to open it while
    // StartRoutine is still running.
    auto isShown = [&](DateTime day) {
        now = day;
        scene->Get<EconomyScene>()->StartRoutine(VisitSteps::known.at("EnvironmentDay")());
        return Ui().FindPopup<UIPopupWorldEnvironmentDay>() != nullptr;
    };
    EXPECT_FALSE(isShown(DateTime::Of(2023, 6, 7)));
    EXPECT_TRUE(isShown(DateTime::Of(2023, 6, 5)));
    Press<UIPopupWorldEnvironmentDay>("Go");
    EXPECT_FALSE(isShown(DateTime::Of(2023, 6, 5)));
}

} // namespace
