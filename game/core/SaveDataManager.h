#pragma once

#include "engine/base/Json.h"
#include "game/core/Hook.h"
#include "game/core/Singleton.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

// The player's progress: texts by key, as a rule a JSON document for each module. It is kept in memory, written to the
// device and mirrored to the game's server.
class SaveDataManager : public Singleton<SaveDataManager> {
public:
    using Done = std::function<void(bool success)>;
    using Texts = std::map<std::string, std::string>;

    bool HasKey(const std::string& key) const { return entries.contains(key); }
    std::optional<std::string> GetString(const std::string& key) const;
    void SetString(const std::string& key, const std::string& value);

    // For modules whose documents are no `Saved` members. Without a document the record becomes a fresh one.
    template <class T>
    void ReadRecord(const std::string& key, T& record) {
        record = T();
        Read(key, [&](const Json& json) { ReadValue(json, record); });
    }
    template <class T>
    void WriteRecord(const std::string& key, const T& record) {
        SetString(key, ToText(record));
    }
    // What can't be read is put aside, and the rest is there. Without a document nothing is read.
    void Read(const std::string& key, const std::function<void(const Json&)>& read);
    // Copies a document to "<key>.damaged" on this device, before another takes its place.
    void KeepAside(const std::string& key, const std::string& problem);
    // Or forbids that another takes its place.
    void KeepUnread(const std::string& key, const std::string& problem);

    // Everything in one go: the modules of all scenes, and the device's records. A killed game starts with the last
    // finished save, whole. Features call it when the player has done something, so that counts as one of his
    // footprints.
    void SaveAll();
    // What belongs together, such as a price and what is bought for it: nobody's save parts it, and all is saved at the
    // end.
    void SaveTogether(const std::function<void()>& changes);
    // Writes what has changed in the store, without asking the modules.
    void Flush();

    // Sends what the server doesn't have yet, if need be with a later save. `done` hears whether it has got this one.
    void ServerSave(Done done = {});
    void SaveAllAndSync(Done done = {});

    // With the next save the server gets all that there is: others may have played on this account meanwhile, and two
    // players' progress doesn't mix.
    void SendAllAgain();

    // Both also bring the modules that are in use to the new state, or they would write the old one back.
    void DeleteAll();
    void ReplaceAll(const Texts& values, int saveId); // by the server's copy

    // As it was last saved.
    Texts GetAll() const;
    // The town that has made way for another one stays on this device. Support may bring it back.
    static void PutAside(const Texts& town);

    // Who talks to the server. Until there is somebody everything is accepted, in a later frame.
    static void AcceptAll(const Texts& changes, const std::string& gameId, int saveId, Done done);
    inline static Hook<void(const Texts& changes, const std::string& gameId, int saveId, Done done)> server = AcceptAll;
    // Before changes are sent.
    inline static Event<> serverSaving;

private:
    struct Entry {
        std::string value;
        bool isDirty = true;       // not written to the device yet
        bool isServerDirty = true; // not accepted by the server yet
        bool isUnread = false;     // nobody could read it, so it stays as it is
    };

    void Init() override { Load(); }
    void Load();
    void WriteChanges();
    void SaveModules();
    void Clear();

    std::map<std::string, Entry> entries;
    bool isHeld = false; // by changes that belong together
    int touches = 0;     // of the screen, as of the last save
};
