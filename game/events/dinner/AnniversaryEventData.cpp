/*
 * Tells how far a dinner has come, and resets a loaded one whose shape doesn't fit. The last guest
 * is the one under the table, and the rest are the course.
 */
#include "game/events/dinner/AnniversaryEventData.h"

MEMBERS(AnniversaryGuest, index, requireblocks, report, reward)
MEMBERS(AnniversaryCoin, bid, isFound, isSeen)
MEMBERS(AnniversaryConfig, eid, sdate, edate, unlock_quest, share_limit, purchase_id, share_reward, collect_reward,
        collect_again)
MEMBERS(AnniversaryEventData, config, currentExchangeCoinStep, guests, blockMissionCompleteCount, coins,
        isRecieveCollectReward, paidCoins, shareCount)

void AnniversaryEventData::WasRead() {
    constexpr size_t seats = 4, plates = 3, hiddenCoins = 8; // as many as are laid
    constexpr size_t courses = 100;                          // more than anybody eats
    // The cast turns a negative step into a huge number, so one comparison refuses both ends.
    const bool isWhole = size_t(currentExchangeCoinStep) < courses && guests.size() == seats &&
                         coins.size() == hiddenCoins &&
                         std::ranges::all_of(guests, [](auto& guest) { return guest.report.size() == plates; });
    if (!isWhole) *this = {};
}

bool AnniversaryEventData::IsCourseOver() const {
    // The last guest is left out, so the list must not be empty.
    return std::all_of(guests.begin(), guests.end() - 1, [](auto& guest) { return guest.IsFull(); });
}

bool AnniversaryEventData::HasBegun() const {
    auto hasEaten = [](auto& guest) { return std::ranges::count(guest.report, true) > 0; };
    // The two counters remember guests who have eaten and been replaced, whose reports are gone.
    return currentExchangeCoinStep > 0 || blockMissionCompleteCount > 0 || std::ranges::any_of(guests, hasEaten);
}
