/*
 * Adds to the stored preferences a commit that can be held back and that raises an event when the
 * device starts or stops taking writes.
 */
#include "game/core/LocalPreferences.h"

#include "engine/base/Device.h"
#include "game/core/Hold.h"

SINGLETON(LocalPreferences)

LocalPreferences::LocalPreferences() : Preferences(Device::DataFolder()) {}

bool LocalPreferences::Commit() {
    // True means only that the write is put off; CommitTogether makes it once its hold is over.
    if (isHeld) return true;
    const bool kept = Preferences::Commit();
    if (std::exchange(keeps, kept) != kept) keepsChanged();
    return kept;
}

void LocalPreferences::CommitTogether(const std::function<void()>& changes) {
    {
        const Hold hold(isHeld);
        changes();
    }
    Commit();
}

void LocalPreferences::KeepAside(const std::string& key, const std::string& text, const std::string& problem) {
    LogError("The stored \"{0}\" can't be read; a copy stays in \"{0}.damaged\": {1}", key, problem);
    SetString(Aside(key), text);
}
