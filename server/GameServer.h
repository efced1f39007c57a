#pragma once

#include "game/server/Envelope.h"
#include "server/Doorman.h"
#include "server/RankBoards.h"
#include "server/ServerRules.h"

#include <condition_variable>
#include <mutex>

// By itself it is for everybody; the one that a game brings along is for those who play on this device.
enum class ServerOf { Everybody, ThisDevice };

// The other side of the game's `ApiMessageHandler`: keeps the players' accounts and progress in a file, and hands out
// what content/server has for them. Each request is done whole or not at all.
class GameServer {
public:
    explicit GameServer(const std::filesystem::path& file, ServerOf whom = ServerOf::Everybody);

    struct Reply {
        std::string body;
        int status = 200;
    };
    // To any body at all. May be called from any thread. Who got no answer asks again under the same name.
    Reply Answer(const std::string& body, const std::string& name = "", const std::string& address = "");
    // No answer waits any longer.
    void Close();

    // In UTC.
    std::function<DateTime()> clock = DateTime::UtcNow;
    // Whether that is the true time, by which the game may set its own. On the player's device it is what he has set.
    bool isClockTrue;

private:
    struct Call {
        ApiSignature sender;
        ApiCommand command;
        Json data;
        std::string name, address;
    };

    ApiAccountCreateNotify Create(const ApiAccountCreateRequest&, const Call& call);
    ApiAccountLoginNotify Login(const ApiAccountLoginRequest& request, const Call& call);
    BaseNotify Delete(const ApiAccountDeleteRequest& request);
    ApiAccountPlatformSyncNotify Link(const ApiAccountPlatformSyncRequest& request, const Call& call);
    ApiAccountDataListUpdateNotify Save(const ApiAccountDataListUpdateRequest& request);

    ApiAppConfigNotify Config(const ApiAppConfigRequest& request);
    ApiAppNoticeNotify Notices(const ApiAppNoticeRequest& request);
    ApiAccountPostBoxNotify Posts(const ApiAccountPostBoxRequest& request);
    ApiAccountPostBoxRewardNotify PostReward(const ApiAccountPostBoxRewardRequest& request);
    std::vector<PostBoxData> PostsOf(const std::string& account, const std::string& language);
    ApiGoodsOrderNotify Orders(const ApiGoodsOrderRequest& request);
    BaseNotify Verify(const ApiPayVerifyZelkRequest& payment, const Call& call);
    ApiAppTokenGenerateNotify Token(const ApiAppTokenGenerateRequest& request, const Call& call);
    BaseNotify Clock(const ApiGameDateTimeRequest&) { return {}; }
    template <class Request>
    BaseNotify Keep(const Request& log);

    void OpenFile();
    void ReadKeys();
    bool HasPublisher(const Call& call) const;
    const std::string& PublishersKey(const Call& call) const;
    std::string MemberOf(const std::string& account, const Call& call);
    void KeepLink(const std::string& account, const Call& call);
    std::string TokenFor(const std::string& id, const std::string& secret) const;
    void ForgetUndelivered(const std::string& account);
    void AddAccount(const std::string& id, const std::string& secret);
    std::string NewAccess(const std::string& id);
    bool IsDeleted(const std::string& id);
    void CheckAccess(const std::string& id, const std::optional<std::string>& token);

    void ReadRules();
    std::optional<ServerFault> NextFault(const std::string& command);
    ApiResult Do(const Call& call);

    // Names a request's command, who answers it and who may ask. Some want to know who asks, too.
    enum class For { Players, Anybody };
    template <class Owner, class Request, class... Caller>
    void On(Owner* owner, typename Request::Notify (Owner::*answer)(const Request&, Caller...),
            For whom = For::Players);
    std::map<std::string, std::function<std::string(const Call&)>> commands;

    const ServerOf whom;
    const ServerSettings settings;
    const std::string standInsKey; // of its own, like the settings: it may still answer when the game has ended
    Envelope envelope;
    Database database;
    RankBoards ranking{database, clock};
    const std::filesystem::path folder;
    std::string ownKey;        // nobody else has it, but the pages that read its tokens
    std::string publishersKey; // if this server has been given one
    std::vector<std::string> rulesTexts;
    ServerRules rules;
    Doorman doorman;
    std::mutex oneAtATime;
    std::condition_variable closing;
    bool isClosed = false;
};
