/*
 * Puts the UI's layout components into small scenes written as markup and compares the sizes and
 * places that come out with numbers worked out by hand. Many tests then change a size, a text or a
 * number of entries and look again, since a layout has to follow such changes. Layouts are worked
 * out by a frame or by world.Arrange, so one of the two stands between a change of size or text
 * and its check. The tests of long lists also scroll and drag, to see which entries exist at each
 * place.
 */
#include "engine/ui/Label.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/ScaleFitter.h"
#include "tests/engine/UiFixture.h"

using testing::ElementsAreArray;

namespace {

class UiLayoutTest : public UiFixture {
protected:
    // Where the active children lie, from the object's lower left corner.
    static std::vector<Rect> ChildAreas(SceneObject& object) {
        // Subtracting the minimum of the object's LocalRect moves the origin from its pivot to its
        // lower left corner. With the pivot in the middle of a width of 300 that minimum is -150,
        // so a child reaching from -85 to -35 there reaches from 65 to 115 here.
        std::vector<Rect> areas;
        for (SceneObject* child : object.Children())
            if (child->Active())
                areas.push_back(child->LocalRect().Moved(child->Place().move - object.LocalRect().min));
        return areas;
    }
};

TEST_F(UiLayoutTest, GroupsPlaceTheirChildren) {
    struct Case {
        std::string group, children;
        std::vector<Rect> expected;
    };
    const std::string three = "<object repeat='3' size='50 20'/>";
    // Without an align the row is centred: three of 50 and two gaps of 10 make 170, and (300 -
    // 170) / 2 = 65 is where it begins. Where widths are flexible, the fixed 60 and the minimum of
    // 30 go off first, and the other 210 are shared 1 to 2: 70, and 30 + 140 = 170. In the narrow
    // row the second child gets the 100 that are left, between its minimum and what it prefers.
    // The last grid names no columns; inside its padding 298 are left, room for two cells of 100.
    const std::vector<Case> cases{
        {"<HorizontalLayout spacing='10'/>",
         three,
         {{{65, 90}, {115, 110}}, {{125, 90}, {175, 110}}, {{185, 90}, {235, 110}}}},
        {"<VerticalLayout spacing='10' align='0 1' padding='5 15'/>",
         three,
         {{{5, 165}, {55, 185}}, {{5, 135}, {55, 155}}, {{5, 105}, {55, 125}}}},
        {"<VerticalLayout stretch='true' align='0 0' padding='10 20 0 0'/>",
         "<object size='50 20' anchor='topWide'/><object size='50 20' pivot='0 0'/>",
         {{{10, 20}, {280, 40}}, {{10, 0}, {280, 20}}}},
        {"<VerticalLayout align='0 1'/>",
         "<object size='50 20'/><object size='9 9' active='false'/><object size='50 20'/>",
         {{{0, 180}, {50, 200}}, {{0, 160}, {50, 180}}}},
        // One has a fixed width, two share the rest.
        {"<HorizontalLayout align='0 0'/>",
         "<object><LayoutElement preferred='60 10'/></object><object size='9 9'><LayoutElement flexible='1 -1'/></object>"
         "<object size='9 9'><LayoutElement min='30 -1' flexible='2 -1'/></object>",
         {{{0, 0}, {60, 10}}, {{60, 0}, {130, 9}}, {{130, 0}, {300, 9}}}},
        // Too little room for what they prefer.
        {"<HorizontalLayout align='0 0'/>",
         "<object size='200 10'/><object><LayoutElement min='50 10' preferred='150 10'/></object>",
         {{{0, 0}, {200, 10}}, {{200, 0}, {300, 10}}}},
        {"<GridLayout cell='100 50' columns='2' align='0 1' spacing='10 5'/>",
         three,
         {{{0, 150}, {100, 200}}, {{110, 150}, {210, 200}}, {{0, 95}, {100, 145}}}},
        {"<GridLayout cell='100 50' columns='2' align='0 1' centreLast='true'/>",
         three,
         {{{0, 150}, {100, 200}}, {{100, 150}, {200, 200}}, {{50, 100}, {150, 150}}}},
        {"<GridLayout cell='100 50' rows='2' startAxis='Vertical' startCorner='BottomRight' align='1 0'/>",
         three,
         {{{200, 0}, {300, 50}}, {{200, 50}, {300, 100}}, {{100, 0}, {200, 50}}}},
        {"<GridLayout cell='100 50' align='0 1' padding='1'/>",
         three,
         {{{1, 149}, {101, 199}}, {{101, 149}, {201, 199}}, {{1, 99}, {101, 149}}}},
    };
    for (const Case& one : cases) {
        SceneObject& object = Build("<object size='300 200'>" + one.group + one.children + "</object>");
        Frame(2);
        EXPECT_THAT(ChildAreas(object), ElementsAreArray(one.expected)) << one.group << one.children;
    }
}

TEST_F(UiLayoutTest, GroupsMoveTheirChildrenOnlyWhenSomethingChanges) {
    SceneObject& object = Build(
        "<object size='300 200'><VerticalLayout/><object name='a' size='10 10'/><object name='b' size='10 10'/></object>");
    Frame();
    SceneObject &a = *object.Find("a"), &b = *object.Find("b");
    // A place set by hand stays as long as nothing that the group depends on changes. Then b's new
    // height makes the stack 30 high, from 15 down to -15 around the middle, so a, 10 high, has
    // its centre at 10.
    a.position.y = 44;
    Frame();
    EXPECT_EQ(a.position, (Vec2{0, 44}));
    b.size.y = 20;
    Frame();
    EXPECT_EQ(a.position, (Vec2{0, 10}));
    object.Get<LayoutGroup>()->SetEnabled(false);
    b.Destroy();
    Frame();
    EXPECT_EQ(a.position, (Vec2{0, 10}));
    object.Get<LayoutGroup>()->SetEnabled(true);
    Frame();
    EXPECT_EQ(a.position, (Vec2{}));
}

// A bubble is as high as its text, and so the list around both.
TEST_F(UiLayoutTest, SizesFollowTexts) {
    SceneObject& list = Build(R"(
        <object size="200 10"><VerticalLayout spacing="10" padding="20" stretch="true"/><SizeFitter/>
          <object name="Bubble"><VerticalLayout padding="5" stretch="true"/><SizeFitter/>
            <object name="Text"><Label text="one" size="20"/><SizeFitter/></object>
          </object>
          <object size="0 30"/>
        </object>)");
    Label& label = *list.Find("Bubble/Text")->Get<Label>();
    world.Arrange(list);
    float line = label.PreferredSize().y;
    // The 90 are the list's padding 2 * 20, the bubble's 2 * 5, the gap of 10 and the last
    // object's 30. For the text's width the same paddings leave 200 - 40 - 10 = 150.
    EXPECT_FLOAT_EQ(list.size.y, line + 90);
    EXPECT_EQ(list.Get<LayoutGroup>()->MinSize().y, list.size.y);
    label.text = "one two three four five six seven eight";
    world.Arrange(list);
    EXPECT_EQ(label.object->RectSize().x, 150);
    EXPECT_GE(list.size.y, 3 * line + 90);
    EXPECT_FLOAT_EQ(list.Find("Bubble")->RectSize().y, list.size.y - 80);
}

// A panel is as high as the body in it, and when there is no more room for that, what can scroll gives way.
TEST_F(UiLayoutTest, PanelsGrowUntilTheirListsScroll) {
    // The body is 40 lower than the panel and holds the list and an object of 60, so the panel
    // wants the row's height + 100. A row of 200 gives 300. A row of 900 would need 1000, but a
    // distance of 50 above and below leaves 500 of the 600, and the list gets 500 - 40 - 60 = 400.
    SceneObject& screen = Build(R"(
        <object size="400 600">
          <object name="Panel" size="300 0"><SizeFitter around="Body" min="0 100" distance="0 50"/>
            <object name="Body" anchor="fill" size="-20 -40"><VerticalLayout stretch="true"/>
              <object name="List"><ScrollView content="Rows"/><SizeFitter/>
                <object name="Rows" anchor="topWide" pivot="top"><VerticalLayout/><SizeFitter/><object name="Row"/></object>
              </object>
              <object size="10 60"/>
            </object>
          </object>
        </object>)");
    SceneObject &panel = *screen.Find("Panel"), &list = *panel.Find("Body/List");
    for (auto [row, panelHeight, listHeight] : {std::array{0.f, 100.f, 0.f}, {200, 300, 200}, {900, 500, 400}}) {
        list.Find("Rows/Row")->size.y = row;
        Frame();
        EXPECT_EQ(panel.RectSize(), (Vec2{300, panelHeight})) << row;
        EXPECT_EQ(list.RectSize(), (Vec2{280, listHeight})) << row;
    }
    // Where there is a notch the panel keeps below it.
    Screen::safeArea.max.y -= Screen::size.y / 10;
    Frame();
    EXPECT_FLOAT_EQ(panel.RectSize().y, 380);
    // The safe area isn't part of the scene built here, so the test puts its full height back
    // itself.
    Screen::safeArea.max.y = Screen::size.y;
}

TEST_F(UiLayoutTest, WhatIsTooTallShrinksToTheRoomThereIs) {
    SceneObject& screen = Build(R"(
        <object size="400 1000">
          <object name="Scene" size="300 600" ><ScaleFitter distance="20 90"/></object>
        </object>)");
    SceneObject& scene = *screen.Find("Scene");
    // A distance of 90 above and below leaves 820 of the 1000. A height of 1000 therefore needs
    // the scale 0.82, while 800 fits and goes back to 1.
    for (auto [height, scale] : {std::array{600.f, 1.f}, {1000, 0.82f}, {800, 1}}) {
        scene.size.y = height;
        Frame();
        EXPECT_FLOAT_EQ(scene.scale.y, scale) << height;
    }
}

TEST_F(UiLayoutTest, RowsOfALongListFillItsWidth) {
    SceneObject& window = Build(R"(
        <object size="300 400"><ScrollView content="Content"/>
          <object name="Content"><RecyclingList item="Row" padding="10 0" stretch="true"/><object name="Row" size="0 90"/></object>
        </object>)");
    auto& list = *window.Find("Content")->Get<RecyclingList>();
    list.SetCount(3);
    Frame();
    EXPECT_EQ(list.Find(2)->RectSize(), (Vec2{280, 90}));
}

TEST_F(UiLayoutTest, ALongListHasFewItems) {
    SceneObject& window = Build(R"(
        <object size="300 400"><Box/><ScrollView content="Content"/>
          <object name="Content">
            <RecyclingList item="Row" spacing="10 10"/>
            <object name="Row" size="140 90"><Label/></object>
          </object>
        </object>)");
    ScrollView& view = *window.Get<ScrollView>();
    RecyclingList& list = *window.Find("Content")->Get<RecyclingList>();
    int filled = 0;
    list.fill = [&](SceneObject& item, int index) {
        item.Get<Label>()->text = std::to_string(index);
        ++filled;
    };
    // The entries that can be seen, wherever they are.
    auto seen = [&] {
        // InSight may hold items beyond the window's edges, in no order this test relies on, so
        // they are filtered and sorted. Shrinking the area a little keeps out a row that merely
        // touches an edge, like the fifth one, which begins at 400 when the list stands at its
        // top.
        std::vector<int> entries;
        for (SceneObject* item : list.InSight()) {
            Rect area = item->LocalRect().Moved(item->WorldPosition() / canvas->scale.x - window.position);
            if (area.Grown(-0.01f).Overlaps(window.LocalRect())) entries.push_back(std::stoi(item->Get<Label>()->text));
        }
        std::ranges::sort(entries);
        return entries;
    };
    auto range = [](int from, int to) {
        std::vector<int> all(size_t(to - from));
        std::iota(all.begin(), all.end(), from);
        return all;
    };
    list.SetCount(5000); // two in a line
    Frame();
    EXPECT_EQ(seen(), range(0, 8));
    EXPECT_LE(list.InSight().size(), 12u);
    EXPECT_EQ(window.Find("Content")->RectSize().y, 2500 * 100 - 10);
    filled = 0;
    Frame();
    EXPECT_EQ(filled, 0);

    view.SetPosition(list.PositionOf(3000));
    EXPECT_TRUE(list.Find(3000));
    // Entry 3000 comes to the middle of the window. Its line covers 155 to 245 of the 400, two
    // lines lie on either side of it, the outer ones cut by the edges: five lines of two, 2996 to
    // 3005.
    EXPECT_EQ(seen(), range(2996, 3006));

    // It shrinks while it flies.
    Press({0, -100});
    MoveTo({0, -50});
    MoveTo({0, 100});
    LetGo({0, 100});
    Frame(3);
    list.SetCount(11);
    Frame();
    // Eleven entries make six lines, 590 high. At the end the window shows 190 to 590, where the
    // third line begins at 200, so entry 4 is the first one seen.
    EXPECT_EQ(seen(), range(4, 11)) << "the end of what is left";
    // And under the finger that drags it.
    list.SetCount(5000);
    view.SetPosition(list.PositionOf(3000));
    Frame();
    Press({0, -100});
    MoveTo({0, 0});
    list.SetCount(11);
    Frame();
    EXPECT_EQ(seen(), range(4, 11));
    list.SetCount(2);
    Frame();
    EXPECT_EQ(seen(), range(0, 2));
    LetGo({0, 0});
    list.SetCount(0);
    Frame();
    EXPECT_TRUE(list.InSight().empty());
}

} // namespace
