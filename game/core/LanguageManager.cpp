/*
 * Decides the game's language and applies it to culture and fonts. Init takes what FindLanguage
 * picks at the start, SetLanguage what the player picks later, and both go through Apply. The
 * facts table answers what is supported and what each language is called, with the enum value as
 * the index into it.
 */
#include "game/core/LanguageManager.h"

#include "engine/base/Culture.h"
#include "engine/base/Device.h"
#include "engine/text/Font.h"
#include "game/core/SaveDataManager.h"

SINGLETON(LanguageManager)

namespace {

struct Facts {
    const char* displayName;
    bool isSupported;
    // The culture is empty for Thai, and Apply fills it in.
    const char *culture, *serverName;
};

// In the order of LanguageType.
const Facts facts[] = {
    {"English", true, "en", "EN"},
    {"한국어", true, "ko", "KO"},
    {"日本語", true, "ja", "JP"},
    {"中文(简体)", true, "zh-CN", "ZH_CN"},
    {"中文(繁體)", true, "zh-TW", "ZH_TW"},
    {"Español", true, "es", "ES"},
    {"Deutsch", true, "de", "DE"},
    {"Français", true, "fr", "FR"},
    {"ภาษาไทย", true, "", "TH"},
    {"Tiếng Việt", true, "vi", "VI"},
    {"Bahasa Indonesia", true, "id", "ID"},
    {"Português", true, "pt-BR", "PT_BR"},
    {"Русский", true, "ru", "RU"},
    {"Język Polski", false, "pl", "PL"},
    {"Українська", true, "uk", "UK"},
};

const Facts& Of(LanguageType language) {
    static const Facts unknown{"", false, "", ""};
    // A negative value becomes a huge size_t, so this one comparison catches both ends, and a
    // value outside counts as unsupported.
    return size_t(language) < std::size(facts) ? facts[size_t(language)] : unknown;
}

LanguageType LanguageOfCountry(const std::string& country) {
    static const std::map<std::string, LanguageType> languages{
        {"KR", LanguageType::Korean},
        {"JP", LanguageType::Japanese},
        {"CN", LanguageType::ChineseSimplified},
        {"TW", LanguageType::ChineseTraditional},
        {"ES", LanguageType::Spanish},
        {"DE", LanguageType::German},
        {"FR", LanguageType::French},
        {"TH", LanguageType::Thai},
        {"VN", LanguageType::Vietnamese},
        {"ID", LanguageType::Indonesian},
        {"PT", LanguageType::Portuguese},
        {"RU", LanguageType::Russian},
        {"PL", LanguageType::Polish},
        {"UA", LanguageType::Ukrainian},
        {"UK", LanguageType::Ukrainian},
    };
    auto found = languages.find(country);
    // Countries that aren't listed get English.
    return found == languages.end() ? LanguageType::English : found->second;
}

LanguageType FindLanguage() {
    auto saved = ParseEnum<LanguageType>(SaveDataManager::Instance().GetString(LanguageManager::saveKey).value_or(""));
    if (saved && LanguageFontHelper::IsSupported(*saved)) return *saved;
    auto wished = ParseEnum<LanguageType>(Device::Language());
    // A saved choice gets this far if it isn't supported, such as Polish. The device's language
    // goes before it, and if that is unknown too, Polish ends as English below without the country
    // being asked.
    if (!wished) wished = saved;
    // With neither, the country decides: TW gives ChineseTraditional, while PL gives Polish and so
    // English.
    if (!wished) wished = LanguageOfCountry(Device::Country());
    return LanguageFontHelper::IsSupported(*wished) ? *wished : LanguageType::English;
}

} // namespace

bool LanguageFontHelper::IsSupported(LanguageType language) { return Of(language).isSupported; }
std::string LanguageFontHelper::GetDisplayName(LanguageType language) { return Of(language).displayName; }
std::string LanguageFontHelper::GetCultureCode(LanguageType language) { return Of(language).culture; }
std::string LanguageFontHelper::GetServerName(LanguageType language) { return Of(language).serverName; }

std::string LanguageFontHelper::GetLanguageNameText(LanguageType language) {
    // The enum's name serves as the font's name, so the two must match.
    return fmt::format("<font=\"{}\">{}</font>", NameOf(language), GetDisplayName(language));
}

void LanguageManager::Init() { Apply(FindLanguage()); }

void LanguageManager::Apply(LanguageType to) {
    language = to;
    std::string culture = LanguageFontHelper::GetCultureCode(language);
    if (culture.empty()) culture = "th"; // it has none, but months with names, and words that stay whole
    // The Thai locale counts years in the Buddhist era by default, 2567 for 2024, hence the
    // calendar. Fonts get the bare code.
    Culture::Set(culture == "th" ? "th@calendar=gregorian" : culture);
    Fonts::SetLanguage(culture);
}

bool LanguageManager::SetLanguage(LanguageType to) {
    if (to == language || !LanguageFontHelper::IsSupported(to)) return false;
    // Saved by its enum name, which FindLanguage parses at the next start.
    SaveDataManager::Instance().SetString(saveKey, NameOf(to));
    Apply(to);
    return true;
}

std::vector<LanguageType> LanguageManager::GetLanguages() {
    auto languages = EnumValues<LanguageType>();
    std::erase_if(languages, [](LanguageType language) { return !LanguageFontHelper::IsSupported(language); });
    return languages;
}
