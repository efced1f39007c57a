// What would be seen and heard of the player's device, its games service and its other apps.

#include "engine/app/App.h"
#include "engine/base/Device.h"
#include "game/core/TextHelper.h"
#include "game/economy/UserLevelManager.h"
#include "game/platform/OutsideSettings.h"
#include "game/platform/StandIns.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"

namespace fs = std::filesystem;

// Unseen, it does nothing and the call still succeeds, because StandIns::Serve gives an empty
// answer afterwards. A failure makes OutsideSettings::OpenAddress put the address on the
// clipboard.
static const StandIn open("Device.open", [](Json arguments, Answer<Json> answer) -> Routine {
    if (StandIns::IsSeen("Device.open") && !Device::OpenAddress(arguments["address"])) answer.Fail("no browser");
    co_return;
});

// The publisher's library has pages of its own.
static const StandIn help("Kestrune.openCustomerCenter", [](Json arguments, Answer<Json>) -> Routine {
    // The arguments take the places in braces: with "DE" as `forceLang`, {language} becomes DE.
    // The page is then opened by a "Device.open" call of its own, which has its own order and its
    // own entry in the journal.
    OutsideSettings::Open("help", {{"{language}", arguments["forceLang"]}, {"{type}", arguments["typeCd"]}});
    co_return;
});
static const StandIn terms("Kestrune.openTermsAndPolicy", [](Json arguments, Answer<Json>) -> Routine {
    OutsideSettings::Open("terms", {{"{nation}", arguments["nationCd"]}});
    co_return;
});
static const StandIn privacy("Kestrune.openPrivacyPolicy", [](Json arguments, Answer<Json>) -> Routine {
    OutsideSettings::Open("privacy", {{"{nation}", arguments["nationCd"]}});
    co_return;
});

// Copies the picture as a PNG under the given name and replaces one that has the same name.
static void SavePicture(const std::string& file, const std::string& name) {
    const char* home = std::getenv("HOME");
    const fs::path pictures = fs::path(home ? home : "") / "Pictures";
    // His own picture folder is used only if the call is to be seen and the folder is there
    // already; otherwise the copy goes to the game's data folder. Without HOME the path is just
    // "Pictures", relative to the working folder.
    const bool isHis = StandIns::IsSeen("Device.savePicture") && fs::exists(pictures);
    fs::copy_file(file, (isHis ? pictures : Device::DataFolder()) / (name + ".png"),
                  fs::copy_options::overwrite_existing);
}

static const StandIn savePicture("Device.savePicture", [](Json arguments, Answer<Json>) -> Routine {
    SavePicture(arguments["file"], arguments["name"]);
    co_return;
});

// To the clipboard and the pictures, from where he can take it anywhere.
static Routine Share(Json what, Answer<Json> answer) {
    const std::string text = std::string(what["text"]) + "\n" + std::string(what["link"]);
    // Unseen, nobody is asked and the sharing goes ahead. If he says no, it fails before the
    // clipboard or the pictures are touched.
    if (auto ui = UIManager::Instance(); ui && StandIns::IsSeen("Device.share")) {
        Question question(TextHelper::GetFormatText("test_share", text), "share");
        if (!co_await ui->Ask(question)) co_return answer.Fail("fail");
    }
    Device::SetClipboard(text);
    // The picture is optional. The name is fixed, so each shared picture replaces the one before.
    if (what.contains("picture")) SavePicture(what["picture"], "Brasvelt");
}
// All three names run the same routine, which asks IsSeen about "Device.share" whichever of them
// was called. An order to show or hide the question therefore has to be given for that name.
static const StandIn share("Device.share", Share), shareInstagram("Instagram.share", Share),
    shareTwitter("Twitter.share", Share);

// The id is made from the device's, so the same device is the same player at each sign-in, silent
// or not.
static const StandIn signIn("GOOGLEGAMES.signIn", [](Json, Answer<Json> answer) -> Routine {
    answer.Give({{"id", "player-" + Device::Id()}, {"name", TextHelper::GetText("test_player")}});
    co_return;
});

static const StandIn board("Games.showLeaderBoard", [](Json, Answer<Json>) -> Routine {
    if (auto ui = UIManager::Instance(); ui && StandIns::IsSeen("Games.showLeaderBoard"))
        co_await ui->ShowMessage(TextHelper::GetFormatText("test_board", UserLevelManager::Instance().Level()));
});

static const StandIn achievements("Games.showAchievements", [](Json, Answer<Json>) -> Routine {
    if (auto ui = UIManager::Instance(); ui && StandIns::IsSeen("Games.showAchievements"))
        co_await ui->ShowMessage(TextHelper::GetText("setting_achievements"));
});

static const StandIn consent("Consent.showForm", [](Json, Answer<Json> answer) -> Routine {
    // Stays true if the question isn't shown.
    bool isGiven = true;
    Question question(TextHelper::GetText("test_consent"));
    co_await Until([] { return !UIDialog::IsTalking(); }); // or he would stand in front of it
    if (auto ui = UIManager::Instance(); ui && StandIns::IsSeen("Consent.showForm"))
        isGiven = bool(co_await ui->Ask(question));
    // A no is an answer too, not a failure, so `given` is sent in both cases.
    answer.Give({{"given", isGiven}});
});

// Reminders come as long as the game waits in the background. A phone would show them all.
struct Reminder {
    DateTime at;
    std::string title, text;
};
static PerRun<std::vector<Reminder>> reminders;

static void ShowReminders() {
    // The comma shows a due reminder and then yields true, so it is removed in the same pass and
    // comes only once. One that is due later yields false and stays in the list.
    std::erase_if(*reminders, [](auto& reminder) {
        return reminder.at <= DateTime::Now() && (Device::Notify(reminder.title, reminder.text), true);
    });
}

static const StandIn schedule("Notifications.schedule", [](Json arguments, Answer<Json>) -> Routine {
    if (!StandIns::IsSeen("Notifications.schedule")) co_return;
    // While reminders are waiting ShowReminders is attached already, so only an empty list
    // attaches it.
    if (reminders->empty()) App::waiting.Add(StandIns::Instance(), ShowReminders);
    reminders->push_back({*DateTime::Parse(std::string(arguments["at"])), arguments["title"], arguments["text"]});
});

static const StandIn cancel("Notifications.cancelAll", [](Json, Answer<Json>) -> Routine {
    // The same owner as in the schedule, by which the listener is found again.
    App::waiting.Remove(StandIns::Instance());
    reminders->clear();
    co_return;
});
