#pragma once

#include "game/server/ApiMessageHandler.h"
#include "game/server/NetworkManager.h"

// The game's server takes its time. That is the game's own, so a play or test passes through it as fast as through any
// other.
struct LateServer {
    static Answer<HttpAnswer> Post(const std::string& address, const std::string& body, double seconds) {
        const auto answer = HttpPost(address, body, "text/plain");
        if (seconds <= 0) return answer;
        Answer<HttpAnswer> late;
        NetworkManager::Instance()->StartRoutine(Deliver(answer, late, seconds));
        return late;
    }

private:
    static Routine Deliver(Answer<HttpAnswer> answer, Answer<HttpAnswer> late, double seconds) {
        co_await RealSeconds(seconds);
        co_await answer;
        answer ? late.Give(*answer) : late.Fail(answer.Error());
    }
};
