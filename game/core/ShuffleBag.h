#pragma once

#include "engine/base/Json.h"

#include <optional>
#include <vector>

// Picks from a list in a shuffled order, each item once, and then again in another order. The order follows from the
// seed, so a save needs only that and the place in it.
class ShuffleBag {
public:
    RECORD(ShuffleBag)

    // The list must have items.
    template <class T>
    const T& Next(const std::vector<T>& items) {
        return items[NextPosition(items.size())];
    }

    size_t NextPosition(size_t count);

private:
    std::optional<int> seed;
    int index = 0;
    std::vector<size_t> order;
};
