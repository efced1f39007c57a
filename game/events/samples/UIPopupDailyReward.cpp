/*
 * Serves one sample from the moment the popup starts. Serve books it, plays the clip, then waits
 * until the player takes it, and Watch can add the same again for a film meanwhile. The flags
 * isTaken and watching keep the two apart: taking is ignored during a film, and a film can't start
 * after taking. So the list of samples doesn't grow while Serve flies them out.
 */
#include "game/events/samples/UIPopupDailyReward.h"

#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/core/TextsInTurn.h"
#include "game/core/TimeManager.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/events/samples/DailyRewardManager.h"
#include "game/platform/RewardVideo.h"
#include "game/platform/SoundManager.h"
#include "game/ui/Effect.h"

REGISTER(UIPopupDailyReward, sign, serving, sample, buttons, next, buttonAds, OnClickReceive, OnClickAds)

static DailyRewardManager& Samples() { return DailyRewardManager::Instance(); }

// He shows another one each time that the player comes.
static std::string NextSign() {
    // The number grows by one every five hours, the length of the pause, so a second visit that
    // day gets a new one.
    return GetTextInTurn("sample_sign", TimeManager::Instance().GetNow().ticks / DailyRewardManager::pause.ticks);
}

Routine UIPopupDailyReward::Serve() {
    std::optional<GoodsDisplaysAbovePopups> counters(std::in_place);
    sign->text = TextHelper::GetText("sample_hello");
    buttonAds->SetText(RewardVideo::Offer(TextHelper::GetText("receive_double")));
    // Booked before the clip plays, so leaving halfway through loses nothing.
    samples.push_back(Samples().Receive());
    Show();
    co_await serving->Play("SampleServed");
    sign->text = NextSign();
    buttons->SetActive(true);
    // Tells of another one if it could be had after a full pause; after the second of the day that
    // needs a new day.
    next->SetActive(Samples().CanReceive(DailyRewardManager::pause));
    co_await Until([this] { return isTaken; });

    buttons->SetActive(false);
    sample->object->SetActive(false);
    for (auto& one : samples) co_await one.Fly(sample->icon->object->WorldCentre());
    counters.reset();
    // The base is named because Close here merely marks the sample as taken.
    UIPopupBase::Close();
}

void UIPopupDailyReward::Show() {
    auto items = GetRewardItems(samples[0].rewards, true);
    if (items.empty()) return; // he has had it meanwhile
    // One icon stands for all samples: 5 jewels show as 10 after the film.
    items[0].count *= int(samples.size());
    sample->SetItem(items[0]);
}

void UIPopupDailyReward::OnClickAds() {
    if (!watching.Done() || isTaken) return;
    watching = StartRoutine(Watch());
}

Routine UIPopupDailyReward::Watch() {
    // Without a film watched to the end the button stays, and he can try again.
    if (!*co_await RewardVideo::show("POPUP_DAILY_REWARD")) co_return;
    buttonAds->object->SetActive(false);
    const Rewards same{.goods = samples[0].rewards.goods, .stampBoxes = samples[0].rewards.stampBoxes};
    // Earned directly and not through Receive, so it doesn't use up the day's second sample.
    samples.push_back(Earn(
        same, EarnPlacement::DAILY_REWARD, [] { return true; }, EarnSource::ADS));
    Show();
    ShowEffect("fx_TownStars", sample->icon->object->WorldCentre());
    SoundManager::PlayEffect(SoundId::EFFECT_reward);
}
