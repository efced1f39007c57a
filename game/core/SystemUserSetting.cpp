/*
 * Keeps the account and options of the device in one record, which is stored as encrypted JSON
 * through SecurePreferences. Load has to come first: it starts from a fresh record, fills it and
 * passes the volumes on to Features. The setters change only the record in memory, apart from the
 * volumes, which take effect at once. The rest decides from the record when to ask for reminders
 * or a review, and compares versions.
 */
#include "game/core/SystemUserSetting.h"

#include "engine/base/Crypto.h"
#include "engine/base/Device.h"
#include "engine/text/Characters.h"
#include "game/core/Features.h"
#include "game/core/TimeManager.h"

#include <charconv>

SINGLETON(SystemUserSetting)

MEMBERS(SystemUserSettingData, gID, token, sID, lastSID, phone, userAppVersion, bgm_vol, effect_vol, vibration,
        notification, isAskedToRemind, remindersPutOff, hint, platform, platformId, appleloginToken, zelkMemberId,
        isReviewComplete, firstCheckQuestNumber, checkQuestNumber, noticeId, lastLoginTime, createAccountTime)

static const char* const key = "SystemUserSetting";

void SystemUserSetting::Save() {
    // Before Load the record holds only defaults, and writing them would wipe the stored account.
    if (isLoaded) SecurePreferences::SetString(key, ToText(data));
}

void SystemUserSetting::Load() {
    data = {};
    if (auto text = SecurePreferences::GetString(key)) {
        std::string problem = ReadWhatFits([&] { ReadValue(ParseJson(*text), data); });
        // The next Save overwrites the stored text, so the original is put aside while it is still
        // there.
        if (!problem.empty()) SecurePreferences::KeepAside(key, problem);
    }
    isLoaded = true;
    Features::setBgmVolume(data.bgm_vol);
    Features::setEffectVolume(data.effect_vol);
    // A stored version stays as it is, so IsAppVersionOlderThan compares with that one until
    // SetUserAppVersion replaces it.
    if (data.userAppVersion.empty()) data.userAppVersion = Device::Version();
}

void SystemUserSetting::Delete() {
    data = {};
    Save();
}

void SystemUserSetting::SetSaveId(int id) {
    // Load starts from a fresh record and would drop a number set earlier.
    if (isLoaded) data.sID = id;
}

// Those to come are counted on from there.
void SystemUserSetting::SetLastSaveId(int id) {
    data.lastSID = id;
    // Never counts backwards: with 5 here and 7 from the server it becomes 7, while 9 here stays
    // 9.
    data.sID = std::max(data.sID, id);
}

const std::string& SystemUserSetting::GetPhone() {
    // Made when first asked for. It lasts beyond this run only if Save follows.
    if (data.phone.empty()) data.phone = RandomLetters(8);
    return data.phone;
}

void SystemUserSetting::SetBgmVolume(float volume) {
    data.bgm_vol = volume;
    Features::setBgmVolume(volume);
}

void SystemUserSetting::SetEffectVolume(float volume) {
    data.effect_vol = volume;
    Features::setEffectVolume(volume);
}

bool SystemUserSetting::ShouldAskToRemind() const {
    // Once put off, only the 14 days count, not the two flags below.
    if (data.remindersPutOff) return (Instant::Now() - *data.remindersPutOff).Days() >= 14;
    return data.notification && !data.isAskedToRemind;
}

void SystemUserSetting::SetAskedToRemind(bool isPutOff) {
    data.isAskedToRemind = true;
    // A final answer clears the date, and with the flag above set the question doesn't come again.
    data.remindersPutOff = isPutOff ? std::optional<Since>(Instant::Now()) : std::nullopt;
}

void SystemUserSetting::SetPlatform(LoginPlatform platform, const std::string& id) {
    data.platform = platform;
    data.platformId = id;
    if (platform != LoginPlatform::APPLELOGIN) data.appleloginToken.clear();
}

void SystemUserSetting::SetLastLoginTime(DateTime time) {
    if (time.ticks == 0) time = TimeManager::Instance().GetUtcNow();
    data.lastLoginTime = time.ToLocal().ticks;
}

bool SystemUserSetting::IsAccountLost() const { return data.gID.empty() && SecurePreferences::HasAside(key); }

void SystemUserSetting::ClearAccount() {
    // Otherwise IsAccountLost would still be true, as the id is empty from here on.
    SecurePreferences::ForgetAside(key);
    data.gID.clear();
    data.token.clear();
    data.sID = 0;
    data.firstCheckQuestNumber = false;
}

bool SystemUserSetting::IsNetworkReachable() { return Device::IsNetworkReachable(); }

void SystemUserSetting::SetCountryCode(const std::string& code) { countryCode = InCapitals(code); }

// Two to four numbers, or nothing.
static std::vector<int> VersionNumbers(const std::string& version) {
    std::vector<int> numbers;
    const char *at = version.data(), *end = at + version.size();
    do {
        auto [next, error] = std::from_chars(at, end, numbers.emplace_back());
        // Each part must be a number of zero or more, followed by a dot or the end. "1.2." fails
        // too, because nothing stands behind its last dot.
        if (error != std::errc() || numbers.back() < 0 || (next != end && *next != '.')) return {};
        at = next + 1;
    } while (at <= end);
    return numbers.size() < 2 || numbers.size() > 4 ? std::vector<int>() : numbers;
}

bool SystemUserSetting::IsVersionLower(const std::string& version, const std::string& other) {
    auto first = VersionNumbers(version), second = VersionNumbers(other);
    // Compared number by number, so 1.9 is lower than 1.10. If one is the beginning of the other,
    // the shorter is lower: 1.2 comes before 1.2.0.
    return !first.empty() && !second.empty() && first < second;
}

// The number in "Q_012_03", and 0 where there is none.
static int QuestNumber(const std::string& questId) {
    int number = 0;
    // Reads the three characters after "Q_", so "Q_012_03" gives 12. Without digits there the
    // number stays 0.
    if (questId.size() >= 5) std::from_chars(questId.data() + 2, questId.data() + 5, number);
    return number;
}

bool SystemUserSetting::ShouldAskForReview() {
    if (data.isReviewComplete) return false;
    auto secondDayIsDone = [] { return Features::isQuestCleared("Q_002_07"); };
    if (data.checkQuestNumber == 2) return secondDayIsDone();
    std::string quest = Features::firstReceivedQuest();
    if (quest.empty()) return false;
    if (!data.firstCheckQuestNumber) {
        int number = QuestNumber(quest);
        // Rounded up to an even number, at least 2: quest 1 gives 2, quest 5 gives 6 and quest 6
        // stays 6.
        data.checkQuestNumber = number < 3 ? 2 : number + number % 2;
        data.firstCheckQuestNumber = true;
        Save();
    }
    if (data.checkQuestNumber == 2) return secondDayIsDone();
    return QuestNumber(quest) >= data.checkQuestNumber; // that evening he may not have stayed for the question
}

void SystemUserSetting::AdvanceCheckQuestNumber() {
    const int number = std::max(data.checkQuestNumber, QuestNumber(Features::firstReceivedQuest()));
    // The next even number above the larger of the two: 4 gives 6, and 5 gives 6 as well.
    data.checkQuestNumber = number + 2 - number % 2;
    data.firstCheckQuestNumber = true; // or the next check would take the number back
}
