/*
 * Probes a triangle around its long edge, x + y = 4: 3.8 is inside, 4.2 outside.
 */
#include "engine/base/Polygon.h"

#include <gtest/gtest.h>

TEST(Polygon, KnowsWhatLiesInItAndWhereItsEdgeIs) {
    const Polygon corner{{{0, 0}, {4, 0}, {0, 4}}};
    EXPECT_TRUE(corner.Contains({1.9f, 1.9f}));
    EXPECT_FALSE(corner.Contains({2.1f, 2.1f}));
    EXPECT_EQ(corner.Closest({4, 4}), (Vec2{2, 2}));
}
