#include "engine/base/Background.h"
#include "engine/base/Http.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <thread>

TEST(Http, PostsAndAnswersOnTheMainThread) {
    httplib::Server server;
    server.Post("/api", [](const httplib::Request& request, httplib::Response& response) {
        response.status = request.get_param_value("status") == "500" ? 500 : 200;
        response.set_content(request.get_header_value("Content-Type") + ":" + request.body, "text/plain");
    });
    int port = server.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { server.listen_after_bind(); });
    auto address = "http://127.0.0.1:" + std::to_string(port);

    std::vector<HttpAnswer> answers(4);
    auto main = std::this_thread::get_id();
    auto post = [&](int i, const std::string& to) {
        HttpPost(to, std::string("a\0b", 3), "application/x-raw", [&, i](HttpAnswer answer) {
            EXPECT_EQ(std::this_thread::get_id(), main);
            answers[i] = std::move(answer);
        });
    };
    post(0, address + "/api?x=1");
    post(1, address + "/api?status=500");
    post(2, "http://127.0.0.1:1/");
    post(3, "nonsense");
    FinishBackgroundWork();
    server.stop();
    serving.join();

    EXPECT_EQ(answers[0].status, 200);
    EXPECT_EQ(answers[0].body, std::string("application/x-raw:a\0b", 21));
    EXPECT_EQ(answers[1].status, 500);
    EXPECT_FALSE(answers[1].Succeeded());
    for (int i : {2, 3}) {
        EXPECT_EQ(answers[i].status, 0);
        EXPECT_NE(answers[i].error, "");
    }
}

TEST(Background, ThrowsOnTheMainThreadAndLosesNothing) {
    int sum = 0;
    for (int i = 1; i <= 100; i++)
        RunInBackground(
            [i] {
                if (i == 50) throw std::runtime_error("fifty");
                return i;
            },
            [&sum](int result) { sum += result; });
    EXPECT_THROW(FinishBackgroundWork(), std::runtime_error);
    FinishBackgroundWork();
    EXPECT_EQ(sum, 5050 - 50);
}
