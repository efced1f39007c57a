/*
 * Sends requests to small servers on the loopback address and runs plain work through the same
 * background queue. A request gives back an answer object at once; FinishBackgroundWork brings the
 * results home, and after it an answer is Done with either a response or an error text.
 * RunInBackground hands what its first function returns to its second.
 */
#include "engine/net/Http.h"

#include "tests/HeardLog.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <thread>

TEST(Http, AnswersOrSaysWhyNot) {
    httplib::Server server;
    server.Post("/api", [](const httplib::Request& request, httplib::Response& response) {
        response.status = request.get_param_value("status") == "500" ? 500 : 200;
        // Echoes type and body, so one comparison shows that both arrived: 17 characters, the
        // colon and 3 bytes make 21.
        response.set_content(request.get_header_value("Content-Type") + ":" + request.body, "text/plain");
    });
    server.Get("/api", [](auto&, httplib::Response& response) { response.set_content("got", "text/plain"); });
    server.Get("/endless", [](auto&, httplib::Response& response) {
        response.set_chunked_content_provider("text/plain", [](size_t, httplib::DataSink& sink) {
            // The provider never says it is done, so this reply has no end and the client has to
            // break it off.
            static const std::string more(1 << 20, 'x');
            return sink.write(more.data(), more.size());
        });
    });
    int port = server.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { server.listen_after_bind(); });
    auto address = "http://127.0.0.1:" + std::to_string(port);

    // The length is given because the text would otherwise end at its zero byte.
    auto post = [&](const std::string& to) { return HttpPost(to, std::string("a\0b", 3), "application/x-raw"); };
    auto good = post(address + "/api?x=1"), refused = post(address + "/api?status=500"),
         got = HttpGet(address + "/api"), endless = HttpGet(address + "/endless"), nobody = post("http://127.0.0.1:1/"),
         nonsense = post("nonsense"), overheard = post("http://0.0.0.0:" + std::to_string(port) + "/api");
    EXPECT_FALSE(good.Done());
    FinishBackgroundWork();
    // listen_after_bind returns only after stop, so join has to come second, and both after the
    // requests are through.
    server.stop();
    serving.join();

    EXPECT_EQ(good->status, 200);
    EXPECT_EQ(good->body, std::string("application/x-raw:a\0b", 21));
    // A 500 is still an answer with a status; only Succeeded tells it from a good one.
    EXPECT_EQ(refused->status, 500);
    EXPECT_FALSE(refused->Succeeded());
    EXPECT_EQ(got->body, "got");
    for (auto& none : {endless, nobody, nonsense, overheard}) {
        EXPECT_TRUE(none.Done() && !none);
        EXPECT_NE(none.Error(), "");
    }
}

TEST(Http, SilentServersHoldUpNoPicture) {
    httplib::Server silent; // it takes calls and never listens to them
    int port = silent.bind_to_any_port("127.0.0.1");
    // Shared by later requests too, hence set to 30 at the end.
    httpPatience = 1;
    std::vector<Answer<HttpAnswer>> answers;
    for (int i = 0; i < 20; ++i) answers.push_back(HttpGet("http://127.0.0.1:" + std::to_string(port)));
    std::atomic<bool> read = false;
    // Has to get its turn while twenty requests still wait for a reply.
    RunInBackground([&] { return read = true; }, [](bool) {});
    for (int i = 0; i < 500 && !read; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(read);
    FinishBackgroundWork();
    for (auto& answer : answers) EXPECT_TRUE(answer.Done() && !answer);
    httpPatience = 30;
}

TEST(Background, LosesNothingButWhatThrows) {
    HeardLog log;
    int sum = 0;
    for (int i = 1; i <= 100; i++)
        RunInBackground(
            [i] {
                if (i == 50) throw std::runtime_error("fifty");
                return i;
            },
            [&sum](int result) {
                if (result == 70) throw std::runtime_error("seventy");
                sum += result;
            });
    FinishBackgroundWork();
    // 50 throws before there is a result, 70 before it is added: 4930 remain, and two errors are
    // logged.
    EXPECT_EQ(sum, 5050 - 50 - 70);
    EXPECT_EQ(log.errors.size(), 2u);
}
