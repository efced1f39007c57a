#include "game/economy/EnergyManager.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/economy/GoodsManager.h"
#include "game/platform/SoundManager.h"

MEMBERS(InfinityTimeData, startTime, duration, durations)

REGISTER(EnergyManager)
REGISTER(PassEventEnergyChecker, passBGRoot)

MODULE(EnergyManager)

static const char* const chargeKey = "Main_EnergyChargeStartTime";
static const char* const infinityKey = "Main_InfinityEnergyTimeData";
static const int secondsPerPoint = 120;

static int Energy() { return GoodsManager::Instance().GetGoods(UserGoodsKind::Energy); }

void InfinityTimeData::Pass(Instant now) {
    if (now > startTime) duration = std::max(TimeSpan(), GetLeft(now));
    startTime = now;
}

void InfinityTimeData::StartWaiting(Instant now) {
    if (durations.empty()) return;
    Pass(now);
    for (TimeSpan more : std::exchange(durations, {})) duration = duration + more;
}

void EnergyManager::InstanceCreated() {
    GoodsManager::Instance().AddChangeListener(UserGoodsKind::Energy, this, [this](int, int now) { Refresh(now); });
    StartRoutine(EverySecond());
}

Routine EnergyManager::EverySecond() {
    while (true) {
        Refresh(Energy()); // the maximum may have changed
        Charge();
        CountInfinityTime();
        co_await Seconds(1);
    }
}

void EnergyManager::Refresh(int energy) {
    if (energy >= MaxEnergy())
        SetChargeTimer({});
    else if (!chargeTimer)
        SetChargeTimer(ChargeTimer(Instant::Now(), secondsPerPoint));
}

void EnergyManager::SetChargeTimer(std::optional<ChargeTimer> timer) {
    if (std::exchange(chargeTimer, std::nullopt)) chargeStopEvent();
    if (!timer || Energy() >= MaxEnergy()) return;
    chargeTimer = timer;
    chargeStartEvent();
    Charge();
}

void EnergyManager::Charge() {
    if (!chargeTimer) return;
    // While the clock was ahead it can have filled the player up once. Set right, it takes no more than that back.
    const Instant latest = Instant::Now() + TimeSpan::FromSeconds(MaxEnergy() * secondsPerPoint);
    chargeTimer->startTime = std::min(chargeTimer->startTime, latest);
    if (int due = chargeTimer->Tick(Instant::Now()).count)
        GoodsManager::Instance().AddGoods(UserGoodsKind::Energy, std::min(due, MaxEnergy() - Energy()));
    if (chargeTimer) chargeTimerEvent(SecondsToNextPoint());
}

int EnergyManager::SecondsToNextPoint() const {
    return secondsPerPoint - int((Instant::Now() - chargeTimer->startTime).TotalSeconds());
}

int EnergyManager::GetFullChargeLeftSeconds() const {
    if (!chargeTimer) return -1;
    return (MaxEnergy() - 1 - Energy()) * secondsPerPoint + SecondsToNextPoint();
}

void EnergyManager::AddInfinityTime(double seconds) {
    if (!infinity) infinity.emplace().startTime = Instant::Now();
    infinity->durations.push_back(TimeSpan::FromSeconds(seconds));
}

void EnergyManager::FlushInfinityTime() {
    if (!infinity || infinity->durations.empty()) return;
    infinity->StartWaiting(Instant::Now());
    SaveDataManager::Instance().SaveAll();
    RefreshInfinityTime();
    SoundManager::PlayEffect(SoundId::EFFECT_infinite_energy);
}

bool EnergyManager::IsInfinityState() const {
    return infinity && infinity->duration.ticks > 0 && infinity->GetLeft(Instant::Now()).ticks > 0;
}

bool EnergyManager::PayEnergy(int amount) {
    return Instance()->IsInfinityState() || GoodsManager::Instance().UseGoods(UserGoodsKind::Energy, amount);
}

int EnergyManager::GetInfinityLeftTime() const {
    return infinity ? int(std::ceil(infinity->GetLeft(Instant::Now()).TotalSeconds())) : 0;
}

void EnergyManager::RefreshInfinityTime() {
    IsInfinityState() ? infinityStartEvent() : infinityStopEvent();
    CountInfinityTime();
}

void EnergyManager::CountInfinityTime() {
    if (!infinity || infinity->duration.ticks == 0) return;
    infinity->Pass(Instant::Now());
    if (infinity->duration.ticks > 0)
        infinityTimerEvent(GetInfinityLeftTime());
    else
        infinityStopEvent();
}

void EnergyManager::Save() {
    SaveDataManager::Instance().WriteRecord(chargeKey, chargeTimer);
    SaveDataManager::Instance().WriteRecord(infinityKey, infinity);
}

void EnergyManager::Load() {
    std::optional<ChargeTimer> savedTimer;
    SaveDataManager::Instance().ReadRecord(chargeKey, savedTimer);
    SaveDataManager::Instance().ReadRecord(infinityKey, infinity);
    if (savedTimer) savedTimer->chargeSecond = secondsPerPoint; // which may have been others then
    SetChargeTimer(savedTimer);
    Refresh(Energy());
    if (infinity) infinity->StartWaiting(Instant::Now());
    RefreshInfinityTime();
}

Routine PassEventEnergyChecker::Check() {
    while (true) {
        passBGRoot->SetActive(EnergyManager::isPassProgress());
        co_await RealSeconds(1);
    }
}
