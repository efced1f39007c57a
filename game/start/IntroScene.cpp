#include "game/start/IntroScene.h"

#include "engine/animation/Tween.h"
#include "engine/base/Device.h"
#include "engine/scene/Time.h"
#include "game/core/GameManager.h"
#include "game/core/LanguageManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SceneManager.h"
#include "game/core/StringValueStore.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/platform/AdsManager.h"
#include "game/platform/AppServicesManager.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/SocialManager.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkManager.h"
#include "game/server/AppConfig.h"
#include "game/server/NetworkManager.h"
#include "game/server/PostBoxManager.h"
#include "game/shop/InAppManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"

#include <charconv>

REGISTER(IntroScene, name, doing, gameIdText, logoBG, VelmothlogoImage, titleLogoActivate, film)

// Of milliseconds since 1970. What is no such number is 1970.
static DateTime TimeStampToDateTime(const std::string& text) {
    const DateTime start = DateTime::Of(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
    int64_t milliseconds = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), milliseconds);
    constexpr int64_t longest = 8000ll * 365 * 24 * 3600 * 1000;
    if (error != std::errc() || *end || std::abs(milliseconds) > longest) return start;
    return (start + TimeSpan{milliseconds * (TimeSpan::second / 1000)}).ToLocal();
}

void IntroScene::Started() {
    auto& setting = SystemUserSetting::Instance();
    SecurePreferences::Register(setting);
    if (setting.IsAppVersionOlderThan(Device::Version())) {
        setting.SetUserAppVersion(Device::Version());
        setting.Save();
    }
    const LanguageType language = LanguageManager::Instance().GetLanguage();
    for (SceneObject* reading : titleLogoActivate->Children()) reading->SetActive(reading->name == NameOf(language));
    ShowAccount();
    StartRoutine(ShowLogo());
    startUp = StartRoutine(StartUp());
}

void IntroScene::ShowAccount() { gameIdText->text = SystemUserSetting::Instance().GetGameId(); }

Routine IntroScene::ShowLogo() {
    co_await Tween::Scale(*VelmothlogoImage, 1.1f, 2.5f);
    co_await Tween::Fade(*logoBG, 0, 1);
    logoBG->SetActive(false);
    co_await Seconds(1.2f);
    logoFinished = true;
}

Routine IntroScene::StartUp() {
    co_await Until([] { return !SceneManager::Instance()->IsTelling(); });
    co_await Step("title_news", AppConfig::Instance().RequestAppConfigAsync());
    co_await Step("title_account", StartRoutine(GetAccount()));
    co_await Step("title_films", AdsManager::Instance()->InitAds());
    co_await Step("title_shop", StartRoutine(OpenShop()));
    co_await Step("title_friends", StartRoutine(FindFriends()));
    co_await Step("title_login", StartRoutine(LogIn()));
    ShopInfoManager::Instance().VersionMigration();
    UserInfoSaveData::Instance().CheckRetention();
    co_await Until([this] { return !logoBG->Active(); });
    ++name->letters;
    co_await Step("title_town", LocalNotificationManager::Instance()->RequestNotificationPermission());
    co_await Until([this] { return logoFinished && name->IsPainted(); });
    co_await ShowFilm();
    GameManager::GetManager()->GoOutGame();
}

template <class Work>
Routine IntroScene::Step(std::string what, Work work) {
    constexpr float patience = 10;
    doing->text = TextHelper::GetText(what);
    for (float waited = 0; !work.Done(); waited += Time::delta) {
        if (UIManager::Instance()->IsOpenPopup()) waited = 0; // it is he who takes his time
        if (waited > patience) {
            Question question(TextHelper::GetFormatText("title_no_answer", doing->text), "keep_waiting");
            question.no = "go_on_without";
            const PlayersAnswer said = UIManager::Instance()->Ask(question);
            co_await said;
            if (!said) break;
            waited = 0;
        }
        co_await NextFrame();
    }
    ++name->letters;
}

Routine IntroScene::GetAccount() {
    auto& setting = SystemUserSetting::Instance();
    if (setting.GetGameId().empty() || setting.GetToken().empty())
        co_await NetworkManager::Instance()->ApiAccountCreate();
    ShowAccount();
}

Routine IntroScene::OpenShop() {
    ZelkManager::Instance().Initialize();
    InAppManager::Instance()->InitializePurchasing();
    co_await Until([] { return InAppManager::Instance()->IsInitialized(); });
}

Routine IntroScene::FindFriends() {
    const auto games = SocialManager::Instance()->SignIn(LoginPlatform::GOOGLEGAMES, true);
    const auto apple = SocialManager::Instance()->SignIn(LoginPlatform::APPLELOGIN, true);
    co_await games;
    co_await apple;
}

Routine IntroScene::LogIn() {
    co_await LogInToPlatform();
    if (SystemUserSetting::Instance().GetGameId().empty()) co_return; // he'd rather go on without, and has said so
    const auto result = co_await NetworkManager::Instance()->ApiAccountLogin();
    if (*result == ErrorType::NotExistsUser) {
        startUp.Stop(); // he may have gone on while nobody answered
        const PlayersAnswer isRead =
            UIManager::Instance()->ShowMessage(TextHelper::GetText("networkerror_not_exist_ID"));
        co_await isRead;
        co_return ForgetAccount();
    }
    ShowAccount();
    AppServicesManager::Instance()->SetUserId(SystemUserSetting::Instance().GetGameId());
}

// Who is signed in elsewhere is known there, everybody else is a guest.
Routine IntroScene::LogInToPlatform() {
    auto& setting = SystemUserSetting::Instance();
    for (bool again = true; again;) {
        const auto member = co_await ZelkManager::Instance().Login(setting.GetPlatform(), setting.GetPlatformId());
        if (member) {
            setting.SetZelkMemberId(member->MemberID());
            setting.SetIpInfo(member->IPAddr());
            setting.SetCountryCode(member->Nation());
            UserInfoSaveData::Instance().SetIdCreateData(TimeStampToDateTime(member->value.member.crt_dt).ticks);
            co_return;
        }
        NetworkManager::Instance()->SendLogMessage("Error", "ZelkLoginFail_Intro : " + WithoutSecrets(member.Error()));
        const std::string problem = SystemUserSetting::IsNetworkReachable() ? "networkerror_login" : "check_network";
        Question question(TextHelper::GetText(problem) + "\n(-999)", "try_again");
        question.no = "not_now";
        const PlayersAnswer said = UIManager::Instance()->Ask(question);
        co_await said;
        again = bool(said);
    }
}

// The server has deleted the account. What was played on it goes as well, and the player begins anew.
void IntroScene::ForgetAccount() {
    ShopInfoManager::Instance().Clear();
    PostBoxManager::Instance().Clear();
    NetworkManager::Instance()->SetIdnTokenNull();
    LocalPreferences::Instance().CommitTogether([] {
        SaveDataManager::Instance().DeleteAll();
        UserInfoSaveData::Instance().Reset();
        SystemUserSetting::Instance().ClearAccount();
        SystemUserSetting::Instance().Save();
        SecurePreferences::DeleteAll();
        StringValueStore::Instance().Clear();
    });
    SceneManager::Instance()->SceneLoad(SceneManager::title);
}

// Once, at the very first start.
Routine IntroScene::ShowFilm() {
    constexpr const char* key = "_PlayedIntroVideo";
    auto& local = LocalPreferences::Instance();
    if (!film || local.GetInt(key)) co_return;
    film->SetActive(true);
    co_await Until([this] { return !film; });
    local.SetInt(key, 1);
    local.Commit();
}
