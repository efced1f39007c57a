#include "game/core/TimeManager.h"

void TimeManager::SetServerTime(DateTime serverTime) {
    if (serverTime.kind == DateTime::Kind::Unknown) serverTime.kind = DateTime::Kind::Utc; // written without a "Z"
    offset = serverTime.ToUtc() - DateTime::UtcNow();
    if (std::abs(offset.ticks) <= tolerance) offset = {};
}

void TimeManager::SetFrozen(bool freeze) {
    if (freeze && !frozen) frozenTime = Running();
    frozen = freeze;
}
