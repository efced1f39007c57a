/*
 * Drives the interface over the town and the board: counters, clocks, icon columns, messages, tabs
 * and lists. Tests change goods, time or layouts, or tap, then let frames pass and read labels,
 * sizes and active flags. The lengths of the waits matter, as a short one catches an animation on
 * its way and a longer one its end. HudTest uses one town layout, while BusyHudTest repeats its
 * checks with crowded layouts on several screen sizes.
 */
#include "engine/ui/ScrollView.h"
#include "game/core/TimeFormatter.h"
#include "game/core/TimeManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIChip.h"
#include "game/ui/UILayoutControl.h"
#include "game/ui/UITabParent.h"
#include "game/ui/Widgets.h"
#include "tests/game/ui/ScreenTest.h"

using enum UserGoodsKind;
using testing::ElementsAre;

namespace {

// An icon whose visibility a test decides through wanted, which the layout reads by way of
// IsVisible.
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
    // Gives the text the player sees, which lags behind GoodsManager while a counter is counting
    // or paused.
    static std::string& Shown(const std::string& counter) {
        return Get("UISafeArea/Goods/" + counter + "/Text").Get<Label>()->text;
    }
};

TEST_F(HudTest, CountersCountUpToTheExactNumber) {
    // The number fits an int but not a float, whose neighbours are 128 apart at this size, so a
    // count that ends on a rounded value fails. After 0.1 s it must still be under way, after 0.4
    // s complete.
    Goods().SetGoods(Coin, 2000000001);
    Frames(0.1);
    EXPECT_NE(Shown("Coin"), "2,000,000,001");
    Frames(0.3);
    EXPECT_EQ(Shown("Coin"), "2,000,000,001");
    Goods().SetGoods(Coin, 5);
    Ui().SetSafeAreaActive(false); // in the middle of it
    // Jewel changes while its counter is hidden. No frame runs before the checks, so both counters
    // must be right at the moment they return.
    Goods().SetGoods(Jewel, 7);
    Ui().SetSafeAreaActive(true);
    EXPECT_EQ(Shown("Coin"), "5");
    EXPECT_EQ(Shown("Jewel"), "7");
    Goods().SetGoods(Jewel, 8);
    Frames(0.1);
    SceneObject& jewels = *UIGoodsDisplay::Find(Jewel)->object;
    // The counter swells when its number changes. Hiding it halfway must not leave it at that
    // size.
    EXPECT_GT(jewels.scale.x, 1.05f);
    Ui().SetSafeAreaActive(false);
    Ui().SetSafeAreaActive(true);
    EXPECT_EQ(jewels.scale.x, 1);
}

TEST_F(HudTest, APausedCounterTakesWhatArrivesOneByOne) {
    auto coins = UIGoodsDisplay::Find(Coin);
    Goods().SetGoods(Coin, 10);
    // The optional lets the test end this wait at a chosen point. Meanwhile 12, 15 and 20 queue up
    // and each ApplyChangedValue lets one through: the loop sees 10, 12 and 15, and its last call
    // admits 20.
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
    // The second wait has ended with its block, but the first still holds the counter, so it stays
    // paused.
    EXPECT_TRUE(coins->IsDisplayPause());
    first.reset();
    Frames(0.5);
    EXPECT_EQ(Shown("Coin"), "20");
}

TEST_F(HudTest, CountersStayAbovePopupsAsLongAsSomebodyWantsIt) {
    SceneObject& coins = *UIGoodsDisplay::Find(Coin)->object;
    SceneObject* home = coins.Parent();
    Vec2 place = coins.WorldPosition();
    // Two holders overlap. The counter moves to the flying parent while either exists and goes
    // home only when the last one is gone, whichever order they end in here.
    std::optional<GoodsDisplaysAbovePopups> shop(std::in_place), flight(std::in_place, std::vector{Coin, GamblePoint});
    EXPECT_EQ(coins.Parent(), Ui().FlyingParent());
    // The change of parent must not shift the counter on the screen, so its world position is
    // compared and not its local one.
    EXPECT_NEAR((coins.WorldPosition() - place).Length(), 0, 1e-4);
    auto canTap = [&] { return coins.Get<Button>()->IsEnabled(); };
    EXPECT_TRUE(canTap()) << "nothing is open";
    // While the message is open the raised counter can be seen but not tapped. Its button comes
    // back once the message has had time to close.
    Ui().ShowMessage("Sold out");
    EXPECT_FALSE(canTap());
    Ui().ClosePopup();
    Frames(0.5);
    EXPECT_TRUE(canTap());
    flight.reset();
    EXPECT_EQ(coins.Parent(), Ui().FlyingParent());
    shop.reset();
    EXPECT_EQ(coins.Parent(), home);
    shop.emplace();
    Ui().object->DestroyNow(); // and it may end with its scene
    // The counter that coins refers to is destroyed by now, so the test must look it up anew. The
    // old holder's reset meets counters it never raised, and the next holder has to raise these.
    Layouts::Create("hud/Goods", &World::Current().root);
    shop.reset();
    shop.emplace();
    EXPECT_TRUE(UIGoodsDisplay::Find(Coin)->IsAbovePopup());
}

// A change that one listener makes reaches the others first.
TEST_F(HudTest, CountersBelieveTheWallet) {
    // Spending the 150 calls this listener again with 0, which the condition lets pass, so it does
    // not go round in circles.
    Goods().AddChangeListener(Coin, &Ui(), [&](int, int now) {
        if (now == 150) Goods().UseGoods(Coin, 150);
    });
    // Created after the listener was added, so that the listener is served first. It spends the
    // 150 at once, and the outer call may still bring the old 150 to this counter, which must show
    // 0 all the same.
    auto& later = Layouts::Create("hud/Goods", Ui().object);
    Frames(0.1);
    Goods().SetGoods(Coin, 150);
    Frames(0.5);
    EXPECT_EQ(later.Find("Coin/Text")->Get<Label>()->text, "0");
}

// On another page, for instance.
TEST_F(HudTest, ClocksGoOnWhenTheyAreSeenAgain) {
    SceneObject& page = Ui().object->AddChild("Page");
    SceneObject& clock = Layouts::Create("shop/Chip", &page);
    int ends = 0;
    clock.Get<UIChip>()->CountTo(TimeManager::Instance().GetNow() + TimeSpan::FromSeconds(3600),
                                 {&page, [&] { ++ends; }});
    // Time jumps while the page is inactive, and no frame runs after it is shown again. The clock
    // therefore has to correct its text on becoming active, not at its next update.
    auto hideFor = [&](double minutes) {
        page.SetActive(false);
        now += TimeSpan::FromMinutes(minutes);
        Frames(1.1);
        page.SetActive(true);
    };
    // Of 60 minutes, 20 pass unseen and leave 40; the next 10 pass in view and leave 30.
    hideFor(20);
    EXPECT_EQ(clock.Find("Text")->Get<Label>()->text, TimeFormatter::ToShortText(40 * 60));
    now += TimeSpan::FromMinutes(10);
    Frames(1.1);
    EXPECT_EQ(clock.Find("Text")->Get<Label>()->text, TimeFormatter::ToShortText(30 * 60));
    // With 30 minutes left, 31 run the clock out behind the hidden page. It must then be switched
    // off and have called back once, and the second round shows that showing the page again does
    // not repeat the call.
    for (int i = 0; i < 2; ++i) {
        hideFor(31);
        EXPECT_FALSE(clock.Active());
        EXPECT_EQ(ends, 1);
    }
}

TEST_F(HudTest, AColumnFoldsAndShowsNewIcons) {
    SceneObject& right = Get("UISafeArea/Sides/Right");
    std::vector<Icon*> icons;
    // Stands for a new visit to the screen: the old column is destroyed and another is built with
    // four icons, the first count of them wanted. What survives between visits therefore cannot be
    // kept in the column object.
    auto visit = [&](int count) {
        right.DestroyChildren();
        SceneObject& column = Layouts::Create("hud/Column", &right, {{"limit", "2"}});
        icons.clear();
        for (int i = 0; i < 4; ++i) {
            icons.push_back(&column.Find("Board/Icons/Rect")->AddChild(fmt::format("icon{}", i)).Add<Icon>());
            icons.back()->object->size = {96, 98};
            icons.back()->wanted = i < count;
        }
        Frames(0.1);
    };
    auto want = [&](int icon, bool wanted) {
        // Setting wanted tells nobody, so the layout must be marked dirty before the frame that is
        // to show the change.
        icons[size_t(icon)]->wanted = wanted;
        UILayoutControl::SetDirtyLayout();
        Frames(0.1);
    };
    // Icons are 98 high, so the height of the window tells how many rows are in sight: 294 makes
    // 3. Rounding absorbs small differences.
    auto shown = [&] { return int(std::round(right.Child(0)->Find("Board/Icons")->RectSize().y / 98)); };
    // Looked up at each call, because visit replaces the column and a kept reference would point
    // to the destroyed one.
    auto arrow = [&]() -> SceneObject& { return *right.Child(0)->Find("Arrow"); };

    visit(2);
    EXPECT_FALSE(arrow().Active());
    EXPECT_EQ(shown(), 2);
    // The third icon exceeds the limit of 2, but the column is open and shows all three. The
    // clicks below fold, unfold and fold it, each before the last movement has ended, so it must
    // come to rest at 2.
    want(2, true);
    EXPECT_EQ(shown(), 3);
    for (int i = 0; i < 3; ++i) { // each on the way
        arrow().Get<Button>()->click();
        Frames(0.1);
    }
    Frames(0.5);
    EXPECT_EQ(shown(), 2);
    visit(3);
    EXPECT_EQ(shown(), 2) << "he has folded it";
    // Icon 0 has been seen before, so its return leaves the column folded. Icon 3 was never wanted
    // until now, and that unfolds it to all 4.
    want(0, false);
    want(0, true);
    EXPECT_EQ(shown(), 2);
    want(3, true);
    EXPECT_EQ(shown(), 4) << "a new icon is seen";
    // The layout is not marked dirty here: coming back into view must be enough for the column to
    // notice that one of its four icons has gone.
    icons[3]->wanted = false;
    Ui().SetSafeAreaActive(false); // for a film, in which its clock has run out
    Ui().SetSafeAreaActive(true);
    Frames(0.1);
    EXPECT_EQ(shown(), 3);
    // With the last icon gone, the board behind them must go too.
    for (int i = 0; i < 4; ++i) want(i, false);
    EXPECT_FALSE(right.Child(0)->Find("Board")->Active());
}

// A screen to test on. The notch is taken off the top of the safe area and home off the bottom, in
// the units of size: 2532 high with 141 and 102 leaves 102 to 2391.
struct Phone {
    const char* name;
    Vec2 size;
    float notch, home;
};

// With more on at once than there will ever be.
class BusyHudTest : public ScreenTest, public testing::WithParamInterface<Phone> {
protected:
    // Runs while the argument for ScreenTest is worked out, before any base is constructed, so it
    // must be static. That order is needed: the layout is created in the base constructor and has
    // to find the folder, size and safe area already set.
    static const char* On(const Phone& phone, const char* layout) {
        Layouts::AddFolder("tests/layouts");
        Screen::SetSize(phone.size);
        Screen::safeArea = {{0, phone.home}, {phone.size.x, phone.size.y - phone.notch}};
        return layout;
    }
    explicit BusyHudTest(const char* layout = "BusyTown") : ScreenTest(On(GetParam(), layout)) { Frames(0.5); }
    // The screen size is shared by the tests of a run, so it is put back for the next one.
    ~BusyHudTest() override { Screen::SetSize({720, 1560}); }

    // Takes two opposite corners to the screen, which gives the whole area only for objects that
    // are not rotated.
    static Rect OnScreen(SceneObject& object) {
        const Matrix place = Camera::MainView() * object.WorldPlace();
        return {place * object.LocalRect().min, place * object.LocalRect().max};
    }
    // Each name must belong to an active object, since the result of FindActive is used unchecked.
    // Every part has to lie in the safe area, with half a unit of tolerance, and overlap none of
    // the others. Comparing the names as pointers is enough to skip a part itself, as both come
    // from the same list.
    static void ExpectApart(const std::vector<const char*>& names) {
        for (auto name : names) {
            const Rect area = OnScreen(*Ui().object->FindActive(name)), safe = Screen::safeArea.Grown(0.5f);
            EXPECT_TRUE(safe.Contains(area.min) && safe.Contains(area.max)) << name;
            for (auto other : names)
                EXPECT_TRUE(other == name || !area.Overlaps(OnScreen(*Ui().object->FindActive(other))))
                    << name << other;
        }
    }
    // Whether a finger gets to each of them, if it first pulls the list.
    void ExpectInReach(SceneObject& list) {
        auto view = list.Get<ScrollView>();
        // Each icon is scrolled to and the world drawn before asking what a finger at its centre
        // would touch. The first hit may be a part inside the icon, so its nearest
        // UILayoutChildBase is compared. Inactive icons pass.
        for (SceneObject* icon : view->content->Children()) {
            view->SetPosition(view->PositionOf(*icon));
            Frames(0.05);
            world->Draw(painter);
            auto touched = UiEvents::At(Camera::MainView() * icon->WorldCentre());
            EXPECT_TRUE(!icon->Active() || (!touched.empty() && touched[0]->object->GetAbove<UILayoutChildBase>() ==
                                                                    icon->Get<UILayoutChildBase>()))
                << icon->name;
        }
    }
};

TEST_P(BusyHudTest, NothingLiesOnAnythingAndAllCanBeReached) {
    const std::vector parts{"Level",       "Jewel", "UILayoutLeftTop", "UILayoutRightTop",
                            "Shop_Button", "Sign",  "GoInGameButton"};
    ExpectApart(parts);
    SceneObject &column = Get("UISafeArea/Sides/Left/UILayoutLeftTop"), &offers = Get("UISafeArea/Offers");
    ExpectInReach(*column.Find("Board/Icons"));
    world->Draw(painter);
    EXPECT_TRUE(UiEvents::At(Screen::size / 2).empty()) << "there is a town, too";

    Tap(*offers.Find("Sign/Plate"));
    Frames(0.6);
    ExpectApart({"Level", "UILayoutLeftTop", "UILayoutRightTop", "Counter", "Shop_Button", "GoInGameButton"});
    ExpectInReach(*offers.Find("Counter/Icons"));
    // The arrow lies outside the counter and has a task of its own, yet tapping it must also close
    // the counter.
    Touch(*column.Find("Arrow"), Input::Touch::Phase::Down);
    Touch(*column.Find("Arrow"), Input::Touch::Phase::Up);
    Frames(0.6);
    EXPECT_EQ(offers.Find("Counter")->Get<CanvasGroup>()->alpha, 0) << "any other tap puts it away";
    ExpectApart(parts);
    ExpectInReach(*column.Find("Board/Icons"));
}

TEST_P(BusyHudTest, OnTheBoardEventsHangBehindTheirFlags) {
    // The constructor has made the town, which must go first, as Ui and Get work on the one
    // current UIManager.
    Ui().object->DestroyNow();
    Layouts::Create("BusyBoard");
    Frames(0.5);
    SceneObject &line = Get("UISafeArea/Events/Line"), &sign = Get("UISafeArea/Events/Sign");
    ExpectApart({"Level", "Jewel", "Sign"});
    // The first tap on the sign shows the line and the second hides it. Waiting 0.6 s lets the
    // fade finish, so alpha can be compared exactly.
    for (float shown : {1.f, 0.f}) {
        Tap(sign);
        Frames(0.6);
        EXPECT_EQ(line.Get<CanvasGroup>()->alpha, shown);
        if (shown == 1) ExpectApart({"Level", "Jewel", "Sign", "Board"});
        if (shown == 1) ExpectInReach(*line.Find("Board/Icons"));
    }
}

// Both TEST_P tests run on each screen listed. The names become part of the test names, so they
// must be unique and contain no spaces or dashes.
INSTANTIATE_TEST_SUITE_P(, BusyHudTest,
                         testing::Values(Phone{"Design", {720, 1560}, 0, 0}, Phone{"Short", {720, 1280}, 0, 0},
                                         Phone{"Notch", {1170, 2532}, 141, 102}, Phone{"Tablet", {1536, 2048}, 40, 40},
                                         Phone{"WideTablet", {800, 1280}, 0, 0}, Phone{"Desk", {1920, 1080}, 0, 0}),
                         [](auto& info) { return std::string(info.param.name); });

TEST_F(HudTest, ShortMessagesStayOnTheScreen) {
    // The place is far beyond the lower right corner, so the message must be pushed back until its
    // edges meet the screen's. The lower edge ends 50 higher because of the rise.
    auto& message = ShortMessage::Show("Over there!", 36, 1).SetLocalPosition({5000, -5000});
    Frames(0.7);
    const Rect screen = Ui().MessageRoot()->LocalRect();
    const Vec2 at = message.object->position, half = message.object->RectSize() * 0.5f;
    EXPECT_NEAR(at.x + half.x, screen.max.x, 0.5);
    EXPECT_NEAR(at.y - half.y, screen.min.y + 50, 0.5) << "it has risen";
    Ref<ShortMessage> first = &message;
    ShortMessage::Show("Here!", 36, 1).SetLocalPosition({0, 100});
    Frames(0.1); // still rising
    // Shown while the one before is still rising. The new start must win over the old movement, so
    // shortly afterwards the message lies between -200 and -160, not near 100.
    ShortMessage::Show("No, here!", 36, 1).SetLocalPosition({0, -200});
    Frames(0.1);
    EXPECT_NEAR(message.object->position.y, -180, 20);
    // 200 letters are wider than the screen, so the width has to stop at the screen's.
    auto& second = ShortMessage::Show(std::string(200, 'm'), 36, 1);
    Frames(0.1);
    EXPECT_EQ(&second, first) << "the one before gave way";
    EXPECT_EQ(second.object->RectSize().x, screen.Width());
    Frames(2);
    EXPECT_FALSE(second.object->ActiveInTree());
    // Without a UIManager, Show must still return a message on which the chained calls work.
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
    // A ban that returns true keeps the current tab. Init with the same index twice reports once,
    // the click on tab 2 reports, and the click on tab 0 is refused, which leaves 1 and 2.
    tabs.closeBans.push_back([&] { return isBusy; });
    tabs.Init(1);
    tabs.Init(1);
    tabs.OnClickTab(*tabs.GetTabButton(2));
    isBusy = true;
    tabs.OnClickTab(*tabs.GetTabButton(0));
    EXPECT_THAT(focused, ElementsAre(1, 2));
    EXPECT_EQ(tabs.CurrentTabButtonIndex(), 2);
    // Valid indices are 0 to 2; one past them gives null.
    EXPECT_FALSE(tabs.GetTabButton(3));
}

TEST_F(HudTest, ATabShowsItsPage) {
    Layouts::AddFolder("tests/layouts");
    SceneObject& body = *Ui().OpenPopup<UIPopupBase>("SomeTabs")->object->Find("Panel/Body");
    // Joins the names of all active pages, so two pages open at once would read OneTwo and fail.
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
    // Commas separate the groups and spaces the members, so the second group is b with c. An
    // object may be in several groups, as c is.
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
    // Group 3 does not exist, and choosing it switches every member off.
    for (int group : {0, 1, 2, 3}) {
        groups.SetActive(group);
        seen.push_back(shown());
    }
    EXPECT_THAT(seen, ElementsAre("a", "bc", "c", ""));
    auto& list = *object.Get<UIRecycleObject>();
    // The copies are named after the template, which stays hidden itself. A count of 0 only hides
    // them: the 3 objects and 2 copies make 5 children, and GetItem still finds the second copy.
    list.SetActiveCount(2);
    EXPECT_EQ(shown(), "a_0a_1");
    list.SetActiveCount(0);
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(object.ChildCount(), 5);
    EXPECT_EQ(list.GetItem(1)->name, "a_1");
}

} // namespace
