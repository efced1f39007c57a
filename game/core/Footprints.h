#pragma once

#include "game/core/SaveDataManager.h"

// How much the player has done in a town, on each of his phones. They are part of its progress, so of two copies each
// tells whether it has all of the other one, or whether both have gone on.
struct Footprints {
    RECORD(Footprints)
    int sid = 0;                       // of the save that brought them to the server
    std::map<std::string, int> phones; // what was done on each, counted

    static constexpr const char* saveKey = "Footprints";
    static Footprints In(const SaveDataManager::Texts& town);
    static Footprints Here();
    // He has done something on this phone.
    static void Leave();

    bool Include(const Footprints& others) const;
    void Add(const Footprints& others);
    void Save() const;
};
