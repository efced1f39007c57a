/*
 * Checks what the game learns from the system and keeps on it: language and country from the
 * locale, an id and a claim in the data folder, and which addresses it refuses to open. The folder
 * and the offline switch are static state of Device, so a test that changes them affects those
 * after it.
 */
#include "engine/base/Device.h"
#include "tests/HeardLog.h"

#include <gtest/gtest.h>

#include <cstdlib>

TEST(Device, NamesTheSystemsLanguage) {
    // Copied, because setenv may invalidate the pointer that getenv returned.
    std::string former = getenv("LANG") ? getenv("LANG") : "";
    // Where it is set, this list of languages can take precedence over LANG.
    unsetenv("LANGUAGE");
    struct {
        const char *locale, *language, *country;
    } cases[] = {{"en_US.UTF-8", "English", "US"},
                 {"ko_KR.UTF-8", "Korean", "KR"},
                 {"zh_CN.UTF-8", "ChineseSimplified", "CN"},
                 {"zh_TW.UTF-8", "ChineseTraditional", "TW"},
                 {"pt_BR", "Portuguese", "BR"},
                 {"C", "English", ""}};
    for (auto& each : cases) {
        setenv("LANG", each.locale, 1);
        EXPECT_EQ(Device::Language(), each.language);
        EXPECT_EQ(Device::Country(), each.country);
    }
    setenv("LANG", former.c_str(), 1);
}

TEST(Device, KeepsItsIdAndRefusesOtherAddresses) {
    // The process id keeps test runs at the same time out of each other's folder.
    auto folder = std::filesystem::temp_directory_path() / fmt::format("device-{}", getpid());
    Device::SetDataFolder(folder / "deeper");
    auto id = Device::Id();
    EXPECT_EQ(id.size(), 32u);
    EXPECT_EQ(Device::Id(), id);
    EXPECT_TRUE(Device::ClaimDataFolder());
    EXPECT_FALSE(Device::ClaimDataFolder()) << "another game saves there";
    // Only the owner may read, write or enter it.
    EXPECT_EQ(int(std::filesystem::status(folder / "deeper").permissions()), 0700);
    std::filesystem::remove_all(folder);

    EXPECT_TRUE(Device::IsNetworkReachable());
    Device::SetOffline(true);
    EXPECT_FALSE(Device::IsNetworkReachable());
    Device::SetOffline(false);

    HeardLog log;
    for (auto address : {"file:///etc/passwd", "--help", "javascript:alert(1)", ""})
        EXPECT_FALSE(Device::OpenAddress(address));
}
