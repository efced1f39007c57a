/*
 * Seeds the shared source once with two draws of the random device.
 */
#include "engine/base/Random.h"

#include <random>

Random& Random::Shared() {
    static std::random_device device;
    static Random shared{uint64_t(device()) << 32 | device()};
    return shared;
}
