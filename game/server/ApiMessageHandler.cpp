/*
 * Sends the game's sealed messages to its server and sees to three logs. Send posts a message and
 * passes the opened answer on. Event and system records wait in queues in memory, which Flush
 * empties in batches. Errors go to a file instead, so they outlive the run, and are cut from it
 * only after the server has taken them. Created has to run before all this, since it makes the
 * envelope and finds the session's id.
 */
#include "game/server/ApiMessageHandler.h"

#include "engine/base/Crypto.h"
#include "engine/base/Culture.h"
#include "engine/base/Device.h"
#include "game/core/SecurePreferences.h"
#include "game/core/Singleton.h"

#include <fstream>

REGISTER(ApiMessageHandler)

static constexpr const char* sessionKey = "api_session";

// Of what goes into a log: in a request it takes up to twice the room.
static constexpr size_t mostAtOnce = Envelope::maxRequest / 2;

void ApiMessageHandler::Created() {
    envelope.emplace(AssetSingleton<ServerSettings>::Instance());
    // The id of the last run is taken up again. Only when there is none is a random one made and
    // saved.
    gameId = SecurePreferences::GetString(sessionKey).value_or("");
    if (gameId.empty()) SetGameID(RandomLetters(16));
}

void ApiMessageHandler::SetGameID(const std::string& id) {
    if (id == gameId) return;
    // Event records that already wait keep the id they were added with.
    gameId = id;
    SecurePreferences::SetString(sessionKey, id);
}

// What an exchange without a readable answer comes to.
static ApiResult Failure(const Answer<HttpAnswer>& answer) {
    // The error text of the exchange, such as the one from LosePatience, becomes the message.
    if (!answer) return {ErrorType::NetworkError, answer.Error()};
    // Servers in between may send any number, but none of those that mean something to the game.
    return {answer->status <= 599 ? answer->status : int(ErrorType::NetworkError), "The server didn't answer the game"};
}

// The exchange itself only ends when nothing comes at all.
static Routine LosePatience(Answer<HttpAnswer> answer) {
    co_await RealSeconds(httpPatience);
    // This is called even if the answer came in time, so a finished answer has to stay as it is.
    answer.Fail("It takes too long");
}

void ApiMessageHandler::Send(const std::string& command, const std::string& request, const std::string& name,
                             std::function<void(const std::string& data)> read,
                             std::function<void(const ApiResult&)> done) {
    std::string address = AssetSingleton<ServerSettings>::Instance().address;
    // If the address has a query already, the parameter is added with "&", otherwise it starts one
    // with "?".
    address +=
        (address.find('?') == address.npos ? "?snr=" : "&snr=") + (name.empty() ? RandomLetters(8) : ForAddress(name));
    // The seed goes up with each message, also when the one before has failed.
    auto body = envelope->SealRequest({.store = STORE_TYPE::GOOGLE, .uid = gameId, .token = token},
                                      {.cmd = command, .seed = ++seed, .aver = Device::Version(), .data = request});
    const Answer<HttpAnswer> answer = post(address, body);
    StartRoutine(LosePatience(answer));
    answer.Then(this, [=, this](const Answer<HttpAnswer>& answer) {
        // `read` is handed on only if the exchange succeeded, but `done` hears the result either
        // way.
        auto result = answer && answer->Succeeded() ? envelope->OpenAnswer(answer->body, read) : Failure(answer);
        if (!result.success) LogInfo("[ApiMessage] {}: {} - {}", command, result.code, result.message);
        done(result);
    });
}

void ApiMessageHandler::ApiAccountEventLogAdd(AccountEventLogData record) {
    // Time and id are set now, not when the record is sent, which may be much later after
    // failures.
    record.date = DateTime::UtcNow();
    record.gameId = gameId;
    Add(eventLog, std::move(record), &ApiAccountEventLogRequest::LogList);
}

void ApiMessageHandler::ApiAppSystemLogAdd(AppSystemLogData record) {
    Add(systemLog, std::move(record), &ApiAppSystemLogRequest::logList);
}

template <class Request, class Record>
void ApiMessageHandler::Add(LogQueue<Record>& queue, Record record, std::vector<Record> Request::*list) {
    queue.waiting.push_back(std::move(record));
    // One Flush runs per queue. It looks at the queue again after each batch, so records added
    // meanwhile need no second one.
    if (queue.flush.Done()) queue.flush = StartRoutine(Flush(queue, list));
}

template <class Request, class Record>
Routine ApiMessageHandler::Flush(LogQueue<Record>& queue, std::vector<Record> Request::*list) {
    while (!queue.waiting.empty()) {
        // If all is well, what is added within a frame goes out together. After failures it waits
        // 1, 2 and up to 5 seconds, and both queues share that count.
        co_await (logFailures ? RealSeconds(std::min(logFailures, 5)) : EndOfFrame());
        Request request;
        auto& sent = request.*list;
        // More would hold up the frame, or be refused as too long.
        auto end = queue.waiting.begin();
        // If the limit were 1000, records of 600, 300 and 200 would go as two and one. The first
        // always goes, even if it is too long by itself, or the queue would never move on.
        for (size_t size = 0; end != queue.waiting.end() && end - queue.waiting.begin() < 100; ++end)
            if ((size += ToText(*end).size()) > mostAtOnce && end != queue.waiting.begin()) break;
        sent.assign(std::move_iterator(queue.waiting.begin()), std::move_iterator(end));
        // Taken out before the wait below, because Add may grow the queue meanwhile and make `end`
        // invalid.
        queue.waiting.erase(queue.waiting.begin(), end);
        auto answer = co_await ApiMessageRequest(request);
        logFailures = answer->result.success ? 0 : logFailures + 1;
        // What the server has refused it won't take later either.
        if (answer->result.IsNetworkError()) queue.waiting.insert(queue.waiting.begin(), sent.begin(), sent.end());
    }
}

static std::filesystem::path ErrorFile() { return Device::DataFolder() / "error.log"; }

static std::string ErrorText() {
    // Read as binary, like it is written, so the length of the text is the number of bytes that
    // ForgetErrors has to cut.
    std::ifstream file(ErrorFile(), std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// What has come since, and what was too much for one message, stays.
static void ForgetErrors(size_t sent) {
    // The file is read again, since errors may have been added while the answer was on its way.
    std::string rest = ErrorText().erase(0, sent);
    // The rest is written beside the old file and then takes its place, so a crash while writing
    // leaves the old one whole.
    auto next = ErrorFile() += ".new";
    std::error_code error; // then it is sent again
    if (rest.empty())
        std::filesystem::remove(ErrorFile(), error);
    else if (std::ofstream(next, std::ios::binary) << rest << std::flush)
        std::filesystem::rename(next, ErrorFile(), error);
}

void ApiMessageHandler::ForgetLogs() {
    eventLog.waiting.clear();
    systemLog.waiting.clear();
    std::error_code error;
    std::filesystem::remove(ErrorFile(), error);
}

void ApiMessageHandler::ApiLogMessageWrite(const std::string& type, const std::string& message,
                                           const std::string& trace) {
    // If it can't be written, whoever complains here has other troubles.
    std::ofstream file(ErrorFile(), std::ios::app | std::ios::binary);
    file << Format("{0} {1:yyyy-MM-dd HH:mm:ss,fff} {2} {3}\n", Device::Version(), DateTime::UtcNow(), type, gameId);
    for (auto& text : {message, trace})
        if (!text.empty()) file << text << '\n';
}

Answer<ApiResult> ApiMessageHandler::ApiLogMessageFlush(const std::string& info) {
    // Whoever asks during a flush gets the same answer, and his `info` isn't sent. Two at once
    // would send the same errors twice and cut the file twice.
    if (fileFlush && !fileFlush->Done()) return *fileFlush;
    Answer<ApiResult> flush;
    fileFlush = flush;
    std::string text = ErrorText();
    if (text.empty()) {
        flush.Give(ErrorType::NotExistsData);
        return flush;
    }
    size_t size = text.size();
    if (size > mostAtOnce) {
        // It cuts after the last full line that fits: with a limit of 1000 and a line break at
        // 980, 981 bytes go. Without a line break it cuts at the limit.
        size_t line = text.rfind('\n', mostAtOnce - 1);
        size = line == text.npos ? mostAtOnce : line + 1;
        // `size` counts only what came from the file, not this mark, so that ForgetErrors removes
        // just what was sent.
        text = text.substr(0, size) + "===" + std::to_string(size);
    }
    ApiMessageRequest(ApiLogMessageRequest{info + "\n" + text}).Then(this, [=](auto& answer) {
        // After a failure the file stays as it is, and the next flush sends it again.
        if (answer->result.success) ForgetErrors(size);
        flush.Give(answer->result);
    });
    return flush;
}
