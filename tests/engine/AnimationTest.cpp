/*
 * Tests what moves over time: clips, animators, tweens, figures, time lines, cameras, particles
 * and films. A small World is stepped by frames of chosen length, so no test waits for a clock and
 * a single frame may jump over many events. Content is put into the Library from JSON text under a
 * name, and players find it by that name. Listeners write what they hear into one shared list,
 * which the fixture empties before each test and which is then compared in its order. The last two
 * tests use the game's own content and expect no errors in the log.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/CameraRig.h"
#include "engine/animation/Film.h"
#include "engine/animation/Library.h"
#include "engine/animation/Particles.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TimeLine.h"
#include "engine/animation/Tween.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/scene/World.h"
#include "tests/HeardLog.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

// Outside the fixture, because static functions and plain routines such as Waiting::Pop write to
// it too.
std::vector<std::string> told;

// What clips move and call.
class Puppet : public Component {
    COMPONENT(Puppet, Component)

public:
    Color tint;
    int steps = 0;

private:
    // Destroy lets the object live on until the frame is through, while DestroyNow ends it on the
    // spot. EventsMayEndTheirOwnPlayer hears the difference.
    void Vanish() { object->Destroy(); }
    void VanishNow() { object->DestroyNow(); }
    void SwitchOff() { object->SetActive(false); }
};
// The clips below reach the members by these names, as in the key "Puppet.steps" or the event
// "Puppet.Vanish".
REGISTER(Puppet, tint, steps, Vanish, VanishNow, SwitchOff)

class AnimationTest : public testing::Test {
protected:
    AnimationTest() { told.clear(); }
    void Frame(double seconds) { world.Frame(seconds); }
    static void AddClip(const char* name, const char* text) { Library<Clip>::Add(name, FromText<Clip>(text)); }
    template <class Player>
    static void Listen(Player& player) {
        player.told.Add(&player, [](const std::string& event) { told.push_back(event); });
    }

    // Must stand before the object, which is made from its root; members are set up in the order
    // in which they are declared.
    World world;
    SceneObject& object = world.root.AddChild("puppet");
};

// The lengths of the frames in seconds, and all that should be heard over them together.
struct EventCase {
    const char* mode;
    std::vector<double> frames;
    std::vector<std::string> expected;
};

TEST_F(AnimationTest, EveryEventComesOnceAndInOrder) {
    // Loop for 2.1 s is two rounds and the beginning of a third, so "start" comes once more but
    // "a" at 0.25 doesn't. PingPong for 2.3 s goes to the end, is back at 2 and passes "a" again;
    // at the turning points "end" and "start" come once, not twice.
    const EventCase cases[] = {
        {"Once", {0.1, 0.1, 0.1, 0.7, 5}, {"start", "a", "b", "end"}},
        {"Once", {100}, {"start", "a", "b", "end"}},
        {"Loop", {2.1}, {"start", "a", "b", "end", "start", "a", "b", "end", "start"}},
        {"Loop", {0.5, 0.5, 0.5}, {"start", "a", "b", "end", "start", "a"}},
        {"PingPong", {2.3}, {"start", "a", "b", "end", "b", "a", "start", "a"}},
        {"PingPong", {1, 1, 0.3}, {"start", "a", "b", "end", "b", "a", "start", "a"}},
    };
    for (const auto& [mode, frames, expected] : cases) {
        // The events are written out of order and must still come by their time.
        Clip clip = FromText<Clip>(R"({"events": [[1, "end"], [0, "start"], [0.25, "a"], [0.75, "b"]]})");
        clip.mode = *ParseEnum<ClipMode>(mode);
        clip.Prepare();
        Playhead head(clip);
        std::vector<std::string> events;
        // AdvanceTo takes a moment and not a length, hence the sum.
        for (double seconds : frames)
            for (const auto& event : head.AdvanceTo(head.time + seconds)) events.push_back(event);
        EXPECT_EQ(events, expected) << mode << " in " << frames.size() << " frames";
    }
}

// An event may end its own object in any way; those of the same long frame that can still come do.
TEST_F(AnimationTest, EventsMayEndTheirOwnPlayer) {
    for (auto [action, heard] : {std::pair{"Vanish", 2}, {"VanishNow", 1}, {"SwitchOff", 1}}) {
        told.clear();
        AddClip("Ending", fmt::format(R"({{"keys": {{"turn": [[0, 0], [1, 90]]}},
                                          "events": [[0.2, "before"], [0.5, "Puppet.{}"], [1, "after"]]}})",
                                      action)
                              .c_str());
        SceneObject& ending = world.root.AddChild("ending");
        ending.Add<Puppet>();
        auto& player = ending.Add<AnimationPlayer>();
        Listen(player);
        Frame(0.1);
        Playing play = player.Play("Ending");
        // One frame over all three moments. After Vanish the object is still there, so "after" is
        // heard as well, which makes two; the other two ways silence the player at once and leave
        // only "before".
        Frame(3);
        EXPECT_EQ(int(told.size()), heard) << action;
        Frame(0.1);
        EXPECT_TRUE(play.Done()) << action;
        // Only SwitchOff leaves the object in the world, beside the puppet. It is cleared away
        // here, so the next round begins with the puppet alone.
        if (world.root.ChildCount() > 1) ending.DestroyNow();
    }
    auto& last = object.Add<AnimationPlayer>();
    object.DestroyNow();
    Playing play = last.Play("Ending"); // the code that ended it may go on
    Frame(0.1);
    EXPECT_TRUE(play.Done());
}

TEST_F(AnimationTest, ClipsMoveAnyNumber) {
    // A plus in front adds the curve to what the clip finds, a star multiplies by it, and a bare
    // name sets the value. "Part active" reaches a child by its name.
    AddClip("All", R"({"keys": {
        "+position.y": [[0, 0], [1, 10]],
        "*scale":      [[0, 1], [1, 2, "Linear"]],
        "Part active": [[0, true], [0.5, false, "Hold"]],
        "Puppet.tint": [[0, "#FFFFFF"], [1, "#FF000080", "Linear"]],
        "Puppet.steps": [[0, 0], [1, 9, "Linear"]]}})");
    object.position = {5, 5};
    object.scale = {0.5f, -1};
    object.AddChild("Part");
    auto& puppet = object.Add<Puppet>();
    auto& player = object.Add<AnimationPlayer>();
    Frame(0.1);
    player.Play("All");
    EXPECT_TRUE(object.Find("Part")->Active());
    Frame(0.5);
    // Halfway the first curve stands at 5, which is added to the 5 found there. The second stands
    // at 1.5 and makes 0.75 and -1.5 of the scale, so its sign is kept.
    EXPECT_EQ(object.position, (Vec2{5, 10}));
    EXPECT_EQ(object.scale, (Vec2{0.75f, -1.5f}));
    EXPECT_FALSE(object.Find("Part")->Active());
    EXPECT_FLOAT_EQ(puppet.tint.g, 0.5f);
    // Half of 9 is 4.5, and a whole number is rounded and not cut off.
    EXPECT_EQ(puppet.steps, 5);
    player.Rewind();
    EXPECT_EQ(object.position, (Vec2{5, 5}));
    EXPECT_FALSE(player.IsPlaying());
    object.position.y = 100; // the next time builds on what others have made of it
    player.Play("All");
    Frame(1);
    EXPECT_EQ(object.position.y, 110);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(AnimationTest, ATriggerWaitsUntilItIsUsedOrTakenBack) {
    AddClip("Second", R"({"keys": {"turn": [[0, 0], [1, 90]]}})");
    // A state leaves for another as soon as the condition beside it holds. "finished" means that
    // its clip is over, and what stands under "Any" holds from whichever state it is in.
    Library<AnimatorStates>::Add("Test", FromText<AnimatorStates>(R"({
        "Closed": {"to": {"Open": "Open and not Locked"}},
        "Open":   {"clip": "Second", "to": {"Fast": "Speed > 2", "Closed": "finished and Close"}},
        "Fast":   {},
        "Any":    {"to": {"Alarm": "Alarm"}},
        "Alarm":  {"clip": "Second", "to": {"Closed": "finished"}}})"));
    auto& animator = object.Add<Animator>();
    animator.states = "Test";
    animator.entered.Add([](const std::string& state) { told.push_back(state); });
    Frame(0.1);
    // Set while the way is locked: the condition fails, but the trigger isn't lost and works as
    // soon as the lock is gone.
    animator.SetTrigger("Open");
    animator.Set("Locked", true);
    Frame(0.1);
    EXPECT_EQ(animator.State(), "Closed");
    animator.Set("Locked", false);
    Frame(0.1);
    EXPECT_EQ(animator.State(), "Open");
    // Comes in the middle of the clip and has to wait until "finished" holds as well, after a
    // whole second.
    animator.SetTrigger("Close");
    Frame(0.5);
    EXPECT_FLOAT_EQ(animator.StateTime(), 0.5f);
    Frame(0.5);
    Frame(0.1);
    EXPECT_EQ(animator.State(), "Closed") << "and stays there, since both triggers are used up";
    animator.SetTrigger("Open");
    // Without this the animator could go to "Open" as well; so it can only be the alarm.
    animator.ResetTrigger("Open");
    animator.SetTrigger("Alarm");
    Frame(0.1);
    EXPECT_EQ(animator.State(), "Alarm");
    Frame(1);
    // The first "Closed" is the state it starts in, which is told like any other.
    EXPECT_THAT(told, ElementsAre("Closed", "Open", "Closed", "Alarm", "Closed"));

    // Goes there directly, without a trigger or condition.
    animator.Play("Open");
    Frame(0.5);
    EXPECT_GT(object.turn, 0);
    // Takes back what the clip has turned and begins again with the first state.
    animator.Rebind();
    EXPECT_EQ(object.turn, 0);
    EXPECT_EQ(animator.State(), "Closed");
}

TEST_F(AnimationTest, TweensReachTheirEndOrEndWithTheirObject) {
    bool ended = false;
    Tween tween = Tween::Move(object, {10, 0}, 1).With(Ease::Linear).Delay(0.5f);
    tween.Then([&] { ended = true; });
    Frame(0.4);
    object.position.x = 2; // where it starts from is read when the delay is over
    // The frames add up to 1.5 s: half a second of delay and one of moving.
    Frame(0.6);
    Frame(0.5);
    EXPECT_EQ(object.position.x, 10);
    EXPECT_TRUE(ended && tween.Done());

    // There and back, a quarter of a second each: 2 after the first frame, and 1 again after 0.55
    // s in all.
    Tween::Scale(object, 2, 0.25f).Yoyo(2);
    Frame(0.25);
    EXPECT_FLOAT_EQ(object.scale.x, 2);
    Frame(0.3);
    EXPECT_EQ(object.scale.x, 1);

    ended = false;
    Tween stopped = Tween::Turn(object, 90, 1).Then([&] { ended = true; });
    Frame(0.5);
    // Leaves the object where it is and doesn't call what was to follow; both are checked further
    // down.
    stopped.Stop();
    float turn = object.turn;
    Tween orphan = Tween::Move(object, {0, 0}, 1).Then([&] { ended = true; });
    Frame(0.1);
    object.Destroy();
    EXPECT_EQ(object.turn, turn);
    Frame(0.1);
    Frame(2);
    // A tween whose object is gone counts as done, but its Then isn't called: nothing reached the
    // end.
    EXPECT_TRUE(orphan.Done());
    EXPECT_FALSE(ended);
}

struct Waiting {
    static Routine Pop(SceneObject& object, AnimationPlayer& player) {
        co_await Tween::Scale(object, 1.35f, 0.12f);
        told.push_back("scaled");
        co_await player.Play("Wait");
        told.push_back("played");
    }
};

TEST_F(AnimationTest, RoutinesWaitForTweensAndClips) {
    // A clip without keys is just a pause of its length.
    AddClip("Wait", R"({"length": 0.5})");
    auto& player = object.Add<AnimationPlayer>();
    Frame(0.1);
    player.StartRoutine(Waiting::Pop(object, player));
    // 0.1 of the 0.12 s that the tween takes, so the routine must still be waiting.
    Frame(0.1);
    EXPECT_TRUE(told.empty());
    Frame(0.1);
    Frame(0.1);
    EXPECT_THAT(told, ElementsAre("scaled"));
    Frame(0.5);
    Frame(0.1);
    EXPECT_THAT(told, ElementsAre("scaled", "played"));
}

TEST_F(AnimationTest, FliesThroughItsPoints) {
    Tween::Fly(object, {{1, 2}, {3, 0}}, 1).With(Ease::Linear);
    Frame(0);
    Frame(0.5);
    // The legs are about 2.24 and 2.83 long, yet the first point is reached at half time: each leg
    // gets the same share, whatever its length.
    EXPECT_NEAR((object.WorldPosition() - Vec2{1, 2}).Length(), 0, 1e-5);
    Frame(0.5);
    EXPECT_NEAR((object.WorldPosition() - Vec2{3, 0}).Length(), 0, 1e-5);
}

// "idle" takes a second and "wave" half of one, on a figure of one part.
class SkeletonTest : public AnimationTest {
protected:
    SkeletonTest() {
        Layouts::AddFolder(Content::Root().parent_path() / "tests/layouts");
        // The arm stands still within each clip, at 10 and at 90, so its turn tells which one is
        // showing, or how far one has mixed into the other.
        AddClip("Idle", R"({"keys": {"Arm turn": [[0, 10], [1, 10]]}, "events": [[1, "blink"]]})");
        AddClip("Wave", R"({"keys": {"Arm turn": [[0, 90], [0.5, 90]]}, "events": [[0.4, "hello"]]})");
        Library<Figure>::Add(
            "Test", FromText<Figure>(R"({"layout": "Figure", "mix": 0.2, "clips": {"wave": "Wave", "idle": "Idle"}})"));
        skeleton.SetFigure("Test");
        Listen(skeleton);
        // The exclamation mark tells the end of a round from the events in the clips.
        skeleton.completed.Add([](const std::string& name) { told.push_back(name + "!"); });
        Frame(0.1);
    }
    float Turn() { return object.Find("Figure/Arm")->turn; }

    Skeleton& skeleton = object.Add<Skeleton>();
};

TEST_F(SkeletonTest, QueuesAfterTheEndOrAfterADelayFromTheStart) {
    EXPECT_THAT(skeleton.Animations(), ElementsAre("wave", "idle"));
    Playing wave = skeleton.Play("wave");
    skeleton.Queue("idle", Skeleton::Loop);
    // The first pose is there at once, before any frame.
    EXPECT_EQ(Turn(), 90);
    Frame(0.45);
    EXPECT_FALSE(wave.Done());
    // Now at 1.55 s. "wave" ended at 0.5, so "idle" has run for 1.05 s and has told its first
    // round.
    Frame(1.1); // in one go over the end of one and the first round of the other
    EXPECT_TRUE(wave.Done());
    EXPECT_THAT(told, ElementsAre("hello", "wave!", "blink", "idle!"));
    EXPECT_EQ(skeleton.Current()->animation, "idle");
    EXPECT_EQ(Turn(), 10);

    told.clear();
    skeleton.Queue("wave", Skeleton::Once); // when the second round is over
    // Brings "idle" to 1.95 s, just short of its second end. The next frame goes 0.05 s beyond it,
    // which is a quarter of the mix of 0.2 s: 10 + 80 * 0.25 = 30.
    Frame(0.9);
    EXPECT_EQ(skeleton.Current()->animation, "idle");
    Frame(0.1);
    EXPECT_EQ(skeleton.Current()->animation, "wave");
    EXPECT_NEAR(Turn(), 10 + 80 * 0.25f, 0.1f) << "it mixes over";

    skeleton.Play("idle", Skeleton::Loop);
    // With a delay it doesn't wait for a round to end: 2.5 s after the start of "idle" lies in the
    // middle of its third.
    skeleton.Queue("wave", Skeleton::Once, 2.5f);
    Frame(2.4);
    EXPECT_EQ(skeleton.Current()->animation, "idle");
    Frame(0.2);
    EXPECT_EQ(skeleton.Current()->animation, "wave");
    // This only stops the playing. The arm goes back with the next call, which is why both are
    // needed before the turn is 0.
    skeleton.ClearTracks();
    skeleton.ToSetupPose();
    EXPECT_EQ(Turn(), 0);
    EXPECT_EQ(skeleton.Current(), nullptr);
}

// Tells what the time line makes of its clips.
struct TestClip : TimeClip {
    EXTENDED_RECORD(TestClip, TimeClip, value)
    float value = 0;
};
// Its numbers are static because the time line makes its tracks itself and the tests hold none of
// them. Begin starts the count of ends anew for each play.
struct TestTrack : TrackOf<TestClip> {
    inline static float sum, ends;
    void Begin() override { ends = 0; }
    void Show() override {
        sum = 0;
        // The weight is a clip's share where two overlap, so the sum shows how they are blended.
        for (const TestClip& clip : clips) sum += clip.weight * clip.value;
    }
    void End() override { ++ends; }
};

class TimeLineTest : public AnimationTest {
protected:
    TimeLineTest() {
        // A static local, so the kind is registered once, though this constructor runs for every
        // test.
        [[maybe_unused]] static const bool known = TimeTrack::Register<TestTrack>("Test");
        // The clips of the first track overlap from 1 to 2. The second and third tracks share the
        // name "Actor", of which one alone can be bound.
        Library<Cutscene>::Add("Test", FromText<Cutscene>(R"({
            "tracks": [
                {"kind": "Test", "clips": [{"start": 0, "duration": 2, "value": 1}, {"start": 1, "duration": 2, "value": 3}]},
                {"kind": "Move", "name": "Actor", "clips": [{"start": 1, "keys": {"position.x": [[0, 0], [1, 8]]}}]},
                {"kind": "Move", "name": "Actor", "clips": [{"start": 0, "keys": {"turn": [[0, 90]]}}]},
                {"kind": "Active", "name": "Prop", "clips": [{"start": 0.5, "duration": 1}]}],
            "events": [[1, "talk"], [2, "later"]]})"));
        line.cutscene = "Test";
        line.Bind("Actor", &actor);
        line.ended.Add([this] { ++ends; });
        Listen(line);
        Frame(0.1);
    }

    SceneObject &actor = world.root.AddChild("somebody"), &prop = object.AddChild("Prop");
    TimeLine& line = object.Add<TimeLine>();
    int ends = 0;
};

TEST_F(TimeLineTest, EndsOnceHoweverItEnds) {
    // Running out, being stopped, being hidden, being stopped by its own event, and being
    // destroyed. The last must stay last, since the object doesn't come back from it.
    const std::function<void()> ways[] = {
        [&] { Frame(10); },
        [&] { line.Stop(); },
        [&] { object.SetActive(false); },
        [&] {
            line.told.Add([&](const std::string&) { line.Stop(); });
            Frame(10);
        },
        [&] { object.DestroyNow(); },
    };
    for (const auto& end : ways) {
        ends = 0;
        // Undoes the third way for the round after it.
        object.SetActive(true);
        line.Play();
        Frame(0.1);
        EXPECT_TRUE(line.IsPlaying());
        end();
        EXPECT_FALSE(line.IsPlaying());
        // Another frame, in which a second end would show.
        Frame(0.1);
        EXPECT_EQ(ends, 1);
        EXPECT_EQ(TestTrack::ends, 1);
    }
}

// A sound that it began then would never end.
TEST_F(TimeLineTest, NoTrackGoesOnAfterTheEnd) {
    Library<Cutscene>::Add("Curtain", FromText<Cutscene>(R"({"tracks": [
        {"kind": "Active", "name": "Stage", "clips": [{"start": 0, "duration": 1}]},
        {"kind": "Test", "clips": [{"start": 1, "duration": 2, "value": 1}]}]})"));
    line.cutscene = "Curtain";
    // The stage is the very object that carries the line. When its clip is over at 1, the line
    // hides itself in the middle of a frame.
    line.Bind("Stage", &object);
    line.Play();
    Frame(0.1);
    // From 0.1 to 1.6 in one go, past the moment when the second track's clip would begin. The sum
    // of 0 shows that it didn't.
    Frame(1.5);
    EXPECT_EQ(TestTrack::ends, 1);
    EXPECT_EQ(TestTrack::sum, 0);
}

TEST_F(TimeLineTest, AnEventFindsItsMomentAndMayPauseThere) {
    line.told.Add([&](const std::string& event) {
        if (event != "talk") return;
        // The frame would reach 1.8, but while an event is told the line stands at that event's
        // own moment. So a pause from there holds exactly at 1.
        EXPECT_EQ(line.GetTime(), 1);
        line.Pause();
    });
    line.Play();
    EXPECT_FALSE(prop.Active());
    Frame(1.8);
    EXPECT_TRUE(line.IsPlaying()) << "a paused one still plays";
    EXPECT_EQ(line.GetTime(), 1);
    EXPECT_TRUE(prop.Active());
    Frame(5);
    EXPECT_THAT(told, ElementsAre("talk"));
    line.Resume();
    // Now at 1.5. Both clips weigh a half, 0.5 * 1 + 0.5 * 3 = 2, and the actor is half a second
    // into its way from 0 to 8. The prop's clip ends at this very moment.
    Frame(0.5);
    EXPECT_FLOAT_EQ(TestTrack::sum, 2) << "halfway between both clips";
    EXPECT_FLOAT_EQ(actor.position.x, 4);
    EXPECT_EQ(actor.turn, 0) << "only the first track of a name is bound";
    EXPECT_FALSE(prop.Active());
    // Jumps over "later" at 2. Evaluate shows the new moment without playing up to it.
    line.SetTime(line.Duration());
    line.Evaluate();
    EXPECT_EQ(actor.position.x, 8);
    EXPECT_EQ(TestTrack::sum, 3) << "the last clip stays to the very end";
    line.Stop();
    EXPECT_THAT(told, ElementsAre("talk")) << "what was jumped over isn't told";
}

TEST_F(AnimationTest, TheHighestVirtualCameraIsBlendedTo) {
    SceneObject& eye = world.root.AddChild("camera");
    auto& camera = eye.Add<Camera>();
    eye.Add<CameraRig>();
    auto& town = object.Add<VirtualCamera>();
    town.halfHeight = 4;
    Frame(0.1);
    EXPECT_EQ(camera.halfHeight, 4) << "the first one cuts";
    SceneObject& house = world.root.AddChild("house");
    house.position = {8, 0};
    auto& close = house.Add<VirtualCamera>();
    close.halfHeight = 2;
    close.priority = 1;
    // Half of the blend, which takes a second: 4 of the 8 to the right, and a height between 4 and
    // 2.
    Frame(0.5);
    EXPECT_NEAR(eye.position.x, 4, 1e-3);
    EXPECT_NEAR(camera.halfHeight, 3, 1e-3);
    Frame(0.5);
    EXPECT_EQ(eye.position.x, 8);
    // With the higher one gone, the camera goes back to the first; two seconds are more than the
    // blend needs.
    house.SetActive(false);
    Frame(2);
    EXPECT_EQ(eye.position.x, 0);
}

TEST_F(AnimationTest, AGlideRests) {
    auto& glide = object.Add<Glide>();
    Frame(0.1);
    glide.Start({10, 0});
    // Two seconds at most, so a glide that never rests fails the test instead of hanging it.
    for (int i = 0; i < 120 && glide.Moving(); ++i) Frame(1 / 60.);
    EXPECT_FALSE(glide.Moving());
    EXPECT_NEAR(object.position.x, 2, 0.01) << "speed by drag, at any frame rate";
}

TEST_F(AnimationTest, ParticlesComeAndGoAtAnyFrameRate) {
    Library<ParticleEffect>::Add("Test", FromText<ParticleEffect>(R"({"count": 10, "seconds": 1, "life": 0.5})"));
    auto& particles = object.Add<Particles>();
    particles.effect = "Test";
    int ends = 0;
    particles.ended.Add([&] { ++ends; });
    for (double step : {0.1, 0.6}) {
        particles.Play();
        // Both steps stop a little after 1.1 s. No new particles come after the first second, but
        // the last ones live until 1.5, so it must still be playing.
        for (double time = 0; time < 1.1; time += step) Frame(step);
        EXPECT_TRUE(particles.IsPlaying()) << step;
        Frame(1);
        EXPECT_FALSE(particles.IsPlaying());
    }
    EXPECT_EQ(ends, 2);
}

TEST_F(AnimationTest, AllContentFits) {
    // Stands before the first Find, so that what is logged while the content is read gets caught.
    // Only errors fail the test, warnings don't.
    HeardLog log;
    for (const auto& name : Library<Clip>::Names("clips")) Clip::Find(name);
    for (const auto& name : Library<ParticleEffect>::Names("particles")) ParticleEffect::Find(name);
    for (const auto& name : Library<Cutscene>::Names("cutscenes")) Cutscene::Find(name);
    for (const auto& name : Library<AnimatorStates>::Names("animators"))
        for (const auto& [state, its] : AnimatorStates::Find(name))
            if (!its.clip.empty()) Clip::Find(its.clip);
    for (const auto& name : Library<Figure>::Names("figures")) {
        auto& skeleton = object.AddChild(name).Add<Skeleton>();
        skeleton.SetFigure(name);
        for (const auto& [skin, pictures] : Figure::Find(name).skins) skeleton.SetSkin(skin);
    }
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(AnimationTest, TheFilmPlaysToItsEndOrIsSkipped) {
    HeardLog log;
    auto& film = object.Add<Film>();
    film.film = "films/Intro";
    film.Prepare();
    EXPECT_TRUE(film.Prepared() && !film.IsPlaying());
    EXPECT_FALSE(object.GetBelow<TimeLine>()) << "it is hidden until it plays";
    // After 1 s it is still running and gets skipped; after 21 it has ended by itself, and Stop
    // must then change nothing. The second Play shows that it can start again after a skip.
    for (double seconds : {1., 21.}) {
        film.Play();
        Frame(0);
        Frame(seconds);
        EXPECT_EQ(film.IsPlaying(), seconds < 20);
        film.Stop();
        EXPECT_FALSE(film.IsPlaying());
    }
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

} // namespace
