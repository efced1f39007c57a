/*
 * Plays through logins, configuration, mail, orders and rankings while a server in between alters
 * the content of the answers. The liar hands each request to the local server, opens the answer,
 * twists its data and seals it again, so the envelope is right and the game has to cope with what
 * is in it. A round begins with a truthful login, then leaves a witness in the save data and
 * checks at the end that it is still there.
 */
#include "engine/ui/Button.h"
#include "game/server/AppConfig.h"
#include "game/server/PostBoxManager.h"
#include "game/town/GoodsOrders.h"
#include "game/town/post/PostBoxPresents.h"
#include "game/ui/UIPopupSystem.h"
#include "tests/Rubbish.h"
#include "tests/game/server/ServerTest.h"

#include <httplib.h>

namespace {

// Somebody stands between the phone and its server and changes a word in each answer.
class LiarTest : public ServerTest {
protected:
    LiarTest() {
        // With a single thread, the random generator and the last answer are used by one request
        // at a time.
        liar.new_task_queue = [] { return new httplib::ThreadPool(1); }; // one lie at a time
        liar.Post("/api", [this](const httplib::Request& request, httplib::Response& response) {
            ApiResult result = envelope.OpenAnswer(local->server.Answer(request.body).body, [](auto&) {});
            // Failed answers pass unchanged, as do the others while lies is off.
            if (lies && result.success) {
                Json answer = ParseJson(result.data);
                Twist(answer, chance);
                result.data = DumpJson(answer);
                last = result.data;
            }
            response.set_content(envelope.SealAnswer(result), "text/plain");
        });
        const int port = liar.bind_to_any_port("127.0.0.1");
        lying = std::thread([this] { liar.listen_after_bind(); });
        while (!liar.is_running()) std::this_thread::yield();
        address = fmt::format("http://127.0.0.1:{}/api", port);
    }
    // The game ends before its server stops, and stopping is what lets the thread be joined.
    ~LiarTest() override {
        Run::End();
        liar.stop();
        lying.join();
    }
    void AnswerAll() {
        // Closing one popup may bring up another, so it goes on until none is left, but for 20 at
        // most. The manager is looked up anew each time, as a press may end the scene and take it
        // along.
        for (int i = 0; i < 20; i++) {
            auto popup = UIManager::Instance() ? UIManager::Instance()->FindPopup<UIPopupSystem>() : nullptr;
            if (!popup) break;
            popup->object->Find("Panel/Body/Buttons/Close")->Get<Button>()->click();
            Frames(0.4);
        }
    }

    Envelope envelope{AssetSingleton<ServerSettings>::Instance()};
    httplib::Server liar;
    std::thread lying;
    std::string address, last;
    // Set by the test while the server's thread reads it.
    std::atomic<bool> lies = true;
    Random chance{Seed()};
};

TEST_F(LiarTest, WhateverTheServerSaysTheGameGoesOn) {
    int finished = 0;
    // WILD sets the number of rounds, 20 without it. The first failure ends the loop, so that last
    // still holds the answer that led to it.
    for (int i = Number("WILD", 20); i > 0 && !HasFailure(); i--) {
        Reopen();
        AssetSingleton<ServerSettings>::Instance().address = address;
        scene->RegisterObject(&PostBoxManager::Instance());
        scene->RegisterObject(&GoodsManager::Instance());
        scene->Load();
        // The first login must be a true one, so that the round starts with a proper account.
        lies = false;
        Network().ApiAccountLogin();
        Frames(0.2);
        AnswerAll();
        // The round's number makes the value differ from the one a former round left.
        SaveDataManager::Instance().SetString("Witness", std::to_string(i));
        lies = true;
        Network().ApiAccountLogin();
        AppConfig::Instance().RequestAppConfigAsync();
        Frames(0.2);
        AnswerAll();
        // Without a scene the game has gone back to the title. That is allowed, but the round
        // doesn't count as finished.
        if (!scene) continue;
        SaveDataManager::Instance().SaveAllAndSync();
        PostBoxManager::Instance().FetchAllAsync();
        Network().ApiAppGoodsOrderAsync().Then(nullptr, [](auto& answer) {
            if (answer->notify) GoodsOrders::Apply(answer->notify->Orders);
        });
        Network().GetRankBoardGroup(1, true);
        Network().ApiDateTime();
        Frames(0.3);
        AnswerAll();
        if (!scene) continue;
        for (auto& post : PostBoxManager::Instance().GetAll())
            if (post.IsPresent()) PostBoxPresents::Take(post);
        PostBoxManager::Instance().CountNew();
        Frames(0.2);
        AnswerAll();
        EXPECT_EQ(SaveDataManager::Instance().GetString("Witness"), std::to_string(i)) << last;
        SaveDataManager::Instance().SaveAll();
        finished++;
        // A logged error fails the test as well, with the answer that came before it.
        if (!log.errors.empty()) ADD_FAILURE() << last << "\n" << log.errors[0], log.errors.clear();
    }
    // At least 6 rounds must get to the end, or the test would have shown little; WILD therefore
    // can't be set below that.
    EXPECT_GT(finished, 5) << "the others ended in the title";
}

} // namespace
