/*
 * Decides when a free sample is due, draws it and books it. The saved record holds the time of the
 * last one and how many were had that day; CanReceive reads it, and Receive changes it as part of
 * earning. While the popup is open the event stays on, even though its sample is already booked by
 * then.
 */
#include "game/events/samples/DailyRewardManager.h"

#include "engine/base/Random.h"
#include "game/core/AppEventName.h"
#include "game/core/DayMark.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/events/samples/UIPopupDailyReward.h"
#include "game/ui/UIManager.h"

MODULE(DailyRewardManager)
MEMBERS(DailyRewardManager::DailyRewardData, receivedDate, receivedCount, since)

bool DailyRewardManager::CanReceive(TimeSpan later) const {
    if (!Features::isQuestCleared("Q_002_15")) return false;
    // A new day allows a sample at once, however late the last one was.
    if (DayMark{received->receivedDate, received->since}.IsOver(later)) return true;
    const DateTime now = TimeManager::Instance().GetNow() + later;
    // On the same day a second one needs the pause to be over. After a first at 9:00, this is
    // false at 13:00, but true there with later at five hours.
    return now.Date() == received->receivedDate.Date() && received->receivedCount < 2 &&
           Instant::Now() - received->since + later >= pause;
}

Rewards DailyRewardManager::DrawReward() {
    struct Sample {
        UserGoodsKind kind;
        int min, max;
    };
    static constexpr Sample samples[] = {
        {UserGoodsKind::Coin, 100, 250}, {UserGoodsKind::Jewel, 3, 10}, {UserGoodsKind::Energy, 25, 50}};
    // The upper end is exclusive, so three samples give 0 to 3, and 3 stands for the stamp box,
    // which isn't in the table.
    const int drawn = Random::Shared().Range(0, std::size(samples) + 1);
    Rewards reward;
    if (drawn == std::size(samples))
        reward.stampBoxes = {Rewards::PostID};
    else
        reward.goods = {{samples[drawn].kind, Random::Shared().Range(samples[drawn].min, samples[drawn].max + 1)}};
    return reward;
}

Earned DailyRewardManager::Receive() {
    // Checked again at the moment of earning, so that a refused sample leaves the record alone.
    auto note = [this] {
        const DateTime now = TimeManager::Instance().GetNow();
        if (!CanReceive()) return false;
        // Has to be worked out before the record is overwritten: on the same day the count goes
        // from 1 to 2, on a new one it starts at 1.
        const bool isSecond = !DayMark{received->receivedDate, received->since}.IsOver();
        *received = {now, isSecond ? received->receivedCount + 1 : 1, Instant::Now()};
        return true;
    };
    return Earn(DrawReward(), EarnPlacement::DAILY_REWARD, note);
}

// He stays for as long as the player stands before him.
std::optional<Occasion> DailyRewardManager::Next(DateTime) const {
    const bool isServing = UIManager::Instance()->FindPopup<UIPopupDailyReward>();
    return CanReceive() || isServing ? std::optional(Occasion()) : std::nullopt;
}

// Who taps once more while the squirrel is leaving gets nothing.
UIPopupBase* DailyRewardManager::OpenPopup() {
    if (!CanReceive()) return nullptr;
    return UIManager::Instance()->OpenPopup<UIPopupDailyReward>();
}
