/*
 * Gives each object a numbered slot whose count is odd while in use, so a `Ref` from before an
 * expiry never matches again.
 */
#include "engine/scene/Ref.h"

namespace {
std::vector<uint32_t> freeSlots;
}

Object::Object() {
    if (freeSlots.empty()) {
        slot = uint32_t(generations.size());
        generations.push_back(0);
    } else {
        slot = freeSlots.back();
        freeSlots.pop_back();
    }
    generation = ++generations[slot];
}

Object::~Object() { Expire(); }

void Object::Expire() {
    if (generations[slot] != generation) return;
    ++generations[slot];
    freeSlots.push_back(slot);
}
