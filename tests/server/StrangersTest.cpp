/*
 * Runs a LocalServer inside the test process and sends it hand-written HTTP over loopback sockets,
 * so that malformed and endless requests reach it as they are. Because both share one process, its
 * processor time and peak memory show what a request costs, the sender's own share included. The
 * last test goes past the sockets and hands requests straight to the server, to choose the address
 * they seem to come from.
 */
#include "engine/base/Crypto.h"
#include "server/LocalServer.h"
#include "tests/game/core/GameTest.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>

namespace {

// Whoever finds the server's port. He needs no account, and no program that keeps to the rules.
class StrangersTest : public GameTest {
protected:
    StrangersTest() {
        // Has to come before the server, whose database path lies in this folder; that is why the
        // server is made here and not in the initializer list.
        std::filesystem::create_directories(folder);
        server = std::make_unique<LocalServer>(folder / "server.sqlite", port);
    }

    struct Message {
        std::string start;
        std::string then = {}; // comes again and again
    };
    // Each header has to bring its own line break: the one after them makes the empty line that
    // ends the headers, also when there are none.
    static std::string Post(const std::string& headers, const std::string& body) {
        return fmt::format("POST /api HTTP/1.1\r\nHost: here\r\nContent-Length: {}\r\n{}\r\n{}", body.size(), headers,
                           body);
    }
    Message Sealed(const std::string& command, const std::string& data) const {
        return {Post("", envelope.SealRequest({.uid = "me"}, {.cmd = command, .data = data}))};
    }

    // The caller has to close the socket. EXPECT is used because a fatal ASSERT can't stand in a
    // function that returns a value.
    static int Connect() {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        return line;
    }
    // What he hears before the server has had enough of him.
    static std::string Send(const Message& message) {
        const int line = Connect();
        auto send = [&](const std::string& text) {
            // One call may take only part of the text, so it goes on from where the last one
            // stopped.
            for (size_t sent = 0; sent < text.size();) {
                // Without MSG_NOSIGNAL, writing to a connection that the server has closed would
                // end the whole test process with SIGPIPE.
                const ssize_t count = ::send(line, &text[sent], text.size() - sent, MSG_NOSIGNAL);
                if (count <= 0) return false;
                sent += size_t(count);
            }
            return true;
        };
        constexpr size_t most = 200 << 20; // or the test would never end
        // An empty text would never add to the sum, and the loop would not end. Pieces of 1 MB are
        // sent at most 200 times.
        if (send(message.start) && !message.then.empty())
            for (size_t sent = 0; sent < most && send(message.then);) sent += message.then.size();
        std::string answer(1000, 0);
        // A failed recv gives -1, which as a size would be enormous; it becomes an empty answer
        // instead. Only one read is made, of at most 1000 bytes.
        answer.resize(size_t(std::max<ssize_t>(0, recv(line, answer.data(), answer.size(), 0))));
        close(line);
        return answer;
    }

    // Of this process, in MB, since the last call.
    static double Peak() {
        std::ifstream status("/proc/self/status");
        double peak = 0;
        for (std::string line; std::getline(status, line);)
            if (line.starts_with("VmHWM:")) peak = std::stod(line.substr(6)) / 1024;
        // Writing 5 sets the kernel's peak back to what is in use now, so the next call sees only
        // what came after this one.
        std::ofstream("/proc/self/clear_refs") << 5;
        return peak;
    }

    // Process 54321, for example, gets port 24321.
    static inline const int port = 10'000 + getpid() % 20'000; // others may test beside this one
    Envelope envelope{AssetSingleton<ServerSettings>::Instance()};
    std::unique_ptr<LocalServer> server;
};

// What some servers would do for them makes short requests long, or their answers.
TEST_F(StrangersTest, HaveNothingDoneByHeaders) {
    // The body is no sealed request, yet the status is 200. This answer is the measure for those
    // below, which have to equal it in headers and body.
    const std::string plain = Send({Post("", "x")});
    EXPECT_THAT(plain, testing::StartsWith("HTTP/1.1 200"));
    for (std::string header : {"Content-Encoding: deflate", "Range: bytes=0-,0-,0-", "Expect: 100-continue",
                               "Content-Type: application/x-www-form-urlencoded", "Connection: keep-alive"})
        EXPECT_EQ(Send({Post(header + "\r\n", "x")}), plain) << header;
}

// Each of these took hundreds of MB, or had everybody wait for seconds.
TEST_F(StrangersTest, CostNoMoreThanAMoment) {
    auto times = [](int count, const std::string& text) {
        std::string all;
        while (count--) all += text;
        return all;
    };
    std::string members;
    // Gives {"0":0,"1":0 and so on, each name a different one; the closing brace is added where
    // the message is made.
    for (int i = 0; i < 100'000; ++i) members += fmt::format("{}\"{}\":0", i ? "," : "{", i);
    const std::string zeros(1 << 20, 0), many = times(1'000'000, "{},"), letters(10'000'000, 'a');
    const std::string part =
        "--x\r\nContent-Disposition: form-data; name=" + times(310, R"("";filename="";filename*=a)") + " x\r\n";
    // Chunk sizes are hexadecimal: 100000 is 1048576, just the length of zeros. The announced
    // 9000000000 bytes are never reached, as Send stops at 200 MB.
    const std::pair<const char*, Message> messages[] = {
        {"endless pieces", {"POST /api HTTP/1.1\r\nTransfer-Encoding: chunked\r\n\r\n", "100000\r\n" + zeros + "\r\n"}},
        {"an endless body", {"POST /api HTTP/1.1\r\nContent-Length: 9000000000\r\n\r\n", zeros}},
        {"a form in many parts", {Post("Content-Type: multipart/form-data; boundary=x\r\n", times(12, part))}},
        {"a header without an end", {"POST /api HTTP/1.1\r\nX: ", zeros}},
        {"headers without an end", {"POST /api HTTP/1.1\r\n", times(10'000, "X: y\r\n")}},
        {"an address without an end", {"POST /", zeros}},
        {"many members", Sealed("GameDateTime", members + "}")},
        {"many values", Sealed("GameDateTime", "[" + many + "0]")},
        {"a long name", Sealed("AccountLogin", R"({"GameID":")" + letters + "\"}")},
        {"a long remark", Sealed("RankBoardSetState", R"({"Custom":")" + letters + "\"}")},
        {"a long list", Sealed("RankBoardSetPointList", R"({"PointList":[)" + times(4'000'000, "0,") + "0]}")},
        {"a long save", Sealed("AccountDataListUpdate", R"({"GameID":"x","Data":{"a":")" + letters + "\"}}")},
    };
#ifdef __SANITIZE_ADDRESS__
    constexpr double seconds = 4, megabytes = 1000; // freed memory stays for a while
#else
    // 12 MB has no room for two copies of the ten million letters.
    constexpr double seconds = 0.5, megabytes = 12;
#endif
    for (auto& [name, message] : messages) {
        SCOPED_TRACE(name);
        // Drops the peak left by building the messages or by the round before; the second call
        // then reads about what is in use now, as the base.
        Peak();
        const double before = Peak();
        const auto start = std::clock(); // which doesn't count what others do on this machine
        Send(message);
        EXPECT_LT(double(std::clock() - start) / CLOCKS_PER_SEC, seconds);
        EXPECT_LT(Peak() - before, megabytes);
        EXPECT_THAT(Send(Sealed("GameDateTime", "{}")), testing::StartsWith("HTTP/1.1 200")) << "others are served";
    }
}

TEST_F(StrangersTest, KeepNobodyWaitingByTheirSilence) {
    std::vector<int> lines;
    for (int i = 0; i < 300; ++i) lines.push_back(Connect());
    // Wall time, unlike above: a server that only waits uses no processor time, and std::clock
    // would miss it.
    const auto start = std::chrono::steady_clock::now();
    EXPECT_THAT(Send(Sealed("GameDateTime", "{}")), testing::StartsWith("HTTP/1.1 200"));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
    // Closed only now, so that all 300 are still open and silent while the request is answered.
    for (int line : lines) close(line);
}

TEST_F(StrangersTest, DontFillTheDiskWithNewTowns) {
    auto moveIn = [&](const std::string& address) {
        const std::string body = envelope.SealRequest(
            {}, {.cmd = CommandOf(typeid(ApiAccountCreateRequest)), .data = ToText(ApiAccountCreateRequest())});
        // The answer's code, 0 when the account was made.
        return envelope.OpenAnswer(server->server.Answer(body, "", address).body, [](auto&) {}).code;
    };
    for (int i = 0; i < 200; ++i) EXPECT_EQ(moveIn(fmt::format("2001:db8:1:2::{}", i)), 0);
    // Shares its first four groups with the 200 before it, and so their count, though the address
    // itself is new.
    EXPECT_EQ(moveIn("2001:db8:1:2:3:4:5:6"), int(ErrorType::NetworkError)) << "it asks him nothing, and tries again";
    EXPECT_EQ(moveIn("2001:db8:1:3::1"), 0) << "the neighbours may";
    // The running server has to take up the new limit without a restart. The stream is a
    // temporary, so the file is written and closed before the next request.
    std::ofstream(folder / "server-rules.json") << R"({"newcomers": 201})";
    EXPECT_EQ(moveIn("2001:db8:1:2:3:4:5:6"), 0) << "it may be a whole town";
    EXPECT_EQ(moveIn("203.0.113.7"), 0);
    // Zeros are left out wherever they stand.
    for (int i = 1; i <= 201; ++i) EXPECT_EQ(moveIn(fmt::format("2001:db8::{}:1:1:1", i)), 0);
    // The two groups left out are zeros, so the number stands in the fifth group and the first
    // four are the same throughout: 201 get in, the 202nd doesn't.
    EXPECT_NE(moveIn("2001:db8::202:1:1:1"), 0);
}

} // namespace
