#include "engine/base/Device.h"
#include "engine/base/Preferences.h"
#include "engine/base/Random.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/server/NetworkManager.h"
#include "game/tutorial/TutorialPlayer.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "tests/pilot/Newcomer.h"
#include "tests/pilot/Pilot.h"
#include "tests/pilot/Words.h"

// What comes between a lesson and whoever follows it.

using Phase = Input::Touch::Phase;
using Texts = SaveDataManager::Texts;

// What a killed game leaves.
static Texts SavedTexts() {
    const Preferences device(Device::DataFolder());
    Texts texts;
    for (auto& key : FromText<std::set<std::string>>(device.GetString("SaveKeyList")))
        texts[key] = device.GetString(key);
    return texts;
}

static void WaitUntil(Pilot& pilot, const char* what, const std::function<bool()>& isSo) {
    for (const double end = Time::realNow + 10; !isSo(); Idle(pilot, 0.05))
        if (Time::realNow > end) throw PlayError(fmt::format("it takes too long until {}", what));
}

// As if the game started with that, in far less time.
static void GoOnFrom(Pilot& pilot, const Texts& saved, const std::string& scene) {
    auto stays = [] {
        return !GameManager::GetManager()->IsSceneChanging() && !SceneManager::Instance()->IsSceneLoading();
    };
    WaitUntil(pilot, "he has arrived", stays);
    if (auto stage = TutorialPlayer::Instance()) stage->object->DestroyNow(); // what it says on its way out is lost
    SaveDataManager::Instance().ReplaceAll(saved, SystemUserSetting::Instance().GetSaveId());
    GameManager::GetManager()->SetSceneChanging(true);
    SceneManager::Instance()->SceneLoad(scene);
    WaitUntil(pilot, "he is there", [&] { return stays() && SceneManager::Instance()->CurrentScene() == scene; });
}

// The player's other phone has come to this quest: "takeover Q_005_01". Unless he is offline, he hears of it as soon as
// he is free, and the next scene begins with its progress.
static const Command takeover("takeover", [](Pilot& pilot, Words& words) {
    const auto quest = Next<std::string>(words);
    if (!NetworkManager::Instance()->IsOnline()) return;
    auto& saves = SaveDataManager::Instance();
    const auto saveId = [] { return SystemUserSetting::Instance().GetSaveId(); };
    saves.SaveAll();
    const Texts here = SavedTexts();
    pilot.Do("quest " + quest);
    saves.SaveAll();
    ApiAccountDataListUpdateNotify there;
    there.SID = saveId() + 10; // the server gets this phone's all the same
    there.Data = SavedTexts();
    saves.ReplaceAll(here, saveId());
    ApiResult answer(ErrorType::Successed);
    answer.data = ToText(there);
    pilot.Do(fmt::format(R"(server {{"faults": {{"AccountDataListUpdate": {{"body": "{}", "times": 1}}}}}})",
                         Envelope(AssetSingleton<ServerSettings>::Instance()).SealAnswer(answer)));
    saves.SendAllAgain();
    saves.SaveAllAndSync();
    Idle(pilot, 0.5);
    pilot.Do("server {}");
});

static void TapAround(Pilot& pilot, Random& chance) {
    for (int finger : {0, 0, 0, 0, 1, 2}) {
        const Vec2 at{chance.Range(0.f, Screen::size.x), chance.Range(0.f, Screen::size.y - 120)}; // not on "Skip"
        for (Phase phase : {Phase::Down, Phase::Up}) {
            Input::Add(Input::Touch{phase, finger, at});
            pilot.Step();
        }
    }
}

// Does one thing that a lesson shows, or hears a dialogue to its end.
static void FollowOnce(Pilot& pilot) {
    do Idle(pilot, 0.4);
    while (TutorialPlayer::IsPlaying() && (!Follow(pilot) || UIDialog::IsTalking()));
}

// He does two more things, has enough, and leaves by the back key. Once he is asked whether he wants to, nothing holds
// him up any more.
static void GoHome(Pilot& pilot) {
    const double end = Time::realNow + 60;
    for (int left = 2; left > 0 && TutorialPlayer::IsPlaying(); --left) FollowOnce(pilot);
    auto isAsked = [] {
        auto ui = UIManager::Instance();
        auto popup = ui ? ui->GetTopPopup() : nullptr;
        return popup && popup->object->name == "UIPopupSystem";
    };
    for (; !isAsked(); Idle(pilot, 0.4)) {
        if (Time::realNow > end) throw PlayError("something holds him up");
        if (TutorialPlayer::IsPlaying() && !TapOneOf(pilot, {"Skip"}))
            FollowOnce(pilot);
        else if (!TapOneOf(pilot, {"UIPopupQuestClear", "UIPopupExploreDirection", "UIPopupExploreBack",
                                   "UIPopupFindNewArea"}))
            pilot.Do("press back");
    }
    pilot.Do("tap Buttons/Close");
}

// Follows the lesson that comes in a scene, perhaps once something is done there: "interrupt InGame put OWL_01 0 2". It
// begins again and again, and each time he gets one thing further before something comes between: the end of the game,
// and one of the rest.
static const Command interrupt("interrupt", [](Pilot& pilot, Words& words) {
    const auto scene = Next<std::string>(words), command = Rest(words);
    SaveDataManager::Instance().SaveAll();
    const Texts before = SavedTexts();
    Random chance(1);
    auto kill = [&] { GoOnFrom(pilot, SavedTexts(), "OutGame"); };
    const std::vector<std::function<void()>> rest{
        [&] { TapOneOf(pilot, {"Skip"}); },
        [&] { TapAround(pilot, chance); },
        [&] { pilot.Do("press back"); },
        [&] { pilot.Do("away 600"); },
        [&] { GameManager::GetManager()->GoOutGame(); },
        [&] { pilot.Do("setclock 90000"); },
        [&] { pilot.Do("setclock -90000"); },
    };
    static size_t next = 0;
    for (int things = 0;; ++things)
        for (auto& interrupt : {std::function<void()>(kill), rest[next++ % rest.size()]}) {
            GoOnFrom(pilot, before, scene);
            if (!command.empty()) Idle(pilot, 1), pilot.Do(command);
            WaitUntil(pilot, "a lesson comes", TutorialPlayer::IsPlaying);
            for (int left = things; left > 0; --left) FollowOnce(pilot);
            if (!TutorialPlayer::IsPlaying()) return GoOnFrom(pilot, before, "OutGame");
            interrupt();
            GoHome(pilot);
        }
});
