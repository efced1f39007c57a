#include "server/LocalServer.h"

#include "engine/base/Device.h"
#include "game/server/NetworkManager.h"

#include <httplib.h>

LocalServer::LocalServer(const std::filesystem::path& file, int port)
    : server(file), http(std::make_unique<httplib::Server>()) {
    // By itself it has many players, and each of them may keep a thread waiting for a while.
    http->new_task_queue = [threads = port ? 64 : 2] { return new httplib::ThreadPool(threads); };
    http->set_keep_alive_timeout(1);
    http->set_payload_max_length(Envelope::maxSize);
    // The library would let a second server share the port, and players meet now this one, now that one.
    http->set_socket_options([](socket_t socket) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http->Post("/api", [this](const httplib::Request& request, httplib::Response& response) {
        const GameServer::Reply reply = server.Answer(request.body, request.get_param_value("snr"));
        response.status = reply.status;
        response.set_content(reply.body, "text/plain");
    });
    const char* host = "127.0.0.1"; // nobody else's business
    if (port ? !http->bind_to_port(host, port) : (port = http->bind_to_any_port(host)) < 0)
        throw std::runtime_error(fmt::format("Port {} is taken", port));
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
    local->server.isClockTrue = false;
    AssetSingleton<ServerSettings>::Instance().address = local->Address();
    return local;
}
