#include "engine/base/Device.h"
#include "game/core/Singleton.h"
#include "server/GameServer.h"

#include <httplib.h>
#include <sys/stat.h>

// build/server [FILE]: the game's server by itself, for games on this machine.
int main(int count, char** arguments) try {
    umask(077); // players' tokens are nobody else's business
    GameServer server(count > 1 ? std::filesystem::path(arguments[1]) : Device::DataFolder() / "server.sqlite");

    httplib::Server http;
    http.set_payload_max_length(Envelope::maxSize);
    // The library would let a second server share the port, and players meet now this one, now that one.
    http.set_socket_options([](socket_t socket) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    http.Post("/api", [&](const httplib::Request& request, httplib::Response& response) {
        response.set_content(server.Answer(request.body), "text/plain");
    });

    auto& address = AssetSingleton<ServerSettings>::Instance().address;
    int port = std::stoi(address.substr(address.rfind(':') + 1));
    LogInfo("The server listens at {}", address);
    if (http.listen("127.0.0.1", port)) return 0;
    LogError("Port {} is taken", port);
    return 1;
} catch (const std::exception& error) {
    LogError("{}", error.what());
    return 1;
}
