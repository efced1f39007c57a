#pragma once

#include "game/server/Notices.h"
#include "game/server/Protocol.h"

#include <set>

// How the server plays at being a bad one, for those who try out what the game makes of it.
struct ServerFault {
    RECORD(ServerFault)
    int code = 0;          // the answer, as an ErrorType
    int status = 0;        // of the HTTP exchange
    std::string body;      // instead of an answer
    double after = 0;      // seconds until it answers
    bool lost = false;     // it does what was asked, and nobody hears of it
    int times = INT32_MAX; // how often, before all is well again
};

// Whom the server lets in: content/server/Rules.json, and what a server-rules.json beside the database says otherwise.
// Both may change while it runs.
struct ServerRules {
    RECORD(ServerRules)
    std::string minimumVersion; // of the game
    std::optional<MaintenanceData> maintenance;
    int newcomers = 200;                                       // accounts that one address gets in an hour
    std::set<std::string> blocked;                             // accounts
    std::map<std::string, std::vector<GameRewardItem>> orders; // by account, of all under "", each with an id
    std::map<std::string, ServerFault> faults;                 // by command, or of all under ""
};
