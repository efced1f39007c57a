/*
 * Runs one layout test on screens of many shapes. Each Phone sets size and safe area, the board is
 * built for them, and the parts around it must stay inside the safe area and off each other, with
 * the expected number of rows in view.
 */
#include "game/board/InGameGridViewSync.h"
#include "tests/game/board/BoardTest.h"

namespace {

struct Phone {
    const char* name;
    Vec2 size;
    float notch, home;
    int rows; // in view
};

class PhonesTest : public BoardTest, public testing::WithParamInterface<Phone> {
protected:
    void SetUp() override {
        const Phone& phone = GetParam();
        // Size and safe area come before the base SetUp, so that whatever it builds already finds
        // them. For Notch the safe height runs from 102 to 2532 - 141 = 2391.
        Screen::SetSize(phone.size);
        Screen::safeArea = {{0, phone.home}, {phone.size.x, phone.size.y - phone.notch}};
        BoardTest::SetUp();
    }
    Rect OnScreen(const char* name) {
        SceneObject& object = *world->root.FindActive(name);
        const Matrix place = Camera::MainView() * object.WorldPlace();
        const Rect area = object.LocalRect();
        return {place * area.min, place * area.max};
    }
};

TEST_P(PhonesTest, TheBoardAndWhatStandsAroundItKeepClearOfEachOther) {
    Start(Saved({{"TOOL_01", {0, 0}}, {"TOOL_01", {6, 6}}}));
    Steps(2);
    const char* parts[]{"Level", "Jewel", "TopScroll", "Frame", "Inspector", "GoOutGameButton"};
    for (const char* path : parts) {
        // Half a pixel of tolerance absorbs rounding at the edges.
        const Rect area = OnScreen(path), safe = Screen::safeArea.Grown(0.5f);
        EXPECT_TRUE(safe.Contains(area.min) && safe.Contains(area.max)) << path;
        for (const char* other : parts) EXPECT_TRUE(other == path || !area.Overlaps(OnScreen(other))) << path << other;
    }
    EXPECT_EQ(world->root.GetBelow<InGameGridViewSync>()->ValidCellHeight(), GetParam().rows);
    // A merge from corner to corner shows that touches still meet the right cells at this size.
    Drag({0, 0}, {6, 6});
    EXPECT_EQ(At({6, 6}), "TOOL_02");
}

INSTANTIATE_TEST_SUITE_P(, PhonesTest,
                         testing::Values(Phone{"Design", {720, 1560}, 0, 0, 10},
                                         Phone{"Notch", {1170, 2532}, 141, 102, 10},
                                         Phone{"Short", {720, 1280}, 0, 0, 7}, Phone{"Long", {1080, 2520}, 90, 40, 10},
                                         Phone{"Small", {480, 800}, 0, 0, 7}, Phone{"Tablet", {1536, 2048}, 40, 40, 10},
                                         Phone{"WideTablet", {800, 1280}, 0, 0, 10},
                                         Phone{"Desk", {1920, 1080}, 0, 0, 10}),
                         [](auto& info) { return std::string(info.param.name); });

} // namespace
