#include "server/GameServer.h"

#include "engine/base/Crypto.h"
#include "game/core/Singleton.h"

// What a request is turned down with.
struct Refusal {
    ErrorType reason;
};

GameServer::GameServer(const std::filesystem::path& file)
    : envelope(AssetSingleton<ServerSettings>::Instance()), database(file) {
    // An account's `sid` is that of its last save, or -1.
    database.Run(
        "CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, refresh TEXT, access TEXT, "
        "created TEXT, sid INTEGER DEFAULT -1)");
    database.Run("CREATE TABLE IF NOT EXISTS saves (account TEXT, key TEXT, value TEXT, PRIMARY KEY (account, key))");
    database.Run(
        "CREATE TABLE IF NOT EXISTS links (platform INTEGER, user TEXT, account TEXT, "
        "PRIMARY KEY (platform, user))");
    database.Run("CREATE TABLE IF NOT EXISTS logs (time TEXT, command TEXT, log TEXT)");

    On(&GameServer::Create);
    On(&GameServer::Login);
    On(&GameServer::Delete);
    On(&GameServer::Link);
    On(&GameServer::Save);
    On(&GameServer::Clock);
    On(&GameServer::Config);
    On(&GameServer::Keep<ApiAccountEventLogRequest>);
    On(&GameServer::Keep<ApiAppSystemLogRequest>);
    On(&GameServer::Keep<ApiLogMessageRequest>);
}

std::string GameServer::Answer(const std::string& body) {
    ApiResult result(ErrorType::Successed);
    try {
        auto [sender, command] = envelope.OpenRequest(body);
        if (sender.aid != appId) throw Refusal{ErrorType::NotAllowData};
        if (command.ver != ApiCommand().ver) throw Refusal{ErrorType::NotSupportVersion};
        auto found = commands.find(command.cmd);
        if (found == commands.end()) throw Refusal{ErrorType::NotFoundCommand};
        std::lock_guard lock(oneAtATime);
        result.data = database.InOneGo([&] { return found->second(sender, command.data); });
    } catch (const Refusal& refusal) {
        result = {refusal.reason, NameOf(refusal.reason)};
    } catch (const EnvelopeError& error) {
        result = {ErrorType::DataReadError, error.what()};
    } catch (const std::exception& error) {
        LogError("A request failed: {}", error.what());
        result = ErrorType::DataExecuteError;
    }
    return envelope.SealAnswer(result);
}

template <class Request>
static Request Read(const std::string& data) {
    Request request;
    try {
        Json json = ParseJson(data);
        ReadValue(json, request);
        for (auto& member : request.Members())
            if (!json.contains(member.name)) throw Refusal{ErrorType::NotExistsParameter};
    } catch (const std::exception&) {
        throw Refusal{ErrorType::DataReadError};
    }
    return request;
}

template <class Request>
void GameServer::On(typename Request::Notify (GameServer::*answer)(const Request&)) {
    commands[CommandOf(typeid(Request))] = [=, this](const ApiSignature& sender, const std::string& data) {
        auto request = Read<Request>(data);
        // Who logs in has no access yet.
        if constexpr (requires { request.GameID; } && !std::is_same_v<Request, ApiAccountLoginRequest>)
            CheckAccess(request.GameID, sender.token);
        auto notify = (this->*answer)(request);
        notify.Now = clock();
        return ToText(notify);
    };
}

void GameServer::AddAccount(const std::string& id, const std::string& refresh) {
    database.Run("INSERT INTO accounts (id, refresh, created) VALUES (?, ?, ?)", {id, refresh, clock().Text()});
}

// Whoever played on this account until now has to log in again. His changes were made to what may not be the last
// state any more.
std::string GameServer::NewAccess(const std::string& id) {
    std::string access = RandomLetters(32);
    database.Run("UPDATE accounts SET access = ? WHERE id = ?", {access, id});
    return access;
}

void GameServer::CheckAccess(const std::string& id, const std::optional<std::string>& token) {
    auto account = database.Run("SELECT access FROM accounts WHERE id = ?", {id});
    if (account.empty() || !token || token->empty() || account[0][0] != *token)
        throw Refusal{ErrorType::AuthenticationFail};
}

ApiAccountCreateNotify GameServer::Create(const ApiAccountCreateRequest&) {
    ApiAccountCreateNotify notify;
    notify.GameID = RandomLetters(16);
    notify.TokenRefresh = RandomLetters(32);
    AddAccount(notify.GameID, notify.TokenRefresh);
    return notify;
}

ApiAccountLoginNotify GameServer::Login(const ApiAccountLoginRequest& request) {
    if (request.GameID.empty() || request.TokenRefresh.empty()) throw Refusal{ErrorType::NotExistsParameter};
    auto find = [&] { return database.Run("SELECT refresh, created FROM accounts WHERE id = ?", {request.GameID}); };
    auto account = find();
    if (account.empty()) {
        // This server's file was lost. That must not cost the player what his phone still has.
        AddAccount(request.GameID, request.TokenRefresh);
        account = find();
    }
    if (account[0][0] != request.TokenRefresh) throw Refusal{ErrorType::AuthenticationFail};

    ApiAccountLoginNotify notify;
    notify.GameID = request.GameID;
    notify.TokenRefresh = request.TokenRefresh; // stays the same: the answer may get lost
    notify.TokenAccess = NewAccess(request.GameID);
    notify.Create = DateTime::ParseUtc(account[0][1]).value_or(DateTime());
    notify.Login = clock();
    return notify;
}

BaseNotify GameServer::Delete(const ApiAccountDeleteRequest& request) {
    database.Run("DELETE FROM accounts WHERE id = ?", {request.GameID});
    database.Run("DELETE FROM saves WHERE account = ?", {request.GameID});
    database.Run("DELETE FROM links WHERE account = ?", {request.GameID});
    return {};
}

ApiAccountPlatformSyncNotify GameServer::Link(const ApiAccountPlatformSyncRequest& request) {
    if (request.PlatformType == PLATFORM_TYPE::NONE || request.PlatformID.empty())
        throw Refusal{ErrorType::NotAllowParameter};
    Database::Row user{std::to_string(int(request.PlatformType)), request.PlatformID};
    auto link = database.Run("SELECT account FROM links WHERE platform = ? AND user = ?", user);

    ApiAccountPlatformSyncNotify notify;
    notify.Apply = link.empty() || link[0][0] == request.GameID;
    if (link.empty()) database.Run("INSERT INTO links VALUES (?, ?, ?)", {user[0], user[1], request.GameID});
    notify.GameID = notify.Apply ? request.GameID : link[0][0];
    auto tokens = database.Run("SELECT refresh, access FROM accounts WHERE id = ?", {notify.GameID});
    notify.TokenRefresh = tokens[0][0];
    notify.TokenAccess = notify.Apply ? tokens[0][1] : NewAccess(notify.GameID);
    // The phone still has its former account's progress and begins to count anew. Its first saves must not outrank the
    // few of a young account.
    if (!notify.Apply)
        database.Run("UPDATE accounts SET sid = 100 WHERE id = ? AND sid BETWEEN 0 AND 99", {notify.GameID});
    return notify;
}

ApiAccountDataListUpdateNotify GameServer::Save(const ApiAccountDataListUpdateRequest& request) {
    if (request.SID < 0) throw Refusal{ErrorType::NotAllowParameter};
    std::map<std::string, std::string> saved;
    for (auto& row : database.Run("SELECT key, value FROM saves WHERE account = ?", {request.GameID}))
        saved[row[0]] = row[1];
    int sid = std::stoi(database.Run("SELECT sid FROM accounts WHERE id = ?", {request.GameID})[0][0]);

    auto isSaved = [&](auto& entry) {
        auto found = saved.find(entry.first);
        return found != saved.end() && found->second == entry.second;
    };
    ApiAccountDataListUpdateNotify notify;
    // The same once more: the answer got lost.
    notify.Apply = request.SID > sid || (request.SID == sid && std::ranges::all_of(request.Data, isSaved));
    if (!notify.Apply) {
        notify.SID = sid;
        notify.Data = std::move(saved);
        return notify;
    }
    notify.SID = request.SID;
    size_t size = 0;
    for (auto& [key, value] : request.Data) {
        saved[key] = value;
        database.Run("INSERT OR REPLACE INTO saves VALUES (?, ?, ?)", {request.GameID, key, value});
    }
    for (auto& [key, value] : saved) size += key.size() + value.size();
    if (size > Envelope::maxSize / 4) throw Refusal{ErrorType::LimitOverData}; // no answer could bring it back
    database.Run("UPDATE accounts SET sid = ? WHERE id = ?", {std::to_string(request.SID), request.GameID});
    return notify;
}

ApiAppConfigNotify GameServer::Config(const ApiAppConfigRequest& request) {
    ApiAppConfigNotify notify;
    using Set = std::map<std::string, Json>;
    for (auto& [set, values] : Content::Read<std::map<std::string, Set>>(Content::Path("server", "Config.json"))) {
        // Its number changes with whatever changes in it.
        AppConfigData data{set, int(std::hash<std::string>()(ToText(values)) % INT32_MAX)};
        for (auto& [name, value] : values) data.Data[name] = DumpJson(value);
        auto known = request.ConfigName.find(set);
        if (known != request.ConfigName.end() && known->second != data.SID) notify.Config[set] = std::move(data);
    }
    return notify;
}

template <class Request>
BaseNotify GameServer::Keep(const Request& log) {
    database.Run("INSERT INTO logs VALUES (?, ?, ?)", {clock().Text(), CommandOf(typeid(Request)), ToText(log)});
    return {};
}
