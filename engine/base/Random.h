#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

// A seeded source of chance that draws the same numbers on every machine. Its state is one number, so it can be kept in
// a save or set aside and put back.
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}

    // The one that the game's rules draw from. Tests put a seeded one in its place: Random::Shared() = Random(1).
    static Random& Shared();

    int Range(int min, int maxExclusive) {
        if (maxExclusive <= min) return min;
        uint64_t size = uint64_t(int64_t(maxExclusive) - min);
        return int(min + int64_t((Next() >> 32) * size >> 32));
    }
    float Range(float min, float max) { return min + (max - min) * Share(); }
    float Share() { return float(Next() >> 40) / float(1 << 24); } // from 0 to just below 1

    // One of a list that isn't empty.
    template <class List>
    auto& Pick(List& list) {
        return list.at(size_t(Range(0, int(std::size(list)))));
    }

    template <class List>
    void Shuffle(List& list) {
        for (int i = int(std::size(list)) - 1; i > 0; i--) std::swap(list[i], list[Range(0, i + 1)]);
    }

    uint64_t State() const { return state; }
    void SetState(uint64_t to) { state = to; }

private:
    uint64_t Next() { // SplitMix64
        uint64_t z = state += 0x9E3779B97F4A7C15;
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
        z = (z ^ z >> 27) * 0x94D049BB133111EB;
        return z ^ z >> 31;
    }

    uint64_t state;
};
