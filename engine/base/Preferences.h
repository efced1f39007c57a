#pragma once

#include <nlohmann/json.hpp>

#include <atomic>
#include <filesystem>
#include <future>
#include <string>

// Texts and whole numbers by key, kept in one file. Changes last from the next Commit on, all of them or none, whatever
// ends the program meanwhile. A loss of power may take back the commits of the last moments, as long as the disk takes
// to write one, never more. Where there is no place for the file, they last as long as the program.
class Preferences {
public:
    explicit Preferences(const std::filesystem::path& folder);

    bool Has(const std::string& key) const { return values.contains(key); }
    std::string GetString(const std::string& key, const std::string& otherwise = "") const;
    int64_t GetInt(const std::string& key, int64_t otherwise = 0) const;
    void SetString(const std::string& key, const std::string& value) { Set(key, value); }
    void SetInt(const std::string& key, int64_t value) { Set(key, value); }
    void Delete(const std::string& key) { changed |= values.erase(key) > 0; }
    // Former ones that can't be read; their files are kept until then.
    void DeleteDamaged();
    // There was something, but nothing of it can be read, not even in the copy. Said once.
    bool TellsOfLoss() { return std::exchange(isLost, false); }

    // Cheap enough for every second, as the wait for the disk happens elsewhere. False if the disk refused; the former
    // state stays, and the next commit tries again.
    bool Commit();

private:
    bool Read(const std::filesystem::path& from);
    bool IsSyncing() const;
    void Set(const std::string& key, nlohmann::json value);

    std::filesystem::path file, backup;
    nlohmann::json values = nlohmann::json::object();
    std::string packed; // kept between commits, since getting fresh memory takes longer than all the rest
    bool changed = false, isLost = false;
    bool isRefused = false;             // the last commit failed, and the log says why
    bool isShut = false;                // a file is there that may not be read, so nothing takes its place
    std::atomic<bool> mustSync = false; // the file has changed since the disk was last asked to write it
    std::future<bool> onDisk;           // whether it got there. Ends first, as it uses the rest.
};
