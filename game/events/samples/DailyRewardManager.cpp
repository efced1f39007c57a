#include "game/events/samples/DailyRewardManager.h"

#include "engine/base/Random.h"
#include "game/core/AppEventLog.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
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

static void Log(const Rewards& sample, EarnSource source) {
    for (auto& goods : sample.goods)
        AppEventLog::SendEarnVirtualCurrency(goods.goodsType, goods.count, EarnPlacement::DAILY_REWARD, source);
}

Rewards DailyRewardManager::Receive() {
    Rewards sample = DrawReward();
    SaveDataManager::Instance().SaveTogether([&] {
        sample.Receive(Rewards::OnArrival);
        const DateTime now = TimeManager::Instance().GetNow();
        const bool isSecond = received->receivedDate.Date() == now.Date();
        *received = {now, isSecond ? received->receivedCount + 1 : 1, Instant::Now()};
    });
    Log(sample, EarnSource::FREE);
    return sample;
}

Rewards DailyRewardManager::Double(Rewards sample) {
    Rewards second;
    second.goods = sample.goods;
    second.stampBoxes = sample.stampBoxes;
    SaveDataManager::Instance().SaveTogether([&] { second.Receive(); });
    Log(second, EarnSource::ADS);
    for (auto& goods : sample.goods) goods.count *= 2;
    for (auto& box : second.stampBoxes) sample.stampBoxes.push_back(box);
    for (auto& stamp : second.stampBoxesResult) sample.stampBoxesResult.push_back(stamp);
    return sample;
}

// He stays for as long as the player stands before him.
std::optional<Occasion> DailyRewardManager::Next(DateTime now) const {
    const bool isServing = UIManager::Instance()->FindPopup<UIPopupDailyReward>();
    return CanReceive(now) || isServing ? std::optional(Occasion()) : std::nullopt;
}

UIPopupBase* DailyRewardManager::OpenPopup() { return UIManager::Instance()->OpenPopup<UIPopupDailyReward>(); }
