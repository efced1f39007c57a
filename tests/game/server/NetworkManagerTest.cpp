#include "game/server/NetworkManager.h"

#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/UserInfoSaveData.h"
#include "game/server/AppConfig.h"
#include "server/LocalServer.h"
#include "tests/game/ui/ScreenTest.h"

namespace {

// A phone that plays on a real server.
class NetworkManagerTest : public GameTest {
protected:
    NetworkManagerTest() {
        std::filesystem::create_directories(folder);
        local = LocalServer::BringAlong();
        local->server.clock = [this] { return now; };
        Open();
    }
    ~NetworkManagerTest() override { Run::End(); }

    void Open() {
        AssetSingleton<ServerSettings>::Instance().address = local->Address();
        SecurePreferences::Register(SystemUserSetting::Instance());
        SceneManager::Instance()->SceneLoad("IntroScene");
    }
    static NetworkManager& Network() { return *NetworkManager::Instance(); }
    static SystemUserSetting& Setting() { return SystemUserSetting::Instance(); }
    template <class T>
    T Wait(const Answer<T>& answer) {
        Frames(0.2);
        EXPECT_TRUE(answer.Done());
        return *answer;
    }

    std::unique_ptr<LocalServer> local;
};

TEST_F(NetworkManagerTest, ANewPlayerGetsAnAccountAndKeepsIt) {
    EXPECT_EQ(Wait(Network().ApiAccountLogin()), ErrorType::Successed);
    EXPECT_TRUE(Network().IsOnline() && Setting().isNewAccount);
    const std::string id = Setting().GetGameId();
    Restart();
    Open();
    EXPECT_EQ(Wait(Network().ApiAccountLogin()), ErrorType::Successed);
    EXPECT_EQ(Setting().GetGameId(), id);
}

TEST_F(NetworkManagerTest, TheMakersSwitchesAreKnownAlsoWithoutTheServer) {
    EXPECT_FALSE(AppConfig::Instance().GetTrainingEventConfig().use);
    EXPECT_TRUE(Wait(AppConfig::Instance().RequestAppConfigAsync()));
    EXPECT_TRUE(AppConfig::Instance().GetTrainingEventConfig().use);
    Restart();
    Device::SetOffline(true);
    Open();
    EXPECT_FALSE(Wait(AppConfig::Instance().RequestAppConfigAsync()));
    EXPECT_TRUE(AppConfig::Instance().GetTrainingEventConfig().use);
    Device::SetOffline(false);
}

} // namespace
