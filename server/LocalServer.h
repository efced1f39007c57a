#pragma once

#include "server/GameServer.h"

#include <thread>

// The game's server on this machine, on threads of its own for as long as it lives.
class LocalServer {
public:
    // For everybody at that port, or for this device at any that is free. Throws if it can't listen.
    explicit LocalServer(const std::filesystem::path& file, int port = 0);
    ~LocalServer();
    const std::string& Address() const { return address; }

    // For a game whose settings name no other: it is played on this device, and doesn't notice.
    static std::unique_ptr<LocalServer> BringAlong();

    GameServer server;

private:
    void Serve();

    const int door; // where phones come in
    std::string address;
    std::atomic<bool> isClosing = false;
    std::vector<std::thread> threads;
};
