/*
 * Keeps a count for each phone in the save data, so that two saves can be compared and merged.
 * Leave raises this phone's count and saves it at once; Add changes only the object in memory.
 */
#include "game/core/Footprints.h"

#include "engine/base/Device.h"
#include "game/core/SystemUserSetting.h"

MEMBERS(Footprints, sid, phones)

static Footprints Read(const std::string& text) {
    // A text that can't be read counts as no footprints.
    return text.empty() ? Footprints() : TryFromText<Footprints>(text).value_or(Footprints());
}

Footprints Footprints::In(const SaveDataManager::Texts& town) {
    auto text = town.find(saveKey);
    return Read(text == town.end() ? "" : text->second);
}

Footprints Footprints::Here() { return Read(SaveDataManager::Instance().GetString(saveKey).value_or("")); }

void Footprints::Leave() {
    Footprints here = Here();
    // Where a new phone has taken over all that the old one had, they are two all the same.
    ++here.phones[SystemUserSetting::Instance().GetPhone() + " " + Device::Model()];
    here.Save();
}

void Footprints::Save() const { SaveDataManager::Instance().WriteRecord(saveKey, *this); }

// Holds if each of their phones is here with at least the same count: {a: 3, b: 1} includes {a: 2}
// but not {a: 4}. Empty footprints are always included.
bool Footprints::Include(const Footprints& others) const {
    return std::ranges::all_of(others.phones, [this](auto& other) {
        auto own = phones.find(other.first);
        return own != phones.end() && own->second >= other.second;
    });
}

void Footprints::Add(const Footprints& others) {
    // The higher count wins, not the sum, so adding the same ones twice changes nothing.
    for (auto& [phone, count] : others.phones) phones[phone] = std::max(phones[phone], count);
}
