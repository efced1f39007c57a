/*
 * Draws a number below the sum of the weights and walks through the items until their weights use
 * it up.
 */
#pragma once

#include "engine/base/Random.h"

#include <stdexcept>
#include <vector>

// Picks things at random, each as often as its weight says.
template <class T>
class WeightedRandomPicker {
public:
    explicit WeightedRandomPicker(std::vector<std::pair<T, int>> items) : items(std::move(items)) {}

    int Count() const { return int(items.size()); }

    const T& Pick() const {
        if (items.empty()) throw std::logic_error("No items to select from.");
        int sum = 0;
        for (auto& [item, weight] : items) sum += weight;
        int left = Random::Shared().Range(0, sum);
        // With weights 2 and 3, a draw of 1 gives the first item and 2 the second. An item of
        // weight 0 can't be chosen in this loop.
        for (auto& [item, weight] : items)
            if ((left -= weight) < 0) return item;
        return items.back().first;
    }

private:
    std::vector<std::pair<T, int>> items;
};
