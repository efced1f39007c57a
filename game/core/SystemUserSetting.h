#pragma once

#include "engine/base/DateTime.h"
#include "game/core/SecurePreferences.h"
#include "game/core/Singleton.h"
#include "game/core/Timers.h"

ENUM(LoginPlatform, NONE, GOOGLEGAMES, GAMECENTER, FACEBOOK, GOOGLE, APPLELOGIN)

struct SystemUserSettingData {
    RECORD(SystemUserSettingData)
    std::string gID, token; // the account on the game's server, and what logs in to it
    int sID = 0;            // counts the saves made here
    int lastSID = 0;        // that of the server's save on which this town builds
    std::string phone;      // a name at random, by which the player's phones know each other
    std::string userAppVersion;
    float bgm_vol = 1, effect_vol = 1;
    bool vibration = true, notification = true, hint = true;
    bool isAskedToRemind = false;         // whether he wants the notifications
    std::optional<Since> remindersPutOff; // since he has said "not now" to that
    LoginPlatform platform = LoginPlatform::NONE;
    std::string platformId, appleloginToken, zelkMemberId;
    bool isReviewComplete = false;
    bool firstCheckQuestNumber = false; // the number below comes from the player's quests
    int checkQuestNumber = 2;           // of the quest at which a review is asked for
    int noticeId = 0;
    int64_t lastLoginTime = 0, createAccountTime = 0; // ticks of the local time
};

// The account and the options of this device. They stay when the progress is wiped or replaced. Whoever changes
// something calls Save.
class SystemUserSetting : public Singleton<SystemUserSetting>, public ISystemSaveData {
public:
    void Save() override;
    void Load() override;
    void Delete() override;

    const std::string& GetGameId() const { return data.gID; }
    void SetGameId(const std::string& id) { data.gID = id; }
    const std::string& GetToken() const { return data.token; }
    void SetToken(const std::string& token) { data.token = token; }
    int GetSaveId() const { return data.sID; }
    void SetSaveId(int id);
    int GetLastSaveId() const { return data.lastSID; }
    void SetLastSaveId(int id);
    const std::string& GetPhone();
    const std::string& GetUserAppVersion() const { return data.userAppVersion; }
    void SetUserAppVersion(const std::string& version) { data.userAppVersion = version; }

    float GetBgmVolume() const { return data.bgm_vol; }
    void SetBgmVolume(float volume);
    float GetEffectVolume() const { return data.effect_vol; }
    void SetEffectVolume(float volume);
    bool GetVibration() const { return data.vibration; }
    void SetVibration(bool on) { data.vibration = on; }
    bool GetNotification() const { return data.notification; }
    void SetNotification(bool on) { data.notification = on; }
    // Once, and again two weeks after each "not now".
    bool ShouldAskToRemind() const;
    void SetAskedToRemind(bool isPutOff = false);
    bool GetHint() const { return data.hint; }
    void SetHint(bool on) { data.hint = on; }

    LoginPlatform GetPlatform() const { return data.platform; }
    const std::string& GetPlatformId() const { return data.platformId; }
    void SetPlatform(LoginPlatform platform, const std::string& id);
    const std::string& GetAppleLoginToken() const { return data.appleloginToken; }
    void SetAppleLoginToken(const std::string& token) { data.appleloginToken = token; }
    const std::string& GetZelkMemberId() const { return data.zelkMemberId; }
    void SetZelkMemberId(const std::string& id) { data.zelkMemberId = id; }

    // They take the time in UTC and keep its local ticks. A login without a time is one of now.
    void SetCreateAccountTime(DateTime time) { data.createAccountTime = time.ToLocal().ticks; }
    int64_t GetCreateAccountTime() const { return data.createAccountTime; }
    void SetLastLoginTime(DateTime time);
    int64_t GetLastLoginTime() const { return data.lastLoginTime; }

    // There was an account, but it can't be read any more. Its player isn't a new one: creating another account would
    // wipe his progress, so he should sign in to the old one or say that he gives it up.
    bool IsAccountLost() const;
    // Forgets who plays, but not the options and what the server has accepted.
    void ClearAccount();

    static bool IsNetworkReachable();

    // Of dotted numbers; false if one of them isn't any.
    static bool IsVersionLower(const std::string& version, const std::string& other);
    bool IsAppVersionOlderThan(const std::string& version) const {
        return IsVersionLower(data.userAppVersion, version);
    }

    // Whether the player has come far enough to be asked for a review. If the question is put off, it comes back two
    // quest numbers later.
    bool ShouldAskForReview();
    void SetReviewComplete(bool complete) { data.isReviewComplete |= complete; }
    void SetFirstCheckQuestNumber(bool derived) { data.firstCheckQuestNumber = derived; }
    void AdvanceCheckQuestNumber();

    // For this run only.
    std::string ipInfo, countryCode;
    bool isNewAccount = false;
    void SetIpInfo(const std::string& address) { ipInfo = address; }
    void SetCountryCode(const std::string& code);

private:
    SystemUserSettingData data;
    bool isLoaded = false;
};
