#pragma once

#include "game/server/Envelope.h"
#include "server/Database.h"

#include <mutex>

// The other side of the game's `ApiMessageHandler`: keeps the players' accounts and progress in a file. Each request is
// done whole or not at all.
class GameServer {
public:
    explicit GameServer(const std::filesystem::path& file);

    // To any body at all. May be called from any thread.
    std::string Answer(const std::string& body);

    // The true time, in UTC.
    std::function<DateTime()> clock = DateTime::UtcNow;

private:
    ApiAccountCreateNotify Create(const ApiAccountCreateRequest&);
    ApiAccountLoginNotify Login(const ApiAccountLoginRequest& request);
    BaseNotify Delete(const ApiAccountDeleteRequest& request);
    ApiAccountPlatformSyncNotify Link(const ApiAccountPlatformSyncRequest& request);
    ApiAccountDataListUpdateNotify Save(const ApiAccountDataListUpdateRequest& request);
    ApiAppConfigNotify Config(const ApiAppConfigRequest& request);
    template <class Request>
    BaseNotify Keep(const Request& log);
    BaseNotify Clock(const ApiGameDateTimeRequest&) { return {}; }

    void AddAccount(const std::string& id, const std::string& refresh);
    std::string NewAccess(const std::string& id);
    void CheckAccess(const std::string& id, const std::optional<std::string>& token);

    // Names a request's command and who answers it.
    template <class Request>
    void On(typename Request::Notify (GameServer::*answer)(const Request&));
    std::map<std::string, std::function<std::string(const ApiSignature& sender, const std::string& data)>> commands;

    Envelope envelope;
    Database database;
    std::mutex oneAtATime;
};
