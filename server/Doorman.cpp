#include "server/Doorman.h"

#include "engine/base/Log.h"
#include "server/Refusal.h"

#include <ranges>

// A house has many addresses that only differ behind the fourth colon.
static std::string HouseOf(const std::string& address) {
    size_t end = 0;
    for (int colons = 0; colons < 4 && end != address.npos; ++colons) end = address.find(':', end + 1);
    return address.substr(0, std::min<size_t>(end, 45)); // no address is longer
}

void Doorman::LetIn(const std::string& address, int most) {
    if (address.empty()) return;
    if (Clock::now() > nextHour) {
        nextHour = Clock::now() + std::chrono::hours(1);
        newcomers.clear();
    }
    int& came = newcomers[HouseOf(address)];
    if (came >= most) throw Refusal{ErrorType::NetworkError}; // as if nobody was here: his phone asks again by itself
    ++came;
}

void Doorman::TurnDown(const std::string& address, const std::string& reason) {
    ++turnedDown[reason + " from " + (address.empty() ? "this machine" : HouseOf(address))];
}

void Doorman::Report() {
    if (Clock::now() < nextReport) return;
    nextReport = Clock::now() + std::chrono::minutes(1);
    std::vector<std::pair<int, std::string>> most;
    for (auto& [whom, times] : turnedDown) most.emplace_back(times, whom);
    turnedDown.clear();
    told.clear();
    std::ranges::sort(most, std::greater());
    for (auto& [times, whom] : most | std::views::take(5)) LogInfo("Turned down: {} x {}", times, whom);
    if (most.size() > 5) LogInfo("Turned down: {} others", most.size() - 5);
}
