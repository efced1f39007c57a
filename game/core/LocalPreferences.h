#pragma once

#include "engine/base/Preferences.h"
#include "game/core/Singleton.h"

// What the game keeps on this device, by key. Changes last from the next Commit on.
class LocalPreferences : public Singleton<LocalPreferences>, public Preferences {
public:
    LocalPreferences();

    bool Commit();
    // What belongs together, such as an account and its progress: however often somebody commits meanwhile, all of it
    // lasts at once, from the end on.
    void CommitTogether(const std::function<void()>& changes);
    // Whether the device takes it. If not, all changes so far last as long as this run.
    bool Keeps() const { return keeps; }
    inline static Event<> keepsChanged;

    // A record that stands there as JSON, or what can be read of it. Without one it's a fresh one.
    template <class T>
    T Read(const std::string& key) {
        T record{};
        if (!Has(key)) return record;
        std::string problem = ReadWhatFits([&] { ReadValue(ParseJson(GetString(key)), record); });
        if (!problem.empty()) KeepAside(key, GetString(key), problem);
        return record;
    }
    // For a text that can't be read, before another takes its place: somebody may still be able to save what is in it.
    void KeepAside(const std::string& key, const std::string& text, const std::string& problem);
    static std::string Aside(const std::string& key) { return key + ".damaged"; }

private:
    bool keeps = true;
    bool isHeld = false; // by changes that belong together
};
