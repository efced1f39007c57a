#pragma once

#include "engine/net/Http.h"
#include "engine/scene/Answer.h"
#include "engine/scene/Component.h"
#include "game/core/Hook.h"
#include "game/core/TimeManager.h"
#include "game/server/Envelope.h"

// What came of a call: how it went, and the server's record if it sent one.
template <class Notify>
struct ApiAnswer {
    ApiResult result;
    std::optional<Notify> notify;
};

// The door to the game's server. Each call is one attempt, and always has an answer:
//
//   auto login = co_await server->ApiMessageRequest(request);   // an ApiAccountLoginRequest
//   if (login->notify) server->SetToken(login->notify->TokenAccess);
//   else Explain(login->result);
//
// Whoever wants to repeat it or to tell the player does so himself. What was asked in vain may have been done all the
// same. What would then be counted twice, such as points, is asked again under the same name, by which the server knows
// it.
class ApiMessageHandler : public Component {
    COMPONENT(ApiMessageHandler, Component)

public:
    template <class Request>
    Answer<ApiAnswer<typename Request::Notify>> ApiMessageRequest(const Request& request,
                                                                  const std::string& name = "") {
        Answer<ApiAnswer<typename Request::Notify>> answer;
        auto arrived = std::make_shared<ApiAnswer<typename Request::Notify>>();
        auto read = [arrived](const std::string& data) { arrived->notify = FromText<typename Request::Notify>(data); };
        const TimeSpan sent = Uptime::Now().time;
        auto arrive = [=, this, asked = gameId](const ApiResult& result) {
            arrived->result = result;
            // What was meant for one town doesn't come to another one.
            constexpr bool isAboutAccount = requires(Request about) { about.GameID; };
            if (isAboutAccount && asked != gameId)
                *arrived = {{ErrorType::NetworkError, "He has left the account"}, {}};
            answer.Give(*arrived);
            // After those who asked. What the device has slept over is no news any more.
            answer.Then(this, [this, sent](auto& answer) {
                const bool isFresh = (Uptime::Now().time - sent).ticks < TimeManager::tolerance;
                if (answer->notify && isFresh) onNotify(*answer->notify);
            });
        };
        Send(CommandOf(typeid(Request)), ToText(request), name, read, arrive);
        return answer;
    }

    // How messages travel.
    inline static Hook<Answer<HttpAnswer>(const std::string& address, const std::string& body)> post =
        [](auto& address, auto& body) { return HttpPost(address, body, "text/plain"); };

    // Hears of all that the server says, for the sake of its clock.
    Event<const BaseNotify&> onNotify;

    // The account, or a random name until there is one.
    const std::string& GetGameID() const { return gameId; }
    void SetGameID(const std::string& id);
    void SetToken(const std::string& access) { token = access; }

    // These go out in batches and wait for better times while the server can't be reached.
    void ApiAccountEventLogAdd(AccountEventLogData record);
    void ApiAppSystemLogAdd(AppSystemLogData record);

    // What went wrong stands in a file until somebody has it sent. Nothing to send is NotExistsData.
    void ApiLogMessageWrite(const std::string& type, const std::string& message, const std::string& trace = "");
    Answer<ApiResult> ApiLogMessageFlush(const std::string& info = "");
    // What hasn't been told yet of somebody who is gone stays untold.
    void ForgetLogs();

private:
    template <class Record>
    struct LogQueue {
        std::vector<Record> waiting;
        RoutineHandle flush;
    };

    void Created() override;
    void Send(const std::string& command, const std::string& request, const std::string& name,
              std::function<void(const std::string& data)> read, std::function<void(const ApiResult&)> done);
    template <class Request, class Record>
    void Add(LogQueue<Record>& queue, Record record, std::vector<Record> Request::*list);
    template <class Request, class Record>
    Routine Flush(LogQueue<Record>& queue, std::vector<Record> Request::*list);

    std::optional<Envelope> envelope;
    int seed = 0;
    std::string gameId;
    std::optional<std::string> token;

    LogQueue<AccountEventLogData> eventLog;
    LogQueue<AppSystemLogData> systemLog;
    int logFailures = 0; // in a row, of both
    std::optional<Answer<ApiResult>> fileFlush;
};
