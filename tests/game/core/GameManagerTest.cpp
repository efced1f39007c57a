#include "game/core/GameManager.h"

#include "game/core/KeyValueSaveData.h"
#include "game/core/ModuleLists.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "tests/game/core/GameTest.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<std::string> told;
std::string failing; // what throws once it has been told
void Tell(const std::string& what) {
    told.push_back(what);
    if (what == failing) throw std::runtime_error(what);
}

struct Teller : ISaveLoad, IInitialization {
    explicit Teller(std::string name) : name(std::move(name)) {}
    std::string name;
    void Save() override { Tell(name + " saves"); }
    void Load() override { Tell(name + " loads"); }
    void Initialization() override { Tell(name + " begins"); }
};
struct Box : Teller {
    using Teller::Teller;
};
struct RedBox : Box {
    using Box::Box;
};

class Grid : public Component, public IManagerModule {
    COMPONENT(Grid, Component)
};
REGISTER(Grid)
class WideGrid : public Grid {
    COMPONENT(WideGrid, Grid)
};
REGISTER(WideGrid)

class TestScene : public GameManager {
    COMPONENT(TestScene, GameManager)
    bool PlayBGM() override { return false; }
    void RegisterModules() override {
        RegisterObject(std::make_unique<Box>("box 1"));
        RegisterObject(std::make_unique<Teller>("teller"));
        RegisterObject(std::make_unique<Box>("box 2"));
        RegisterObject(nullptr);
        auto& grid = object->GetOrAdd<WideGrid>();
        RegisterObject(&grid, typeid(Grid));
    }
};
REGISTER(TestScene)

// With modules of its own that nobody else has.
class OtherScene : public TestScene {
    COMPONENT(OtherScene, TestScene)
};
REGISTER(OtherScene)

class GameManagerTest : public GameTest {
protected:
    GameManagerTest() { told.clear(); }
    template <class T = TestScene>
    T& Open(const std::string& gameName = "Main") {
        SceneObject& scene = world->root.AddChild("scene");
        scene.SetActive(false);
        scene.Add<T>().gameName = gameName;
        scene.SetActive(true);
        return *scene.Get<T>();
    }
};

TEST_F(GameManagerTest, ModulesLoadAndBeginKindByKind) {
    TestScene& scene = Open();
    EXPECT_THAT(told, ElementsAre("box 1 loads", "box 2 loads", "box 1 begins", "box 2 begins", "teller loads",
                                  "teller begins"));
    told.clear();
    scene.Save();
    EXPECT_THAT(told, ElementsAre("box 1 saves", "box 2 saves", "teller saves"));
    told.clear();
    Open("").Save();
    EXPECT_THAT(told, ElementsAre("box 1 begins", "box 2 begins", "teller begins"))
        << "without a game name nothing is loaded or saved";
}

TEST_F(GameManagerTest, AModuleThatFailsHarmsNoOther) {
    failing = "box 1 loads";
    TestScene& scene = Open();
    EXPECT_THAT(told, Contains("teller begins"));
    told.clear();
    failing = "box 2 saves";
    scene.Save();
    EXPECT_THAT(told, ElementsAre("box 2 saves", "teller saves")) << "what wasn't read isn't written over";
    EXPECT_THAT(log.errors, ElementsAre("Loading Box failed: box 1 loads", "Saving Box failed: box 2 saves"));
    log.errors.clear();
    failing.clear();
}

TEST_F(GameManagerTest, ModulesAreFoundByTheClassTheyAreRegisteredAs) {
    TestScene& scene = Open();
    EXPECT_EQ(scene.GetObject<Box>()->name, "box 1");
    EXPECT_EQ(scene.GetObjects<Box>().size(), 2u);
    EXPECT_EQ(scene.GetObject<Teller>()->name, "teller");
    EXPECT_FALSE(scene.GetObject<RedBox>());
    EXPECT_FALSE(scene.GetObject<WideGrid>());
    ASSERT_TRUE(scene.GetObject<Grid>());
    scene.GetObject<Grid>()->DestroyNow();
    EXPECT_FALSE(scene.GetObject<Grid>());
    scene.Save();
}

TEST_F(GameManagerTest, TheNewestSceneOfANameIsFound) {
    EXPECT_FALSE(GameManager::GetManager());
    Ref<TestScene> first = &Open();
    OtherScene& second = Open<OtherScene>();
    EXPECT_EQ(GameManager::GetManager(), &second);
    first->object->DestroyNow();
    EXPECT_EQ(GameManager::GetManager(), &second) << "the older one only takes itself away";
    TestScene& story = Open("Story");
    EXPECT_EQ(GameManager::GetManager<TestScene>("Story"), &story);
    EXPECT_FALSE(GameManager::GetManager<OtherScene>("Story"));
    EXPECT_THAT(GameManager::GetAllGameManagers(), ElementsAre(&second, &story));
}

TEST_F(GameManagerTest, WhoLeavesSavesOnceAndWaitsForNobody) {
    int saves = 0;
    SaveDataManager::server.SetForThisRun([&](auto&&...) { saves++; }); // never answers
    TestScene& scene = Open();
    SaveDataManager::Instance().SetString("a", "1");
    scene.GoOutGame();
    scene.GoOutGame();
    EXPECT_TRUE(SceneManager::Instance()->IsSceneLoading());
    EXPECT_EQ(saves, 1);
    Frames(2);
    EXPECT_EQ(SceneManager::Instance()->CurrentScene(), "OutGame");
}

TEST_F(GameManagerTest, ListsAndModulesKnowEachOther) {
    const auto listed = ModuleLists::All();
    for (auto& name : listed) EXPECT_TRUE(KnownModules().contains(name)) << name << " is no MODULE";
    for (auto& [name, add] : KnownModules())
        EXPECT_TRUE(std::ranges::count(listed, name)) << name << " stands in no list of ModuleLists.h";
}

} // namespace
