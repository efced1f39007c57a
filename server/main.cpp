#include "engine/base/Device.h"
#include "engine/base/Heap.h"
#include "server/LocalServer.h"

#include <unistd.h>

// build/server [FILE [PORT]]: the game's server by itself, for several games on this machine.
int main(int count, char** arguments) try {
    if (count > 1 && arguments[1][0] == '-') {
        fmt::print(stderr, "server [FILE [PORT]]\n");
        return 2;
    }
    SpreadHeap();
    LocalServer server(count > 1 ? std::filesystem::path(arguments[1]) : Device::DataFolder() / "server.sqlite",
                       count > 2 ? std::stoi(arguments[2]) : 8460);
    LogInfo("The server listens at {}", server.Address());
    pause();
    return 0;
} catch (const std::exception& error) {
    LogError("{}", error.what());
    return 1;
}
