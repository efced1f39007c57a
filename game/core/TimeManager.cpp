#include "game/core/TimeManager.h"

void TimeManager::SetServerTime(DateTime serverTime) {
    offset = serverTime.ToUtc() - DateTime::UtcNow();
    if (std::abs(offset.ticks) <= tolerance) offset = {};
}

void TimeManager::SetFrozen(bool freeze) {
    if (freeze && !frozen) frozenTime = Running();
    frozen = freeze;
}
