/*
 * Builds scene trees from XML layouts and looks at the objects, components and messages that come
 * out. Layouts::Add stores a text under a key and Layouts::Create builds it, filling the braces
 * from parameters, which an element that uses the layout can override by attributes. Component
 * fields are set through the names given to REGISTER, and references are resolved before Created
 * runs. Steps::Set later shows and hides parts of a finished tree. A layout that can't be built
 * ends in a ContentError.
 */
#include "engine/base/Content.h"
#include "engine/scene/Steps.h"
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
    // Notes whether the references were already there when the component was created; the list is
    // checked first because it may be empty.
    void Created() override { friendsAtCreation = !friends.empty() && friends[0]; }
};
// What layouts can reach by name: fields, the event, and Greet as an action for an event. The two
// members that only record results are left out.
REGISTER(Neighbour, age, mood, tint, friends, home, called, Greet)

class LayoutTest : public testing::Test {
protected:
    // Adding and creating share one try, so it doesn't matter which of them finds the mistake.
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
    // The parameters carry defaults, 7 and "none", for uses that don't give their own.
    Layouts::Add("House", R"(
        <object size="100 80">
          <parameters age="7" label="none"/>
          <object name="Door" size="20 40"><Neighbour age="{age}"/></object>
          <object name="{label}"/>
        </object>)");
    // An attribute on a use is either a parameter of the used layout, as age is, or replaces a
    // property of its outer object, as size does. An object with "in" goes on with one that the
    // layout has already made instead of adding another.
    Layouts::Add("Street", R"(
        <object>
          <object name="First" use="House" at="10 0" label="Blue {0}"/>
          <object name="Second" use="House" age="9" size="50 50">
            <object in="Door" at="1 2"><Neighbour mood="Merry" tint="#FF000080"/></object>
          </object>
          <object use="House" name="Third"><object in="Door" use="House" label="Cat"/></object>
          <object name="Lamp{i}" repeat="3"/>
        </object>)");
    SceneObject& street = Layouts::Create("Street");
    EXPECT_EQ(street.name, "Street");
    EXPECT_EQ(street.Find("First")->size, (Vec2{100, 80}));
    EXPECT_EQ(street.Find("First/Door")->Get<Neighbour>()->age, 7);
    // A value put in for {label} isn't searched for braces again, so {0} stays as it is.
    EXPECT_TRUE(street.Find("First/Blue {0}"));
    EXPECT_EQ(street.Find("Second")->size, (Vec2{50, 50}));
    auto second = street.Find("Second/Door");
    EXPECT_EQ(second->position, (Vec2{1, 2}));
    // Door has one Neighbour: the second element only added mood and tint to it, and the 9 stayed.
    EXPECT_EQ(second->Get<Neighbour>()->age, 9);
    EXPECT_EQ(second->Get<Neighbour>()->mood, Mood::Merry);
    // 80 is 128 of 255, about 0.502, hence the tolerance.
    EXPECT_NEAR(second->Get<Neighbour>()->tint.a, 0.5, 0.01);
    // repeat="3" counts from 0, so this is the last one.
    EXPECT_TRUE(street.Find("Lamp2"));
    EXPECT_TRUE(street.Find("Third/Door/Door")) << "what is there already can go on with another layout";
    EXPECT_TRUE(street.Find("Third/Door/Cat"));

    SceneObject& copy = Layouts::Copy(*street.Find("Second"));
    EXPECT_EQ(copy.Parent(), &street);
    EXPECT_EQ(copy.Find("Door")->Get<Neighbour>()->age, 9);
}

TEST_F(LayoutTest, LoopsAndSumsSpareNumbers) {
    // With a width of 10 the height is (10 + 4) / 2 - 1 = 6.
    Layouts::Add("town/Post", R"(<object size="{width} {(width + 4) / 2 - 1}"><parameters width="10"/></object>)");
    // {Post|gate} takes turns by i and starts over: the word Post, the value of gate, then Post
    // again. The posts stand at i * 30 - 30, so at -30, 0 and 30. Two places in "at" make two
    // trees without a repeat, and "Post" is found one folder further up, as town/Post.
    Layouts::Add("town/farm/Fence", R"(
        <object>
          <parameters gap="30" gate="Gate"/>
          <object name="{Post|gate}{i}" use="Post" repeat="3" at="{i*gap - gap} 0"/>
          <object name="Tree{i}" at="5 5, 9 -9"/>
        </object>)");
    SceneObject& fence = Layouts::Create("town/farm/Fence");
    EXPECT_EQ(fence.Find("Post0")->position, (Vec2{-30, 0}));
    EXPECT_EQ(fence.Find("Post0")->size, (Vec2{10, 6}));
    EXPECT_TRUE(fence.Find("Gate1"));
    EXPECT_EQ(fence.Find("Post2")->position, (Vec2{30, 0}));
    EXPECT_EQ(fence.Find("Tree1")->position, (Vec2{9, -9}));
}

TEST_F(LayoutTest, PartsStandThereInTheirSteps) {
    Layouts::Add("Window", R"(<object><object name="Light" steps="2"/></object>)");
    // "0" means that step alone, "1-" that one and those after it; Ground names none and is there
    // in the three steps tried.
    Layouts::Add("Home", R"(
        <object>
          <object name="Weeds" steps="0"/>
          <object name="Walls" steps="1-" use="Window"/>
          <object name="Ground"/>
        </object>)");
    SceneObject& home = Layouts::Create("Home");
    // Goes to the step and lists the parts that are active; a part that hasn't been built yet
    // isn't found and is skipped.
    auto seen = [&](int step, Steps::Change* change = nullptr) {
        Steps::Set(home, step, change);
        std::string names;
        for (const char* part : {"Weeds", "Walls", "Walls/Light", "Ground"})
            if (auto object = home.Find(part); object && object->ActiveInTree()) names += part + std::string(" ");
        return names;
    };
    world.Frame(0, nullptr);
    EXPECT_TRUE(home.Find("Weeds"));
    EXPECT_FALSE(home.Find("Walls")) << "nobody has seen it yet";
    EXPECT_EQ(seen(2), "Walls Walls/Light Ground ");
    // Built later than Ground, but put between Weeds and Ground as in the layout.
    EXPECT_EQ(home.Find("Walls")->SiblingIndex(), 1);
    EXPECT_EQ(seen(0), "Weeds Ground ");
    EXPECT_EQ(seen(1), "Walls Ground ");
    Steps::Change change;
    // With a Change the old part isn't switched off: Walls is listed as going and still active
    // beside Weeds. Light went with step 2 already.
    EXPECT_EQ(seen(0, &change), "Weeds Walls Ground ") << "what goes stays until the caller ends it";
    EXPECT_EQ(change.coming, std::vector{home.Find("Weeds")});
    EXPECT_EQ(change.going, std::vector{home.Find("Walls")});
}

TEST_F(LayoutTest, ReferencesAndActionsFindTheirWay) {
    // Anna stands below those who refer to her, so names can be looked up only when the tree is
    // complete. A comma separates several references.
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
    // The action names no object, so it goes to the Neighbour on Ben himself.
    ben->called();
    EXPECT_EQ(ben->greetings, 1);
}

TEST_F(LayoutTest, MistakesNameTheirPlaceAndWhatWouldFit) {
    const std::vector<std::pair<std::string, std::vector<std::string>>> cases{
        {"<object>\n  <Neihbour/></object>", {"Wrong0.xml:2:", "Neihbour", "Neighbour"}},
        {"<object><Neighbour aeg='1'/></object>", {"aeg", "age"}},
        {"<object><Neighbour age='old'/></object>", {"age=\"old\"", "number"}},
        {"<object><Neighbour age='1.7'/></object>", {"age=\"1.7\"", "whole number"}},
        {"<object at='nan 0'/>", {"at=\"nan 0\"", "two numbers"}},
        {"<object>\n<object repeat='abc'/></object>", {":2:", "repeat=\"abc\"", "number"}},
        {"<object><object repeat='3' at='0 0, 9 0'/></object>", {"2 places"}},
        {"<object/>\n<object/>", {":2:", "one element"}},
        {"<object><Neighbour mood='Angry'/></object>", {"Calm, Merry"}},
        {"<object><Neighbour tint='#12'/></object>", {"#RRGGBB"}},
        {"<object><Neighbour home='Hose'/><object name='House'/></object>", {"Hose", "House"}},
        {"<object><Neighbour called='Neighbour.Shout'/></object>", {"Greet"}},
        {"<object colour='1'/>", {"colour", "anchor"}},
        {"<object><object use='Popop'/></object>", {"Popup"}},
        {"<object><object use='House' dor='red'/></object>", {"House takes no \"dor\"", "door", "anchor"}},
        {"<object><object in='Panel'/><object name='Pane'/></object>", {"Panel"}},
        {"<object>\n<object use='House' door='1'/>\n<object use='House' door='old'/></object>",
         {"House.xml:1:", "age=\"old\"", "xml:3:"}},
        {"<object name='{titel}'><parameters title=''/></object>", {"titel", "title"}},
        {"<object><object></object>", {":1:"}},
    };
    // Has to be there before the loop, since some cases use it. Its door ends up as a number in
    // age.
    Layouts::Add("House", "<object><parameters door='1'/><Neighbour age='{door}'/></object>");
    for (size_t i = 0; i < cases.size(); ++i) {
        std::string key = fmt::format("Wrong{}", i);
        for (const auto& part : cases[i].second) EXPECT_THAT(MessageOf(key, cases[i].first), HasSubstr(part));
    }
    // A layout that uses itself would otherwise be built without end.
    EXPECT_THAT(MessageOf("Mirror", "<object><object use='Mirror'/></object>"), HasSubstr("contains itself"));
    EXPECT_THROW(Layouts::Create("Wrong99"), ContentError);
    // The many failed attempts above must have taken their unfinished objects out of the world
    // again.
    EXPECT_EQ(world.root.ChildCount(), 0) << "nothing half-built stays behind";
}

} // namespace
