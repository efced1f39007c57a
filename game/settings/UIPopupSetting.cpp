/*
 * Shows the player's settings and writes changes straight into SystemUserSetting, which is saved
 * when the popup goes. The account part compares the stored platform with the user that
 * SocialManager knows, and Link stores a new one after the platform, Zelk and the server have
 * agreed. The rest opens pages and other popups; the first visit to one of the friends' places
 * also posts a present.
 */
#include "game/settings/UIPopupSetting.h"

#include "engine/base/Device.h"
#include "engine/scene/Layout.h"
#include "engine/scene/UntilDone.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"
#include "game/core/UserInfoSaveData.h"
#include "game/platform/AdsManager.h"
#include "game/platform/LocalNotificationManager.h"
#include "game/platform/NativeManager.h"
#include "game/platform/OutsideSettings.h"
#include "game/platform/SocialManager.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkManager.h"
#include "game/server/AppConfig.h"
#include "game/server/NetworkManager.h"
#include "game/settings/OtherGames.h"
#include "game/settings/UIPopupDeleteAcc.h"
#include "game/settings/UIPopupLanguage.h"
#include "game/shop/ShopHooks.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UILayoutControl.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupSetting, music, effects, vibration, notification, hint, language, userName, gameId, signinGroup,
         logoutGroup, friendsReward, otherGames, consentReset, signs, OnClickLanguage, OnClickLeaderBoard,
         OnClickAchievements, OnClickSignIn, OnClickLogOut, OnClickCopy, OnClickHeart, OnClickCamera, OnClickDove,
         OnClickHelp, OnClickSupport, OnClickConsentReset, OnClickTerms, OnClickPrivacy, OnClickDelete)

static constexpr int helloCoins = 300; // for the first visit to one of the places

static PlayersAnswer Say(const std::string& text) { return UIManager::Instance()->ShowMessage(text); }
static LanguageType Language() { return LanguageManager::Instance().GetLanguage(); }

void UIPopupSetting::Initialization() {
    ConnectVolume(*music, &Setting::GetBgmVolume, &Setting::SetBgmVolume);
    ConnectVolume(*effects, &Setting::GetEffectVolume, &Setting::SetEffectVolume);
    ConnectOption(*vibration, &Setting::GetVibration, &Setting::SetVibration);
    ConnectOption(*notification, &Setting::GetNotification, &Setting::SetNotification);
    ConnectOption(*hint, &Setting::GetHint, &Setting::SetHint);
    // ConnectOption has set the toggle before this is added, so opening the popup doesn't shake
    // the phone; a change by hand does.
    vibration->GetBelow<Toggle>()->changed.Add(this,
                                               [](bool) { NativeManager::HapticVibrate(HapticType::MediumImpact); });
    notification->GetBelow<Toggle>()->changed.Add(this,
                                                  [](bool on) { LocalNotificationManager::Instance()->Enable(on); });

    language->text = LanguageFontHelper::GetLanguageNameText(Language());
    const std::string id = Setting::Instance().GetGameId();
    gameId->text = TextHelper::GetFormatText("setting_player", id);
    gameId->object->Parent()->SetActive(!id.empty()); // none before he was online for the first time
    consentReset->SetActive(AdsManager::Instance()->IsConsentGDPR());
    signs->SetActive(!signs->AllBelow<Toggle>().empty()); // something is on
    FindAccount();
    ShowFriends();
    for (auto& game : AssetSingleton<OtherGames>::Instance().games)
        Layouts::Create("settings/OtherGameItem", otherGames).Get<OtherGameItem>()->Init(game);
}

void UIPopupSetting::Destroyed() {
    Setting::Instance().Save();
    UIPopupBase::Destroyed();
}

void UIPopupSetting::ConnectVolume(SceneObject& row, float (Setting::*get)() const, void (Setting::*set)(float)) {
    // The least volume that is stored. Off shows 0 on the slider and stores 0.0001.
    constexpr float silence = 0.0001f;
    auto slider = row.GetBelow<Slider>();
    auto apply = [=](float volume) {
        (Setting::Instance().*set)(std::max(volume, silence));
        // On and Off come through here as well and have to move the slider; after a drag it has
        // this value already.
        slider->SetValue(volume);
    };
    slider->ForceValue((Setting::Instance().*get)());
    slider->changed.Add(this, apply);
    row.Find("Off")->Get<Button>()->click.Add(this, [=] { apply(0); });
    row.Find("On")->Get<Button>()->click.Add(this, [=] { apply(1); });
}

void UIPopupSetting::ConnectOption(SceneObject& option, bool (Setting::*get)() const, void (Setting::*set)(bool)) {
    auto toggle = option.GetBelow<Toggle>();
    // Quietly, since showing the stored value is no change that listeners should hear of.
    toggle->SetOnQuietly((Setting::Instance().*get)());
    toggle->changed.Add(this, [=](bool on) { (Setting::Instance().*set)(on); });
    option.Get<Button>()->click.Add(this, [=] { toggle->SetOn(!toggle->On()); });
}

void UIPopupSetting::OnClickLanguage() { UIManager::Instance()->OpenPopup<UIPopupLanguage>(); }
void UIPopupSetting::OnClickLeaderBoard() { SocialManager::Instance()->ShowLeaderBoard(); }
void UIPopupSetting::OnClickAchievements() { SocialManager::Instance()->ShowAchivement(); }

// The title may have asked when there was no network.
void UIPopupSetting::FindAccount() {
    auto& social = *SocialManager::Instance();
    const LoginPlatform platform = Setting::Instance().GetPlatform();
    // Must come before ShowAccount. With a network, no user and no request under way, ShowAccount
    // would take him for signed out and forget the platform.
    if (platform != LoginPlatform::NONE && !social.GetUser(platform) && !social.IsAsking(platform))
        social.SignIn(platform, true).Then(this, [this](auto&) { ShowAccount(); });
    ShowAccount();
}

void UIPopupSetting::ShowAccount() {
    auto& setting = Setting::Instance();
    auto& social = *SocialManager::Instance();
    auto user = social.GetUser(setting.GetPlatform());
    // The same platform with another account doesn't count: the id has to be the one that was
    // stored.
    const bool isSignedIn = user && user->id == setting.GetPlatformId();
    // Offline or while a request is running, a missing user proves nothing, and the stored
    // platform stays.
    const bool isKnown = Setting::IsNetworkReachable() && !social.IsAsking(setting.GetPlatform());
    // Whoever has signed out over there has done so here, too.
    if (!isSignedIn && setting.GetPlatform() != LoginPlatform::NONE && isKnown) {
        setting.SetPlatform(LoginPlatform::NONE, "");
        setting.Save();
    }
    signinGroup->SetActive(!isSignedIn);
    logoutGroup->SetActive(isSignedIn);
    if (isSignedIn) userName->text = user->name;
}

void UIPopupSetting::OnClickSignIn() { StartRoutine(SignIn()); }

// It may take as long as it likes: the player can leave.
Routine UIPopupSetting::SignIn() {
    auto& button = *signinGroup->GetBelow<Button>();
    button.usable = false;
    // Link ends in many places, so the button and the display are put right here, after it, for
    // all of them.
    co_await Contain("Signing in", Link(LoginPlatform::GOOGLEGAMES));
    button.usable = true;
    ShowAccount();
}

// Three have to agree in turn: the platform, Zelk with the platform's id, and the game's server.
// The setting is written after the last of them, so an earlier end leaves the stored account as it
// was.
Routine UIPopupSetting::Link(LoginPlatform platform) {
    const auto user = co_await SocialManager::Instance()->SignIn(platform);
    if (!user) co_return void(Say(TextHelper::GetText("fail_googleplaygame")));
    // An id is needed to know him again later; an empty one, or unknownid in whatever mix of
    // capitals, is none.
    if (user->id.empty() || strcasecmp(user->id.c_str(), "unknownid") == 0)
        co_return void(Say(TextHelper::GetText("no_platform_id")));
    if (!Setting::IsNetworkReachable()) co_return void(Say(TextHelper::GetText("check_network")));

    const auto member = co_await ZelkManager::Instance().Login(platform, user->id);
    if (!member) {
        NetworkManager::Instance()->SendLogMessage("Error",
                                                   "ZelkLoginFail_Setting : " + WithoutSecrets(member.Error()));
        co_return void(Say(TextHelper::GetText("networkerror_login") + "\n(-999)"));
    }
    const auto isLinked =
        co_await NetworkManager::Instance()->ApiAccountPlatformSync(PLATFORM_TYPE(int(platform)), user->id);
    // Ends here if the call has failed and also if the server has answered no.
    if (!isLinked || !*isLinked) co_return;
    Setting::Instance().SetPlatform(platform, user->id);
    Setting::Instance().Save();
}

void UIPopupSetting::OnClickLogOut() {
    ZelkManager::Instance().Logout();
    Setting::Instance().SetPlatform(LoginPlatform::NONE, "");
    Setting::Instance().Save();
    ShowAccount();
}

void UIPopupSetting::OnClickCopy() {
    Device::SetClipboard(Setting::Instance().GetGameId());
    ShortMessage::Show(TextHelper::GetText("id_copy_clipboard"), 36, 2).SetFullScreenMode(ShortMessage::Center);
}

static bool HasPresentForLooking() {
    return AppConfig::Instance().GetAppEtcInfoConfig().PresentsForLooking &&
           !UserInfoSaveData::Instance().GetCommunityReward();
}

void UIPopupSetting::ShowFriends() {
    friendsReward->SetActive(HasPresentForLooking());
    friendsReward->Find("Count")->Get<Label>()->text = NumberFormatHelper::Format(helloCoins, NumberFormatKind::Plus);
}

// The page is opened in any case. The present is shared by heart, camera and dove: whoever has had
// 300 coins for one of them gets nothing more for the others.
void UIPopupSetting::VisitFriends(const std::string& page) {
    OutsideSettings::Open(page);
    if (!HasPresentForLooking()) return;
    // Post and note belong in one save, or a break between them could give the present twice or
    // lose it.
    SaveDataManager::Instance().SaveTogether([&] {
        // The id changes with the day, so another try on the same day bears the same one.
        ShopPost post{.id = fmt::format("community_reward_{}", TimeManager::Instance().GetNow().Date().ticks),
                      .titleKey = "community_reward",
                      .days = 30}; // a newcomer has no post box yet
        post.rewards.goods = {{UserGoodsKind::Coin, helloCoins}};
        // Notes what the hook returns: if the post isn't taken, the present stays on offer for the
        // next visit.
        UserInfoSaveData::Instance().SetCommunityReward(ShopHooks::post(post));
    });
    UILayoutControl::SetDirtyLayout();
    ShowFriends();
}

void UIPopupSetting::OnClickCamera() { VisitFriends(Language() == LanguageType::Korean ? "cameraKorean" : "camera"); }
void UIPopupSetting::OnClickDove() { VisitFriends(Language() == LanguageType::Japanese ? "doveJapanese" : "dove"); }

void UIPopupSetting::OnClickHelp() {
    static const std::map<LanguageType, std::string> codes{
        {LanguageType::Korean, "KO"},  {LanguageType::Japanese, "JA"}, {LanguageType::ChineseSimplified, "CH"},
        {LanguageType::Spanish, "ES"}, {LanguageType::German, "DE"},   {LanguageType::ChineseTraditional, "TW"},
        {LanguageType::French, "FR"}};
    // Languages missing from the table get EN, English among them.
    auto code = codes.find(Language());
    ZelkManager::Instance().OpenCustomerCenter(code == codes.end() ? "EN" : code->second, "b");
}

void UIPopupSetting::OnClickSupport() {
    // A second click while the first is still at work does nothing.
    if (openingSupport.Done()) openingSupport = StartRoutine(OpenSupport());
}

// Who is known there needn't explain himself.
Routine UIPopupSetting::OpenSupport() {
    if (!Setting::IsNetworkReachable()) co_return void(Say(TextHelper::GetText("check_network")));
    // The token leads to a conversation where he is known. If it fails, is empty or takes too
    // long, the plain support page opens instead.
    const auto token = NetworkManager::Instance()->ApiAppTokenGenerate();
    {
        // In a block of its own, so that the cover is gone before the page opens.
        const ProgressCover cover;
        co_await UntilDone(token, 5);
    }
    if (token && !token->empty())
        OutsideSettings::Open("conversation", {{"{token}", *token}});
    else
        OutsideSettings::Open("support");
}

void UIPopupSetting::OnClickConsentReset() {
    // Set at the click and cleared by the answer, so that a second form can't be asked for
    // meanwhile.
    if (std::exchange(isConsentFormOpen, true)) return;
    AdsManager::Instance()->ShowPrivacyOptionsForm().Then(this, [this](auto& given) {
        isConsentFormOpen = false;
        if (!given) Say(TextHelper::GetText("check_network"));
    });
}

void UIPopupSetting::OnClickTerms() { ZelkManager::Instance().OpenTermsAndPolicy(Setting::Instance().countryCode); }
void UIPopupSetting::OnClickPrivacy() { ZelkManager::Instance().OpenPrivacyPolicy(Setting::Instance().countryCode); }
void UIPopupSetting::OnClickDelete() { UIManager::Instance()->OpenPopup<UIPopupDeleteAcc>(); }
