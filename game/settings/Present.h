#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Routine.h"
#include "game/core/AppEventLog.h"
#include "game/economy/Rewards.h"

// Some goods for free. They are given and noted as taken in one go, and then fly from a place in the world to their
// counter.
Routine GivePresent(RewardGoodsInfo goods, EarnPlacement placement, Vec2 from, std::function<void()> note);
