#include "server/LocalServer.h"

#include "engine/base/Device.h"
#include "game/server/NetworkManager.h"

#include <httplib.h>

#include <netinet/tcp.h>
#include <poll.h>

namespace {
using namespace std::chrono_literals;

// A request on its way in, and its answer. Whatever it says of itself, no more of it is read than the longest one has,
// and nobody waits for it any longer than that takes.
class Line : public httplib::Stream {
public:
    explicit Line(socket_t socket) : line(socket) {}

    ssize_t read(char* to, size_t size) override {
        if (come.empty()) {
            const ssize_t count = is_readable() ? recv(line, piece, std::min(sizeof piece, left), 0) : -1;
            if (count <= 0) return count;
            come = {piece, size_t(count)};
            left -= size_t(count);
        }
        size = come.copy(to, size);
        come.remove_prefix(size);
        return ssize_t(size);
    }
    ssize_t write(const char* data, size_t size) override {
        return is_writable() ? send(line, data, size, MSG_NOSIGNAL) : -1;
    }
    void EndHeaders() { left = Envelope::maxBody; }

    bool is_readable() const override { return left > 0 && IsReady(POLLIN); }
    bool is_writable() const override { return IsReady(POLLOUT); }
    socket_t socket() const override { return line; }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}

private:
    bool IsReady(short event) const {
        const auto start = std::chrono::steady_clock::now();
        pollfd asked{line, event, 0};
        const bool isReady = poll(&asked, 1, 2000) > 0;
        waited += std::chrono::steady_clock::now() - start;
        return isReady && waited < 10s;
    }

    const socket_t line;
    size_t left = 16 << 10; // of the headers, then of the body
    char piece[4096];
    std::string_view come; // and hasn't been read yet
    mutable std::chrono::steady_clock::duration waited{};
};
} // namespace

// Takes one request from each connection, so nothing that comes after it can pass for another one.
class LocalServer::Http : public httplib::Server {
public:
    // The library lets five wait, but phones all come at once, such as when the race begins.
    void LetManyWait() { ::listen(svr_sock_, SOMAXCONN); }

private:
    bool process_and_close_socket(socket_t socket) override {
        Line line(socket);
        bool isClosed = false;
        const bool isDone = process_request(line, true, isClosed, [&](auto&) { line.EndHeaders(); });
        ::shutdown(socket, SHUT_RDWR);
        ::close(socket);
        return isDone;
    }
};

LocalServer::LocalServer(const std::filesystem::path& file, int port)
    : server(file, port ? ServerOf::Everybody : ServerOf::ThisDevice), http(std::make_unique<Http>()) {
    // By itself it has many players, and each of them may keep a thread waiting for a while.
    http->new_task_queue = [threads = port ? 64 : 2] { return new httplib::ThreadPool(threads); };
    http->set_payload_max_length(Envelope::maxBody);
    http->set_tcp_nodelay(true); // or the end of an answer may wait until its start has arrived
    // The library would let a second server share the port, and players meet now this one, now that one.
    http->set_socket_options([](socket_t socket) {
        int yes = 1, seconds = 10;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        setsockopt(socket, IPPROTO_TCP, TCP_DEFER_ACCEPT, &seconds, sizeof seconds); // who is silent takes no thread
    });
    // The library unpacks without a limit, and repeats what is asked for repeatedly. The game sends neither.
    http->set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        using enum httplib::Server::HandlerResponse;
        if (!request.has_header("Content-Encoding") && !request.has_header("Range")) return Unhandled;
        response.status = 400;
        return Handled;
    });
    http->Post("/api", [this](const httplib::Request& request, httplib::Response& response) {
        const GameServer::Reply reply =
            server.Answer(request.body, request.get_param_value("snr"), request.get_header_value("X-Real-IP"));
        response.status = reply.status;
        response.set_content(reply.body, "text/plain");
    });
    const char* host = "127.0.0.1"; // nobody else's business
    if (port ? !http->bind_to_port(host, port) : (port = http->bind_to_any_port(host)) < 0)
        throw std::runtime_error(fmt::format("Port {} is taken", port));
    http->LetManyWait();
    address = fmt::format("http://{}:{}/api", host, port);
    thread = std::thread([this] { http->listen_after_bind(); });
    while (!http->is_running()) std::this_thread::yield(); // it can't be stopped before
}

LocalServer::~LocalServer() {
    server.Close();
    http->stop();
    thread.join();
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
