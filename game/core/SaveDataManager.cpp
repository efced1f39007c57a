#include "game/core/SaveDataManager.h"

#include "engine/app/App.h"
#include "engine/base/Background.h"
#include "engine/base/Device.h"
#include "engine/input/Input.h"
#include "game/core/Footprints.h"
#include "game/core/GameManager.h"
#include "game/core/Hold.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TimeManager.h"

#include <fstream>
#include <set>

SINGLETON(SaveDataManager)

// The names of all texts that the store has written, so that it finds them again.
static const char* const keyList = "SaveKeyList";

// Every save has a number, by which the server tells the newer one. It's written in one go with what the save has
// changed.
static void CountSave() {
    auto& setting = SystemUserSetting::Instance();
    setting.SetSaveId(setting.GetSaveId() + 1);
}
static void CommitSave() {
    LocalPreferences::Instance().CommitTogether([] {
        TimeManager::Instance().Save();
        SecurePreferences::SaveAll();
    });
}

void SaveDataManager::Load() {
    entries.clear();
    touches = Input::Touches();
    auto& preferences = LocalPreferences::Instance();
    for (auto& key : preferences.Read<std::set<std::string>>(keyList)) {
        // What has got lost mustn't replace the server's copy.
        bool isThere = preferences.Has(key);
        entries[key] = {preferences.GetString(key), false, isThere};
    }
}

std::optional<std::string> SaveDataManager::GetString(const std::string& key) const {
    if (auto entry = entries.find(key); entry != entries.end()) return entry->second.value;
    // If the list of keys was damaged, the text may still be there.
    auto& preferences = LocalPreferences::Instance();
    return preferences.Has(key) ? std::optional(preferences.GetString(key)) : std::nullopt;
}

void SaveDataManager::SetString(const std::string& key, const std::string& value) {
    auto [entry, isNew] = entries.try_emplace(key);
    if (entry->second.isUnread || (!isNew && entry->second.value == value)) return;
    entry->second = {value};
}

void SaveDataManager::Read(const std::string& key, const std::function<void(const Json&)>& read) {
    auto text = GetString(key);
    if (!text) return;
    std::string problem = ReadWhatFits([&] { read(ParseJson(*text)); });
    if (!problem.empty()) KeepAside(key, problem);
}

void SaveDataManager::KeepAside(const std::string& key, const std::string& problem) {
    LocalPreferences::Instance().KeepAside(key, GetString(key).value_or(""), problem);
}

void SaveDataManager::KeepUnread(const std::string& key, const std::string& problem) {
    LogError("The saved \"{}\" can't be read and stays as it is: {}", key, problem);
    entries.try_emplace(key, Entry{GetString(key).value_or(""), false}).first->second.isUnread = true;
}

void SaveDataManager::WriteChanges() {
    auto& preferences = LocalPreferences::Instance();
    std::set<std::string> keys;
    for (auto& [key, entry] : entries) {
        if (std::exchange(entry.isDirty, false)) preferences.SetString(key, entry.value);
        keys.insert(key);
    }
    preferences.SetString(keyList, ToText(keys));
}

void SaveDataManager::Flush() {
    if (isHeld) return; // all of it follows at the end
    WriteChanges();
    LocalPreferences::Instance().Commit();
}

void SaveDataManager::SaveModules() {
    if (isHeld) return;
    for (GameManager* manager : GameManager::GetAllGameManagers()) manager->Save();
    WriteChanges();
    CountSave();
}

void SaveDataManager::SaveAll() {
    if (isHeld) return;
    // What happens by itself, such as the end of an event, does so on his other phone as well.
    if (const int now = Input::Touches(); std::exchange(touches, now) != now) Footprints::Leave();
    SaveModules();
    CommitSave();
}

void SaveDataManager::ServerSave(Done done) {
    CountSave();
    CommitSave();
    serverSaving();
    Texts changes;
    // What can't be read here may be whole on the server. There it stays together with what belongs to it.
    if (std::ranges::none_of(entries, [](auto& entry) { return entry.second.isUnread; }))
        for (auto& [key, entry] : entries)
            if (entry.isServerDirty) changes[key] = entry.value;
    if (changes.empty()) {
        if (done) done(true);
        return;
    }
    auto& setting = SystemUserSetting::Instance();
    server(changes, setting.GetGameId(), setting.GetSaveId(), [changes, done](bool success) {
        // What has changed again since then still has to be sent.
        for (auto& [key, entry] : Instance().entries)
            if (auto sent = changes.find(key); success && sent != changes.end() && sent->second == entry.value)
                entry.isServerDirty = false;
        if (done) done(success);
    });
}

void SaveDataManager::SaveTogether(const std::function<void()>& changes) {
    {
        const Hold hold(isHeld);
        changes();
    }
    SaveAll();
}

void SaveDataManager::SaveAllAndSync(Done done) {
    // A tap that leads to another scene does nothing in the town. But who asks for a film, or pays, puts the game away
    // until he gets what he wanted.
    if (!App::Sleeps()) touches = Input::Touches();
    SaveModules();
    ServerSave(std::move(done));
}

void SaveDataManager::Clear() {
    auto& preferences = LocalPreferences::Instance();
    for (auto& [key, entry] : std::exchange(entries, {})) preferences.Delete(key);
    preferences.Delete(keyList);
}

static void ReloadModules() {
    for (GameManager* manager : GameManager::GetAllGameManagers()) manager->Load();
}

static std::filesystem::path Replaced() { return Device::DataFolder() / "replaced.json"; }

void SaveDataManager::DeleteAll() {
    auto& preferences = LocalPreferences::Instance();
    for (auto& [key, entry] : entries) preferences.Delete(LocalPreferences::Aside(key));
    preferences.DeleteDamaged();
    Clear();
    std::error_code error; // there may be none
    std::filesystem::remove(Replaced(), error);
    preferences.Commit();
    ReloadModules();
}

SaveDataManager::Texts SaveDataManager::GetAll() const {
    Texts all;
    for (auto& [key, entry] : entries) all[key] = entry.value;
    return all;
}

void SaveDataManager::PutAside(const Texts& town) {
    std::ofstream file(Replaced());
    std::error_code error;                                                         // then there is no file either
    std::filesystem::permissions(Replaced(), std::filesystem::perms(0600), error); // it is nobody else's business
    file << ToText(town);
}

void SaveDataManager::ReplaceAll(const Texts& values, int saveId) {
    PutAside(GetAll());
    Clear();
    for (auto& [key, value] : values) entries[key] = {value, true, false};
    WriteChanges();
    auto& setting = SystemUserSetting::Instance();
    setting.SetSaveId(saveId);
    setting.SetLastSaveId(saveId);
    CommitSave();
    ReloadModules();
}

void SaveDataManager::SendAllAgain() {
    for (auto& [key, entry] : entries) entry.isServerDirty = true;
}

void SaveDataManager::AcceptAll(const Texts&, const std::string&, int, Done done) {
    RunInBackground([] { return true; }, std::move(done));
}
