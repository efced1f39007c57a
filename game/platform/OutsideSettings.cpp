/*
 * Turns a page's name into an address and has the device open it. If that fails, the address lands
 * on the clipboard and a short message says so.
 */
#include "game/platform/OutsideSettings.h"

#include "engine/base/Device.h"
#include "engine/net/Http.h"
#include "game/platform/OutsideServices.h"
#include "game/ui/ShortMessage.h"

MEMBERS(OutsideSettings, adsKey, rewardedUnit, attributionKey, levelBoard, achievements, pages)

void OutsideSettings::Open(const std::string& page, const std::map<std::string, std::string>& values) {
    std::string address = Instance().pages.at(page);
    // Only the first place of each name is filled, and a name that the address lacks is passed
    // over.
    for (auto& [name, value] : values)
        if (auto at = address.find(name); at != address.npos) address.replace(at, name.size(), ForAddress(value));
    OpenAddress(address);
}

void OutsideSettings::OpenAddress(const std::string& address) {
    OutsideServices::call("Device.open", {{"address", address}}).Then(nullptr, [address](auto& opened) {
        if (opened) return;
        Device::SetClipboard(address);
        ShortMessage::Refuse("no_browser");
    });
}
