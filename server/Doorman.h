#pragma once

#include <chrono>
#include <map>
#include <set>
#include <string>

// Remembers for a while where strangers come from, as far as a proxy in front says so.
class Doorman {
public:
    // Throws if more than `most` have got a new account at this address within the hour. Each may fill half a MB of the
    // disk.
    void LetIn(const std::string& address, int most);
    void TurnDown(const std::string& address, const std::string& reason);
    // Whether the log hasn't told of it in this minute.
    bool IsNews(const std::string& problem) { return told.insert(problem).second; }
    // Once a minute the log hears whom the server has turned down, and how often: line by line it would fill the disk.
    void Report();

private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point nextHour, nextReport;
    std::map<std::string, int> newcomers, turnedDown;
    std::set<std::string> told;
};
