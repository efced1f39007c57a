/*
 * Gathers the game's keys, the language, the account and the device into one text.
 * ApiAppTokenGenerate compares it with the text of its last token and asks the server only if they
 * differ, so a member that changed with each call would cost a request each time.
 */
#include "game/server/AppTokenPayload.h"

#include "engine/base/Device.h"
#include "game/core/LanguageManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/server/Envelope.h"

namespace {
struct TokenPayload {
    RECORD(TokenPayload, access_key, brand_key1, brand_key2, brand_key3, gameId, memberId, version, device, os,
           platform)
    std::string access_key, brand_key1, brand_key2 = "en", brand_key3 = "us";
    std::string gameId, memberId, version, device, os, platform = "NONE";
};
} // namespace

std::string AppTokenPayload(const std::string& gameId) {
    static const std::map<LanguageType, std::pair<std::string, std::string>> brands{
        {LanguageType::Korean, {"ko", "korea"}},
        {LanguageType::Japanese, {"jp", "japan"}},
        {LanguageType::ChineseSimplified, {"sc", "china"}},
        {LanguageType::ChineseTraditional, {"tc", "taiwan"}}};
    auto& keys = AssetSingleton<ServerSettings>::Instance();
    auto& setting = SystemUserSetting::Instance();
    // Filled by position: the first two members must stay access_key and brand_key1. The others
    // keep their defaults.
    TokenPayload payload{keys.accessKey, keys.brandKey};
    // A language that isn't in the table keeps "en" and "us".
    if (auto brand = brands.find(LanguageManager::Instance().GetLanguage()); brand != brands.end())
        std::tie(payload.brand_key2, payload.brand_key3) = brand->second;
    payload.gameId = gameId;
    payload.memberId = setting.GetZelkMemberId();
    payload.version = setting.GetUserAppVersion();
    payload.device = Device::Model();
    payload.os = Device::System();
    if (setting.GetPlatform() != LoginPlatform::NONE)
        payload.platform = NameOf(setting.GetPlatform()) + " / " + setting.GetPlatformId();
    return ToText(payload);
}
