#include "server/Doorman.h"

#include "engine/base/Log.h"
#include "server/Refusal.h"

#include <arpa/inet.h>

#include <ranges>

// A house has many addresses that only differ in their second half, if they aren't of the old kind.
static std::string HouseOf(const std::string& address) {
    in6_addr house;
    if (inet_pton(AF_INET6, address.c_str(), &house) != 1 || IN6_IS_ADDR_V4MAPPED(&house))
        return address.substr(0, 45); // none is longer
    std::fill_n(house.s6_addr + 8, 8, 0);
    char text[INET6_ADDRSTRLEN];
    return inet_ntop(AF_INET6, &house, text, sizeof text);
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
