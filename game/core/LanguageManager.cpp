#include "game/core/LanguageManager.h"

#include "engine/base/Culture.h"
#include "engine/base/Device.h"
#include "engine/text/Font.h"
#include "game/core/SaveDataManager.h"

SINGLETON(LanguageManager)

namespace {

struct Facts {
    const char *displayName, *font;
    bool isSupported;
    const char* culture;
    int number;
};

// In the order of LanguageType.
const Facts facts[] = {
    {"English", "ChamsBold SDF", true, "en", 0},
    {"한국어", "IM_Hyemin-Bold SDF", true, "ko", 1},
    {"日本語", "ZenMaruGothic-Medium SDF", true, "ja", 2},
    {"中文(简体)", "NotoSansSC-Medium SDF", true, "zh-CN", 3},
    {"中文(繁體)", "NotoSansTC-Medium SDF", true, "zh-TW", 4},
    {"Español", "ChamsBold SDF", true, "es", 5},
    {"Deutsch", "ChamsBold SDF", true, "de", 6},
    {"Français", "ChamsBold SDF", true, "fr", 7},
    {"ภาษาไทย", "NotoSansThai-Regular SDF", true, "", 10},
    {"Tiếng Việt", "NotoSansSC-Medium SDF", true, "vi", 11},
    {"Bahasa Indonesia", "ChamsBold SDF", true, "id", 12},
    {"Português", "ChamsBold SDF", true, "pt-BR", 9},
    {"Русский", "NotoSansSC-Medium SDF", true, "ru", 8},
    {"Język Polski", "NotoSansThai-Regular SDF", false, "pl", 13},
    {"Українська", "TT Hoves Pro Trial Medium SDF", true, "uk", 14},
};

const Facts& Of(LanguageType language) {
    static const Facts unknown{"", "", false, "", 0};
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
    return found == languages.end() ? LanguageType::English : found->second;
}

LanguageType FindLanguage() {
    auto saved = ParseEnum<LanguageType>(SaveDataManager::Instance().GetString(LanguageManager::saveKey).value_or(""));
    if (saved && LanguageFontHelper::IsSupported(*saved)) return *saved;
    auto wished = ParseEnum<LanguageType>(Device::Language());
    if (!wished) wished = saved;
    if (!wished) wished = LanguageOfCountry(Device::Country());
    return LanguageFontHelper::IsSupported(*wished) ? *wished : LanguageType::English;
}

} // namespace

bool LanguageFontHelper::IsSupported(LanguageType language) { return Of(language).isSupported; }
std::string LanguageFontHelper::GetDisplayName(LanguageType language) { return Of(language).displayName; }
std::string LanguageFontHelper::GetFontName(LanguageType language) { return Of(language).font; }
std::string LanguageFontHelper::GetCultureCode(LanguageType language) { return Of(language).culture; }
int LanguageFontHelper::GetLanguageNumber(LanguageType language) { return Of(language).number; }

std::string LanguageFontHelper::GetLanguageNameText(LanguageType language) {
    return fmt::format("<font=\"{}\">{}</font>", GetFontName(language), GetDisplayName(language));
}

void LanguageManager::Init() { Apply(FindLanguage()); }

void LanguageManager::Apply(LanguageType to) {
    language = to;
    std::string culture = LanguageFontHelper::GetCultureCode(language);
    if (culture.empty()) culture = "th"; // it has none, but months with names, and words that stay whole
    Culture::Set(culture == "th" ? "th@calendar=gregorian" : culture);
    Fonts::SetLanguage(culture);
}

bool LanguageManager::SetLanguage(LanguageType to) {
    if (to == language || !LanguageFontHelper::IsSupported(to)) return false;
    SaveDataManager::Instance().SetString(saveKey, NameOf(to));
    Apply(to);
    return true;
}

std::vector<LanguageType> LanguageManager::GetLanguages() {
    auto languages = EnumValues<LanguageType>();
    std::erase_if(languages, [](LanguageType language) { return !LanguageFontHelper::IsSupported(language); });
    return languages;
}
