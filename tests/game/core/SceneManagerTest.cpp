#include "game/core/InGameManager.h"
#include "game/core/OutGameManager.h"
#include "game/core/SceneManager.h"
#include "game/core/Start.h"
#include "tests/game/core/GameTest.h"

namespace {

class SceneManagerTest : public GameTest {};

TEST_F(SceneManagerTest, TheGameLeadsFromTheTitleToTheTownToTheBoardAndBack) {
    StartGame();
    Frames(1);
    EXPECT_FALSE(SceneManager::Instance()->IsSceneLoading());
    Frames(3);
    auto town = GameManager::GetManager<OutGameManager>();
    ASSERT_TRUE(town);
    EXPECT_FALSE(SceneManager::Instance()->IsSceneLoading());
    town->GoInGame();
    Frames(1);
    auto board = GameManager::GetManager<InGameManagerMain>();
    ASSERT_TRUE(board);
    EXPECT_FALSE(GameManager::GetManager<OutGameManager>());
    board->GoOutGame();
    Frames(1);
    EXPECT_TRUE(GameManager::GetManager<OutGameManager>());
}

} // namespace
