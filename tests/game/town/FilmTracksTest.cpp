/*
 * Runs a single cutscene over a small stage and looks at it before the clips, within them and
 * after Stop. A track is tied to its object by name. Before the clips some objects are kept out of
 * sight, during them they take what the clip gives, and Stop hands back what was theirs, save
 * where a track's postPlaybackState asks for another end.
 */
#include "engine/animation/CameraRig.h"
#include "engine/animation/Library.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/TimeLine.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "game/platform/SoundManager.h"
#include "tests/game/core/GameTest.h"

namespace {

class FilmTracksTest : public GameTest {};

TEST_F(FilmTracksTest, EachActsOnItsObjectAndGivesBackWhatItBorrowed) {
    // All clips run from second 1 to 3, so one moment serves to check them together.
    Library<Cutscene>::Add("Tracks", FromText<Cutscene>(R"({"duration": 4, "tracks": [
        {"kind": "TargetPosition", "name": "Mover", "useScale": true, "postPlaybackState": "Revert",
         "clips": [{"start": 1, "duration": 2, "target": "Mark"}]},
        {"kind": "ActivationTargetPosition", "name": "Guest", "postPlaybackState": "Active",
         "clips": [{"start": 1, "duration": 2, "target": "Mark"}]},
        {"kind": "CameraControl", "name": "Eye", "clips": [{"start": 1, "duration": 2, "target": "Mark"}]},
        {"kind": "CameraScale", "name": "Eye", "clips": [{"start": 1, "duration": 2, "easeIn": 1, "scale": 3}]},
        {"kind": "SkeletalSkin", "name": "Beast", "clips": [{"start": 1, "duration": 2, "skinName": "hat"}]},
        {"kind": "SortingOrderChanger", "name": "Front", "clips": [{"start": 1, "duration": 2, "sortingOrder": 7}]},
        {"kind": "Text", "name": "Title", "clips": [{"start": 1, "duration": 2, "textKey": "buy", "fontSize": 40}]},
        {"kind": "BGMChanger", "clips": [{"start": 1, "duration": 2, "bgm": "BGM_night"}]},
        {"kind": "EffectSoundPlayer", "clips": [{"start": 1, "duration": 2, "effectSound": "EFFECT_snore", "isLoop": true}]}
    ]})"));
    // Mover, Eye and Title start with values other than those the clips bring, so a track that
    // does nothing, or doesn't give back, can't pass.
    Layouts::Add("Stage", R"(
        <object><TimeLine cutscene="Tracks"/>
          <object name="Mark" at="300 200" scale="2"/>
          <object name="Mover" at="5 5"/>
          <object name="Guest"/>
          <object name="Eye"><VirtualCamera halfHeight="6"/></object>
          <object name="Beast"><Skeleton figure="Goat"/></object>
          <object name="Front"><SortingGroup/></object>
          <object name="Title" size="300 40"><Label text="own" size="20"/></object>
        </object>)");
    SceneObject& stage = Layouts::Create("Stage");
    auto find = [&](const char* name) { return stage.Find(name); };
    auto title = find("Title")->Get<Label>();
    stage.Get<TimeLine>()->Play();
    Frames(0.5);
    // The layout leaves both active; it is the tracks that hide them until their clips begin.
    EXPECT_FALSE(find("Guest")->Active());
    EXPECT_FALSE(find("Eye")->Active());
    EXPECT_EQ(title->color.a, 0) << "nothing to say yet";

    Frames(1);
    EXPECT_EQ(find("Mover")->WorldPosition(), find("Mark")->WorldPosition());
    EXPECT_EQ(find("Mover")->scale, Vec2(2, 2));
    EXPECT_EQ(find("Guest")->WorldPosition(), find("Mark")->WorldPosition());
    EXPECT_EQ(find("Eye")->Get<VirtualCamera>()->follow, find("Mark"));
    // At 1.5 seconds the ease-in of one second is half done: the scale is 2, and 6 / 2 = 3. The
    // margin covers the frame steps.
    EXPECT_NEAR(find("Eye")->Get<VirtualCamera>()->halfHeight, 3, 0.2) << "half way from 1 to 3";
    EXPECT_EQ(find("Beast")->Get<Skeleton>()->skin, "hat");
    EXPECT_EQ(find("Front")->Get<SortingGroup>()->order, 7);
    EXPECT_EQ(title->size, 40);
    EXPECT_EQ(title->color.a, 1);
    EXPECT_EQ(SoundManager::CurrentBGM(), BgmId::BGM_night);

    stage.Get<TimeLine>()->Stop();
    EXPECT_EQ(find("Mover")->position, Vec2(5, 5));
    // Guest was hidden before its clip, but its track asks to leave it active.
    EXPECT_TRUE(find("Guest")->Active());
    // This track names no state for afterwards, and the camera gets its own height back all the
    // same.
    EXPECT_EQ(find("Eye")->Get<VirtualCamera>()->halfHeight, 6);
    EXPECT_EQ(title->text, "own");
    EXPECT_NE(SoundManager::CurrentBGM(), BgmId::BGM_night);
}

} // namespace
