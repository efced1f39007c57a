#include "engine/animation/CameraRig.h"
#include "engine/animation/Library.h"
#include "engine/animation/TimeLine.h"
#include "engine/scene/Camera.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/VisitSteps.h"
#include "game/shop/PackPopups.h"
#include "game/town/FilmActor.h"
#include "game/town/FilmStage.h"
#include "game/town/OutGameManager.h"
#include "game/town/OutGameObjectRegistry.h"
#include "game/town/QuestManager.h"
#include "game/town/TimelinePlayer.h"
#include "game/town/UIPopupDayComplete.h"
#include "game/town/UIPopupQuestInfo.h"
#include "game/ui/UIManager.h"
#include "tests/game/core/GameTest.h"

namespace {

class VisitTest : public GameTest {
protected:
    static constexpr const char* key = "Main_QuestHistorySaveData";

    // The player comes home, at this point of the story or so many steps before it.
    void Start(const std::string& quest, int before = 0) {
        QuestManager::Instance().Load();
        QuestManager::Instance().JumpTo(quest);
        QuestManager::Instance().Save();
        auto history = Json::parse(*SaveDataManager::Instance().GetString(key));
        auto& entries = history["questHistory"];
        for (; before > 0; --before) entries.erase(std::to_string(entries.size()));
        SaveDataManager::Instance().SetString(key, history.dump());
        SceneManager::Instance()->SceneLoad("OutGame");
        Frames(0.1);
    }
    // In long frames, so that a whole story takes a moment.
    template <class Condition>
    bool Wait(double seconds, Condition condition) {
        for (; seconds > 0 && !condition(); seconds -= 0.1) {
            FinishBackgroundWork();
            world->Frame(0.1);
        }
        return condition();
    }
    static UIManager& Ui() { return *UIManager::Instance(); }
    static TimelinePlayer& Films() { return *TimelinePlayer::Instance(); }
    static std::string Step() { return GameManager::GetManager()->Scheduler().RunningStep(); }
};

TEST_F(VisitTest, EveryFilmPlaysToItsEnd) {
    for (auto& name : Library<Cutscene>::Names("cutscenes")) {
        if (!QuestManager::Instance().GetDayInfo(name.substr(0, 5))) continue; // it isn't played in the town
        SCOPED_TRACE(name);
        Restart();
        auto day = QuestManager::Instance().GetDayInfo(name.substr(0, 5));
        Start(day->questIDs.back());
        Wait(5, [] { return Step() == "none" || Ui().IsOpenPopup(); });
        Films().StartRoutine(Films().Play(name));
        EXPECT_TRUE(Films().IsPlaying());
        EXPECT_TRUE(Wait(Cutscene::Find(name).duration + 1, [] { return !Films().IsPlaying(); }));
        Frames(0.1);
        EXPECT_THAT(world->root.AllBelow<FilmActor>(), testing::IsEmpty());
        EXPECT_THAT(log.errors, testing::IsEmpty());
    }
}

TEST_F(VisitTest, ASkippedFilmLeavesTheTownAsTheStorySays) {
    Start("Q_001_23");
    Wait(5, [] { return Ui().IsOpenPopup(); });
    Ui().ClosePopupAll();
    Films().StartRoutine(Films().Play("nothing of that name"));
    EXPECT_FALSE(Films().IsPlaying());

    Films().StartRoutine(Films().Play("D_001_clear"));
    Frames(2);
    EXPECT_FALSE(Ui().GetSafeArea()->Active());
    Films().Skip();
    Films().Skip();
    Frames(1);
    EXPECT_FALSE(Films().IsPlaying());
    EXPECT_TRUE(Ui().GetSafeArea()->Active());
    EXPECT_GT(Camera::Main()->object->Get<CameraRig>()->blend, 0);
    EXPECT_TRUE(OutGameObjectRegistry::Instance().Find("CHAR_REED")) << "he is at home again";

    // The next one isn't skipped with it.
    Films().StartRoutine(Films().Play("Q_001_21_clear"));
    Frames(0.5);
    EXPECT_TRUE(Films().IsPlaying());
}

TEST_F(VisitTest, EverybodyLiftsHisOwnBan) {
    Start("Q_001_05");
    auto cover = Ui().object->Find("InputBan");
    {
        InputBan lasting;
        { InputBan brief; }
        EXPECT_TRUE(cover->Active());
    }
    EXPECT_FALSE(cover->Active());
}

// Whoever comes home after the last wish of a day sees its end, and is then asked for the next one. A step that fails
// holds up nobody.
TEST_F(VisitTest, NewsComeInTheirOrder) {
    std::string asked;
    VisitSteps::known["Ranking"] = [&asked]() -> Routine {
        asked = QuestManager::Instance().GetCurrentQuest()->questID;
        throw std::runtime_error("no league today");
        co_return;
    };
    Start("Q_002_01", 2);
    EXPECT_TRUE(Wait(5, [] { return Films().IsPlaying(); }));
    EXPECT_TRUE(QuestManager::Instance().IsQuestCleared("D_001")) << "so that nobody sees it twice";
    EXPECT_TRUE(Wait(30, [] { return Ui().FindPopup<UIPopupDayComplete>(); }));
    EXPECT_EQ(asked, "");
    EXPECT_TRUE(Wait(15, [] { return Ui().FindPopup<UIPopupPackBase>(); })) << "what is new in the HUD";
    Ui().ClosePopupAll();
    EXPECT_TRUE(Wait(15, [] { return Ui().FindPopup<UIPopupQuestInfo>(); }));
    EXPECT_EQ(asked, "Q_002_01");
    VisitSteps::known.erase("Ranking");
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("no league today")));
    log.errors.clear();
}

} // namespace
