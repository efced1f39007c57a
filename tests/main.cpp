#include "tests/InZone.h"

#include <gtest/gtest.h>

int main(int count, char** words) {
    InZone::Set("UTC"); // in which tests say when it is morning
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
