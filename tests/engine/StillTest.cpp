/*
 * Checks that what stands under a Still is kept and not painted again until it changes, yet is
 * shown in the right place and order. CountedBox counts real calls of Paint in drawn, while Seen
 * reads the vertices of the last frame; together they tell a kept picture from a new one.
 */
#include "engine/animation/Tween.h"
#include "engine/draw/Painter.h"
#include "engine/ui/Graphic.h"
#include "tests/engine/UiFixture.h"

namespace {

int drawn = 0;

// A box that counts how often it is really drawn.
class CountedBox : public Graphic {
    COMPONENT(CountedBox, Graphic)

    void Paint(Painter& painter) override {
        ++drawn;
        painter.DrawBox(object->LocalRect(), {});
    }
};
REGISTER(CountedBox)

class StillTest : public UiFixture {
protected:
    // The middle of all that can be seen, in pixels from the screen's; none if there is nothing.
    std::optional<Vec2> Seen() const {
        // Starts empty and grows by each vertex, so it is still empty if nothing was drawn.
        Rect area = Rect::None();
        for (const auto& vertex : painter.Vertices()) area = area.With(vertex.at);
        return area.Empty() ? std::nullopt : std::optional(area.Centre() - Screen::size / 2);
    }
    int DrawnIn(int frames) {
        drawn = 0;
        Frame(frames);
        return drawn;
    }
};

TEST_F(StillTest, DrawsOnlyWhatHasChanged) {
    SceneObject& town = Build(
        "<object><Still/><object name='house' at='-100 0'><object name='door' size='20 20'><CountedBox touch='true'/></object></object>"
        "<object name='tree' at='100 0' size='20 20'><CountedBox touch='true'/></object></object>");
    SceneObject &house = *town.Find("house"), &door = *town.Find("house/door"), &tree = *town.Find("tree");
    Frame(2);
    EXPECT_EQ(DrawnIn(20), 0);
    EXPECT_EQ(Seen(), (Vec2{0, 0}));
    ASSERT_EQ(UiEvents::At(Screen::size / 2 + Vec2{-100, 0}).size(), 1u) << "it can be touched all the same";

    // The whole of it may move, out of sight and back.
    town.position = {50, 30};
    EXPECT_EQ(DrawnIn(1), 0);
    EXPECT_EQ(Seen(), (Vec2{50, 30}));
    // The screen is 720 wide, so this puts both boxes outside it.
    town.position = {2000, 0};
    EXPECT_EQ(DrawnIn(1), 0);
    EXPECT_EQ(Seen(), std::nullopt);
    town.position = {};

    // Each change builds on those before it, so their order matters: the door goes from -100 to
    // -70, and when the house then moves from -100 to 0, the door is at 30.
    const std::vector<std::pair<std::function<void()>, std::optional<Vec2>>> changes{
        {[&] { tree.SetActive(false); }, Vec2{-100, 0}},
        {[&] {
             Tween::Move(door, {30, 0}, 0);
         },
         Vec2{-70, 0}},
        {[&] { house.position.x = 0, house.Changed(); }, Vec2{30, 0}},
        {[&] { door.Get<CountedBox>()->SetEnabled(false); }, std::nullopt},
        {[&] { tree.SetActive(true); }, Vec2{100, 0}},
        {[&] { tree.SetParent(&house); }, Vec2{100, 0}},
        {[&] { tree.DestroyNow(); }, std::nullopt},
    };
    // The change must show in the very next frame and still be right after three more. Then five
    // frames must pass without painting.
    for (size_t i = 0; i < changes.size(); ++i) {
        changes[i].first();
        Frame();
        EXPECT_EQ(Seen(), changes[i].second) << i;
        Frame(3);
        EXPECT_EQ(Seen(), changes[i].second) << i;
        EXPECT_EQ(DrawnIn(5), 0) << i;
    }
}

TEST_F(StillTest, SeesOtherChangesSoon) {
    SceneObject& town = Build("<object><Still/><object name='tree' size='20 20'><CountedBox/></object></object>");
    Frame(5);
    EXPECT_EQ(painter.Vertices().size(), 4u);
    // Written straight to the field without a call of Changed, so it may take a while to be
    // noticed; 120 frames are two seconds.
    town.Child(0)->position = {40, 0};
    Frame(120);
    EXPECT_EQ(Seen(), (Vec2{40, 0}));
    town.Child(0)->Changed();
    Frame();
    // One box has 4 vertices; 8 would mean that a kept and a new picture were both drawn.
    EXPECT_EQ(painter.Vertices().size(), 4u) << "what isn't kept is drawn once, too";
}

// Whether it is kept or moves, and wherever the camera looks.
TEST_F(StillTest, WhoStandsFurtherDownIsInFront) {
    SceneObject& town = Build(
        "<object><ByFoot/><Still/>"
        "<object name='near' at='0 -50' size='9 9'><CountedBox/></object>"
        "<object name='street'><ByFoot/><object at='0 40' size='7 7'><CountedBox/></object>"
        "<object at='0 -20' size='5 5'><CountedBox/></object></object>"
        "<object name='walker' size='3 3'><CountedBox/></object></object>");
    // Lists the boxes in the order they are drawn. A box has several indices, so equal neighbours
    // count once.
    auto sizes = [&] {
        Frame();
        std::vector<int> found;
        for (uint32_t index : painter.Indices())
            if (int size = int(std::lround(painter.Vertices()[index].a * 2)); found.empty() || found.back() != size)
                found.push_back(size);
        return found;
    };
    // The heights 40, 0, -20 and -50 give 7, 3, 5, 9: the walker comes between two boxes of the
    // street. At -60 it is the lowest and drawn last.
    for (float y : {0.f, 500.f, -300.f}) {
        town.position.y = y;
        town.Find("walker")->position.y = 0;
        town.Find("walker")->Changed();
        for (int i = 0; i < 3; ++i) EXPECT_THAT(sizes(), testing::ElementsAre(7, 3, 5, 9));
        Tween::Move(*town.Find("walker"), {0, -60}, 0);
        for (int i = 0; i < 3; ++i) EXPECT_THAT(sizes(), testing::ElementsAre(7, 5, 9, 3));
    }
}

} // namespace
