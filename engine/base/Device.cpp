/*
 * Answers questions about the machine and its user from Linux system files, SDL and ICU, and looks
 * after the data folder. The folder is settled at its first use and then kept, and both the
 * device's id and the lock lie in it, so another folder has to be set before either is asked for.
 * Other programs are started without waiting for them to end.
 */
#include "engine/base/Device.h"

#include "engine/base/Log.h"

#include <SDL2/SDL.h>
#include <unicode/locid.h>

#include <cstdlib>
#include <fstream>
#include <random>
#include <thread>

#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>

namespace fs = std::filesystem;

static bool offline = false;
static fs::path dataFolder;

// Empty if the file is missing or can't be read, which callers take as "unknown".
static std::string FirstLine(const fs::path& file) {
    std::string line;
    std::getline(std::ifstream(file), line);
    return line;
}

std::string Device::Model() {
    auto name = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    return name.empty() ? "PC" : name;
}

std::string Device::System() {
    std::ifstream release("/etc/os-release");
    // The key with its equals sign and opening quote takes 13 characters. The length is 14 less
    // than the line's, to drop the closing quote too.
    for (std::string line; std::getline(release, line);)
        if (line.starts_with("PRETTY_NAME=\"")) return line.substr(13, line.size() - 14);
    return SDL_GetPlatform();
}

std::string Device::Version() { return APP_VERSION; }

static icu::Locale SystemLocale() {
    std::string language = "en", country;
    // The list begins with the language the user likes best, and only that one is used. It is a
    // single block of memory with the strings inside, so they are copied before it is freed.
    if (SDL_Locale* preferred = SDL_GetPreferredLocales()) {
        if (preferred->language) language = preferred->language;
        if (preferred->country) country = preferred->country;
        SDL_free(preferred);
    }
    return icu::Locale(language.c_str(), country.c_str());
}

std::string Device::Language() {
    auto locale = SystemLocale();
    if (locale.getLanguage() == std::string("zh")) {
        UErrorCode status = U_ZERO_ERROR;
        // Fills in the script that the country implies: "zh" with "TW" becomes Hant, "zh" with
        // "CN" or alone becomes Hans.
        locale.addLikelySubtags(status);
        return locale.getScript() == std::string("Hant") ? "ChineseTraditional" : "ChineseSimplified";
    }
    icu::UnicodeString name;
    std::string utf8;
    return locale.getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(utf8);
}

std::string Device::Country() { return SystemLocale().getCountry(); }

TimeSpan Device::UtcOffset() {
    auto now = DateTime::UtcNow();
    // Subtraction compares the two walls, not the instants, so what remains is the offset that
    // holds now, summer time included.
    return now.ToLocal() - now;
}

std::string Device::Id() {
    auto file = DataFolder() / "device-id";
    auto id = FirstLine(file);
    if (id.empty()) {
        std::random_device random;
        // Four numbers of eight hexadecimal digits each, padded with zeros, so the id has 32
        // characters.
        for (int i = 0; i < 4; i++) id += fmt::format("{:08x}", random());
        std::ofstream(file) << id;
    }
    return id;
}

bool Device::IsNetworkReachable() {
    ifaddrs* first = nullptr;
    if (offline || getifaddrs(&first) != 0) return false;
    bool reachable = false;
    for (auto* each = first; each; each = each->ifa_next) reachable |= (each->ifa_flags & IFF_UP) != 0;
    freeifaddrs(first);
    return reachable;
}

void Device::SetOffline(bool to) { offline = to; }

const fs::path& Device::DataFolder() {
    if (dataFolder.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        // An XDG_DATA_HOME that is set but empty counts as unset. With a HOME of "/home/me" the
        // folder then lies in "/home/me/.local/share", and without a HOME below the working
        // directory.
        SetDataFolder((data && *data ? fs::path(data) : fs::path(home ? home : ".") / ".local/share") / "brasvelt");
    }
    return dataFolder;
}

void Device::SetDataFolder(const fs::path& folder) {
    std::error_code error; // without a folder the game runs all the same
    fs::create_directories(folder, error);
    // Absolute, so that a later change of the working directory doesn't move it.
    dataFolder = fs::absolute(folder);
}

bool Device::ClaimDataFolder() {
    std::error_code error;
    fs::permissions(DataFolder(), fs::perms::owner_all, error); // nobody else's business
    // The descriptor stays open on purpose, since the lock lasts as long as it does and the system
    // lets go of both when the process ends. O_CLOEXEC keeps it from programs that Run starts: a
    // browser would otherwise hold the lock after the game has gone.
    int lock = open((DataFolder() / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    // Without a lock file the claim counts as granted, as the game also runs without a folder.
    // LOCK_NB gives the answer at once instead of waiting for the other process.
    return lock < 0 || flock(lock, LOCK_EX | LOCK_NB) == 0;
}

// Without a shell, so that nothing in the words means anything but itself.
static bool Run(std::vector<std::string> words) {
    // These point into `words`, which therefore has to stay unchanged until the process is
    // started. The null marks the end of the list.
    std::vector<char*> arguments;
    for (auto& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    pid_t process;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return false;
    // Collects it when it ends, so that none stay behind as zombies.
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

bool Device::OpenAddress(const std::string& address) {
    // Checked before Run, so that neither a file's path nor an option reaches xdg-open.
    if (address.starts_with("https://") || address.starts_with("http://")) return Run({"xdg-open", address});
    LogWarning("\"{}\" is no web address and stays closed", address);
    return false;
}

// After "--" a title such as "-5 degrees" is text and no option.
void Device::Notify(const std::string& title, const std::string& text) { Run({"notify-send", "--", title, text}); }

std::string Device::Clipboard() {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Device::SetClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
