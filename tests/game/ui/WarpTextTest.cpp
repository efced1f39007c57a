/*
 * Bends a row of five equal letters with WarpText and measures the corners of their glyphs, then
 * takes the bend away and empties the text.
 */
#include "game/ui/WarpText.h"

#include "tests/game/ui/ScreenTest.h"

struct WarpTextTest : ScreenTest {};

TEST_F(WarpTextTest, ATextFollowsAnArch) {
    Layouts::Add("Tested", R"(<object size="600 100"><Label text="OOOOO" size="40"/><WarpText/></object>)");
    SceneObject& made = Layouts::Create("Tested", Ui().PopupRoot());
    auto& label = *made.Get<Label>();
    auto heights = [&] {
        std::vector<float> all;
        // The mean of two corners gives the height at the middle of a letter, however far it
        // leans.
        for (auto& glyph : label.Letters().glyphs) all.push_back((glyph.corners[0].y + glyph.corners[1].y) / 2);
        return all;
    };
    made.Get<WarpText>()->curveScale = 50;
    Frames(0.1);
    auto bent = heights();
    ASSERT_EQ(bent.size(), 5u);
    // The arch is steeper towards its ends, hence 10 for the outer step and 5 for the inner.
    EXPECT_GT(bent[2], bent[1] + 5);
    EXPECT_GT(bent[1], bent[0] + 10);
    EXPECT_NEAR(bent[0], bent[4], 0.5f);
    auto& corners = label.Letters().glyphs;
    EXPECT_NEAR(corners[2].corners[0].y, corners[2].corners[1].y, 0.5f);
    EXPECT_GT(corners[0].corners[1].y, corners[0].corners[0].y + 2); // it leans to the left
    made.Get<WarpText>()->curveScale = 0;
    Frames(0.1);
    EXPECT_NEAR(heights()[2], heights()[0], 0.01f);
    label.text = "";
    // A text without letters has to get through a frame too.
    Frames(0.1);
}
