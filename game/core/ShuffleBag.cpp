/*
 * Deals out positions in a shuffled order, and starts a new round with a new seed once all are
 * used.
 */
#include "game/core/ShuffleBag.h"

#include "engine/base/Random.h"
#include "engine/scene/Time.h"

#include <numeric>

MEMBERS(ShuffleBag, seed, index)

size_t ShuffleBag::NextPosition(size_t count) {
    if (!seed || index < 0 || size_t(index) >= count) {
        index = 0;
        seed = int(std::lrint(Time::now * 1000));
        order.clear();
    }
    // After loading, or when the list has changed its length, the order is rebuilt from the kept
    // seed and the index goes on.
    if (order.size() != count) {
        order.resize(count);
        std::iota(order.begin(), order.end(), 0);
        Random(uint64_t(*seed)).Shuffle(order);
    }
    return order[size_t(index++)];
}
