#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/QuestManager.h"
#include "game/town/TownLand.h"
#include "tests/game/core/GameTest.h"

namespace {

class TownTest : public GameTest {
protected:
    OutGameObject* Find(const std::string& id) { return OutGameObjectRegistry::Instance().Find(id); }
};

TEST_F(TownTest, TheStoryHasItsThingsAndEachStepCanBeSeen) {
    Layouts::Create("Land_001_bg");
    auto& quests = QuestManager::Instance();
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
            EXPECT_TRUE(Find(quests.GetQuestInfo(id)->characterID)) << "nobody asks for " << id;
            tell(quests.GetQuestInfo(id)->clearTimelineID);
        }
        tell(day.clearTimelineID);
    }
}

TEST_F(TownTest, TheFirstOfThoseWithAnIdThatIsSwitchedOnCounts) {
    Layouts::Add("Twin", R"(<object name="Lamp"><OutGameObjectWithTargets/></object>)");
    SceneObject &first = Layouts::Create("Twin"), &second = Layouts::Create("Twin");
    EXPECT_EQ(Find("Lamp")->object, &first);
    first.SetActive(false);
    EXPECT_EQ(Find("Lamp")->object, &second);
    second.DestroyNow();
    EXPECT_FALSE(Find("Lamp"));
}

} // namespace
