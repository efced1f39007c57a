/*
 * Tells the whole story to a freshly created town and checks that what its timelines name is there
 * and visibly changes with its steps. Smaller layouts, built from text, then show how a thing
 * carries out its step, through lights, skins, an animator or a file, and which of two with the
 * same id is meant. Things are found by id in a shared registry, so a layout has to be created
 * before Find can give anything from it.
 */
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "engine/ui/Graphic.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/quests/QuestManager.h"
#include "tests/game/core/GameTest.h"

#include <fstream>

namespace {

class TownTest : public GameTest {
protected:
    OutGameObject* Find(const std::string& id) { return OutGameObjectRegistry::Instance().Find(id); }
};

TEST_F(TownTest, TheStoryHasItsThingsAndEachStepCanBeSeen) {
    Layouts::Create("Land_001_bg");
    auto& quests = QuestManager::Instance();
    // Has to be called in the story's order, since a step is compared with what the steps before
    // it left behind. A failed ASSERT in here leaves just this timeline, and the story goes on.
    auto tell = [&](const std::string& timelineID) {
        auto timeline = quests.GetTimelineInfo(timelineID);
        if (!timeline) return;
        SCOPED_TRACE(timelineID);
        for (auto& [id, step] : timeline->jsonStepInfos) {
            OutGameObject* thing = Find(id);
            ASSERT_TRUE(thing) << id;
            Steps::Change change;
            Steps::Set(*thing->object, step, &change);
            for (SceneObject* old : change.going) old->SetActive(false);
            // The position is taken after Steps::Set and before SetStep, so a thing that shows the
            // same parts as before still passes if SetStep moves it.
            const Vec2 before = thing->UIRoot().WorldPosition();
            thing->SetStep(step);
            EXPECT_TRUE(!change.coming.empty() || !change.going.empty() || before != thing->UIRoot().WorldPosition())
                << id << " looks the same in step " << step;
        }
    };
    for (auto thing : OutGameObjectRegistry::Instance().GetActiveObjects()) thing->SetStep(0);
    for (auto& day : quests.GetDayInfos()) {
        for (auto& id : day.questIDs) {
            tell(quests.GetQuestInfo(id)->receiveTimelineID);
            const std::string& who = quests.GetQuestInfo(id)->characterID;
            const auto asker = Find(who);
            EXPECT_TRUE(asker && asker->object->GetBelow<Skeleton>())
                << who << " asks for " << id << ", but isn't there";
            tell(quests.GetQuestInfo(id)->clearTimelineID);
        }
        tell(day.clearTimelineID);
    }
}

TEST_F(TownTest, SomeThingsShowTheirStepsInOtherWays) {
    Layouts::Add("Ways", R"(
        <object>
          <object name="Lit" size="9 9"><Box color="#000000"/><OutGameObjectWithLight light="." lightSteps="#FF0000, #00FF0080"/></object>
          <object name="Dressed"><Skeleton figure="Goat"/><OutGameObjectWithSkeleton skeleton="."/></object>
          <object name="Played"><Animator states="Popup"/><OutGameObjectWithAnimator animator="."/>
            <object name="Dim"><Box/></object>
            <object name="Panel"/>
          </object>
        </object>)");
    SceneObject& ways = Layouts::Create("Ways");
    auto light = ways.Find("Lit")->Get<Graphic>();
    // Steps count from 1 in the list: step 2 is #00FF0080 with full green, step 3 has no entry,
    // and 0 gives no green.
    Find("Lit")->SetStep(2);
    EXPECT_EQ(light->color.g, 1);
    Find("Lit")->SetStep(3);
    EXPECT_EQ(light->color.g, 1) << "no such step, so it stays";
    Find("Lit")->SetStep(0);
    EXPECT_EQ(light->color.g, 0);
    auto skeleton = ways.Find("Dressed")->Get<Skeleton>();
    Find("Dressed")->SetStep(0);
    EXPECT_EQ(skeleton->skin, "hat");
    Find("Dressed")->SetStep(99);
    EXPECT_EQ(skeleton->skin, "");
    auto animator = ways.Find("Played")->Get<Animator>();
    EXPECT_FALSE(animator->IsEnabled());
    Find("Played")->SetStep(1);
    EXPECT_TRUE(animator->IsEnabled());
    // A little over half a second is enough for it to be off again without another SetStep.
    Frames(0.6);
    EXPECT_FALSE(animator->IsEnabled());
}

TEST_F(TownTest, WhatAStepLeavesOutIsAsInTheOneBefore) {
    std::filesystem::create_directories(folder / "Steps");
    // Step 1 names just Y, so X has to come from step 0, which nobody sets: 5 from the one and 7
    // from the other.
    std::ofstream(folder / "Steps/Steps.json") << R"([{"step": 0, "positionX": 5}, {"step": 1, "positionY": 7}])";
    Layouts::Add("Walker", fmt::format(R"(<object><OutGameObjectWithCharacter characterStepInfosKey="{}"/>
                                            <object name="spine"/></object>)",
                                       (folder / "Steps").string()));
    SceneObject& walker = Layouts::Create("Walker");
    walker.Get<OutGameObject>()->SetStep(1); // as when the town opens
    EXPECT_EQ(walker.Find("spine")->position, Vec2(5, 7));
}

TEST_F(TownTest, TheFirstOfThoseWithAnIdThatIsSwitchedOnCounts) {
    Layouts::Add("Twin", R"(<object name="Lamp"><OutGameObjectWithTargets/></object>)");
    SceneObject &first = Layouts::Create("Twin"), &second = Layouts::Create("Twin");
    EXPECT_EQ(Find("Lamp")->object, &first);
    first.SetActive(false);
    EXPECT_EQ(Find("Lamp")->object, &second);
    // The first is still switched off, so with the second gone Find has nobody left to give.
    second.DestroyNow();
    EXPECT_FALSE(Find("Lamp"));
}

} // namespace
