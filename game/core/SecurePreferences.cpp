/*
 * Encrypts texts and puts them into the local preferences under hashed keys, and keeps track of
 * the records that are saved and deleted together. SetString encrypts and then encodes as Base64,
 * and GetString goes the same way back. Register loads a record and remembers it, so that SaveAll
 * and DeleteAll reach it.
 */
#include "game/core/SecurePreferences.h"

#include "engine/base/Crypto.h"
#include "game/core/LocalPreferences.h"

#include <typeindex>

MEMBERS(SecurePreferencesSettings, passPhrase, vector)

static PerRun<std::map<std::type_index, ISystemSaveData*>> registered;

static std::string Hashed(const std::string& key) { return Hex(Md5(key)); }

static const SecurePreferencesSettings& Settings() {
    auto& settings = AssetSingleton<SecurePreferencesSettings>::Instance();
    // A wrong length stops both reading and writing here, before any text is touched with it.
    if (settings.passPhrase.size() != 16 || settings.vector.size() != 16)
        throw ContentError(Content::Path("settings", "SecurePreferencesSettings.json"), "",
                           "passPhrase and vector take 16 plain letters each");
    return settings;
}

bool SecurePreferences::HasKey(const std::string& key) { return LocalPreferences::Instance().Has(Hashed(key)); }

void SecurePreferences::SetString(const std::string& key, const std::string& text) {
    if (text.empty()) return;
    auto& settings = Settings();
    auto& preferences = LocalPreferences::Instance();
    preferences.SetString(Hashed(key), ToBase64(Encrypt(text, settings.passPhrase, settings.vector)));
    // Committed at once, so the text doesn't wait for the next save.
    preferences.Commit();
}

std::optional<std::string> SecurePreferences::GetString(const std::string& key) {
    if (!HasKey(key)) return {};
    auto& settings = Settings();
    auto bytes = FromBase64(LocalPreferences::Instance().GetString(Hashed(key)));
    auto text = bytes ? Decrypt(*bytes, settings.passPhrase, settings.vector) : std::nullopt;
    // The key was there, so no text means that decoding or decrypting failed. What is stored is
    // put aside before a later SetString replaces it.
    if (!text) KeepAside(key, "it was encrypted otherwise");
    return text;
}

void SecurePreferences::KeepAside(const std::string& key, const std::string& problem) {
    auto& preferences = LocalPreferences::Instance();
    preferences.KeepAside(Hashed(key), preferences.GetString(Hashed(key)), problem);
}

bool SecurePreferences::HasAside(const std::string& key) {
    return LocalPreferences::Instance().Has(LocalPreferences::Aside(Hashed(key)));
}

void SecurePreferences::ForgetAside(const std::string& key) {
    LocalPreferences::Instance().Delete(LocalPreferences::Aside(Hashed(key)));
}

void SecurePreferences::Register(ISystemSaveData& data) {
    // The key is the object's actual class, not the interface. Only a pointer is kept, so the
    // record must outlive its entry.
    if (registered->emplace(typeid(data), &data).second) data.Load();
}

void SecurePreferences::SaveAll() {
    for (auto& [type, data] : *registered) data->Save();
}

void SecurePreferences::DeleteAll() {
    for (auto& [type, data] : *registered) data->Delete();
    // Emptied, so that a later Register loads its record again.
    registered->clear();
}
