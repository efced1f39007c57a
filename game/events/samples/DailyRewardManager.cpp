#include "game/events/samples/DailyRewardManager.h"

#include "engine/base/Random.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/events/samples/UIPopupDailyReward.h"
#include "game/ui/UIManager.h"

MODULE(DailyRewardManager)
MEMBERS(DailyRewardManager::DailyRewardData, receivedDate, receivedCount, since)

bool DailyRewardManager::CanReceive(DateTime now) const {
    if (!Features::isQuestCleared("Q_002_15")) return false;
    const DateTime last = received->receivedDate;
    const bool wasSetBack = Instant::Now() - received->since > TimeSpan{TimeSpan::day};
    if (now.Date() > last.Date() || wasSetBack) return true;
    return now.Date() == last.Date() && received->receivedCount < 2 && now >= last + pause;
}

Rewards DailyRewardManager::DrawReward() {
    struct Sample {
        UserGoodsKind kind;
        int min, max;
    };
    static constexpr Sample samples[] = {
        {UserGoodsKind::Coin, 100, 250}, {UserGoodsKind::Jewel, 3, 10}, {UserGoodsKind::Energy, 25, 50}};
    const int drawn = Random::Shared().Range(0, std::size(samples) + 1);
    Rewards reward;
    if (drawn == std::size(samples))
        reward.stampBoxes = {Rewards::PostID};
    else
        reward.goods = {{samples[drawn].kind, Random::Shared().Range(samples[drawn].min, samples[drawn].max + 1)}};
    return reward;
}

Earned DailyRewardManager::Receive() {
    auto note = [this] {
        const DateTime now = TimeManager::Instance().GetNow();
        const bool isSecond = received->receivedDate.Date() == now.Date();
        *received = {now, isSecond ? received->receivedCount + 1 : 1, Instant::Now()};
        return true;
    };
    return Earn(DrawReward(), EarnPlacement::DAILY_REWARD, note);
}

// He stays for as long as the player stands before him.
std::optional<Occasion> DailyRewardManager::Next(DateTime now) const {
    const bool isServing = UIManager::Instance()->FindPopup<UIPopupDailyReward>();
    return CanReceive(now) || isServing ? std::optional(Occasion()) : std::nullopt;
}

UIPopupBase* DailyRewardManager::OpenPopup() { return UIManager::Instance()->OpenPopup<UIPopupDailyReward>(); }
