/*
 * Holds the random numbers to a fixed sequence for a seed, to a replay from a saved state, and to
 * ranges that leave out their upper end unless both ends are equal.
 */
#include "engine/base/Random.h"

#include <gtest/gtest.h>

#include <climits>
#include <numeric>
#include <vector>

TEST(Random, DrawsTheSameEverywhere) {
    Random random(42);
    std::vector<int> drawn;
    for (int i = 0; i < 5; i++) drawn.push_back(random.Range(-5, 6));
    EXPECT_EQ(drawn, (std::vector{3, -4, -2, -2, -5}));

    auto state = random.State();
    std::vector<int> list(20), again(20);
    std::iota(list.begin(), list.end(), 0);
    std::iota(again.begin(), again.end(), 0);
    random.Shuffle(list);
    random.SetState(state);
    random.Shuffle(again);
    EXPECT_EQ(list, again);
    EXPECT_FALSE(std::is_sorted(list.begin(), list.end()));
}

TEST(Random, StaysWithinItsBounds) {
    Random random(1);
    int counts[3]{};
    for (int i = 0; i < 30'000; i++) {
        counts[random.Range(0, 3)]++;
        float share = random.Range(2.0f, 3.0f);
        ASSERT_TRUE(share >= 2 && share < 3);
    }
    // With 30,000 draws the spread of a count is about 82, so 400 allows nearly five times that.
    for (int count : counts) EXPECT_NEAR(count, 10'000, 400);
    EXPECT_EQ(random.Range(7, 7), 7);
    EXPECT_LT(random.Range(INT_MIN, INT_MAX), INT_MAX);
}
