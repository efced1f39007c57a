/*
 * Keeps settings as a JSON object in memory and stores them as a checksum followed by MessagePack.
 * Loading tries the file, then its backup. `Set` marks a change, and `Commit` writes a new file,
 * renames it into place and leaves the slow syncing to another thread. `mustSync` marks a rename
 * that no sync has taken up yet, and `onDisk` brings the outcome.
 */
#include "engine/base/Preferences.h"

#include "engine/base/DateTime.h"
#include "engine/base/Log.h"

#include <fstream>

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

namespace fs = std::filesystem;

Preferences::Preferences(const fs::path& folder) : file(folder / "preferences"), backup(folder / "preferences.backup") {
    if (!Read(file)) Read(backup);
}

static std::string Checksum(const std::string& packed) {
    // Padded to the eight characters that `Read` expects: 0x1a2b becomes "00001a2b".
    return fmt::format("{:08x}", crc32(0, reinterpret_cast<const Bytef*>(packed.data()), uInt(packed.size())));
}

bool Preferences::Read(const fs::path& from) {
    std::error_code error;
    if (fs::status(from, error).type() == fs::file_type::not_found) return false;
    std::ifstream stream(from, std::ios::binary);
    if (!stream) {
        // The file is there but unreadable for now, so `Commit` refuses to replace it.
        isShut = true;
        LogError("The stored preferences can't be opened: {}", from.string());
        return false;
    }
    std::string sum(8, 0), packed;
    stream.read(sum.data(), 8);
    packed.assign(std::istreambuf_iterator<char>(stream), {});
    if (sum == Checksum(packed)) {
        // Without exceptions, malformed data gives a discarded value, which fails the test for an
        // object.
        values = nlohmann::json::from_msgpack(packed, true, false);
        if (values.is_object()) {
            isLost = false;
            return true;
        }
        values = nlohmann::json::object();
    }
    isLost = true;
    // Someone may still be able to save what is in it.
    auto aside = from;
    aside += fmt::format(".damaged-{}", DateTime::UtcNow().ticks);
    LogError("The stored preferences are damaged; {} keeps them", aside.string());
    fs::rename(from, aside, error);
    return false;
}

std::string Preferences::GetString(const std::string& key, const std::string& otherwise) const {
    auto found = values.find(key);
    // A value of another type counts as missing.
    return found != values.end() && found->is_string() ? found->get<std::string>() : otherwise;
}

int64_t Preferences::GetInt(const std::string& key, int64_t otherwise) const {
    auto found = values.find(key);
    return found != values.end() && found->is_number_integer() ? found->get<int64_t>() : otherwise;
}

void Preferences::Set(const std::string& key, nlohmann::json value) {
    auto& place = values[key];
    if (place == value) return;
    place = std::move(value);
    changed = true;
}

void Preferences::DeleteDamaged() {
    std::error_code error;
    for (auto& other : fs::directory_iterator(file.parent_path(), error))
        if (other.path().filename().string().find(".damaged-") != std::string::npos) fs::remove(other, error);
}

static bool Sync(const fs::path& path) {
    int opened = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // For a folder, this puts the renames in it on the disk.
    bool synced = opened >= 0 && fsync(opened) == 0;
    if (opened >= 0) close(opened);
    return synced;
}

bool Preferences::IsSyncing() const {
    return onDisk.valid() && onDisk.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

bool Preferences::Commit() {
    if (!changed) return true;
    if (isShut) return false;
    // Only what is safe on the disk may take the backup's place. While there is one, nobody waits for a disk that is
    // still busy with the commits before.
    std::error_code error;
    const bool waits = !IsSyncing() || !fs::exists(backup, error);
    // `get` waits for a running sync and uses up its result. With `mustSync` still set, the
    // current file may not be on the disk yet.
    const bool safe = waits && (!onDisk.valid() || onDisk.get()) && !mustSync;
    auto fresh = file;
    fresh += ".new";
    fs::create_directories(file.parent_path(), error);
    std::ofstream stream(fresh, std::ios::binary);
    packed.clear();
    nlohmann::json::to_msgpack(values, packed);
    stream << Checksum(packed) << packed;
    // Closing flushes, so a late write error shows in `stream` before anything is renamed.
    stream.close();

    if (stream)
        fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write, error); // nobody else's business
    else if (!error) // else the folder couldn't be made
        error.assign(errno, std::generic_category());
    if (stream && !error) {
        // Between the two steps only the backup exists, and the next start reads that.
        if (safe) fs::rename(file, backup, error);
        // If not `safe`, this replaces the file directly and the backup stays as it was. Success
        // also clears the error of the first rename, which fails when there is no file yet.
        fs::rename(fresh, file, error);
    }
    if (!stream || error) {
        // Logs the first of several failures in a row. `changed` stays set, so the next call tries
        // again.
        if (!std::exchange(isRefused, true))
            LogError("Can't store the preferences in {}: {}", file.string(), error.message());
        return false;
    }
    isRefused = false;
    changed = false;
    mustSync = true;
    // The mark is cleared before syncing, so a commit during the sync sets it again and causes
    // another round. The result is that of the last round.
    auto sync = [this] {
        bool synced = false;
        while (mustSync.exchange(false)) synced = Sync(file) && Sync(file.parent_path());
        return synced;
    };
    // Assigning over a future whose task still runs would wait for its end.
    if (!IsSyncing()) onDisk = std::async(std::launch::async, sync);
    return true;
}
