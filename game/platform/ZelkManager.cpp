/*
 * Turns the game's wishes for login, purchases, prices and pages into calls to the plug-in
 * library, and the texts it answers into records. Purchases, prices and the number of restorable
 * purchases go through Ask, which puts handlers into a named slot; Login registers its handlers by
 * an id and has a time limit. Initialize comes first, since it sends the settings and listens for
 * unfinished purchases. A payment that nobody waits for goes to onRetryPurchase instead of an
 * answer.
 */
#include "game/platform/ZelkManager.h"

#include "engine/scene/UntilDone.h"
#include "game/platform/AdsManager.h"
#include "game/platform/KSPlugController.h"
#include "game/platform/KestruneSettings.h"

SINGLETON(ZelkManager)
MEMBERS(KestruneSettings, appId, appKey, appSecret, targetServer, logLevel, androidMarket, androidScreenOrientation,
        androidCSBoardOrientation, cirroAuthUse)

static void Call(const std::string& function, const Json& arguments = Json::object(), const std::string& answer = "") {
    if (auto library = KSPlugController::Instance()) library->Call(function, arguments, answer);
}

// Both handlers share one answer. A success is parsed into the record, while a failure keeps the
// platform's text unchanged as its error, so that the caller can read a ZelkPurchaseFail from it.
template <class Record>
static KSEventHandler HandlerOf(const Answer<Record>& answer) {
    return {[answer](auto& json) { answer.GiveFrom([&] { return FromText<Record>(json); }); },
            [answer](auto& json) { answer.Fail(json); }};
}

// For what the library answers to "main".
template <class Record>
static Answer<Record> Ask(const std::string& function, const std::string& slot, const Json& arguments) {
    Answer<Record> answer;
    // The handlers are in place before the call, as the answer may come at once. A slot holds one
    // pair of them, so a second question to the same slot replaces those of the first.
    if (auto library = KSPlugController::Instance()) library->slots[slot] = HandlerOf(answer);
    Call(function, arguments, slot);
    return answer;
}

// It may keep statistics of him once he has agreed, and for as long as he does.
static void SetProperties() {
    // Only a clear yes counts. No answer yet is treated like a no.
    const bool hasConsent = AdsManager::Consent() == true;
    auto& settings = KestruneSettings::Instance();
    Call("setProperties", {{"app_id", settings.appId},
                           {"app_key", settings.appKey},
                           {"app_secret", settings.appSecret},
                           {"share_udid", false},
                           {"is_dsa", true},
                           {"cirro_auth_use", settings.cirroAuthUse},
                           {"use_analytics", hasConsent},
                           {"ios_use_facebook_ad_tracking", hasConsent},
                           {"target_server", settings.targetServer},
                           {"log_level", settings.logLevel},
                           {"use_retry_unfinished_purchase_onlogin", true},
                           {"external_platform_code", 0},
                           {"android_target_market", settings.androidMarket},
                           {"android_screen_orientation", settings.androidScreenOrientation},
                           {"android_csboard_orientation", settings.androidCSBoardOrientation}});
}

void ZelkManager::Initialize() {
    // The flag is set before the work, so a second call neither sends the settings again nor adds
    // the listeners twice.
    if (std::exchange(isInitialized, true)) return;
    SetProperties();
    // The library has to exist by now, as its events are used below without a check.
    auto library = KSPlugController::Instance();
    // The whole set is sent again whenever the consent changes, not just the two values that
    // depend on it.
    AdsManager::consentChanged.Add(library, [](bool) { SetProperties(); });
    auto& events = library->events;
    events["onRetryPurchase"].Add([this](auto& json) {
        // A text that can't be read as a purchase is passed over, and the listeners hear nothing
        // of it.
        if (auto purchase = TryFromText<ZelkRetryUnfinishedPurchase>(json)) onRetryPurchase(*purchase);
    });
    for (auto method : {"onViewClose", "onViewError", "onReceiveNotification", "onCredentialStatus"})
        events[method].Add([method](auto& text) { LogInfo("{} = {}", method, text); });
}

std::string ZelkManager::GetAppId() const { return std::to_string(KestruneSettings::Instance().appId); }

// These names go to the platform as they are. The test store also hashes them into the member id,
// so another name would make another member there.
std::string ZelkManager::ProviderOf(LoginPlatform platform) {
    switch (platform) {
        case LoginPlatform::NONE:
            return "GUEST";
        case LoginPlatform::GOOGLEGAMES:
            return "PLAYGAME";
        case LoginPlatform::GAMECENTER:
            return "GAMECENTER";
        case LoginPlatform::FACEBOOK:
            return "FB";
        case LoginPlatform::GOOGLE:
            return "GOOGLE";
        case LoginPlatform::APPLELOGIN:
            return "APPLE";
    }
    throw std::invalid_argument("there is no such platform");
}

// It calls Fail even if the login was answered in time, and so relies on a finished answer keeping
// what it has. The text has the shape of a platform answer, with a response code other than 0, so
// callers can read it like any other failure.
static Routine FailIfSilent(Answer<ZelkMembership> answer) {
    co_await UntilDone(answer, 8);
    answer.Fail(R"({"response_code":100,"result_msg":"TIMEOUT"})");
}

Answer<ZelkMembership> ZelkManager::Login(LoginPlatform platform, const std::string& userId) {
    Answer<ZelkMembership> answer;
    if (auto library = KSPlugController::Instance()) {
        library->StartRoutine(FailIfSilent(answer));
        library->Call("LoginByProviderSNS",
                      {{"id", library->Register(HandlerOf(answer))},
                       {"provider", ProviderOf(platform)},
                       {"providerUserSrl", userId.empty() ? Json() : Json(userId)}},
                      "onLogin");
    }
    // The settings are filled in on the way to the caller, so whoever gets the membership finds
    // them up to date. An answer without a member id throws before any of them is touched. A
    // missing country becomes "US".
    return answer.Read([](const ZelkMembership& membership) {
        if (membership.MemberID().empty()) throw std::runtime_error("The platform's answer names nobody");
        auto& setting = SystemUserSetting::Instance();
        setting.SetZelkMemberId(membership.MemberID());
        setting.SetIpInfo(membership.IPAddr());
        setting.SetCountryCode(membership.Nation().empty() ? "US" : membership.Nation());
        return membership;
    });
}

void ZelkManager::Logout() { Call("LogoutByProviderSNS"); }

Answer<ZelkPurchaseSucess> ZelkManager::Purchase(const std::string& productId, const std::string& userPayload) {
    auto answer =
        Ask<ZelkPurchaseSucess>("purchase", "onPurchase", {{"storeInAppId", productId}, {"userPayload", userPayload}});
    auto library = KSPlugController::Instance();
    if (!library) return answer;
    // It may also be the late payment for something else, which isn't what he waits for now.
    auto& hears = library->slots["onPurchase"].Success;
    // The handler from Ask is copied into the new one before it is replaced, so calling it doesn't
    // lead back here.
    hears = [=, this, hearsThis = hears](auto& json) {
        auto paid = TryFromText<ZelkRetryUnfinishedPurchase>(json);
        // While he waits for product B, a payment for product A goes to onRetryPurchase and the
        // answer stays open for B. So does a payment for B once the answer is done. A text that
        // can't be read goes to the handler from Ask.
        if (paid && (answer.Done() || paid->value.store_product_id != productId))
            onRetryPurchase(*paid);
        else
            hearsThis(json);
    };
    return answer;
}

// The transaction id is sent as `purchaseId`. The test store goes by the payId alone.
void ZelkManager::FinishPurchase(const std::string& transactionId, const std::string& payId) {
    Call("finishPurchase", {{"purchaseId", transactionId}, {"payId", payId}}, "onFinishPurchase");
}

void ZelkManager::FinishPurchaseWithToken(const std::string& googleToken, const std::string& payId) {
    Call("finishPurchaseWithToken", {{"purchaseToken", googleToken}, {"payId", payId}}, "onFinishPurchase");
}

// The purchases come through onRetryPurchase, so Initialize has to have run and the listener has
// to be there before this is called.
void ZelkManager::RetryUnfinishedPurchases() { Call("retryUnfinishedPurchase"); }

Answer<int> ZelkManager::RestoreCompletedPurchases() {
    // A missing field throws instead of passing for 0, which would mean that there is nothing to
    // restore.
    return Ask<Json>("restoreCompletedPurchases", "onRestoreCompleted", Json::object()).Read([](const Json& json) {
        return json.at("value").at("restore_count").get<int>();
    });
}

void ZelkManager::RestoreAllTransaction(Callback<const std::optional<ZelkRestore>&> each) {
    // The handlers stay in the slot, so `each` can run once per purchase. A failure and an
    // unreadable text both come as nullopt.
    if (auto library = KSPlugController::Instance())
        library->slots["onRestoreCompletedPurchases"] = {[each](auto& json) { each(TryFromText<ZelkRestore>(json)); },
                                                         [each](auto&) { each(std::nullopt); }};
    Call("restoreAllTransaction");
}

Answer<ZelkPriceLocalizationSucess> ZelkManager::GetPriceLocalization(const std::vector<std::string>& productIds) {
    return Ask<ZelkPriceLocalizationSucess>("getPriceLocalization", "onPriceLocalization",
                                            {{"productIds", productIds}});
}

void ZelkManager::OpenCustomerCenter(const std::string& language, const std::string& type) {
    Call("openCustomerCenter", {{"forceLang", language}, {"typeCd", type}});
}

// An empty anchor is sent along as well, not left out.
void ZelkManager::OpenTermsAndPolicy(const std::string& nation, const std::string& anchor) {
    Call("openTermsAndPolicy", {{"nationCd", nation}, {"anchor", anchor}});
}

void ZelkManager::OpenPrivacyPolicy(const std::string& nation) { Call("openPrivacyPolicy", {{"nationCd", nation}}); }
