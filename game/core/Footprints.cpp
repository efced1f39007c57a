#include "game/core/Footprints.h"

#include "engine/base/Device.h"
#include "game/core/SystemUserSetting.h"

MEMBERS(Footprints, sid, phones)

Footprints Footprints::In(const SaveDataManager::Texts& town) {
    auto text = town.find(saveKey);
    return text == town.end() ? Footprints() : TryFromText<Footprints>(text->second).value_or(Footprints());
}

Footprints Footprints::Here() {
    Footprints here;
    SaveDataManager::Instance().ReadRecord(saveKey, here);
    return here;
}

void Footprints::Leave() {
    Footprints here = Here();
    // Where a new phone has taken over all that the old one had, they are two all the same.
    ++here.phones[SystemUserSetting::Instance().GetPhone() + " " + Device::Model()];
    SaveDataManager::Instance().WriteRecord(saveKey, here);
}

bool Footprints::Include(const Footprints& others) const {
    return std::ranges::all_of(others.phones, [this](auto& other) {
        auto own = phones.find(other.first);
        return own != phones.end() && own->second >= other.second;
    });
}

void Footprints::Add(const Footprints& others) {
    for (auto& [phone, count] : others.phones) phones[phone] = std::max(phones[phone], count);
}
