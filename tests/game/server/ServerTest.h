#pragma once

#include "engine/input/Input.h"
#include "engine/scene/Layout.h"
#include "engine/ui/Button.h"
#include "game/core/GameManager.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/StandInStore.h"
#include "game/server/NetworkManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"
#include "server/LocalServer.h"
#include "tests/LateServer.h"
#include "tests/game/core/GameTest.h"

#include <fstream>

class QuietScene : public GameManager {
    COMPONENT(QuietScene, GameManager)
public:
    using GameManager::SaveAndGo;
    bool PlayBGM() override { return false; }
};

// A phone that plays on a real server.
class ServerTest : public GameTest {
protected:
    ServerTest() {
        std::filesystem::create_directories(folder);
        local = LocalServer::BringAlong();
        Open();
    }
    ~ServerTest() override { Run::End(); }

    void Open() {
        AssetSingleton<ServerSettings>::Instance().address = local->Address();
        SecurePreferences::Register(SystemUserSetting::Instance());
        Layouts::Create("UIManager");
        scene = &world->root.AddChild("scene").Add<QuietScene>();
        scene->textInfoFileKeys = {"Common"};
        LocalizationManager::Instance().LoadTextTables({"Common"});
    }
    void Reopen() {
        Restart();
        Open();
    }
    // From now on he plays on that one.
    void Take(const std::string& phone) {
        Run::End();
        std::filesystem::create_directories(folder / phone);
        Device::SetDataFolder(folder / phone);
        Reopen();
    }
    // Whatever he is asked he says something.
    void AnswerAll(Random& chance) {
        for (int i = 0; i < 20; i++) {
            auto popup = UIManager::Instance() ? UIManager::Instance()->FindPopup<UIPopupSystem>() : nullptr;
            if (!popup) break;
            auto buttons = popup->object->Find("Panel/Body/Buttons")->AllBelow<Button>();
            buttons[chance.Range(0, int(buttons.size()))]->click();
            Frames(0.4);
        }
        if (!scene) Reopen(); // the title leads him on from there
    }
    static NetworkManager& Network() { return *NetworkManager::Instance(); }
    static SystemUserSetting& Setting() { return SystemUserSetting::Instance(); }
    static int Coins() { return Goods(UserGoodsKind::Coin); }
    template <class T>
    T Wait(const Answer<T>& answer) {
        Frames(0.2);
        EXPECT_TRUE(answer.Done());
        return *answer;
    }
    ErrorType Login() { return Wait(Network().ApiAccountLogin()); }
    bool Sync() {
        const Answer<bool> done; // which may come much later
        SaveDataManager::Instance().SaveAllAndSync([done](bool success) { done.Give(success); });
        Frames(0.3);
        return done && *done;
    }
    // Whatever happens without it isn't the player's doing.
    static void Touch() { Input::Add(Input::Touch{Input::Touch::Phase::Down, 0, {}}); }
    // The player is known by that name elsewhere.
    static void BeAnna() { Setting().SetZelkMemberId(StandInStore::MemberFor(LoginPlatform::GOOGLE, "anna")); }
    // So many seconds until each answer, as the game counts them.
    static void BeLate(double seconds) {
        ApiMessageHandler::post.SetForThisRun(
            [=](auto& address, auto& body) { return LateServer::Post(address, body, seconds); });
    }
    void Rules(const std::string& rules) {
        std::ofstream(folder / "server-rules.new") << rules;
        std::filesystem::rename(folder / "server-rules.new", folder / "server-rules.json"); // it may be reading them
    }

    std::unique_ptr<LocalServer> local;
    Ref<QuietScene> scene;
};
