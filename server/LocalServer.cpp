#include "server/LocalServer.h"

#include "engine/base/Device.h"
#include "game/server/NetworkManager.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <charconv>
#include <ranges>

// What phones and the proxy in front say of HTTP is little, and what libraries know beyond that strangers can use: to
// have something unpacked, repeated or taken apart for minutes. So here is all of it. A connection has one request.
namespace {
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

// Nobody waits for a stranger any longer, in whatever pieces he says or hears it.
constexpr auto patience = 5s;

bool IsReady(int line, short event, Clock::time_point end) {
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
    pollfd asked{line, event, 0};
    return left > 0ms && poll(&asked, 1, int(left.count())) > 0;
}

std::string_view HeaderOf(std::string_view headers, std::string_view name) {
    for (auto each : std::views::split(headers, std::string_view("\r\n"))) {
        const std::string_view header(each.begin(), each.end());
        auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
        if (header.size() > name.size() && header[name.size()] == ':' &&
            std::ranges::equal(header.substr(0, name.size()), name, isSame))
            return header.substr(std::min(header.find_first_not_of(' ', name.size() + 1), header.size()));
    }
    return {};
}

struct Request {
    std::string headers, body;
};

// None if he says nothing that could be one.
std::optional<Request> Hear(int line) {
    const auto end = Clock::now() + patience;
    std::string text;
    auto hearMore = [&](size_t most) {
        char piece[16 << 10];
        if (text.size() >= most || !IsReady(line, POLLIN, end)) return false;
        const ssize_t count = recv(line, piece, std::min(sizeof piece, most - text.size()), 0);
        if (count > 0) text.append(piece, size_t(count));
        return count > 0;
    };
    size_t headers = text.npos;
    while (headers == text.npos) {
        const size_t known = text.size() - std::min<size_t>(text.size(), 3);
        if (!hearMore(16 << 10)) return {};
        headers = text.find("\r\n\r\n", known);
    }
    Request request{text.substr(0, headers)};
    text.erase(0, headers + 4);
    const auto length = HeaderOf(request.headers, "Content-Length");
    size_t size = 0;
    std::from_chars(length.data(), length.data() + length.size(), size);
    if (!request.headers.starts_with("POST /api") || size == 0 || size > Envelope::maxBody) return {};
    while (text.size() < size)
        if (!hearMore(size)) return {};
    request.body = text.substr(0, size);
    return request;
}

// How he calls his request: "POST /api?snr=NAME HTTP/1.1".
std::string SerialOf(const Request& request) {
    const std::string first = request.headers.substr(0, request.headers.find("\r\n"));
    const size_t start = first.find("snr=");
    return start == first.npos ? "" : first.substr(start + 4, first.find_first_of("& ", start) - start - 4);
}

void Say(int line, const GameServer::Reply& reply) {
    const auto end = Clock::now() + patience;
    const std::string text =
        fmt::format("HTTP/1.1 {} \r\nContent-Type: text/plain\r\nContent-Length: {}\r\nConnection: close\r\n\r\n{}",
                    reply.status, reply.body.size(), reply.body);
    for (size_t said = 0; said < text.size() && IsReady(line, POLLOUT, end);) {
        const ssize_t count = send(line, &text[said], text.size() - said, MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count <= 0) return;
        said += size_t(count);
    }
}
} // namespace

LocalServer::LocalServer(const std::filesystem::path& file, int port)
    : server(file, port ? ServerOf::Everybody : ServerOf::ThisDevice),
      door(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    int yes = 1, seconds = 10;
    setsockopt(door, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    setsockopt(door, IPPROTO_TCP, TCP_DEFER_ACCEPT, &seconds, sizeof seconds); // who is silent takes no thread
    sockaddr_in place{.sin_family = AF_INET,
                      .sin_port = htons(uint16_t(port)),
                      .sin_addr = {htonl(INADDR_LOOPBACK)}, // nobody else's business
                      .sin_zero = {}};
    socklen_t size = sizeof place;
    auto* const at = reinterpret_cast<sockaddr*>(&place);
    // Phones all come at once, such as when the race begins.
    if (bind(door, at, size) || listen(door, SOMAXCONN) || getsockname(door, at, &size)) {
        close(door);
        throw std::runtime_error(fmt::format("Port {} is taken", port));
    }
    address = fmt::format("http://127.0.0.1:{}/api", ntohs(place.sin_port));
    // By itself it has many players, and each of them may keep a thread waiting for a while.
    for (int thread = port ? 64 : 2; thread > 0; --thread) threads.emplace_back([this] { Serve(); });
}

void LocalServer::Serve() {
    while (!isClosing) {
        const int line = accept4(door, nullptr, nullptr, SOCK_CLOEXEC);
        if (line < 0 && !isClosing) std::this_thread::sleep_for(100ms); // until there is memory for it again
        if (line < 0) continue;
        Contain("Answering", [&] {
            const auto request = Hear(line);
            Say(line, request ? server.Answer(request->body, SerialOf(*request),
                                              std::string(HeaderOf(request->headers, "X-Real-IP")))
                              : GameServer::Reply{"", 400});
        });
        close(line);
    }
}

LocalServer::~LocalServer() {
    server.Close();
    isClosing = true;
    shutdown(door, SHUT_RDWR);
    for (auto& thread : threads) thread.join();
    close(door);
}

std::unique_ptr<LocalServer> LocalServer::BringAlong() {
    if (NetworkManager::HasServer()) return nullptr;
    const auto file = Device::DataFolder() / "server.sqlite";
    std::unique_ptr<LocalServer> local;
    auto start = [&] { local = std::make_unique<LocalServer>(file); };
    // All that it knows the game has itself or tells again, so a damaged file may give way.
    if (!Contain("The game's server", start)) {
        std::error_code error;
        std::filesystem::rename(file, std::filesystem::path(file) += ".damaged", error);
        Contain("The game's server", start);
    }
    if (!local) return nullptr;
    AssetSingleton<ServerSettings>::Instance().address = local->Address();
    return local;
}
