/*
 * Drives the popups, toasts, questions and the progress overlay of the UIManager with touches and
 * the back key, mostly within one scene. Popups take time to open and close, so most tests let
 * Frames pass between a touch and its result, and some touch early on purpose. Callbacks are given
 * with an owner and must stay silent once it has gone. The last two tests mix all of this at
 * random, with fixed seeds, and check that no answer comes too early and the screen can be cleared
 * again.
 */
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "engine/ui/Button.h"
#include "game/board/InGameManager.h"
#include "game/core/SceneManager.h"
#include "game/town/OutGameManager.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIPopupSystem.h"
#include "game/ui/UIPopupToast.h"
#include "tests/game/ui/ScreenTest.h"

using testing::ElementsAre;

namespace {

class UIManagerTest : public ScreenTest {};

TEST_F(UIManagerTest, TellsOfTheFirstPopupAndTheLast) {
    std::vector<std::string> told;
    // Makes a listener that writes down its own word, so that one list shows the order of all
    // events.
    auto tell = [&](const char* what) { return [&told, what] { told.push_back(what); }; };
    Ui().addPopupEvent.Add(tell("add"));
    Ui().enablePopupEvent.Add(tell("enable"));
    Ui().removePopupEvent.Add(tell("remove"));
    Ui().disablePopupEvent.Add(tell("disable"));
    // The popup is filled after the events for adding and enabling have gone out, so listeners to
    // those see it unfilled.
    auto first = Ui().OpenPopup<UIPopupSystem>([&](UIPopupSystem&) { told.push_back("filled"); });
    auto second = Ui().OpenPopup<UIPopupSystem>();
    EXPECT_EQ(Ui().GetTopPopup(), second);
    first->Close();
    second->Close();
    EXPECT_TRUE(second->IsClosing());
    Frames(0.5);
    EXPECT_FALSE(Ui().IsOpenPopup());
    // Enable and disable frame the whole time in which popups are open: the second popup brings an
    // add but no enable, and disable waits for the last remove.
    EXPECT_THAT(told, ElementsAre("add", "enable", "filled", "add", "remove", "remove", "disable"));
}

TEST_F(UIManagerTest, WaitsWithClosingUntilEveryBanIsLifted) {
    auto popup = Ui().OpenPopup<UIPopupSystem>();
    // Held in an optional so that the ban can be lifted at a chosen moment. The second ban ends
    // with its block, which must not lift the first.
    std::optional<CloseBan> first(*popup);
    { CloseBan second(*popup); }
    PressBack();
    Frames(0.2);
    EXPECT_FALSE(popup->IsClosing());
    first.reset();
    // Nobody presses again: the back key pressed during the ban is remembered and takes effect
    // once the last ban has gone.
    Frames(0.1);
    EXPECT_TRUE(popup->IsClosing());
}

// A popup may go while it is being opened, and take others with it.
TEST_F(UIManagerTest, PopupsMayEndThemselvesAtAnyMoment) {
    EXPECT_FALSE(Ui().OpenPopup<UIPopupSystem>([](UIPopupSystem& popup) { popup.object->DestroyNow(); }));
    EXPECT_FALSE(Ui().IsOpenPopup());
    for (int i = 0; i < 3; ++i)
        Ui().OpenPopup<UIPopupSystem>([&](UIPopupSystem& popup) {
            // Each popup takes the next top one with it, so ClosePopupAll sees its popups vanish
            // while it is still working through them.
            popup.destroyEvent.Add([](UIPopupBase&) {
                if (auto other = UIManager::Instance()->GetTopPopup()) other->object->DestroyNow();
            });
        });
    Ui().ClosePopupAll();
    Frames(0.5);
    EXPECT_FALSE(Ui().IsOpenPopup());
    // Nothing is open any more, and the call must simply do nothing.
    Ui().ClosePopup();
}

TEST_F(UIManagerTest, APopupWithoutLayoutIsLoggedAndLeftOut) {
    EXPECT_FALSE(Ui().OpenPopup<UIPopupSystem>("UIPopupNobodyKnows"));
    // This layout exists, but it holds a UIPopupSystem and not the toast asked for. That counts as
    // an error just like the unknown name above.
    EXPECT_FALSE(Ui().OpenPopup<UIPopupToast>("UIPopupSystem"));
    EXPECT_EQ(std::exchange(log.errors, {}).size(), 2u);
    EXPECT_FALSE(Ui().IsOpenPopup());
}

TEST_F(UIManagerTest, ToastsComeOneAfterTheOther) {
    std::vector<std::string> shown;
    Ui().addPopupEvent.Add([&] { shown.push_back("toast"); });
    for (const char* text : {"one", "two", "three"}) Ui().ToastMessage(text);
    for (const char* text : {"one", "two", "three"}) {
        // One round lasts 0.5 + 2.05 = 2.55 seconds, enough for a toast to go and the next to
        // follow. The back key is pressed in each round and must not upset that order.
        Frames(0.5);
        EXPECT_EQ(Ui().FindPopup<UIPopupToast>()->object->GetBelow<Label>()->text, text);
        PressBack();
        Frames(2.05);
    }
    Frames(0.1);
    EXPECT_FALSE(Ui().IsOpenPopup());
    EXPECT_EQ(shown.size(), 3u);
}

TEST_F(UIManagerTest, TheProgressOverlayHoldsBackAllInput) {
    Ui().SetProgressOn(true);
    Ui().SetProgressOn(true);
    // Even when it can't be seen, the overlay goes on holding back the back key and dragging.
    Ui().SetProgressAlpha(0);
    PressBack();
    EXPECT_TRUE(Ui().ProgressOn());
    EXPECT_FALSE(UiEvents::mayDrag);
    Ui().SetProgressOn(false);
    Ui().SetProgressOn(false);
    EXPECT_FALSE(Ui().IsOpenPopup());
    EXPECT_TRUE(UiEvents::mayDrag);
    // Nor does it outlive its scene.
    Ui().SetProgressOn(true);
    // The flag mayDrag is static and stays behind when the UI is destroyed, so the overlay has to
    // give it back on its way out.
    Ui().object->DestroyNow();
    EXPECT_TRUE(UiEvents::mayDrag);
}

TEST_F(UIManagerTest, AMessageTellsOnceItHasGone) {
    int closed = 0;
    Ui().ShowMessage("The server is asleep.", {&Ui(), [&] { ++closed; }});
    PressBack();
    // The back key merely starts the closing. The callback follows when the popup has gone, within
    // the half second below.
    EXPECT_EQ(closed, 0);
    Frames(0.5);
    EXPECT_EQ(closed, 1);
}

// The second tap of a double one falls on what is closing, and nothing behind it.
TEST_F(UIManagerTest, AnAnswerIsGivenOnce) {
    int answers = 0;
    Ui().Ask({"Sell it?"}, {&Ui(), [&] { ++answers; }});
    Frames(0.5);
    SceneObject& ok = Get("Popups/UIPopupSystem/Panel/Body/Buttons/OK");
    // While finger 1 holds the button, a whole tap of finger 0 gives no answer. Cancel lets go
    // without answering either.
    Touch(ok, Input::Touch::Phase::Down, 1); // another finger rests on it
    Tap(ok);
    EXPECT_EQ(answers, 0);
    Touch(ok, Input::Touch::Phase::Cancel, 1);
    // The order is finger 1 down, finger 0 down, finger 1 up, finger 0 up. Both lift from the
    // button, but the question may be answered once.
    for (auto phase : {Input::Touch::Phase::Down, Input::Touch::Phase::Up}) { // two fingers as one
        Input::Add({phase, 1, Camera::MainView() * ok.WorldCentre()});
        Touch(ok, phase);
    }
    EXPECT_EQ(answers, 1);
    // No frame has passed since the answer, so the box is still there, closing, and has to swallow
    // this tap.
    Tap(ok);
    EXPECT_EQ(answers, 1);
    Frames(0.5);
    EXPECT_FALSE(Ui().IsOpenPopup());
}

// Writes to the caller's string, which must outlive the routine. As long as it says none, the
// question is still open or its asker was stopped.
Routine AskToSell(std::string& answer) {
    answer = "none";
    bool yes = bool(co_await UIManager::Instance()->Ask({"Sell it?"}));
    answer = yes ? "yes" : "no";
}

TEST_F(UIManagerTest, AQuestionIsThereForWhoAsks) {
    std::string answer;
    // There are three ways out of the box, and two of them mean no.
    for (auto [button, expected] :
         {std::pair("Body/Buttons/OK", "yes"), {"Body/Buttons/Close", "no"}, {"Close", "no"}}) {
        Ui().StartRoutine(AskToSell(answer));
        Frames(0.5);
        Tap(Get("Popups/UIPopupSystem/Panel/" + std::string(button)));
        Frames(0.5);
        EXPECT_EQ(answer, expected);
    }
    // Nobody answers to those who have gone.
    auto asking = Ui().StartRoutine(AskToSell(answer));
    SceneObject& owner = Ui().object->AddChild("Owner");
    Ui().Ask({"Sell me?"}, {&owner, [&] { answer = "sold"; }});
    Frames(0.5);
    // Both questions are open here, one for the routine and one for Owner, and each has to close
    // when its asker goes.
    EXPECT_EQ(Ui().PopupRoot()->ChildCount(), 2);
    asking.Stop();
    owner.DestroyNow();
    Frames(0.5);
    EXPECT_FALSE(Ui().IsOpenPopup());
    EXPECT_EQ(answer, "none");
}

TEST_F(UIManagerTest, NothingIsTappedBeforeItHasOpened) {
    int answers = 0;
    Ui().Ask({"Buy it?"}, {&Ui(), [&] { ++answers; }});
    SceneObject& box = Get("Popups/UIPopupSystem");
    // No frame has passed since Ask, so these taps meet a box that has yet to open, and must
    // neither answer nor close it. After 0.2 seconds the button works.
    for (const char* part : {"Panel/Body/Buttons/OK", "Panel/Body/Buttons/Close", "Dim"}) Tap(*box.Find(part));
    EXPECT_FALSE(Ui().GetTopPopup()->IsClosing());
    Frames(0.2);
    Tap(*box.Find("Panel/Body/Buttons/OK"));
    EXPECT_EQ(answers, 1) << "whoever has seen it coming needn't wait any longer";
}

// They all look alike, and the second one may give up a town for good.
TEST_F(UIManagerTest, HastyTapsAnswerOnlyOneOfTwoQuestions) {
    int answers = 0;
    auto ask = [&](Callback<> onYes) {
        Ui().Ask({"Go there?"}, {&Ui(), [&answers, onYes] {
                                     ++answers;
                                     onYes();
                                 }});
    };
    // A yes to the first question asks the second from within the callback, so the second box
    // comes up under a finger that is still tapping.
    ask({&Ui(), [&] { ask({}); }});
    Frames(0.5);
    // Worked out once and used for all taps: they fall on the same spot of the screen, whichever
    // box is there by then.
    const Vec2 ok = Camera::MainView() * Get("Popups/UIPopupSystem/Panel/Body/Buttons/OK").WorldCentre();
    auto tap = [&](double pause) {
        Frames(pause);
        for (auto phase : {Input::Touch::Phase::Down, Input::Touch::Phase::Up}) {
            world->Draw(painter);
            Input::Add({phase, 0, ok});
            Frames(1 / 60.);
        }
    };
    // The first tap answers the first question. The others follow after 0.4, 0.4 and 0.2 seconds,
    // so the last comes a full second after that answer and still doesn't count. What matters is
    // the pause before a tap, and 0.5 seconds is enough.
    for (double pause : {0., 0.4, 0.4, 0.2}) tap(pause);
    EXPECT_EQ(answers, 1);
    tap(0.5);
    EXPECT_EQ(answers, 2);
}

TEST_F(UIManagerTest, AThumbMayRestOnTheScreen) {
    int answers = 0;
    Ui().Ask({"Sell it?"}, {&Ui(), [&] { ++answers; }});
    Frames(0.5);
    // This finger rests on the box and not on the button, so unlike a finger on OK it doesn't hold
    // up the tap of another.
    Touch(Get("Popups/UIPopupSystem"), Input::Touch::Phase::Down, 1);
    Frames(0.5);
    Tap(Get("Popups/UIPopupSystem/Panel/Body/Buttons/OK"));
    EXPECT_EQ(answers, 1);
}

TEST_F(UIManagerTest, TheBackKeyLeavesTheBoard) {
    SceneManager::Instance()->SceneLoad("InGame");
    Frames(0.5);
    auto board = GameManager::GetManager<InGameManagerMain>();
    EXPECT_FALSE(board->InputBan());
    PressBack();
    // Leaving starts with a ban on the board's input, at once, while the town takes up to three
    // seconds to come.
    EXPECT_TRUE(board->InputBan());
    Frames(3);
    EXPECT_TRUE(GameManager::GetManager<OutGameManager>());
}

// Quick taps on everything, while popups come, ask and go, and so do those who asked.
TEST_F(UIManagerTest, OnlyWhatWasReadIsAnswered) {
    // A fixed seed gives the same run each time, so a failure can be repeated.
    Random chance(11);
    // A Ref turns null when its object is destroyed. Entries are never removed, so a draw may hit
    // one that has gone.
    std::vector<Ref<SceneObject>> askers;
    int answers = 0;
    auto ask = [&] {
        if (Ui().PopupRoot()->ChildCount() > 4) return;
        SceneObject& asker = Ui().object->AddChild("Asker");
        askers.push_back(&asker);
        // The name is a pointer into the asker itself. It is valid only because the callback must
        // not run after its owner was destroyed, which is what reading it here checks.
        Ui().Ask({"Buy it?"}, {&asker, [&, name = &asker.name, since = Time::now] {
                                   EXPECT_EQ(*name, "Asker");
                                   EXPECT_GE(Time::now - since, 0.25) << "nobody reads that fast";
                                   ++answers;
                               }});
    };
    auto tap = [&] {
        // Collected anew for each tap, since popups and their buttons come and go between the
        // steps.
        auto buttons = world->root.AllBelow<Button>();
        if (buttons.empty()) return;
        SceneObject& button = *buttons[size_t(chance.Range(0, int(buttons.size())))]->object;
        for (auto phase : {Input::Touch::Phase::Down, Input::Touch::Phase::Up}) Touch(button, phase);
    };
    for (int i = 0; i < 3000; ++i) {
        // The upper end is left out, so 0 to 23 are drawn. The cases take nine of these and the
        // other 15 become taps.
        switch (chance.Range(0, 24)) {
            case 0:
            case 1:
                ask();
                break;
            case 2:
                if (auto asker = askers.empty() ? nullptr : askers[size_t(chance.Range(0, int(askers.size())))].Get())
                    asker->DestroyNow();
                break;
            case 3:
                if (Ui().PopupRoot()->ChildCount() < 5) Ui().ShowMessage("Oh.", {Ui().GetTopPopup(), ask});
                break;
            case 4:
                if (!Ui().IsOpenPopup()) Ui().OpenPopup<UIPopupBase>("UIPopupUserLevel");
                break;
            case 5:
                if (auto top = Ui().GetTopPopup()) top->object->DestroyNow();
                break;
            case 6:
                if (i % 5 == 0) UIDialog::Play({{.mainTextKey = "ok"}}, {&Ui(), ask});
                break;
            case 7:
                PressBack();
                break;
            case 8:
                Frames(0.3);
                break;
            default:
                tap();
        }
    }
    // Without enough answers the checks in the callback would have proved little.
    EXPECT_GT(answers, 20);
    // An ending message or dialogue may ask a new question, so one press for each open popup isn't
    // enough. The limit keeps a popup that won't close from hanging the test.
    for (int i = 0; i < 200 && (Ui().IsOpenPopup() || UIDialog::Current()); ++i) {
        PressBack();
        Frames(0.3);
    }
    EXPECT_FALSE(Ui().IsOpenPopup());
}

// Whatever comes together by chance, the player can go on afterwards.
TEST_F(UIManagerTest, NothingHoldsUpThePlayerForGood) {
    Random chance(7);
    auto act = [&] {
        switch (chance.Range(0, 9)) {
            case 0:
                // The casts to void give all branches of the lambda the same return type. The
                // callback looks up the UIManager when it runs, as a scene load may have come in
                // between.
                return void(Ui().ShowMessage("Oh.", [] { UIManager::Instance()->ToastMessage("Again?"); }));
            case 1:
                return void(Ui().Ask({"Really?"}, [] { UIManager::Instance()->ClosePopupAll(); }));
            case 2:
                return Ui().ToastMessage("Hello!");
            case 3:
                return Ui().SetProgressOn(true);
            case 4:
                return Ui().SetProgressOn(false);
            case 5:
                return Ui().ClosePopupAll();
            case 6:
                if (auto top = Ui().GetTopPopup()) top->object->DestroyNow();
                return;
            case 7:
                return SceneManager::Instance()->SceneLoad(chance.Range(0, 2) ? "InGame" : "OutGame");
            default:
                return PressBack();
        }
    };
    for (int i = 0; i < 300; ++i) {
        act();
        Frames(chance.Share() * 0.4);
    }
    // The overlay may still be on from the last steps and would hold back the key presses below.
    Ui().SetProgressOn(false);
    Frames(3);
    for (int i = 0; i < 500 && Ui().IsOpenPopup(); ++i) {
        PressBack();
        Frames(0.5);
    }
    EXPECT_FALSE(Ui().IsOpenPopup());
    EXPECT_FALSE(SceneManager::Instance()->IsSceneLoading());
    EXPECT_TRUE(UiEvents::mayDrag);
    Ui().ToastMessage("Good night!");
    EXPECT_TRUE(Ui().FindPopup<UIPopupToast>());
}

} // namespace
