/*
 * Turns elapsed time into energy points and runs down the window of infinite energy. EverySecond
 * drives both clocks, and a listener on the energy itself calls Refresh, so that a charge timer
 * exists while energy is below the maximum and goes when it is full. Both clocks are saved, and
 * Load settles what passed in between.
 */
#include "game/economy/EnergyManager.h"

#include "game/core/IntroGameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/SoundManager.h"

MEMBERS(InfinityTimeData, startTime, duration, durations)

REGISTER(EnergyManager)
REGISTER(PassEventEnergyChecker, passBGRoot)

MODULE(EnergyManager)

static const int secondsPerPoint = 120;

static int Energy() { return GoodsManager::Instance().GetGoods(UserGoodsKind::Energy); }

// Moves the start to now, so repeated calls don't take off the same time twice: 600 seconds begun
// 10 seconds ago become 590 beginning now. The duration has to be worked out first, from the old
// start.
void InfinityTimeData::Pass() {
    duration = std::max(TimeSpan(), GetLeft());
    startTime = Instant::Now();
}

void InfinityTimeData::StartWaiting() {
    if (durations.empty()) return;
    // Without this an old window would swallow new time: with 60 seconds begun 300 seconds ago,
    // 600 more would leave 360 instead of 600.
    Pass();
    for (TimeSpan more : std::exchange(durations, {})) duration = duration + more;
}

void EnergyManager::InstanceCreated() {
    GoodsManager::Instance().AddChangeListener(UserGoodsKind::Energy, this, [this](int, int now) { Refresh(now); });
    StartRoutine(EverySecond());
}

Routine EnergyManager::EverySecond() {
    while (true) {
        Charge();
        Refresh(Energy()); // the maximum may have changed
        CountInfinityTime();
        co_await Seconds(1);
    }
}

// A running timer is left alone, so spending energy 90 seconds into a point still leaves 30
// seconds to go.
void EnergyManager::Refresh(int energy) {
    if (energy >= MaxEnergy())
        SetChargeTimer({});
    else if (!*chargeTimer)
        SetChargeTimer(ChargeTimer(Instant::Now(), secondsPerPoint));
}

void EnergyManager::SetChargeTimer(std::optional<ChargeTimer> timer) {
    // Cleared before the event, so that listeners already find it not charging.
    if (std::exchange(*chargeTimer, std::nullopt)) chargeStopEvent();
    if (!timer) return;
    *chargeTimer = timer;
    chargeStartEvent();
    Charge();
}

// What came while the pass still held has filled its larger pot, also if the player only looks now.
void EnergyManager::Charge() {
    if (!*chargeTimer) return;
    const Instant now = Instant::Now();
    const auto left = passLeft();
    // If the pass has ended, the points are counted up to its end, otherwise up to now. This has
    // to be read before Tick moves the timer on.
    const int ofPass = left ? (*chargeTimer)->GetChargeCount(now + std::min(*left, TimeSpan())) : 0;
    const int due = (*chargeTimer)->Tick(now).count;
    // With 90 energy, 150 points due and 100 of them from before the pass ended, this gives
    // max(min(100, 110), min(150, 10)) = 100. Energy above the maximum makes the second part
    // negative.
    const int more = std::max(std::min(ofPass, withPass - Energy()), std::min(due, MaxEnergy() - Energy()));
    if (more > 0) GoodsManager::Instance().AddGoods(UserGoodsKind::Energy, more);
    // Asked again, because AddGoods can reach Refresh through the listener, which drops the timer
    // once energy is full.
    if (*chargeTimer) chargeTimerEvent(SecondsToNextPoint());
}

int EnergyManager::SecondsToNextPoint() const {
    return secondsPerPoint - int((Instant::Now() - (*chargeTimer)->startTime).TotalSeconds());
}

int EnergyManager::GetFullChargeLeftSeconds() const {
    if (!*chargeTimer) return -1;
    // The next point is partly done, the others take their full time: at 97 of 100 with 30 seconds
    // to go, 2 * 120 + 30 = 270.
    return (MaxEnergy() - 1 - Energy()) * secondsPerPoint + SecondsToNextPoint();
}

void EnergyManager::AddInfinityTime(double seconds) {
    if (!*infinity) infinity->emplace().startTime = Instant::Now();
    (*infinity)->durations.push_back(TimeSpan::FromSeconds(seconds));
}

void EnergyManager::FlushInfinityTime() {
    if (!*infinity || (*infinity)->durations.empty()) return;
    (*infinity)->StartWaiting();
    SaveDataManager::Instance().SaveAll();
    RefreshInfinityTime();
    SoundManager::PlayEffect(SoundId::EFFECT_infinite_energy);
}

bool EnergyManager::IsInfinityState() const {
    return *infinity && (*infinity)->duration.ticks > 0 && (*infinity)->GetLeft().ticks > 0;
}

bool EnergyManager::HasEnergy() {
    return Instance()->IsInfinityState() || GoodsManager::Instance().GetGoods(UserGoodsKind::Energy) > 0;
}

bool EnergyManager::PayEnergy(int amount) {
    const bool isPaid =
        Instance()->IsInfinityState() || GoodsManager::Instance().UseGoods(UserGoodsKind::Energy, amount);
    if (isPaid) paid();
    return isPaid;
}

int EnergyManager::GetInfinityLeftTime() const {
    return *infinity ? int(std::ceil((*infinity)->GetLeft().TotalSeconds())) : 0;
}

void EnergyManager::RefreshInfinityTime() {
    IsInfinityState() ? infinityStartEvent() : infinityStopEvent();
    CountInfinityTime();
}

void EnergyManager::CountInfinityTime() {
    // A window that has run down to zero is skipped from then on, so the stop event below doesn't
    // repeat every second.
    if (!*infinity || (*infinity)->duration.ticks == 0) return;
    (*infinity)->Pass();
    if ((*infinity)->duration.ticks > 0)
        infinityTimerEvent(GetInfinityLeftTime());
    else
        infinityStopEvent();
}

void EnergyManager::Load() {
    auto before = *chargeTimer;
    ISaveLoad::Load();
    // The timer from before loading is put back for a moment, so that SetChargeTimer sends the
    // stop event for it before it starts the saved one.
    auto saved = std::exchange(*chargeTimer, before);
    if (saved) saved->chargeSecond = secondsPerPoint; // which may have been others then
    SetChargeTimer(saved);
    Refresh(Energy());
    // The title may take its time, until the player has signed in.
    if (*infinity && !GameManager::GetManager<IntroGameManager>()) (*infinity)->StartWaiting();
    RefreshInfinityTime();
}

Routine PassEventEnergyChecker::Check() {
    while (true) {
        passBGRoot->SetActive(EnergyManager::IsPassProgress());
        co_await Seconds(1);
    }
}
