/*
 * Plays a person's fingers and keys against the UI and checks what buttons, switches, fields and
 * scroll views make of them. Press, MoveTo, LetGo and Tap take places counted from the middle of
 * the canvas; the objects under them report through handlers, which note clicks, values or moves
 * for the test to compare. Many steps build on what earlier ones left in the scene, so their order
 * matters. Time matters too: a tap soon after another one may be ignored on purpose, and Pause
 * keeps taps apart where that isn't what is being tested.
 */
#include "engine/ui/Box.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/ScrollView.h"
#include "tests/engine/UiFixture.h"

using testing::ElementsAre;

namespace {

class UiTest : public UiFixture {
protected:
    SceneObject& AddBox(SceneObject& parent, const char* name, Vec2 at, Vec2 size) {
        SceneObject& box = parent.AddChild(name);
        box.position = at;
        box.size = size;
        box.Add<Box>().touch = true;
        return box;
    }
    SceneObject& AddButton(SceneObject& parent, const char* name, Vec2 at = {}, Vec2 size = {100, 100}) {
        SceneObject& button = AddBox(parent, name, at, size);
        // The handler keeps the pointer and not a copy of the text, so the name has to outlive the
        // button, as a literal does.
        button.Add<Button>().click.Add([this, name] { clicked.push_back(name); });
        return button;
    }
    // Empties the list as well, so each check sees the clicks since the last one.
    std::vector<std::string> Clicks() { return std::exchange(clicked, {}); }

    std::vector<std::string> clicked;
};

TEST_F(UiTest, WhatIsSeenOnTopIsTouched) {
    SceneObject& low = AddButton(*canvas, "low");
    SceneObject& high = AddButton(*canvas, "high");
    // Changes pile up from one call to the next. The Pause is needed because a tap right after
    // another one wouldn't reach what the change has just brought to the top.
    auto topAfter = [&](auto change) {
        change();
        Pause();
        Tap({});
        auto clicks = Clicks();
        return clicks.empty() ? "" : clicks[0];
    };
    EXPECT_EQ(topAfter([] {}), "high");
    EXPECT_EQ(topAfter([&] { high.Get<Box>()->color.a = 0; }), "high") << "transparent ones take touches too";
    EXPECT_EQ(topAfter([&] { low.Add<SortingGroup>().order = 1; }), "low");
    // The layer outweighs the order: low still has order 1.
    EXPECT_EQ(topAfter([&] { high.Add<SortingGroup>().layer = "Message"; }), "high");
    EXPECT_EQ(topAfter([&] { high.Get<Button>()->usable = false; }), "") << "it still covers";
    EXPECT_EQ(topAfter([&] { high.scale = {}; }), "low") << "nothing is left of the other one";
    EXPECT_EQ(topAfter([&] { high.Get<Box>()->touch = false; }), "low");
    EXPECT_EQ(topAfter([&] { low.Add<CanvasGroup>().touchable = false; }), "");
    EXPECT_FALSE(UiEvents::IsPointerOverUi(Screen::size / 2));

    // The window covers y from 250 to 350 and its button 310 to 410. A tap at 360 is on the button
    // but cut off by the mask, one at 340 is inside both.
    SceneObject& window = AddBox(*canvas, "window", {0, 300}, {200, 100});
    window.Add<Mask>();
    AddButton(window, "behind the edge", {0, 60}, {200, 100});
    Frame();
    Tap({0, 360});
    EXPECT_THAT(Clicks(), ElementsAre());
    Tap({0, 340});
    EXPECT_THAT(Clicks(), ElementsAre("behind the edge"));
    window.Get<Mask>()->padding.right = 300;
    Frame();
    Tap({0, 340});
    EXPECT_THAT(Clicks(), ElementsAre()) << "it leaves nothing to be seen";
}

TEST_F(UiTest, GroupsColourAllThatLiesBelow) {
    // The flash turns the green box white before the outer tint makes it red; green times red
    // alone would be black. Colours are multiplied by their alpha, so half of 255 stands in red as
    // well as in alpha.
    Build(
        "<object><CanvasGroup tint='#FF0000' alpha='0.5'/>"
        "<object><CanvasGroup flash='1'/><object size='9 9'><Box top='#00FF00' bottom='#00FF00'/></object></object></object>");
    Frame();
    ASSERT_FALSE(painter.Vertices().empty());
    for (const auto& vertex : painter.Vertices())
        EXPECT_THAT(vertex.color, testing::ElementsAre(128, 0, 0, 128)) << "a red shape, half there";
}

TEST_F(UiTest, AButtonMayGoInTheMidstOfItsPress) {
    // Both ways to go are tried: Destroy, and DestroyNow, which takes the button away while its
    // own click is still being handled.
    for (bool now : {false, true}) {
        SceneObject& button = AddButton(*canvas, "own end");
        button.Get<Button>()->click.Add([&] { now ? button.DestroyNow() : button.Destroy(); });
        Pause();
        Tap({});
        EXPECT_THAT(Clicks(), ElementsAre("own end"));
        EXPECT_EQ(canvas->ChildCount(), 0);
    }
    AddButton(*canvas, "under");
    SceneObject& over = AddButton(*canvas, "over");
    Frame();
    Press({});
    over.SetActive(false);
    Frame();
    LetGo({});
    EXPECT_THAT(Clicks(), ElementsAre()) << "the one below wasn't pressed";
    over.SetActive(true);
    Frame();
    Press({});
    // No frame passes between this and the release, so the pointer itself has to cope with a
    // pressed object that no longer exists.
    over.DestroyNow();
    LetGo({});
    EXPECT_THAT(Clicks(), ElementsAre());
    Pause();
    Tap({});
    EXPECT_THAT(Clicks(), ElementsAre("under"));
}

TEST_F(UiTest, HastyFingersClickOnce) {
    AddButton(*canvas, "buy");
    AddButton(*canvas, "sell", {200, 0});
    Frame();
    // Fingers 0 and 1 are both on "buy", which reaches from -50 to 50, and finger 2 is on "sell".
    // Two fingers on one button at the same time make one click.
    Press({}, 0);
    Press({10, 0}, 1);
    Press({200, 0}, 2);
    LetGo({10, 0}, 1);
    LetGo({}, 0);
    LetGo({200, 0}, 2);
    EXPECT_THAT(Clicks(), ElementsAre("buy", "sell"));
    Tap({});
    Tap({});
    EXPECT_THAT(Clicks(), ElementsAre("buy", "buy")) << "one after the other they count";
}

// A popup's cross, under which lies a letter: whoever taps twice means the cross, and doesn't open the letter.
TEST_F(UiTest, ASecondTapNeverMeansWhatTheFirstOneHasUncovered) {
    // The letter covers x from -100 to 100, "beside" 100 to 200, and each round's cross lies over
    // -50 to 50. So a tap at 80 hits a part of the letter that could be seen before, and counts at
    // once, while one at 10 hits what the cross has uncovered.
    AddButton(*canvas, "letter", {}, {200, 100});
    AddButton(*canvas, "beside", {150, 0});
    struct {
        const char* what;
        std::vector<std::pair<double, Vec2>> taps; // how long after the one before, and where
        std::vector<std::string> clicks;
        double press = 1 / 60.; // how long each lasts
    } const players[]{
        {"calm", {{0, {}}, {0.5, {}}, {0.5, {}}}, {"cross", "letter", "letter"}},
        {"calm, with a heavy thumb", {{0, {}}, {0.5, {}}, {0.5, {}}}, {"cross", "letter", "letter"}, 0.25},
        {"by habit, with a heavy thumb", {{0, {}}, {0.8, {}}}, {"cross"}, 0.65},
        {"by habit", {{0, {}}, {0.08, {}}}, {"cross"}},
        {"slowly", {{0, {}}, {0.4, {10, 10}}}, {"cross"}},
        {"three times", {{0, {}}, {0.4, {}}, {0.4, {}}}, {"cross"}},
        {"until he means it",
         {{0, {}}, {0.4, {}}, {0.4, {}}, {0.4, {}}, {0.4, {}}, {0.4, {}}, {0.4, {}}, {0.4, {}}},
         {"cross", "letter"}},
        {"elsewhere", {{0, {}}, {0.1, {80, 0}}}, {"cross", "letter"}},
        {"what was there",
         {{0, {40, 0}}, {0.1, {99, 0}}, {0.1, {101, 0}}, {0.1, {101, 0}}},
         {"cross", "letter", "beside", "beside"}},
    };
    for (auto& [what, taps, clicks, press] : players) {
        SceneObject& cross = AddButton(*canvas, "cross");
        cross.Get<Button>()->click.Add([&] { cross.Destroy(); });
        Pause();
        for (auto& [seconds, at] : taps) {
            // Times run from release to release. For 0.5 s and a short press, 28 of the 30 frames
            // pass here and two go into the tap. With 0.8 s and a press of 39 frames just 8 pass
            // before the finger is down again, and that is too early although the release comes
            // late. The first tap's 0 s would give a negative number, hence the max.
            const int frames = int(std::lround(press * 60));
            Frame(std::max(0, int(seconds * 60) - frames - 1)); // the rest of them takes the tap
            Press(at);
            Frame(frames - 1);
            LetGo(at);
        }
        EXPECT_EQ(Clicks(), clicks) << what;
    }

    // A post that names another place after each tap.
    AddButton(*canvas, "post").Get<Button>()->click.Add(UiEvents::ExpectPause);
    // In each round the second tap follows at once and is ignored, which leaves one click per
    // round.
    for (int taps = 0; taps < 3; ++taps) {
        Pause();
        Tap({});
        Tap({});
    }
    EXPECT_EQ(Clicks().size(), 3);
}

// A button that gives one thing after the other.
TEST_F(UiTest, WhatDoesSomethingElseNowTakesOnlyLaterTaps) {
    AddButton(*canvas, "next").Get<Button>()->click.Add([] { UiEvents::ExpectPause(); });
    // A pause of 0.5 s lets each tap count and one of 0.3 s doesn't. Yet whoever keeps tapping
    // every 0.3 s isn't locked out for good: nine taps give three clicks.
    for (auto [pause, taps, clicks] : {std::tuple(0.1, 2, 1u), {0.3, 3, 1u}, {0.3, 9, 3u}, {0.5, 3, 3u}}) {
        Pause();
        for (int i = 0; i < taps; ++i) {
            Tap({});
            // The tap itself takes the other two frames.
            Frame(int(pause * 60) - 2);
        }
        EXPECT_EQ(Clicks().size(), clicks) << taps << " taps, one each " << pause << " s";
    }
}

// Hears of everything on its object.
class Listener : public Component, public IPointerClick, public IBeginDrag, public IDrag, public IEndDrag {
    COMPONENT(Listener, Component)

public:
    std::string log;
    void PointerClick(Pointer&) override { log += "click "; }
    void BeginDrag(Pointer&) override { log += "begin "; }
    void Drag(Pointer&) override { log += "drag "; }
    void EndDrag(Pointer&) override { log += "end "; }
};
REGISTER(Listener)

TEST_F(UiTest, SettingsTellWhatThePlayerDoes) {
    SceneObject& panel = Build(R"(
        <object anchor="fill">
          <object name="Switch" use="Switch" at="0 200"/>
          <object name="Slider" use="Slider" size="324 60"/>
          <object name="Field" use="TextField" limit="5" at="0 -200"/>
        </object>)");
    std::string told;
    auto& toggle = *panel.Find("Switch")->Get<Toggle>();
    toggle.changed.Add([&](bool on) { told += on ? "on " : "off "; });
    auto& slider = *panel.Find("Slider")->Get<Slider>();
    slider.changed.Add([&](float value) { told += fmt::format("{:.1f} ", value); });
    auto& field = *panel.Find("Field")->Get<InputField>();
    field.done.Add([&] { told += field.Text(); });
    // Values set by code aren't told, unlike those set by a finger. The switch is now on, so the
    // tap below tells "off"; the slider tells 0.0 already when pressed and 0.5 after the move.
    toggle.SetOnQuietly(true);
    slider.ForceValue(0.9f);
    Frame();
    EXPECT_EQ(told, "");
    Tap({0, 200});
    Press({-150, 0});
    MoveTo({0, 0});
    LetGo({0, 0});
    EXPECT_EQ(std::exchange(told, ""), "off 0.0 0.5 ");

    // No field is being written in yet, so this text is lost. Of "Grüß" the two keys then remove
    // the ü, with the caret left before the ß. Of the next text just "ün" goes in, because G, r,
    // ü, n and ß make five characters, though they are seven bytes.
    Input::AddText("nobody writes yet");
    Tap({0, -200});
    Input::AddText("Grüß");
    Frame();
    for (const char* key : {"Left", "Backspace"}) Input::Add(Input::Key{key, true});
    Frame();
    Input::AddText("ün花花");
    Frame();
    Tap({0, 500});
    EXPECT_EQ(told, "Grünß") << "no longer than five characters";
}

TEST_F(UiTest, FieldsShowWhatIsWritten) {
    SceneObject& panel = Build(R"(<object anchor="fill"><object name="Field" use="TextField"/></object>)");
    auto& field = *panel.Find("Field")->Get<InputField>();
    auto type = [&](const char* text) {
        Input::AddText(text);
        Frame();
    };
    auto press = [&](const char* key) {
        Input::Add(Input::Key{key, true});
        Frame();
    };
    Frame();
    Tap({});
    // Seen as characters: three for the tag, which is shown as plain text, one for the Thai letter
    // with its two marks, one for the joined emoji and one for the exclamation mark. The caret is
    // the seventh. Backspace takes the whole emoji away at once.
    type("<b>ที่👩‍🌾!");
    EXPECT_EQ(field.label->Letters().characters, 7) << "all of it, and the caret";
    for (const char* key : {"Left", "Backspace", "Home", "Delete"}) press(key);
    EXPECT_EQ(field.Text(), "b>ที่!");

    // A touch moves the caret.
    field.SetText("ab cd");
    Frame();
    // A space has no glyph, so the third one is the c. Its x counts from the label's left edge and
    // a tap's from the middle, hence the half width below.
    const float c = field.label->Letters().glyphs[2].corners[0].x;
    Tap({c - field.label->object->RectSize().x / 2, 0});
    type("X");
    EXPECT_EQ(field.Text(), "ab Xcd");
    Tap({150, 0});
    type("Y");
    EXPECT_EQ(field.Text(), "ab XcdY");

    type(" and far more than there is room for in a single line");
    // The last glyph is the caret. When the text is too long the label moves to the left until the
    // caret stands at the right end of the visible width.
    auto caretPlace = [&] {
        const auto& glyphs = field.label->Letters().glyphs;
        return glyphs.back().corners[1].x + field.label->object->position.x;
    };
    EXPECT_NEAR(caretPlace(), field.label->object->RectSize().x, 0.1f);
    EXPECT_EQ(field.label->Letters().lines, 1);
    press("Return");
    EXPECT_EQ(field.label->object->position.x, 0);
}

TEST_F(UiTest, EventsGoToAllHandlersOfTheNearestObject) {
    SceneObject& panel = AddBox(*canvas, "panel", {}, {400, 400});
    Listener &first = panel.Add<Listener>(), &second = panel.Add<Listener>();
    SceneObject& inner = AddBox(panel, "inner", {}, {100, 100});
    Frame();
    Tap({});
    EXPECT_EQ(first.log + second.log, "click click ");
    first.log.clear();
    Press({});
    // A move of 14 is still part of a click, one of 20 begins a drag, and a press that became a
    // drag ends without a click.
    MoveTo({14, 0});
    EXPECT_EQ(first.log, "");
    MoveTo({20, 0});
    MoveTo({30, 0});
    LetGo({30, 0});
    EXPECT_EQ(first.log, "begin drag drag end ");

    UiEvents::mayDrag = false;
    first.log.clear();
    Press({});
    MoveTo({30, 0});
    LetGo({30, 0});
    EXPECT_EQ(first.log, "click ");
    UiEvents::mayDrag = true;
    Listener& nearest = inner.Add<Listener>();
    first.log.clear();
    Tap({});
    EXPECT_EQ(nearest.log + first.log, "click ");
}

// Adds scroll views whose content is itself a button, so that each press could become a click or a
// drag. A view scrolls just along those axes where its content is larger than the window's 300.
// All views of a test count into the same moves.
class ScrollTest : public UiTest {
protected:
    // A window of 300 × 300 with a button of the whole content's size.
    ScrollView& AddView(SceneObject& parent, Vec2 contentSize) {
        SceneObject& window = AddBox(parent, "view", {}, {300, 300});
        window.Add<Mask>();
        ScrollView& view = window.Add<ScrollView>();
        view.content = &AddButton(window, "content", {}, contentSize);
        view.vertical = contentSize.y > 300;
        view.horizontal = contentSize.x > 300;
        view.moved.Add([this](Vec2) { ++moves; });
        return view;
    }
    int moves = 0;
};

TEST_F(ScrollTest, ADragTakesThePressFromButtons) {
    ScrollView& view = AddView(*canvas, {300, 1300});
    Frame();
    EXPECT_EQ(view.Position(), (Vec2{0, 1})) << "it begins at the top";
    Tap({});
    EXPECT_THAT(Clicks(), ElementsAre("content"));
    Press({});
    MoveTo({0, 20});
    // The first 20 only start the drag. The 100 after them are a tenth of the 1000 that the
    // content is higher than its window, and as 1 is the top, the position falls to 0.9.
    MoveTo({0, 120});
    EXPECT_NEAR(view.Position().y, 0.9, 0.001) << "the content keeps to the finger";
    LetGo({0, 120});
    EXPECT_THAT(Clicks(), ElementsAre());
    float before = view.Position().y;
    Frame(10);
    EXPECT_LT(view.Position().y, before - 0.05) << "and flies on";
    Tap({});
    EXPECT_THAT(Clicks(), ElementsAre()) << "a touch that stops it presses nothing";
    Tap({});
    EXPECT_THAT(Clicks(), ElementsAre("content"));

    // Pulled beyond its end it comes back.
    view.SetPosition(Axis::Vertical, 1);
    Press({});
    MoveTo({0, -20});
    // Following the finger all the way would give 1.2. Beyond its end the content follows more
    // slowly.
    MoveTo({0, -220});
    EXPECT_GT(view.Position().y, 1.03);
    EXPECT_LT(view.Position().y, 1.15);
    LetGo({0, -220});
    Frame(60);
    EXPECT_FLOAT_EQ(view.Position().y, 1);

    // Switched off and on, it has let go of the finger.
    Press({});
    MoveTo({0, 20});
    MoveTo({0, 50});
    view.SetEnabled(false);
    view.SetEnabled(true);
    float there = view.Position().y;
    MoveTo({0, 100});
    EXPECT_FLOAT_EQ(view.Position().y, there);
    LetGo({0, 100});
}

TEST_F(ScrollTest, AThumbMayRollOnAButton) {
    struct {
        Vec2 content, way;
        bool clicks;
    } const taps[]{{{300, 1300}, {0, 14}, true},
                   {{300, 1300}, {0, 20}, false},
                   {{300, 1300}, {60, 0}, true}, // that way it has nothing to move
                   {{1300, 300}, {0, 60}, true},
                   {{300, 300}, {60, 60}, true}};
    for (auto& [content, way, clicks] : taps) {
        SceneObject& view = *AddView(*canvas, content).object;
        Pause();
        Press({});
        MoveTo(way);
        LetGo(way);
        EXPECT_EQ(Clicks().size(), clicks) << way.x << " " << way.y;
        // The next view lies at the same place, so this one has to go first.
        view.DestroyNow();
    }

    // What the inner one can't do does the one around it.
    ScrollView &outer = AddView(*canvas, {300, 1300}), &inner = AddView(*outer.content, {1300, 300});
    Frame();
    outer.SetPosition({0, 0.5f});
    Frame();
    Press(Vec2{});
    MoveTo({0, 20});
    MoveTo({0, 60});
    LetGo({0, 60});
    EXPECT_LT(outer.Position().y, 0.5f);
    EXPECT_EQ(inner.Position().x, 0);
    EXPECT_THAT(Clicks(), ElementsAre());
}

TEST_F(ScrollTest, EveryMoveIsTold) {
    ScrollView& view = AddView(*canvas, {300, 1300});
    Frame();
    moves = 0;
    Frame();
    EXPECT_EQ(moves, 0);
    view.SetPosition({0, 0.5f});
    EXPECT_EQ(moves, 1);
    // Nothing is told at the moment of this change; the view notices it in the next frame. 10 of
    // 1000 make the step from 0.5 to 0.49.
    view.content->position.y += 10; // as a tween does
    Frame();
    EXPECT_EQ(moves, 2);
    EXPECT_NEAR(view.Position().y, 0.49, 1e-5);
}

TEST_F(ScrollTest, DragsAcrossGoToTheOuterView) {
    ScrollView& outer = AddView(*canvas, {900, 300});
    ScrollView& inner = AddView(*outer.content, {300, 900});
    // The outer view begins at the left end of its 900, and there the middle of its window is at
    // -300 of the content. So the inner view lies under the finger.
    inner.object->position.x = -300;
    Frame();
    auto drag = [&](Vec2 way) {
        Press({});
        // A fifth of 120 is 24, enough to begin the drag. The other 96 of the 600 that can be
        // scrolled give about 0.16.
        MoveTo(way * 0.2f);
        MoveTo(way);
        Frame(10); // it rests before it is let go
        LetGo(way);
        return Vec2{outer.Position().x, inner.Position().y};
    };
    Vec2 up = drag({0, 120});
    EXPECT_FLOAT_EQ(up.x, 0);
    EXPECT_LT(up.y, 0.9);
    Vec2 left = drag({-120, 0});
    EXPECT_GT(left.x, 0.1);
    EXPECT_FLOAT_EQ(left.y, up.y);

    // A second finger doesn't keep the outer view from hearing of the first one's end.
    Press({});
    MoveTo({-20, 0});
    EXPECT_TRUE(outer.Dragging());
    Press({50, 0}, 1);
    MoveTo({50, 30}, 1);
    LetGo({50, 30}, 1);
    LetGo({-20, 0});
    EXPECT_FALSE(outer.Dragging() || inner.Dragging());
}

} // namespace
