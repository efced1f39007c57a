#pragma once

#include <chrono>
#include <map>
#include <set>
#include <string>

// Remembers for a while where strangers come from, as far as a proxy in front says so.
class Doorman {
public:
    // Throws if too many have got a new account at this address within the hour. Each may fill half a MB of the disk.
    void LetIn(const std::string& address);
    // The log tells whom the server turns down, and how often, in a few lines a minute: or it would fill the disk.
    void TurnDown(const std::string& address, const std::string& reason);
    // For the same reason: whether a problem hasn't been told in this minute.
    bool IsNews(const std::string& problem) { return told.insert(problem).second; }

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point nextHour, nextReport;
    std::map<std::string, int> newcomers, turnedDown;
    std::set<std::string> told;
};
