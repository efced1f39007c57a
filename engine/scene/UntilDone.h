#pragma once

#include "engine/scene/Routine.h"
#include "engine/scene/Time.h"

// For what may never come: at most so many seconds of the player's time.
//
//   co_await UntilDone(answer, 8);
//   if (answer) Show(*answer);
template <Endable T>
Wait UntilDone(T thing, double seconds) {
    return {Wait::Kind::Until, 0,
            [thing = std::move(thing), end = Time::realNow + seconds] { return thing.Done() || Time::realNow >= end; }};
}
