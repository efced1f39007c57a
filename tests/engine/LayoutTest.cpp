#include "engine/base/Content.h"
#include "engine/scene/Layout.h"
#include "engine/scene/World.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

ENUM(Mood, Calm, Merry)

class Neighbour : public Component {
    COMPONENT(Neighbour, Component)

public:
    int age = 0;
    Mood mood = Mood::Calm;
    Color tint;
    std::vector<Ref<Neighbour>> friends;
    Ref<SceneObject> home;
    Event<> called;
    int greetings = 0;
    bool friendsAtCreation = false;

    void Greet() { ++greetings; }
    void Created() override { friendsAtCreation = !friends.empty() && friends[0]; }
};
REGISTER(Neighbour, age, mood, tint, friends, home, called, Greet)

class LayoutTest : public testing::Test {
protected:
    static std::string MessageOf(const std::string& key, const std::string& xml) {
        try {
            Layouts::Add(key, xml);
            Layouts::Create(key);
        } catch (const ContentError& error) {
            return error.what();
        }
        return "no error";
    }

    World world;
};

TEST_F(LayoutTest, BuildsOnOtherLayouts) {
    Layouts::Add("House", R"(
        <object size="100 80">
          <parameters age="7" label="none"/>
          <object name="Door" size="20 40"><Neighbour age="{age}"/></object>
          <object name="{label}"/>
        </object>)");
    Layouts::Add("Street", R"(
        <object>
          <object name="First" use="House" at="10 0" label="Blue {0}"/>
          <object name="Second" use="House" age="9" size="50 50">
            <object in="Door" at="1 2"><Neighbour mood="Merry" tint="#FF000080"/></object>
          </object>
          <object name="Lamp{i}" repeat="3"/>
        </object>)");
    SceneObject& street = Layouts::Create("Street");
    EXPECT_EQ(street.name, "Street");
    EXPECT_EQ(street.Find("First")->size, (Vec2{100, 80}));
    EXPECT_EQ(street.Find("First/Door")->Get<Neighbour>()->age, 7);
    EXPECT_TRUE(street.Find("First/Blue {0}"));
    EXPECT_EQ(street.Find("Second")->size, (Vec2{50, 50}));
    auto second = street.Find("Second/Door");
    EXPECT_EQ(second->position, (Vec2{1, 2}));
    EXPECT_EQ(second->Get<Neighbour>()->age, 9);
    EXPECT_EQ(second->Get<Neighbour>()->mood, Mood::Merry);
    EXPECT_NEAR(second->Get<Neighbour>()->tint.a, 0.5, 0.01);
    EXPECT_TRUE(street.Find("Lamp2"));

    SceneObject& copy = Layouts::Copy(*street.Find("Second"));
    EXPECT_EQ(copy.Parent(), &street);
    EXPECT_EQ(copy.Find("Door")->Get<Neighbour>()->age, 9);
}

TEST_F(LayoutTest, ReferencesAndActionsFindTheirWay) {
    Layouts::Add("Family", R"(
        <object>
          <Neighbour friends="Anna, Houses/Ben" home="Houses"/>
          <object name="Houses">
            <object name="Ben"><Neighbour friends="Anna" called="Neighbour.Greet"/></object>
          </object>
          <object name="Anna"><Neighbour/></object>
        </object>)");
    SceneObject& family = Layouts::Create("Family");
    auto head = family.Get<Neighbour>(), ben = family.Find("Houses/Ben")->Get<Neighbour>();
    EXPECT_TRUE(head->friendsAtCreation);
    EXPECT_EQ(head->friends[1], ben);
    EXPECT_EQ(head->home, family.Find("Houses"));
    EXPECT_EQ(ben->friends[0], family.Find("Anna")->Get<Neighbour>()) << "paths are also looked up from above";
    ben->called();
    EXPECT_EQ(ben->greetings, 1);
}

TEST_F(LayoutTest, MistakesNameTheirPlaceAndWhatWouldFit) {
    const std::vector<std::pair<std::string, std::vector<std::string>>> cases{
        {"<object>\n  <Neihbour/></object>", {"Wrong0.xml:2:", "Neihbour", "Neighbour"}},
        {"<object><Neighbour aeg='1'/></object>", {"aeg", "age"}},
        {"<object><Neighbour age='old'/></object>", {"age=\"old\"", "number"}},
        {"<object><Neighbour mood='Angry'/></object>", {"Calm, Merry"}},
        {"<object><Neighbour tint='#12'/></object>", {"#RRGGBB"}},
        {"<object><Neighbour home='Hose'/><object name='House'/></object>", {"Hose", "House"}},
        {"<object><Neighbour called='Neighbour.Shout'/></object>", {"Greet"}},
        {"<object colour='1'/>", {"colour", "anchor"}},
        {"<object><object use='Hous'/></object>", {"House"}},
        {"<object><object use='House' dor='red'/></object>", {"House takes no \"dor\"", "door", "anchor"}},
        {"<object><object in='Panel'/><object name='Pane'/></object>", {"Panel"}},
        {"<object name='{titel}'><parameters title=''/></object>", {"titel", "title"}},
        {"<object><object></object>", {":1:"}},
    };
    Layouts::Add("House", "<object><parameters door='green'/></object>");
    for (size_t i = 0; i < cases.size(); ++i) {
        std::string key = fmt::format("Wrong{}", i);
        for (const auto& part : cases[i].second) EXPECT_THAT(MessageOf(key, cases[i].first), HasSubstr(part));
    }
    EXPECT_THROW(Layouts::Create("Wrong99"), ContentError);
    EXPECT_EQ(world.root.ChildCount(), 0) << "nothing half-built stays behind";
}

} // namespace
