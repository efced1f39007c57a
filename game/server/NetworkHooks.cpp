// How folders that know nothing of the server reach it.

#include "engine/scene/UntilDone.h"
#include "game/economy/GoodsManager.h"
#include "game/server/NetworkManager.h"

// All clocks stand still meanwhile. What comes later sets them right, too.
static Routine AskForTime(std::function<void()> done) {
    const auto time = NetworkManager::Instance()->ApiDateTime(); // which sets them right
    co_await UntilDone(time, 2);
    done();
}

static const bool connected = [] {
    // Without a server there is nobody to ask.
    auto server = [] { return NetworkManager::HasServer() ? NetworkManager::Instance() : nullptr; };
    SaveDataManager::server.Set([=](auto& data, auto& gameId, int saveId, auto done) {
        auto network = server();
        network ? network->UserDataUpdate(data, gameId, saveId, done)
                : SaveDataManager::AcceptAll(data, gameId, saveId, done);
    });
    TimeManager::askForTime.Set([=](auto done) { server() ? void(server()->StartRoutine(AskForTime(done))) : done(); });
    AppEventLog::sent.Add([=](auto& name, auto& action, auto& parameters) {
        auto network = server();
        if (!network) return;
        AppEventLog::Parameters all = parameters;
        if (auto goods = all.find("goods"); goods != all.end())
            if (auto kind = ParseEnum<UserGoodsKind>(goods->second.get<std::string>()))
                all.emplace("current", GoodsManager::Instance().GetGoods(*kind)); // what he has now
        network->ApiAccountEventLog(name, action, all);
    });
    return true;
}();
