#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UILayoutControl.h"
#include "game/ui/UITabParent.h"
#include "game/ui/Widgets.h"
#include "tests/game/ui/ScreenTest.h"

using enum UserGoodsKind;
using testing::ElementsAre;

namespace {

class Icon : public UILayoutChildBase {
    COMPONENT(Icon, UILayoutChildBase)
public:
    bool wanted = true;
    bool IsVisible() override { return wanted; }
};
REGISTER(Icon)

class HudTest : public ScreenTest {
protected:
    HudTest() : ScreenTest("hud/Town") {}
    static GoodsManager& Goods() { return GoodsManager::Instance(); }
    static std::string& Shown(const std::string& counter) {
        return Get("UISafeArea/Goods/" + counter + "/Text").Get<Label>()->text;
    }
};

TEST_F(HudTest, CountersCountUpToTheExactNumber) {
    Goods().SetGoods(Coin, 2000000001);
    Frames(0.1);
    EXPECT_NE(Shown("Coin"), "2,000,000,001");
    Frames(0.3);
    EXPECT_EQ(Shown("Coin"), "2,000,000,001");
    Goods().SetGoods(Coin, 5);
    Ui().SetSafeAreaActive(false); // in the middle of it
    Goods().SetGoods(Jewel, 7);
    Ui().SetSafeAreaActive(true);
    EXPECT_EQ(Shown("Coin"), "5");
    EXPECT_EQ(Shown("Jewel"), "7");
    Goods().SetGoods(Jewel, 8);
    Frames(0.1);
    SceneObject& jewels = *UIGoodsDisplay::Find(Jewel)->object;
    EXPECT_GT(jewels.scale.x, 1.05f);
    Ui().SetSafeAreaActive(false);
    Ui().SetSafeAreaActive(true);
    EXPECT_EQ(jewels.scale.x, 1);
}

TEST_F(HudTest, APausedCounterTakesWhatArrivesOneByOne) {
    auto coins = UIGoodsDisplay::Find(Coin);
    Goods().SetGoods(Coin, 10);
    std::optional<WaitingCounters> first(std::in_place, std::vector{Coin});
    for (int count : {12, 15, 20}) Goods().SetGoods(Coin, count);
    for (const char* count : {"10", "12", "15"}) {
        Frames(0.5);
        EXPECT_EQ(Shown("Coin"), count);
        coins->ApplyChangedValue();
    }
    {
        WaitingCounters second({GamblePoint, Coin}); // of which this scene has one
        second.Arrive(Coin);
    }
    EXPECT_TRUE(coins->IsDisplayPause());
    first.reset();
    Frames(0.5);
    EXPECT_EQ(Shown("Coin"), "20");
}

TEST_F(HudTest, CountersStayAbovePopupsAsLongAsSomebodyWantsIt) {
    SceneObject& coins = *UIGoodsDisplay::Find(Coin)->object;
    SceneObject* home = coins.Parent();
    Vec2 place = coins.WorldPosition();
    std::optional<GoodsDisplaysAbovePopups> shop(std::in_place), flight(std::in_place, std::vector{Coin, GamblePoint});
    EXPECT_EQ(coins.Parent(), Ui().FlyingParent());
    EXPECT_NEAR((coins.WorldPosition() - place).Length(), 0, 1e-4);
    flight.reset();
    EXPECT_EQ(coins.Parent(), Ui().FlyingParent());
    shop.reset();
    EXPECT_EQ(coins.Parent(), home);
    shop.emplace();
    Ui().object->DestroyNow(); // and it may end with its scene
}

// A change that one listener makes reaches the others first.
TEST_F(HudTest, CountersBelieveTheWallet) {
    Goods().AddChangeListener(Coin, &Ui(), [&](int, int now) {
        if (now == 150) Goods().UseGoods(Coin, 150);
    });
    auto& later = Layouts::Create("hud/Goods", Ui().object);
    Frames(0.1);
    Goods().SetGoods(Coin, 150);
    Frames(0.5);
    EXPECT_EQ(later.Find("Coin/Text")->Get<Label>()->text, "0");
}

TEST_F(HudTest, AColumnFoldsAndShowsNewIcons) {
    SceneObject& column = Get("UISafeArea/Left/UILayoutLeftTop");
    SceneObject *rect = column.Find("Rect"), *arrow = column.Find("Arrow");
    column.Get<UILayoutControl>()->object->DestroyNow();
    SceneObject& other = Layouts::Create("hud/Column", &Get("UISafeArea/Left"), {{"limit", "2"}});
    rect = other.Find("Rect"), arrow = other.Find("Arrow");
    std::vector<Icon*> icons;
    for (int i = 0; i < 4; ++i) {
        icons.push_back(&rect->AddChild("icon").Add<Icon>());
        icons.back()->object->size = {92, 92};
    }
    icons[0]->wanted = icons[1]->wanted = false;
    Frames(0.1);
    const float two = 92 * 2 + 32, all = 92 * 4 + 32 * 3;
    EXPECT_FALSE(arrow->Active());
    EXPECT_EQ(rect->RectSize().y, two);

    icons[0]->wanted = icons[1]->wanted = true;
    UILayoutControl::SetDirtyLayout();
    Frames(0.1);
    EXPECT_TRUE(arrow->Active());
    EXPECT_EQ(rect->RectSize().y, all);
    Tap(*arrow);
    Frames(0.1);
    Tap(*arrow); // on the way
    Frames(0.1);
    Tap(*arrow);
    Frames(0.5);
    EXPECT_EQ(rect->RectSize().y, two);

    icons[1]->wanted = false;
    UILayoutControl::SetDirtyLayout();
    Frames(0.05);
    EXPECT_EQ(rect->RectSize().y, two);
    icons[1]->wanted = true;
    UILayoutControl::SetDirtyLayout();
    Frames(0.05);
    EXPECT_EQ(rect->RectSize().y, all) << "a new icon is seen";
}

TEST_F(HudTest, ShortMessagesStayOnTheScreen) {
    auto& message = ShortMessage::Show("Over there!", 36, 1).SetLocalPosition({5000, -5000});
    Frames(0.7);
    const Rect screen = Ui().MessageRoot()->LocalRect();
    const Vec2 at = message.object->position, half = message.object->RectSize() * 0.5f;
    EXPECT_NEAR(at.x + half.x, screen.max.x, 0.5);
    EXPECT_NEAR(at.y - half.y, screen.min.y + 50, 0.5) << "it has risen";
    Ref<ShortMessage> first = &message;
    ShortMessage::Show("Here!", 36, 1).SetLocalPosition({0, 100});
    Frames(0.1); // still rising
    ShortMessage::Show("No, here!", 36, 1).SetLocalPosition({0, -200});
    Frames(0.1);
    EXPECT_NEAR(message.object->position.y, -180, 20);
    auto& second = ShortMessage::Show(std::string(200, 'm'), 36, 1);
    Frames(0.1);
    EXPECT_EQ(&second, first) << "the one before gave way";
    EXPECT_EQ(second.object->RectSize().x, screen.Width());
    Frames(2);
    EXPECT_FALSE(second.object->ActiveInTree());
    Ui().object->DestroyNow();
    ShortMessage::Show("Nobody sees this", 36, 1).SetFullScreenMode(ShortMessage::Bottom).SetWorldPosition({});
}

TEST_F(HudTest, OneTabIsTheCurrentOne) {
    SceneObject& row = Ui().object->AddChild("Tabs");
    for (int i = 0; i < 3; ++i) row.AddChild("tab").Add<UITabButton>();
    auto& tabs = row.Add<UITabParent>();
    std::vector<int> focused;
    tabs.onFocus = {&tabs, [&](int index) { focused.push_back(index); }};
    bool isBusy = false;
    tabs.closeBans.push_back([&] { return isBusy; });
    tabs.Init(1);
    tabs.Init(1);
    tabs.OnClickTab(*tabs.GetTabButton(2));
    isBusy = true;
    tabs.OnClickTab(*tabs.GetTabButton(0));
    EXPECT_THAT(focused, ElementsAre(1, 2));
    EXPECT_EQ(tabs.CurrentTabButtonIndex(), 2);
    EXPECT_FALSE(tabs.GetTabButton(3));
}

TEST_F(HudTest, ATabShowsItsPage) {
    Layouts::AddFolder("tests/layouts");
    SceneObject& body = *Ui().OpenPopup<UIPopupBase>("Tabs")->object->Find("Panel/Body");
    auto shown = [&] {
        std::string names;
        for (SceneObject* page : body.Find("Pages")->Children()) names += page->Active() ? page->name : "";
        return names;
    };
    Frames(0.5);
    EXPECT_EQ(shown(), "One");
    Tap(*body.Find("Tabs")->Child(1));
    EXPECT_EQ(shown(), "Two");
}

TEST_F(HudTest, ListsGrowAndGroupsChange) {
    Layouts::Add("Groups", R"(<object><ObjectGroupActivate groups="a, b c, c"/><UIRecycleObject itemTemplate="a"/>
        <object name="a"/><object name="b"/><object name="c"/></object>)");
    SceneObject& object = Layouts::Create("Groups", Ui().object);
    auto shown = [&] {
        std::string names;
        for (SceneObject* child : object.Children()) names += child->Active() ? child->name : "";
        return names;
    };
    auto& groups = *object.Get<ObjectGroupActivate>();
    std::vector<std::string> seen;
    for (int group : {0, 1, 2, 3}) {
        groups.SetActive(group);
        seen.push_back(shown());
    }
    EXPECT_THAT(seen, ElementsAre("a", "bc", "c", ""));
    auto& list = *object.Get<UIRecycleObject>();
    list.SetActiveCount(2);
    EXPECT_EQ(shown(), "a_0a_1");
    list.SetActiveCount(0);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(object.ChildCount(), 5);
    EXPECT_EQ(list.GetItem(1)->name, "a_1");
}

} // namespace
