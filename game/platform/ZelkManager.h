#pragma once

#include "engine/scene/Answer.h"
#include "engine/scene/Callback.h"
#include "game/core/SystemUserSetting.h"
#include "game/platform/ZelkRecords.h"

// The publisher's platform, Zelk: it knows the player wherever he plays, and sells for real money. What fails there has
// the platform's own answer as its error: a ZelkPurchaseFail for purchases.
//
//   auto bought = co_await ZelkManager::Instance().Purchase(productId, payload);
//   if (!bought) Explain(TryFromText<ZelkPurchaseFail>(bought.Error()));
class ZelkManager : public Singleton<ZelkManager> {
public:
    // Before all else. Again it does nothing.
    void Initialize();
    std::string GetAppId() const;

    // Without an account elsewhere he is a guest. Who he is goes to SystemUserSetting.
    Answer<ZelkMembership> Login(LoginPlatform platform, const std::string& userId);
    void Logout();
    static std::string ProviderOf(LoginPlatform platform); // its name over there

    // A purchase isn't finished until the game says that the player has what he paid for.
    Answer<ZelkPurchaseSucess> Purchase(const std::string& productId, const std::string& userPayload);
    void FinishPurchase(const std::string& transactionId, const std::string& payId);
    void FinishPurchaseWithToken(const std::string& googleToken, const std::string& payId);
    // Those of former runs, and those that nobody waits for any more, come one by one. Ask for the former once the
    // game's server, which checks them, knows the player.
    void RetryUnfinishedPurchases();
    Event<const ZelkRetryUnfinishedPurchase&> onRetryPurchase;

    // How many earlier purchases there are to bring back; then each of them, or none for one that fails.
    Answer<int> RestoreCompletedPurchases();
    void RestoreAllTransaction(Callback<const std::optional<ZelkRestore>&> each);
    Answer<ZelkPriceLocalizationSucess> GetPriceLocalization(const std::vector<std::string>& productIds);

    // Pages, for a language, a kind of question or a country.
    void OpenCustomerCenter(const std::string& language, const std::string& type);
    void OpenTermsAndPolicy(const std::string& nation, const std::string& anchor = "");
    void OpenPrivacyPolicy(const std::string& nation);

private:
    bool isInitialized = false;
};
