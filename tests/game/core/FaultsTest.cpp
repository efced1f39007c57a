#include "engine/animation/Tween.h"
#include "engine/app/App.h"
#include "engine/draw/Painter.h"
#include "engine/scene/Answer.h"
#include "game/board/InGameManager.h"
#include "game/core/Game.h"
#include "game/core/SceneManager.h"
#include "game/economy/GoodsManager.h"
#include "game/town/OutGameManager.h"
#include "tests/game/core/GameTest.h"

namespace {

[[noreturn]] void Fail() { throw std::runtime_error("a fault"); }

// Fails in one of its hooks.
class Faulty : public Component {
    COMPONENT(Faulty, Component)
public:
    inline static int next = 0;

private:
    void Try(int hook) const {
        if (hook == failing) Fail();
    }
    void Created() override { Try(0); }
    void Enabled() override { Try(1); }
    void Started() override { Try(2); }
    void Update() override { Try(3); }
    void Animate() override { Try(4); }
    void LateUpdate() override { Try(5); }
    void Arrange() override { Try(6); }
    void BeforeDraw() override { Try(7); }
    void BeginDraw(Painter&) override { Try(8); }
    void Draw(Painter&) override { Try(9); }
    void Disabled() override { Try(10); }
    void Destroyed() override { Try(11); }

    int failing = next++ % 12;
};
REGISTER(Faulty)

Routine FailAfter(int frames) {
    while (frames-- > 0) co_await NextFrame();
    Fail();
}

Routine WaitForFault() {
    auto fault = []() -> bool { Fail(); };
    co_await Until(fault);
}

// Lets something fail on a component of the running game.
void FailSomewhere(Component& victim, Random& random) {
    switch (random.Range(0, 7)) {
        case 0:
            victim.object->AddChild("Faulty").Add<Faulty>();
            break;
        case 1:
            victim.StartRoutine(FailAfter(random.Range(0, 30)));
            break;
        case 2:
            Tween::Value(victim, 0, 1, 0.5f, [&random](float) { random.Range(0, 5) ? void() : Fail(); });
            break;
        case 3: {
            Answer<int> answer;
            answer.Then(&victim, [](auto&) { Fail(); });
            answer.Give(1);
            break;
        }
        case 4:
            App::paused.Add(&victim, Fail);
            GoodsManager::Instance().AddChangeListener(UserGoodsKind::Coin, &victim, [](int, int) { Fail(); });
            break;
        case 5:
            RunInBackground([] { return 1; }, [](int) { Fail(); });
            break;
        case 6:
            victim.StartRoutine(WaitForFault());
            break;
    }
}

TEST_F(GameTest, TenThousandFramesFullOfFaultsEndNothingAndLoseNothing) {
    Random random(5);
    Painter painter;
    StartGame();
    Frames(5);
    std::vector<Ref<Component>> victims;
    int scenes = 0;
    std::string former;
    for (int frame = 1; frame <= 10'000; ++frame) {
        if (frame % 20 == 1) {
            auto all = world->root.AllBelow<Component>();
            victims.assign(all.begin(), all.end());
        }
        if (auto victim = victims[size_t(random.Range(0, int(victims.size())))]) FailSomewhere(*victim, random);
        FinishBackgroundWork();
        world->Frame(1 / 60., frame % 20 ? nullptr : &painter);
        if (frame % 500) continue;
        GoodsManager::Instance().SetGoods(UserGoodsKind::Coin, frame);
        if (auto town = GameManager::GetManager<OutGameManager>())
            town->GoInGame();
        else if (auto board = GameManager::GetManager<InGameManagerMain>())
            board->GoOutGame();
        scenes +=
            SceneManager::Instance()->CurrentScene() != std::exchange(former, SceneManager::Instance()->CurrentScene());
    }
    EXPECT_GT(scenes, 15) << "it went on from town to board and back";
    EXPECT_GT(log.errors.size(), 10'000u);
    App::paused(); // as before every end
    Restart();
    log.errors.clear();
    StartGame();
    Frames(5);
    EXPECT_EQ(Goods(UserGoodsKind::Coin), 10'000);
}

} // namespace
