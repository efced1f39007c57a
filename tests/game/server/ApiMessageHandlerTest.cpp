/*
 * Tests the message handler against an HTTP server that runs on its own thread and a free local
 * port. The server opens each request to /api with the same envelope keys, records it, and answers
 * with the status and the answer or raw body a test has set beforehand. Requests are started on
 * the test's thread and their answers come in while frames pass. Covered are the order of
 * notifications, error codes, the kept game id, and the two queues of logs that must outlive a
 * failing server.
 */
#include "game/server/ApiMessageHandler.h"

#include "game/core/Singleton.h"
#include "tests/game/core/GameTest.h"

#include <httplib.h>

#include <thread>

using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

// A server that answers whatever a test tells it to.
class ApiMessageHandlerTest : public GameTest {
protected:
    ApiMessageHandlerTest() {
        // Runs on the server's thread when a request arrives, so a test sets status, answer and
        // body before it asks.
        server.Post("/api", [this](const httplib::Request& request, httplib::Response& response) {
            targets.push_back(request.target);
            requests.push_back(envelope.OpenRequest(request.body));
            response.status = status;
            response.set_content(body.empty() ? envelope.SealAnswer(answer) : body, "text/plain");
        });
        // The system picks the port, so the address is known only after binding and has to be
        // written into the settings before Start.
        settings.address = fmt::format("http://127.0.0.1:{}/api", server.bind_to_any_port("127.0.0.1"));
        // Listening blocks until the server is stopped, so it needs a thread of its own.
        serving = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield(); // it can't be stopped before
        answer.data = R"({"Now":"2026-03-02T10:00:00Z"})";
        Start();
    }
    // The game ends first, while the server can still answer it. Then stop makes the listening
    // return; without it the join would wait forever.
    ~ApiMessageHandlerTest() override {
        Run::End();
        server.stop();
        serving.join();
    }
    // Puts the settings in place and adds a handler to the current world. It is needed again after
    // a Restart, as the handler belonged to the world before.
    void Start() {
        AssetSingleton<ServerSettings>::Instance() = settings;
        handler = &world->root.AddChild("Server").Add<ApiMessageHandler>();
    }
    ApiAnswer<BaseNotify> Ask() {
        auto answer = handler->ApiMessageRequest(ApiGameDateTimeRequest());
        Frames(0.1);
        EXPECT_TRUE(answer.Done());
        return *answer;
    }

    ServerSettings settings = AssetSingleton<ServerSettings>::Instance();
    // Built from the member above it, so the two must stay in this order.
    Envelope envelope{settings};
    httplib::Server server;
    std::thread serving;

    int status = 200;
    ApiResult answer{ErrorType::Successed};
    std::string body; // instead of the answer
    std::vector<std::string> targets;
    std::vector<std::pair<ApiSignature, ApiCommand>> requests;
    Ref<ApiMessageHandler> handler;
};

TEST_F(ApiMessageHandlerTest, AsksAndHears) {
    std::vector<std::string> order;
    handler->onNotify.Add([&](auto& notify) { order.push_back(notify.Now.Text()); });
    handler->ApiMessageRequest(ApiRankBoardSetPointListRequest{.BID = "B", .Round = 2, .PointList = {3, 4}})
        .Then(nullptr, [&](auto& answer) { order.push_back(answer->result.success ? "answer" : "failure"); });
    Frames(0.1);
    // Whoever asked gets his answer before the general listeners hear of it.
    EXPECT_THAT(order, ElementsAre("answer", "2026-03-02T10:00:00Z"));
    handler->SetToken("key");
    settings.address += "?a=b";
    // The handler that already runs uses the changed address for its next request.
    AssetSingleton<ServerSettings>::Instance() = settings;
    EXPECT_EQ(Ask().notify->Now.Hour(), 10);

    // The random part follows a question mark, or an ampersand where the address already has a
    // query.
    EXPECT_THAT(targets, ElementsAre(MatchesRegex("/api\\?snr=[A-Za-z0-9]{8}"), MatchesRegex("/api\\?a=b&snr=\\w+")));
    EXPECT_EQ(requests[0].second.cmd, "RankBoardSetPointList");
    EXPECT_EQ(requests[0].second.data, R"({"BID":"B","Round":2,"GameID":"","PointList":[3,4]})");
    EXPECT_FALSE(requests[0].first.token);
    // A request without fields is still sent as an empty object, and the seed goes up by one with
    // each request.
    EXPECT_EQ(requests[1].second.data, "{}");
    EXPECT_EQ(requests[1].second.seed, requests[0].second.seed + 1);
    EXPECT_EQ(requests[1].first.token, "key");
}

TEST_F(ApiMessageHandlerTest, EveryFailureIsAnAnswer) {
    struct Case {
        int status;
        std::string body;
        ApiResult answer;
        int code;
    };
    // An HTTP error keeps its status as the code, but the status 900 becomes 1. A page that isn't
    // an envelope gives -1, and an error inside a proper envelope keeps the server's own code.
    for (auto& each : {Case{500, "", {}, 500}, Case{900, "", {}, 1}, Case{200, "<html>", {}, -1},
                       Case{200, "", {ErrorType::NotExistsUser}, 2001}}) {
        status = each.status, body = each.body, answer = each.answer;
        auto came = Ask();
        EXPECT_FALSE(came.result.success || came.notify);
        EXPECT_EQ(came.result.code, each.code);
    }
    // A connection that can't be made gives the same code 1.
    settings.address = "http://127.0.0.1:1/";
    AssetSingleton<ServerSettings>::Instance() = settings;
    EXPECT_EQ(Ask().result.code, 1);
}

TEST_F(ApiMessageHandlerTest, NobodyWaitsForAnAnswerThatNeverEnds) {
    std::atomic<bool> isOver = false;
    server.Post("/endless", [&](auto&, httplib::Response& response) {
        response.set_chunked_content_provider("text/plain", [&](size_t, httplib::DataSink& sink) {
            // A byte every 5 milliseconds keeps the connection busy, so waiting for silence
            // wouldn't end it; there has to be a limit on the whole request.
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            if (isOver) sink.done();
            return isOver || sink.write("A", 1);
        });
    });
    settings.address.replace(settings.address.find("/api"), 4, "/endless");
    AssetSingleton<ServerSettings>::Instance() = settings;
    const auto answer = handler->ApiMessageRequest(ApiGameDateTimeRequest());
    // These are 1860 frames of a sixtieth of a second, which makes 31 seconds. Work queued for the
    // main thread is run before each of them.
    for (int frame = 0; frame < 31 * 60; frame++) {
        RunMainThreadWork();
        world->Frame(1 / 60.);
    }
    ASSERT_TRUE(answer.Done());
    EXPECT_EQ(answer->result.code, 1);
    isOver = true;
}

TEST_F(ApiMessageHandlerTest, KeepsItsName) {
    std::string session = handler->GetGameID();
    // Without a player's id the handler makes up a name of 16 characters and keeps it over a
    // restart, until SetGameID replaces it.
    EXPECT_THAT(session, MatchesRegex("\\w{16}"));
    Restart();
    Start();
    EXPECT_EQ(handler->GetGameID(), session);
    handler->SetGameID("player");
    Restart();
    Start();
    EXPECT_EQ(handler->GetGameID(), "player");
}

TEST_F(ApiMessageHandlerTest, LogsWaitForBetterTimes) {
    // Reads the event names out of the latest request, so it needs at least one to have arrived.
    auto names = [&] {
        std::vector<std::string> names;
        for (auto& each : FromText<ApiAccountEventLogRequest>(requests.back().second.data).LogList)
            names.push_back(each.eventName);
        return names;
    };
    status = 500;
    handler->ApiAccountEventLogAdd({.eventName = "a"});
    handler->ApiAccountEventLogAdd({.eventName = "b"});
    Frames(0.2);
    // Both events went in one request. As it failed they stay queued, and "c" joins them behind.
    EXPECT_THAT(names(), ElementsAre("a", "b"));
    handler->ApiAccountEventLogAdd({.eventName = "c"});
    Frames(0.5);
    EXPECT_EQ(requests.size(), 1u) << "it waits a second";
    status = 200;
    Frames(1);
    EXPECT_THAT(names(), ElementsAre("a", "b", "c"));

    // The status is 200 here and the refusal is inside the envelope. That counts as an answer, so
    // the event is dropped and not tried again.
    answer = {ErrorType::NotExistsUser};
    handler->ApiAccountEventLogAdd({.eventName = "d"});
    Frames(0.2);
    EXPECT_THAT(names(), ElementsAre("d"));
    Frames(3);
    EXPECT_EQ(requests.size(), 3u) << "what was refused isn't sent again";

    answer = {ErrorType::Successed};
    for (int i = 0; i < 250; i++) handler->ApiAccountEventLogAdd({.eventName = std::to_string(i)});
    Frames(3);
    // Three requests came before, so the 250 events went in three more, which takes at least 84 in
    // one of them.
    EXPECT_EQ(requests.size(), 6u) << "a few at a time, or a frame would wait for their packing";
    EXPECT_EQ(names().back(), "249");
}

TEST_F(ApiMessageHandlerTest, ErrorsAreKeptUntilTheServerHasThem) {
    // Starts a flush and, before its answer is there, writes another message and flushes again.
    // The second flush mustn't make a request of its own, and the message written meanwhile waits
    // for the next call. The code returned is that of the first flush.
    auto flush = [&] {
        auto answer = handler->ApiLogMessageFlush("info");
        handler->ApiLogMessageWrite("Error", "meanwhile");
        handler->ApiLogMessageFlush("the same one");
        Frames(0.1);
        return answer->code;
    };
    auto sent = [&] { return FromText<ApiLogMessageRequest>(requests.back().second.data).message; };
    // Nothing had been written before this flush, so there is nothing to send and no request is
    // made.
    EXPECT_EQ(flush(), int(ErrorType::NotExistsData));
    EXPECT_TRUE(requests.empty());

    handler->SetGameID("me");
    std::string first = "info\n" + Device::Version() + " 2026-03-02 09:00:00,000 Error ";
    status = 500;
    EXPECT_EQ(flush(), 500);
    status = 200;
    // What the server failed to take goes again, together with the message written during that
    // attempt. That is why only the beginning and the end of the text are compared here, and the
    // whole of it after the next flush.
    EXPECT_EQ(flush(), 0);
    EXPECT_EQ(requests.size(), 2u);
    EXPECT_THAT(sent(), testing::StartsWith(first));
    EXPECT_THAT(sent(), testing::EndsWith("me\nmeanwhile\n"));
    EXPECT_EQ(flush(), 0);
    EXPECT_EQ(sent(), first + "me\nmeanwhile\n");

    const std::string half = std::string(20'000, 'x'), rest = std::string(20'000, 'y');
    handler->ApiLogMessageWrite("Error", half, rest);
    EXPECT_EQ(flush(), 0);
    // One message of 40,000 characters is too long for one request. The first ends with the x part
    // and a line that starts with ===20, the next one goes on with the y part.
    EXPECT_THAT(sent(), testing::ContainsRegex("x\n===20[0-9]+$"));
    EXPECT_EQ(flush(), 0);
    EXPECT_THAT(sent(), testing::StartsWith("info\n" + rest));

    std::filesystem::remove(folder / "error.log");
    // A directory in the file's place makes opening it for writing fail, and the write below has
    // to get by without it.
    std::filesystem::create_directory(folder / "error.log"); // nobody can write there
    handler->ApiLogMessageWrite("Error", "lost");
}

} // namespace
