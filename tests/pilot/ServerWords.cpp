#include "engine/base/Device.h"
#include "game/server/NetworkManager.h"
#include "tests/LateServer.h"
#include "tests/pilot/Words.h"

#include <fstream>

static const Query online("online", [](Words&) { return NetworkManager::Instance()->IsOnline() ? "yes" : "no"; });

// What the game's server goes by from now on (ServerRules.h): server {"faults": {"AccountLogin": {"status": 500}}}
static const Command server("server", [](Pilot&, Words& words) {
    const auto file = Device::DataFolder() / "server-rules.json", fresh = Device::DataFolder() / "server-rules.new";
    std::ofstream(fresh) << Rest(words);
    std::filesystem::rename(fresh, file); // it may be reading them just now
});

// So many seconds pass in the game before the server's answers come, also after a restart: "late 3". Nobody waits for
// those of "late 100".
static std::filesystem::path Lateness() { return Device::DataFolder() / "server-late"; }
static const Command late("late", [](Pilot&, Words& words) { std::ofstream(Lateness()) << Next<double>(words); });
static const bool connected = ApiMessageHandler::post.Set([](auto& address, auto& body) {
    double seconds = 0;
    std::ifstream(Lateness()) >> seconds;
    return LateServer::Post(address, body, seconds);
});
