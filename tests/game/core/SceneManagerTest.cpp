/*
 * Follows the game from scene to scene: who survives a change, what becomes of a scene that fails,
 * and how long the cover stays. Scenes are layouts given as XML text under "scenes/". SceneLoad
 * only begins a change, which later frames complete, so tests let some seconds pass with Frames
 * before they look. After StartGame, seven seconds take the game through the title to the town.
 */
#include "game/core/LocalPreferences.h"
#include "game/core/SceneManager.h"

#include "engine/scene/Layout.h"
#include "game/board/InGameManager.h"
#include "game/core/Features.h"
#include "game/core/Game.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"
#include "game/economy/GoodsManager.h"
#include "game/town/OutGameManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "tests/game/core/GameTest.h"

#include <fstream>

struct Unready : Singleton<Unready> {
    void Init() override { throw std::runtime_error("a table is broken"); }
};
SINGLETON(Unready)

namespace {

class Lasting : public ComponentSingleton<Lasting> {
    COMPONENT(Lasting, ComponentSingleton<Lasting>)
public:
    // Counts the starts, so a second one of the same instance would show.
    int started = 0;
    void Started() override { ++started; }
};
REGISTER(Lasting)

class OfAScene : public ComponentSingleton<OfAScene> {
    COMPONENT(OfAScene, ComponentSingleton<OfAScene>)
    bool KeepAcrossScenes() const override { return false; }
};
REGISTER(OfAScene)

class SelfMade : public AutoCreatedComponentSingleton<SelfMade> {
    // Stands in no layout: Instance() makes it when it is first asked for, whereas
    // Lasting::Instance() finds nothing before a scene has brought one.
    COMPONENT(SelfMade, AutoCreatedComponentSingleton<SelfMade>)
};
REGISTER(SelfMade)

// Asks for a service when everything ends.
class LastWord : public Component {
    COMPONENT(LastWord, Component)
public:
    // Static, so that it can be read after the component has gone.
    inline static bool found;
    void Destroyed() override { found = SelfMade::Instance(); }
};
REGISTER(LastWord)

class SceneManagerTest : public GameTest {
protected:
    SceneManagerTest() {
        Layouts::Add("scenes/First",
                     "<object><object name='a'><Lasting/></object><object name='b'><OfAScene/></object></object>");
        // Nonsense is no registered component, so this scene fails while its layout is read.
        Layouts::Add("scenes/Broken", "<object><Nonsense/></object>");
        LocalPreferences::Instance().SetInt("_PlayedIntroVideo", 1);
        // Committed, since one test restarts before it starts the game.
        LocalPreferences::Instance().Commit();
    }
    static SceneManager& Scenes() { return *SceneManager::Instance(); }
};

TEST_F(SceneManagerTest, TheGameLeadsFromTheTitleToTheTownToTheBoardAndBack) {
    StartGame();
    Frames(7);
    auto town = GameManager::GetManager<OutGameManager>();
    ASSERT_TRUE(town);
    EXPECT_FALSE(Scenes().IsSceneLoading());
    town->GoInGame();
    // The cover is still closing and the town still at work, so coins set now have to reach the
    // board.
    Frames(0.5);
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 777);
    Frames(1.5);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 777) << "earned while the cover closed";
    auto board = GameManager::GetManager<InGameManagerMain>();
    ASSERT_TRUE(board);
    EXPECT_FALSE(GameManager::GetManager<OutGameManager>());
    board->GoOutGame();
    Frames(2);
    EXPECT_TRUE(GameManager::GetManager<OutGameManager>());
}

TEST_F(SceneManagerTest, TheTitleNotesTheDayAndTheVersion) {
    auto& setting = SystemUserSetting::Instance();
    SecurePreferences::Register(setting);
    // Plants an old version in an earlier run, which the title has to replace in the next.
    setting.SetUserAppVersion("0.0.1");
    SaveDataManager::Instance().SaveAll();
    Restart();
    StartGame();
    Frames(7);
    EXPECT_EQ(SystemUserSetting::Instance().GetUserAppVersion(), Device::Version());
    EXPECT_EQ(UserInfoSaveData::Instance().GetRetentionDay(), 1);
}

TEST_F(SceneManagerTest, SingletonsLastAsLongAsTheyShould) {
    EXPECT_FALSE(Lasting::Instance());
    Scenes().SceneLoad("First");
    Scenes().SceneLoad("Broken"); // refused, since one is under way
    Frames(2);
    // A Ref turns false when its object is destroyed, which tells below who went with the scene.
    Ref<Lasting> lasting = Lasting::Instance();
    Ref<OfAScene> ofAScene = OfAScene::Instance();
    Ref<SelfMade> selfMade = SelfMade::Instance();
    ASSERT_TRUE(lasting && ofAScene && selfMade);
    // The layout brings a Lasting of its own, but the older one stays in its place.
    Scenes().SceneLoad("First");
    Frames(2);
    EXPECT_EQ(Lasting::Instance(), lasting) << "the scene's own copy gave way";
    EXPECT_EQ(lasting->started, 1);
    EXPECT_FALSE(ofAScene);
    EXPECT_TRUE(OfAScene::Instance());
    EXPECT_EQ(SelfMade::Instance(), selfMade);

    // The newest ends first: here LastWord still finds SelfMade, while in the second pass SelfMade
    // has gone already and mustn't be made again.
    world->root.AddChild("last").Add<LastWord>();
    Run::End();
    EXPECT_TRUE(LastWord::found);
    EXPECT_FALSE(selfMade);
    Scenes().object->Add<LastWord>();
    SelfMade::Instance(); // newer, so it ends first
    Run::End();
    EXPECT_FALSE(LastWord::found) << "nobody comes to life while everything ends";
    EXPECT_EQ(world->root.ChildCount(), 0);
}

TEST_F(SceneManagerTest, NobodyWorksWithASingletonThatCouldntBegin) {
    // The second call must throw as well, and not hand out the instance whose Init failed.
    for (int times = 0; times < 2; ++times) EXPECT_THROW(Unready::Instance(), std::runtime_error);
}

TEST_F(SceneManagerTest, ABrokenSceneLeavesThePlayerWhereHeIs) {
    bool muted = false;
    Features::muteEffects.SetForThisRun([&](bool mute) { muted = mute; });
    Scenes().SceneLoad("First");
    Frames(2);
    Ref<OfAScene> there = OfAScene::Instance();
    Layouts::Create("UIManager");
    // A scene that never came can't take this back, yet the cover has to open and the sound to
    // return.
    Scenes().isWait = true;
    Scenes().SceneLoad("Broken");
    EXPECT_TRUE(muted);
    Frames(2);
    EXPECT_TRUE(there);
    EXPECT_TRUE(UIManager::Instance()->FindPopup<UIPopupSystem>()) << "he is told";
    EXPECT_FALSE(Scenes().IsSceneLoading());
    EXPECT_FALSE(muted);
    ASSERT_EQ(log.errors.size(), 1u);
    EXPECT_THAT(log.errors[0], testing::HasSubstr("Broken.xml:1:"));
    log.errors.clear();
}

// Its manager doesn't stand last, which nobody notices before everything else has gone.
TEST_F(SceneManagerTest, ASceneThatFailsToComeToLifeLeadsToTheTitle) {
    StartGame();
    Frames(7);
    Layouts::Add("scenes/Stillborn", "<object><object><InGameManagerMain/></object><object/></object>");
    Scenes().isWait = true;
    Scenes().SceneLoad("Stillborn");
    // Longer than the seven seconds in which the title otherwise reaches the town, so it is the
    // open message that holds it here.
    Frames(10);
    EXPECT_EQ(Scenes().CurrentScene(), "IntroScene") << "it doesn't lead on before the player has read why he is here";
    auto message = UIManager::Instance()->FindPopup<UIPopupSystem>();
    ASSERT_TRUE(message);
    message->Close();
    Frames(7);
    EXPECT_EQ(Scenes().CurrentScene(), "OutGame");
    EXPECT_EQ(log.errors.size(), 1u);
    log.errors.clear();
}

TEST_F(SceneManagerTest, AnAdditiveSceneTakesNothingBack) {
    StartGame();
    Frames(7);
    // Not saved by the test: if the second OutGameManager loaded the stored goods again, the 777
    // would be lost.
    GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, 777);
    Layouts::Add("scenes/Beside", "<object><OutGameManager/></object>");
    Scenes().SceneLoad("Beside", SceneLoadMode::Additive);
    Frames(2);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 777);
}

TEST_F(SceneManagerTest, TheCoverStaysUntilTheSceneIsReady) {
    Scenes().isWait = true;
    Scenes().SceneLoad("First");
    // Elsewhere two seconds are enough for a load, so after three it is isWait that keeps the
    // cover.
    Frames(3);
    EXPECT_TRUE(Scenes().IsSceneLoading());
    Scenes().isWait = false;
    Frames(2);
    EXPECT_FALSE(Scenes().IsSceneLoading());
    EXPECT_FALSE(world->root.FindActive("ScreenTransitionect"));
}

TEST_F(SceneManagerTest, ScenesMayStandSideBySide) {
    Scenes().SceneLoad("First");
    Frames(2);
    Layouts::Add("scenes/Second", "<object/>");
    for (int i = 0; i < 2; ++i) {
        Scenes().SceneLoad("Second", SceneLoadMode::Additive);
        // Each load has to finish, since another one is refused meanwhile.
        Frames(2);
    }
    int all = world->root.ChildCount();
    EXPECT_TRUE(OfAScene::Instance());
    // Takes both copies away at once, without a frame in between.
    Scenes().SceneUnload("Second");
    EXPECT_EQ(world->root.ChildCount(), all - 2);
}

} // namespace
