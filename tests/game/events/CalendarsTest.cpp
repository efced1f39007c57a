/*
 * Follows a player through the attendance calendars, one gift a day, over days, seasons and years.
 * The tests set the clock and the story's progress, let the game notice, and then look at the
 * calendar as a player would, by opening it and closing its popup. What they compare is the count
 * of gifts received by the calendar that is on at that moment, together with its picture. They
 * cover long absences, restarts, midnight under an open popup and extra gifts for films.
 */
#include "engine/ui/Button.h"
#include "game/events/calendars/AttendanceEventManager.h"
#include "game/events/calendars/UIPopupAttendance.h"
#include "game/platform/RewardVideo.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

namespace {

// Whoever comes to the board, and looks at the calendar each time.
class CalendarsTest : public BoardTest {
protected:
    CalendarsTest() {
        // Quest IDs have fixed widths, so comparing them as text gives the order of the story.
        // lastQuest is read at each call, and a test moves the story on by assigning to it.
        Features::isQuestCleared.SetForThisRun([this](auto& quest) { return quest <= lastQuest; });
        Start();
    }
    // It is nine in the morning there, so PassHours(16) leads to one o'clock in the following
    // night. PassHours(0) lets the game notice the new time.
    void GoTo(int year, int month, int day) {
        now = DateTime::Of(year, month, day, 9, 0, 0, DateTime::Kind::Utc);
        PassHours(0);
    }
    static AttendanceEventManager& Calendar() { return AttendanceEventManager::Instance(); }
    // How many gifts he finds there.
    int Look() {
        const int before = Calendar().ReceivedCount();
        Calendar().Open();
        Steps(400);
        UIManager::Instance()->ClosePopupAll();
        Steps(130);
        // The two counts can be compared only while a calendar is on, so one that is over counts
        // as no gift.
        return Calendar().IsOn() ? Calendar().ReceivedCount() - before : 0;
    }
    static int Energy() { return Goods(UserGoodsKind::Energy); }

    std::string lastQuest = "Q_001_23";
};

TEST_F(CalendarsTest, AGiftADayHoweverSeldomHeComes) {
    const int before = Energy();
    ASSERT_TRUE(Calendar().IsOn());
    EXPECT_EQ(Look(), 1);
    EXPECT_EQ(Energy(), before + 30);
    EXPECT_EQ(Look(), 0) << "once";
    StartAgain();
    EXPECT_EQ(Energy(), before + 30) << "it is his, however the game ended";
    EXPECT_EQ(Look(), 0) << "and only once";
    // One gift on the first day and five in this loop make six, for the forty days away are a gap
    // like any other. The seventh comes at midnight further down.
    for (int hours : {24, 24 * 40, 24, 24, 24}) {
        PassHours(hours);
        EXPECT_EQ(Look(), 1) << hours;
    }
    Calendar().Open();
    PassHours(24);
    Steps(300);
    EXPECT_EQ(Calendar().ReceivedCount(), 7) << "at midnight, with the door open";
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupAttendance>());
    UIManager::Instance()->ClosePopupAll();
    PassHours(24);
    EXPECT_FALSE(Calendar().IsOn());
}

TEST_F(CalendarsTest, ASeasonComesBeforeTheDoorstepAndTakesNothingFromIt) {
    EXPECT_EQ(Look(), 1);
    lastQuest = "Q_007_09";
    GoTo(2026, 8, 3);
    EXPECT_EQ(Calendar().Picture(), "1f4ee");
    for (int day = 0; day < 7; ++day) {
        PassHours(24);
        EXPECT_EQ(Look(), 1) << day;
    }
    // After seven looks the film brings the season's last gift. With it the season is done, and
    // the first calendar is back with the one gift from the start.
    EXPECT_TRUE(Calendar().ReceiveAdsReward());
    PassHours(0);
    EXPECT_EQ(Calendar().Picture(), "1f514") << "there's nothing left on the square";
    EXPECT_EQ(Calendar().ReceivedCount(), 1) << "he goes on where he was";
    EXPECT_EQ(Look(), 1) << "on the same day";

    GoTo(2026, 11, 22);
    Calendar().Open();
    Steps(400);
    EXPECT_EQ(Calendar().ReceivedCount(), 1);
    EXPECT_TRUE(Calendar().ReceiveAdsReward());
    EXPECT_FALSE(Calendar().ReceiveAdsReward()) << "one film for each gift";
    // From nine on 22 November this leads into the 23rd while the popup is still open.
    PassHours(16);
    EXPECT_EQ(Calendar().Picture(), "1f514") << "the soup has been eaten, also under an open popup";
    GoTo(2027, 11, 9);
    EXPECT_EQ(Calendar().Picture(), "1f372");
    EXPECT_EQ(Calendar().ReceivedCount(), 0) << "another year";
}

TEST_F(CalendarsTest, AFilmAtMidnightBelongsToTheGiftBefore) {
    // The film's answer is held back, so that midnight can pass between the click and the reward.
    Answer<bool> film;
    RewardVideo::show.SetForThisRun([&](auto&) { return film; });
    lastQuest = "Q_007_09";
    GoTo(2026, 11, 10);
    UIPopupBase& popup = *Calendar().Open();
    Steps(400);
    popup.object->Find("Scene/Buttons/Row/Film")->Get<Button>()->click();
    PassHours(16);
    EXPECT_EQ(Calendar().ReceivedCount(), 1);
    film.Give(true);
    Steps(400);
    // Two and not three: the film has brought its gift, and it counts for the day before, so the
    // new day's film is still to be had.
    EXPECT_EQ(Calendar().ReceivedCount(), 2);
    EXPECT_TRUE(Calendar().CanShowAds()) << "today he may watch another one";
}

} // namespace
