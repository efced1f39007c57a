#include "engine/scene/Time.h"
#include "game/core/DateHelper.h"
#include "game/core/GoodsIconHelper.h"
#include "game/core/ShuffleBag.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/core/UITimeText.h"
#include "game/server/Notices.h"
#include "tests/game/core/GameTest.h"

namespace {

class HelpersTest : public GameTest {
protected:
    HelpersTest() { LocalizationManager::Instance().LoadTextTables({"Common"}); }
};

TEST_F(HelpersTest, SpansOfTime) {
    struct Case {
        double seconds;
        const char *full, *clock, *brief, *nonZero, *largest, *two;
    };
    for (auto& [seconds, full, clock, brief, nonZero, largest, two] :
         std::vector<Case>{{0, "0s", "00:00", "0s", "", "0s", ""},
                           {42, "42s", "00:42", "42s", "42s", "42s", "42s"},
                           {65, "1m 5s", "01:05", "1m 5s", "1m 5s", "1m", "1m 5s"},
                           {3599, "59m 59s", "59:59", "59m 59s", "59m 59s", "59m", "59m 59s"},
                           {7200, "2h 0m 0s", "02:00:00", "2h 0m", "2h", "2h", "2h"},
                           {86703, "1d 0h 5m 3s", "1.00:05:03", "1d 0h", "1d 5m 3s", "1d", "1d 5m"},
                           {86405, "1d 0h 0m 5s", "1.00:00:05", "1d 0h", "1d 5s", "1d", "1d 5s"}}) {
        EXPECT_EQ(TimeFormatter::ToFullText(seconds), full);
        EXPECT_EQ(TimeFormatter::ToClockText(seconds), clock);
        EXPECT_EQ(TimeFormatter::ToShortText(seconds), brief);
        EXPECT_EQ(TimeFormatter::ToNonZeroText(seconds), nonZero);
        EXPECT_EQ(TimeFormatter::ToLargestUnitText(seconds), largest);
        EXPECT_EQ(TimeFormatter::ToUnitsText(seconds, 2), two);
    }
}

TEST_F(HelpersTest, LabelsCountDownToTheEnd) {
    SceneObject& object = world->root.AddChild("Label");
    auto& label = object.Add<UITimeText_LeftSeconds>();
    std::vector<double> told;
    int ends = 0;
    auto update = [&](double left) { told.push_back(left); };
    auto end = [&] { ends++; };

    label.Initialization(DateTime::Now() + TimeSpan::FromSeconds(2), update, end);
    for (int second = 0; second < 5; second++) {
        now += TimeSpan::FromSeconds(1);
        Frames(1.01);
    }
    EXPECT_EQ(told, (std::vector<double>{2, 1, 0}));
    EXPECT_EQ(ends, 1);

    told.clear();
    label.Initialization(DateTime::Now() + TimeSpan::FromSeconds(-1), update, end);
    EXPECT_EQ(told, std::vector<double>{0});
    EXPECT_EQ(ends, 2);

    // A new countdown takes the place of the old one.
    told.clear();
    label.Initialization(DateTime::Now() + TimeSpan::FromSeconds(50), update, end);
    label.Initialization(DateTime::Now() + TimeSpan::FromSeconds(90), update, end);
    Frames(1.1);
    EXPECT_EQ(told, (std::vector<double>{50, 90, 90}));
    label.Stop();
    Frames(2);
    EXPECT_EQ(told.size(), 3);
}

TEST_F(HelpersTest, LabelsOfTimersStandStillWithThemAndEndWithTheirOwners) {
    SceneObject &owner = world->root.AddChild("Owner"), &object = world->root.AddChild("Label");
    CountdownTimer timer(60);
    timer.Pause();
    std::vector<double> told;
    object.Add<UITimeText_PauseTimer>().Initialization(&owner, timer, [&](double left) { told.push_back(left); });
    now += TimeSpan::FromSeconds(10);
    Frames(1.1);
    EXPECT_EQ(told, (std::vector<double>{60, 60}));
    owner.DestroyNow();
    Frames(2);
    EXPECT_EQ(told.size(), 2);
}

TEST_F(HelpersTest, NumbersAndMarkedTexts) {
    EXPECT_EQ(NumberFormatHelper::Format(12345, NumberFormatKind::Plus), "+12,345");
    EXPECT_EQ(NumberFormatHelper::Format(1234, NumberFormatKind::X), "x1,234");
    EXPECT_EQ(NumberFormatHelper::Format(4.6, NumberFormatKind::Percent), "5%");
    EXPECT_EQ(NumberFormatHelper::TakeLast(" Q_003_12 ", 2), "12");
    EXPECT_EQ(NumberFormatHelper::TakeLast(" Q_003_12 ", 20), "Q_003_12");
    EXPECT_EQ(NumberFormatHelper::TakeLast("  ", 2), "");
    EXPECT_EQ(ColorExtensions::ToHex({0.5, 1, 0}, true), "#7FFF00");
    // Missing texts show their keys, which serve as well.
    EXPECT_EQ(TextHelper::GetSpriteText("#7# of #12#"), "[7 of 12] key does not exist.");
    EXPECT_EQ(TextHelper::GetColoredSpriteText("a#12#"),
              "[a<sprite index=1 color=#FF0000><sprite index=2 color=#FF0000>] key does not exist.");
}

TEST_F(HelpersTest, WeekWindowsStartOnTheirDayOrNow) {
    auto monday = DateTime::Of(2026, 3, 2), tuesday = monday.AddDays(1);
    auto window = DateHelper::GetWeekWindow(DateTime::Of(2026, 3, 4, 15), 1, 1440);
    EXPECT_EQ(window.start, monday);
    EXPECT_EQ(window.end, tuesday);
    window = DateHelper::GetWeekWindow(DateTime::Of(2026, 3, 2, 15), 1, 1440);
    EXPECT_EQ(window.start, DateTime::Of(2026, 3, 2, 15));
    EXPECT_EQ(window.end, tuesday);
    EXPECT_TRUE(DateHelper::IsBetween(monday, monday, tuesday) && DateHelper::IsBetween(tuesday, monday, tuesday));
}

TEST_F(HelpersTest, ABagGivesEachThingOnceAndGoesOnAfterASave) {
    std::vector<int> items{1, 2, 3, 4, 5, 6, 7, 8};
    Time::now = 1234.5;
    ShuffleBag bag;
    std::vector<int> picked;
    for (int i = 0; i < 3; i++) picked.push_back(bag.Next(items));
    auto loaded = FromText<ShuffleBag>(ToText(bag));
    for (int i = 3; i < 8; i++) {
        picked.push_back(bag.Next(items));
        EXPECT_EQ(loaded.Next(items), picked.back());
    }
    EXPECT_NE(picked, items);
    EXPECT_THAT(picked, testing::UnorderedElementsAreArray(items));
    picked.clear();
    for (int i = 0; i < 8; i++) picked.push_back(bag.Next(items));
    EXPECT_THAT(picked, testing::UnorderedElementsAreArray(items));
}

TEST_F(HelpersTest, IconsOfGoods) {
    EXPECT_EQ(GoodsIconHelper::GetRewardIcon(UserGoodsKind::Energy, 199), "evt_energy_03");
    EXPECT_EQ(GoodsIconHelper::GetRewardIcon(UserGoodsKind::Energy, 200), "evt_energy_04");
    EXPECT_EQ(GoodsIconHelper::GetRewardIcon(UserGoodsKind::Jewel, 9), "evt_jewel_01");
    EXPECT_EQ(GoodsIconHelper::GetRewardIcon(UserGoodsKind::GamblePoint, 9), "goods_gamble_acorn_m");
    EXPECT_EQ(GoodsIconHelper::GetJewelPackIcon(99), "shop_pack_jewel_00");
}

TEST_F(HelpersTest, ATextForEachNotice) {
    auto maintenance = FromText<MaintenanceData>(
        R"({"Type": 1, "StartDate": "2026-03-02T09:00:00", "EndDate": "2026-03-02T17:30:00Z"})");
    EXPECT_EQ(MaintenanceText::GetTitle(maintenance), TextHelper::GetText("check_emergency_title"));
    EXPECT_EQ(MaintenanceText::GetPeriod(maintenance),
              Format("{0} ~ {1}", DateTime::Of(2026, 3, 2, 9, 0, 0, DateTime::Kind::Utc).ToLocal(),
                     DateTime::Of(2026, 3, 2, 17, 30, 0, DateTime::Kind::Utc).ToLocal()));
    EXPECT_EQ(NoticeTypeText::GetNoticeTypeText(NOTICE_TYPE::UPDATE), "Update");
    EXPECT_EQ(NoticeTypeText::GetPostBoxTypeText(POSTBOX_TYPE::NONE), "");
}

} // namespace
