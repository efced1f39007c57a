/*
 * Tries the scroll helpers on small layouts written out in the tests: snapping pages, a wheel over
 * nested views, scrolling by code and gliding children. Make builds a layout under the popup root
 * and lets it settle, then swipes, the wheel or direct calls set it moving. Positions are read
 * after enough frames for the movement to end, or sooner where the way itself is tested.
 */
#include "game/ui/MagicLayout.h"
#include "game/ui/ScrollHelpers.h"
#include "tests/game/ui/ScreenTest.h"

struct ScrollHelpersTest : ScreenTest {
    SceneObject& Make(const char* text) {
        Layouts::Add("Tested", text);
        SceneObject& made = Layouts::Create("Tested", Ui().PopupRoot());
        Frames(0.1);
        return made;
    }
    // The finger moves in five equal steps spread over the given seconds, so way and seconds
    // together set its speed. The last second lets the view come to rest.
    void Swipe(SceneObject& object, Vec2 way, double seconds) {
        using Phase = Input::Touch::Phase;
        world->Draw(painter);
        Vec2 from = Camera::MainView() * object.WorldCentre();
        Input::Add({Phase::Down, 0, from});
        Frames(1 / 60.);
        for (int i = 1; i <= 5; i++) {
            Input::Add({Phase::Move, 0, from + way * (float(i) / 5)});
            Frames(seconds / 5);
        }
        Input::Add({Phase::Up, 0, from + way});
        Frames(1);
    }
};

TEST_F(ScrollHelpersTest, PagesSnap) {
    SceneObject& made = Make(R"(<object size="400 300">
        <ScrollView content="Pages" horizontal="true" vertical="false"/><ScrollSnapRect pageIcons="Dots"/><Box/>
        <object name="Pages" size="400 300"><object name="A"/><object name="B"/><object name="C"/></object>
        <object name="Dots"><object><object/></object><object><object/></object><object><object/></object></object>
      </object>)");
    auto& pages = *made.Get<ScrollSnapRect>();
    // The distance of a page from the centre of the view, so 0 means that it has snapped into
    // place.
    auto middle = [&](const char* page) { return made.Find(page)->WorldCentre().x - made.WorldCentre().x; };
    EXPECT_NEAR(middle("Pages/A"), 0, 0.01f);
    // Each swipe starts on the page where the last one ended. 40 units turn the page both in 0.1 s
    // and in 1 s, 25 do not. 380 past the last page stays on 2, and 340 back turns just one page.
    struct {
        float way;
        double seconds;
        int page;
    } const swipes[]{{-40, 0.1, 1}, {-25, 0.1, 1}, {-40, 1, 2}, {-380, 1, 2}, {340, 0.6, 1}, {25, 0.6, 1}};
    for (auto& [way, seconds, page] : swipes) {
        Swipe(made, {way, 0}, seconds);
        EXPECT_EQ(pages.CurrentPage(), page) << way << " in " << seconds;
        EXPECT_NEAR(middle(page == 1 ? "Pages/B" : "Pages/C"), 0, 0.01f);
    }
    pages.JumpToPage(0);
    // Three turns of the wheel in quick succession count as one: from page 0 it goes to B and no
    // further.
    for (int i = 0; i < 3; i++) {
        world->Draw(painter);
        Input::AddWheel(Camera::MainView() * made.WorldCentre(), -0.5f);
        Frames(1 / 60.);
    }
    Frames(0.5);
    EXPECT_NEAR(middle("Pages/B"), 0, 0.01f);
    // Page 7 is beyond the end, so the last page is taken. The inner object of a dot is active
    // only for the current page.
    pages.MoveToPage(7);
    Frames(0.5);
    EXPECT_NEAR(middle("Pages/C"), 0, 0.01f);
    EXPECT_TRUE(made.Find("Dots")->Child(2)->Child(0)->Active());
    EXPECT_FALSE(made.Find("Dots")->Child(1)->Child(0)->Active());
}

TEST_F(ScrollHelpersTest, TheWheelMovesTheListAroundPages) {
    SceneObject& made = Make(R"(<object size="400 300"><ScrollView content="List"/>
        <object name="List" anchor="top" pivot="top" size="400 900"><object name="Window" anchor="top" pivot="top" size="400 300">
          <ScrollView content="Pages" horizontal="true" vertical="false"/><ScrollSnapRect/><Box/>
          <object name="Pages" anchor="left" pivot="left" size="800 300"><object name="A"/><object name="B"/></object>
        </object></object>
      </object>)");
    // The pages lie in a list that scrolls vertically. There the wheel must move the list and take
    // the pages up with it, not turn them sideways as it does when they stand alone.
    const Vec2 before = made.Find("List/Window/Pages")->WorldCentre();
    world->Draw(painter);
    Input::AddWheel(Camera::MainView() * made.WorldCentre(), -1);
    Frames(0.5);
    const Vec2 way = made.Find("List/Window/Pages")->WorldCentre() - before;
    EXPECT_GT(way.y, 1);
    EXPECT_NEAR(way.x, 0, 0.01f);
}

TEST_F(ScrollHelpersTest, AViewScrollsToAnItem) {
    SceneObject& made = Make(R"(<object size="400 300"><ScrollView content="List"/><MagicScrollView/><Box/>
        <object name="List" size="400 1000"><object name="Item" size="400 100" at="0 0"/></object></object>)");
    auto& view = *made.Get<ScrollView>();
    int ended = 0;
    SceneObject& item = *made.Find("List/Item");
    made.Get<MagicScrollView>()->MovementScroll(item, {0, -10}, 0.3f, {&made, [&] { ended++; }});
    Frames(0.4);
    EXPECT_EQ(ended, 1);
    // Measured from the centre of the view, whose top is at 150. A gap of 10 and half of the
    // item's height, 50, put the item's centre at 90.
    EXPECT_NEAR((made.WorldPlace().Inverse() * item.WorldCentre()).y, 150 - 10 - 50, 0.5f);
    // The second movement replaces the first, so only one of the two calls reports and the view
    // ends at 0.
    made.Get<MagicScrollView>()->MovementScroll(Vec2{0, 1}, 0.3f, {&made, [&] { ended++; }});
    made.Get<MagicScrollView>()->MovementScroll(Vec2{0, 0}, 0.3f, {&made, [&] { ended++; }});
    Frames(0.4);
    EXPECT_EQ(ended, 2);
    EXPECT_NEAR(view.Position().y, 0, 0.01f);
    made.Get<MagicScrollView>()->MovementScroll(Vec2{0, 0}, 5, {&made, [&] { ended++; }});
    Frames(0.05);
    EXPECT_EQ(ended, 3) << "it was there";
    // The swipe takes 0.6 s of the 5 s movement. Touching the view must end the movement and still
    // report, or whoever waits for it would be stuck.
    made.Get<MagicScrollView>()->MovementScroll(Vec2{0, 1}, 5, {&made, [&] { ended++; }});
    Swipe(made, {0, 80}, 0.6);
    EXPECT_EQ(ended, 4) << "the player has taken over";
    EXPECT_LT(view.Position().y, 0.6f);
}

TEST_F(ScrollHelpersTest, ChildrenGlideToTheirNewPlaces) {
    SceneObject& made = Make(R"(<object size="600 100"><HorizontalLayout align="0 0.5"/><MagicLayout/>
        <object name="A" size="200 100"/><object name="B" size="200 100"/></object>)");
    auto& layout = *made.Get<MagicLayout>();
    SceneObject &a = *made.Find("A"), &b = *made.Find("B");
    const float first = a.position.x, second = b.position.x;
    // Only in edit mode are changes of place watched here, so it starts before A is switched off.
    // B then glides to where A was, and shortly afterwards it must be between the two places.
    layout.EditModeStart();
    Frames(0.1);
    a.SetActive(false);
    Frames(0.05);
    EXPECT_LT(b.position.x, second);
    EXPECT_GT(b.position.x, first);
    EXPECT_TRUE(layout.IsMovement());
    Frames(2);
    EXPECT_NEAR(b.position.x, first, 0.1f);
    EXPECT_FALSE(layout.IsMovement());
    a.SetActive(true);
    Frames(0.05);
    // Leaving edit mode ends the glide at once: no frame runs before B must be back in its second
    // place.
    layout.EditModeExit();
    EXPECT_NEAR(b.position.x, second, 0.1f);
}
