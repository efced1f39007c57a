#pragma once

#include "engine/scene/Event.h"

class Block;

// Whether a block can do a certain thing. Components allow and forbid it by counting up and down, without knowing of
// each other; it can while the count is above 0.
class BlockState {
public:
    explicit BlockState(Block& owner, bool available = false) : owner(owner), count(available) {}

    bool IsAvailable() const { return count > 0; }
    int Count() const { return count; }

    void Add(int n) {
        const bool before = IsAvailable();
        count += n;
        if (before != IsAvailable()) (before ? disableEvent : enableEvent)(owner);
    }
    void Subtract(int n) { Add(-n); }

    // Only when it begins or ends to be available.
    Event<Block&> enableEvent, disableEvent;

private:
    Block& owner;
    int count;
};
