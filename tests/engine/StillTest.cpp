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
        "<object><Still/><object name='house' at='-100 0'><object name='door' size='20 20'><CountedBox/></object></object>"
        "<object name='tree' at='100 0' size='20 20'><CountedBox/></object></object>");
    SceneObject &house = *town.Find("house"), &door = *town.Find("house/door"), &tree = *town.Find("tree");
    Frame(2);
    EXPECT_EQ(DrawnIn(20), 0);
    EXPECT_EQ(Seen(), (Vec2{0, 0}));
    ASSERT_EQ(UiEvents::At(Screen::size / 2 + Vec2{-100, 0}).size(), 1u) << "it can be touched all the same";

    // The whole of it may move, out of sight and back.
    town.position = {50, 30};
    EXPECT_EQ(DrawnIn(1), 0);
    EXPECT_EQ(Seen(), (Vec2{50, 30}));
    town.position = {2000, 0};
    EXPECT_EQ(DrawnIn(1), 0);
    EXPECT_EQ(Seen(), std::nullopt);
    town.position = {};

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
    town.Child(0)->position = {40, 0};
    Frame(120);
    EXPECT_EQ(Seen(), (Vec2{40, 0}));
}

TEST_F(StillTest, WhoStandsFurtherDownIsInFront) {
    SceneObject& town = Build(
        "<object><FootOrder/><object name='near' at='0 -50'/><object name='far' at='0 70'/>"
        "<object name='tall' at='0 60' size='10 200'/><object name='walker' at='0 0'/></object>");
    auto order = [&] {
        Frame();
        std::vector<std::string> names;
        for (SceneObject* child : town.Children()) names.push_back(child->name);
        return names;
    };
    EXPECT_THAT(order(), testing::ElementsAre("far", "walker", "tall", "near"));
    town.Find("walker")->position.y = -60;
    EXPECT_THAT(order(), testing::ElementsAre("far", "tall", "near", "walker"));
}

} // namespace
