#pragma once

#include "engine/base/Enum.h"
#include "game/core/Singleton.h"

#include <string>
#include <vector>

ENUM(LanguageType, English, Korean, Japanese, ChineseSimplified, ChineseTraditional, Spanish, German, French, Thai,
     Vietnamese, Indonesian, Portuguese, Russian, Polish, Ukrainian)

// What is fixed about each language.
struct LanguageFontHelper {
    static bool IsSupported(LanguageType language);
    static std::string GetDisplayName(LanguageType language);
    static std::string GetCultureCode(LanguageType language);
    static std::string GetServerName(LanguageType language); // as content/server and pages outside call it
    // The language's own name, in a font that content/fonts.json has for its letters.
    static std::string GetLanguageNameText(LanguageType language);
};

// Which language the game speaks: what the player has chosen, or else what suits the device. How numbers, dates and
// letters look follows it at once, the texts with the next scene.
class LanguageManager : public Singleton<LanguageManager> {
public:
    LanguageType GetLanguage() const { return language; }
    // False if it is the current one already or isn't supported.
    bool SetLanguage(LanguageType language);
    static std::vector<LanguageType> GetLanguages();         // the supported ones
    static constexpr const char* saveKey = "SystemLanguage"; // of what he has chosen

private:
    void Init() override;
    void Apply(LanguageType language);

    LanguageType language = LanguageType::English;
};
