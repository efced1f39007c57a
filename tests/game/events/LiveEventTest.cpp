/*
 * Tries out the common rules of live events on a small event of its own, which runs from noon to
 * midnight and pays a coin for each jar. A bare home scene registers the event, and Pass moves the
 * clock and lets frames run, so that the event begins and ends by itself. The tests check that a
 * finished occasion is paid once, also after a restart or with the clock turned back. They also
 * check that popups neither disturb the player nor get lost, and that the icon keeps up.
 */
#include "game/core/AppEventName.h"
#include "game/events/LiveEvent.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/GoodsManager.h"
#include "game/events/EventIcon.h"
#include "game/events/YearlyTable.h"
#include "game/events/calendars/AttendanceEventManager.h"
#include "game/shop/UIPopupEnergyCharge.h"
#include "game/ui/EventIconActiveStore.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/Unasked.h"
#include "tests/game/ui/ScreenTest.h"

// Not in an unnamed namespace, as it is a service of the run.
struct JamProgress : EventProgress {
    // The jars are listed here so that they are saved along with what EventProgress holds.
    EXTENDED_RECORD(JamProgress, EventProgress, jars)
    int jars = 0;
};

// Each day from noon to midnight. A jar that is left is worth a coin.
class JamEvent : public Singleton<JamEvent>, public LiveEventWith<JamProgress> {
public:
    JamEvent() : LiveEventWith("Main_Jam") {}
    int Jars() const { return progress->jars; }
    void AddJar() { ++progress->jars; }
    int News() const override { return progress->jars; }
    // Off unless a test asks for it, so that no popup gets in the way of the others.
    bool WantsToOpen() const override { return opensItself && IsNew(); }

    bool opensItself = false;

private:
    // No occasion before noon. After it, the date names the occasion and the next midnight ends
    // it, so at 15:00 nine hours are left. Two days never share a name, which is how the event
    // tells a new occasion from a running one.
    std::optional<Occasion> Next(DateTime now) const override {
        if (now.Hour() < 12) return {};
        return Occasion{now.Date().Text(), now.Date().AddDays(1)};
    }
    Rewards Finish() override {
        // The jars are set to 0 in the same step that turns them into coins, so they can't be paid
        // again. Without a jar the entry stays, with a count of 0.
        const Rewards won{.goods = {{UserGoodsKind::Coin, std::exchange(progress->jars, 0)}}};
        return Earn(won, EarnPlacement::TRAINING, [] { return true; }).rewards;
    }
    static UIPopupBase* Say(const std::string& text) {
        return UIManager::Instance()->OpenPopup<UIPopupSystem>([&](auto& box) { box.Tell(text, {}); });
    }
    UIPopupBase* OpenPopup() override { return Say("Jam"); }
    UIPopupBase* OpenGoodbye(const Earned& won) override {
        // Null means that there is nothing to say. An entry with a count of 0 still gets its
        // goodbye.
        if (won.rewards.goods.empty()) return nullptr;
        return Say(fmt::format("No more jam, but {} coins", won.rewards.goods.at(0).count));
    }
};

SINGLETON(JamEvent)

namespace {

class FairScene : public GameManager {
    COMPONENT(FairScene, GameManager)
    bool IsHome() const override { return true; }
    bool PlayBGM() override { return false; }
    void RegisterModules() override {
        RegisterModule<GoodsManager>(*this);
        RegisterModule<EventIconActiveStore>(*this);
        RegisterModule<JamEvent>(*this);
    }
};
REGISTER(FairScene)

// The device's clock is in UTC here, and it is nine in the morning.
class LiveEventTest : public ScreenTest {
protected:
    LiveEventTest() { Open(); }
    void Open() {
        Unasked::isWanted.SetForThisRun([] { return true; });
        SceneObject& scene = world->root.AddChild("scene");
        // Inactive while it is put together, so that the scene doesn't start before its text keys
        // are set.
        scene.SetActive(false);
        scene.Add<FairScene>().textInfoFileKeys = {"Common"};
        scene.SetActive(true);
        Frames(0.1);
    }
    // The event looks at the clock every other second, and 2.5 seconds of frames are sure to
    // include one look.
    void Pass(double hours) {
        now += TimeSpan::FromHours(hours);
        Frames(2.5);
    }
    // That he has earned here.
    static int Coins() { return Goods(UserGoodsKind::Coin) - 100; }
    static JamEvent& Jam() { return JamEvent::Instance(); }
    // Empty when no such popup is open, so a test can also check for silence.
    static std::string Said() {
        auto box = Ui().FindPopup<UIPopupSystem>();
        return box ? box->object->Find("Panel/Body/Text/Info")->Get<Label>()->text : "";
    }
};

TEST_F(LiveEventTest, BeginsAndEndsByItself) {
    int told = 0;
    LiveEvent::changed.Add(&Ui(), [&] { ++told; });
    EXPECT_FALSE(Jam().IsOn());
    Pass(3);
    EXPECT_TRUE(Jam().IsOn()) << "at noon, with nobody doing anything";
    EXPECT_EQ(told, 1);
    Jam().AddJar();
    // From noon to noon, with no look at the clock between. Yesterday's jar is paid and today's
    // occasion begins, both at once.
    Pass(24);
    EXPECT_TRUE(Jam().IsOn());
    EXPECT_EQ(Jam().Jars(), 0) << "a night in the background: it is another day's";
    EXPECT_EQ(Coins(), 1);

    Jam().AddJar();
    Pass(-24);
    Pass(24);
    EXPECT_EQ(Coins(), 2) << "whatever the clock does, nothing is paid twice";

    Jam().Open();
    Ui().ClosePopup();
    // The third day is new, as nobody has opened it. Back on the second, it is remembered that he
    // had.
    Pass(24);
    EXPECT_TRUE(Jam().IsNew());
    Pass(-24);
    EXPECT_FALSE(Jam().IsNew()) << "he goes on where he was";
}

TEST_F(LiveEventTest, ATableComesRoundEachYear) {
    const YearlyTable<AttendanceInfo> table("EventExcel.Attend", "AttendanceInfo");
    // One common year and two leap years. One of the rows carries the year in its id, the other
    // doesn't.
    for (int year : {2027, 2028, 2036}) {
        now = DateTime::Of(year, 11, 12, 9, 0, 0, DateTime::Kind::Utc);
        std::vector<std::string> on;
        // The start belongs to the event, its end doesn't.
        for (auto& row : table.Rows())
            if (row.sdate <= now && now < row.edate) on.push_back(row.eid);
        EXPECT_THAT(on, testing::UnorderedElementsAre("DOORSTEP", fmt::format("SOUP_{}", year)));
    }
}

TEST_F(LiveEventTest, AnEndThatNobodySawComesWithTheNextStart) {
    Pass(3);
    Jam().AddJar();
    SaveDataManager::Instance().SaveAll();
    Restart();
    // The clock moves while the game is closed. It is eight in the morning then, so no occasion is
    // on and the old one can just be settled.
    now += TimeSpan::FromHours(20);
    Layouts::Create("UIManager");
    Open();
    EXPECT_FALSE(Jam().IsOn());
    EXPECT_EQ(Coins(), 1);
}

TEST_F(LiveEventTest, WaitsWithItsEndUntilThePopupIsClosed) {
    Pass(3);
    UIPopupBase* popup = Jam().Open();
    Jam().AddJar();
    {
        // The ban lasts until the end of this block. While it does, midnight passes without an
        // end, and the jar stays unpaid.
        CloseBan busy(*popup);
        Pass(12);
        EXPECT_TRUE(Jam().IsOn());
        EXPECT_EQ(Jam().Jars(), 1);
    }
    // Nobody closes the popup here. Once the ban is gone, the next look at the clock ends the
    // event.
    Frames(2.5);
    EXPECT_FALSE(Jam().IsOn());
    EXPECT_EQ(Coins(), 1);
    EXPECT_EQ(Said(), "No more jam, but 1 coins");
}

TEST_F(LiveEventTest, LeavesAloneWhoIsBuyingOrBeingAsked) {
    Pass(3);
    Jam().Open();
    // A Ref turns false once its popup is gone, which shows below what was closed and what was
    // left alone.
    const Ref<UIPopupBase> help = Ui().OpenPopup<UIPopupBase>("UIPopupSeasonHelp");
    const Ref<UIPopupBase> shop = Ui().OpenPopup<UIPopupEnergyCharge>();
    const PlayersAnswer answer = Ui().Ask({"Twelve jars for a jewel?", "buy"});
    Pass(12);
    EXPECT_FALSE(answer.Done());
    Ui().ClosePopup();
    Frames(2.5);
    EXPECT_TRUE(shop);
    EXPECT_TRUE(Jam().IsOn());
    // With the question and the shop gone, nothing holds the event back: the help goes without
    // being closed by hand, and the event ends.
    Ui().ClosePopup();
    Frames(4);
    EXPECT_FALSE(help);
    EXPECT_FALSE(Jam().IsOn());
}

TEST_F(LiveEventTest, ItsGoodbyeOutlivesTheGame) {
    Pass(3);
    Jam().AddJar();
    Ui().ShowMessage("The player reads this");
    // The event ends at midnight under the message, so the goodbye has to wait. The restart must
    // find it even though nobody saves.
    Pass(12);
    EXPECT_EQ(Said(), "The player reads this");
    auto comeBack = [this] {
        Restart(); // without a save
        Layouts::Create("UIManager");
        Open();
        GameManager::GetManager()->StartRoutine(LiveEvent::SpeakUp());
        Frames(0.5);
    };
    comeBack();
    EXPECT_EQ(Said(), "No more jam, but 1 coins");
    comeBack();
    EXPECT_EQ(Said(), "") << "he has heard it";

    // Who comes back when the next one is on hears it as well.
    Pass(12);
    Jam().AddJar();
    SaveDataManager::Instance().SaveAll();
    // Noon to noon again: the saved jar belongs to the day before, so its goodbye comes although
    // the next occasion is already on.
    now += TimeSpan::FromHours(24);
    comeBack();
    EXPECT_TRUE(Jam().IsOn());
    EXPECT_EQ(Said(), "No more jam, but 1 coins");
    EXPECT_EQ(Coins(), 2);

    // Months later a coin is no news any more, but it is his. Nor is what he hasn't heard of the one before.
    Ui().ShowMessage("The player reads this");
    Jam().AddJar();
    Pass(12);
    EXPECT_FALSE(Jam().IsOn());
    Pass(12);
    ASSERT_TRUE(Jam().IsOn());
    Jam().AddJar();
    SaveDataManager::Instance().SaveAll();
    now += TimeSpan::FromDays(90);
    comeBack();
    EXPECT_EQ(Said(), "");
    // Two jars were paid before, and the two since then have brought a coin each, though in
    // silence.
    EXPECT_EQ(Coins(), 4);
}

TEST_F(LiveEventTest, NeverTwoInARowThatNobodyAskedFor) {
    Jam().opensItself = true;
    Pass(3);
    EXPECT_EQ(Said(), "Jam");
    Ui().ClosePopup();
    Frames(1);
    EXPECT_FALSE(Jam().IsNew());
    // One popup has just opened by itself, so for a while no other may.
    EXPECT_FALSE(Unasked::May());
    Pass(0.1);
    Ui().ShowMessage("The player reads this");
    Pass(12);
    EXPECT_EQ(Said(), "The player reads this");
    Ui().ClosePopup();
    Frames(1);
    // No jar was added, but the goodbye still comes as soon as the message is closed.
    EXPECT_EQ(Said(), "No more jam, but 0 coins");
}

TEST_F(LiveEventTest, TheIconFollowsIt) {
    SceneObject& column = Layouts::Create("hud/Column", Ui().GetSafeArea());
    // The icon finds its event by the class name given here.
    SceneObject& icon =
        Layouts::Create("EventIcon", column.Find("Board/Icons/Rect"), {{"event", "JamEvent"}, {"picture", "Honey"}});
    Frames(0.1);
    EXPECT_FALSE(icon.Active());
    Pass(3);
    ASSERT_TRUE(icon.Active());
    // Noon to midnight.
    EXPECT_EQ(icon.Find("Tag/Text")->Get<Label>()->text, "12h");
    EXPECT_TRUE(icon.Find("Badge")->Active()) << "it is new";
    icon.Get<EventIcon>()->OnClickLayoutChild();
    Frames(0.1);
    EXPECT_EQ(Said(), "Jam");
    // Opened, the event is no longer new, and without jars there is no other news to show.
    EXPECT_FALSE(icon.Find("Badge")->Active());
    Jam().AddJar();
    Jam().AddJar();
    Frames(1.5);
    EXPECT_EQ(icon.Find("Badge/Text")->Get<Label>()->text, "2");
    Ui().ClosePopup();
    Pass(12);
    EXPECT_FALSE(icon.Active());
}

} // namespace
