/*
 * Runs the title from the logo until the game proper takes over. Started sets two routines going
 * side by side: ShowLogo, and StartUp, which begins the tasks in a fixed order, waits for them,
 * opens the town and leaves. Begin enters each task in a list that Update reads every frame for
 * the letters and the text, and that WaitForAll uses to stop tasks or start them again. The
 * routines talk to each other through members: the state of logoBG, the silence that Update
 * measures, and what GetAccount and Knock have learned of the player's account. GetAccount is
 * begun before LogIn, since Knock reads isTurnedAway.
 */
#include "game/start/IntroScene.h"

#include "engine/animation/Tween.h"
#include "engine/base/Device.h"
#include "engine/scene/Time.h"
#include "engine/scene/UntilDone.h"
#include "game/core/GameManager.h"
#include "game/core/LanguageManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/SceneManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/platform/AdsManager.h"
#include "game/platform/SocialManager.h"
#include "game/platform/StandIns.h"
#include "game/platform/ZelkManager.h"
#include "game/server/AppConfig.h"
#include "game/server/NetworkManager.h"
#include "game/shop/InAppManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/ui/UIManager.h"
#include "game/ui/UIPopupSystem.h"

REGISTER(IntroScene, name, doing, gameIdText, logoBG, VelmothlogoImage, titleLogoActivate, film)

void IntroScene::Started() {
    auto& setting = SystemUserSetting::Instance();
    SecurePreferences::Register(setting);
    if (setting.IsAppVersionOlderThan(Device::Version())) {
        setting.SetUserAppVersion(Device::Version());
        setting.Save();
    }
    const LanguageType language = LanguageManager::Instance().GetLanguage();
    // Only the child named after the language is shown; a language without a child of its own
    // shows none.
    for (SceneObject* reading : titleLogoActivate->Children()) reading->SetActive(reading->name == NameOf(language));
    hasTown = UserInfoSaveData::Instance().GetRetentionDay() > 0;
    ShowAccount();
    StartRoutine(ShowLogo());
    // The handle is kept because Knock ends the whole sequence through it.
    startUp = StartRoutine(StartUp());
}

void IntroScene::ShowAccount() { gameIdText->text = SystemUserSetting::Instance().GetGameId(); }

Routine IntroScene::ShowLogo() {
    co_await Tween::Scale(*VelmothlogoImage, 1.1f, 2.5f);
    co_await Tween::Fade(*logoBG, 0, 1);
    logoBG->SetActive(false);
    // The logo is gone by now, so the town may be made ready already, but StartUp doesn't leave
    // the title before this pause is over.
    co_await Seconds(1.2f);
    logoFinished = true;
}

Routine IntroScene::StartUp() {
    co_await Until([] { return !SceneManager::Instance()->IsTelling(); });
    if (LocalPreferences::Instance().TellsOfLoss())
        co_await UIManager::Instance()->ShowMessage(TextHelper::GetText("town_unreadable"));
    co_await Begin("title_news", &IntroScene::ReadNews);
    co_await Begin("title_account", &IntroScene::GetAccount);
    co_await Begin("title_films", &IntroScene::OpenCinema);
    co_await Begin("title_shop", &IntroScene::OpenShop);
    co_await Begin("title_friends", &IntroScene::FindFriends);
    co_await Begin("title_login", &IntroScene::LogIn);
    co_await WaitForAll();
    // WaitForAll returns at once for a player with a town, or if all are done early, and the logo
    // may still be up then.
    co_await Until([this] { return !logoBG->Active(); });
    // Begun after WaitForAll, so it is never among the tasks that are stopped or started again
    // there.
    co_await Begin("title_town", &IntroScene::OpenTown);
    co_await Until([this] { return logoFinished && name->IsPainted() && !UIManager::Instance()->IsOpenPopup(); });
    co_await ShowFilm();
    GameManager::GetManager()->GoOutGame();
}

// Whoever takes long doesn't hold up the next one.
Routine IntroScene::Begin(const char* text, Routine (IntroScene::*work)()) {
    constexpr double turn = 1.5;
    // Entered in the list before anything is awaited, so Update shows its text and counts it from
    // the next frame on.
    tasks.push_back({text, work, StartRoutine((this->*work)())});
    // Goes on when the work is done or its turn of 1.5 seconds is over; longer work runs on beside
    // the next. Six slow tasks thus take about nine seconds before WaitForAll, popups aside.
    co_await UntilDone(tasks.back().running, turn);
    // A message that one task has brought up is read before the next task begins.
    co_await Until([] { return !UIManager::Instance()->IsOpenPopup(); });
}

// Shows how far it is. The maker's logo counts, too, and makes way for whatever has to be said.
void IntroScene::Update() {
    const bool isAsked = UIManager::Instance()->IsOpenPopup();
    // This also releases StartUp and WaitForAll, which both wait for logoBG to go.
    if (isAsked) logoBG->SetActive(false);
    // One letter for the logo and one for each of the seven tasks make eight at most. A name with
    // more letters would never be painted to the end, and StartUp would wait for it forever.
    int letters = !logoBG->Active();
    const Task* missing = nullptr;
    for (auto& task : tasks) {
        if (task.IsDone())
            ++letters;
        else if (!missing)
            missing = &task;
    }
    if (missing) doing->text = TextHelper::GetText(missing->text);
    // Compares with the count of the frame before, so it has to come before the next line. An open
    // popup keeps the silence at zero, which gives tasks that are started again their full time.
    silence = isAsked || letters > name->letters ? 0 : silence + Time::delta;
    name->letters = letters;
}

// Those that aren't ready yet, a line for each.
std::string IntroScene::Missing() const {
    std::vector<std::string> names;
    for (auto& task : tasks)
        if (!task.IsDone()) names.push_back(TextHelper::GetText(task.text));
    return fmt::format("{}", fmt::join(names, "\n"));
}

// Names all who don't answer in one question, after the logo. The player may go on without them. Who has a town already
// needs nobody's leave to go there, and what is late finds him.
Routine IntroScene::WaitForAll() {
    auto& ui = *UIManager::Instance();
    if (hasTown) {
        for (Task& task : tasks) task.running.Stop();
        co_return;
    }
    for (; !Missing().empty(); co_await NextFrame()) {
        // Asks after ten seconds without a new letter: if the last one came at second 8, the
        // question comes at 18. After a refusal one second is enough, as the login has had its
        // answer.
        if (logoBG->Active() || silence < (isRefused ? 1 : 10)) continue;
        auto text = [this] { return TextHelper::GetFormatText("title_no_answer", Missing()); };
        Question question(text(), "try_again");
        question.no = "go_on_without";
        const PlayersAnswer wantsThem = ui.Ask(question);
        // They may come meanwhile, and then nobody has to be asked any more.
        for (; !wantsThem.Done(); co_await NextFrame()) {
            if (Missing().empty()) co_return;
            if (auto box = ui.FindPopup<UIPopupSystem>()) box->SetInfo(text());
        }
        // The next login judges anew; left set, it would bring the question back after a second.
        isRefused = false;
        for (Task& task : tasks) {
            if (task.IsDone()) continue;
            // Both answers stop what is still running, and only "try again" starts it afresh.
            // After the other answer the outer loop ends because a stopped task counts as done.
            task.running.Stop();
            if (wantsThem) task.running = StartRoutine((this->*task.work)());
        }
    }
}

Routine IntroScene::ReadNews() { co_await AppConfig::Instance().RequestAppConfigAsync(); }

Routine IntroScene::GetAccount() {
    const auto result = co_await NetworkManager::Instance()->ApiAccountCreate();
    // A missing network doesn't turn him away, so Knock still tries to log in. Any other error
    // does, and then Knock leaves it at that.
    isTurnedAway = *result != ErrorType::Successed && *result != ErrorType::NetworkError;
    ShowAccount();
}

Routine IntroScene::OpenCinema() { co_await AdsManager::Instance()->InitAds(); }

Routine IntroScene::OpenShop() {
    ZelkManager::Instance().Initialize();
    InAppManager::Instance()->InitializePurchasing();
    // The state is polled, as the call before gives nothing to await. If it never comes, the task
    // stays open until WaitForAll stops it.
    co_await Until([] { return InAppManager::Instance()->IsInitialized(); });
}

Routine IntroScene::FindFriends() {
    // Both are asked before either is awaited, so neither request waits for the other's answer.
    // How they end makes no difference to the task.
    const auto games = SocialManager::Instance()->SignIn(LoginPlatform::GOOGLEGAMES, true);
    const auto apple = SocialManager::Instance()->SignIn(LoginPlatform::APPLELOGIN, true);
    co_await games;
    co_await apple;
}

// Whatever fails here, the player gets in.
Routine IntroScene::OpenTown() {
    // Each step is contained by itself, so a failure in the first doesn't keep the days from being
    // counted.
    Contain("Renewing the shop", [] { ShopInfoManager::Instance().VersionMigration(); });
    Contain("Counting the days", [] { UserInfoSaveData::Instance().CheckRetention(); });
    // Nothing is awaited here, but without this the method would be an ordinary function with no
    // Routine to return.
    co_return;
}

// Whoever isn't let in knocks again by himself, until he goes on without.
Routine IntroScene::LogIn() {
    co_await Knock();
    // As long as he is refused the task isn't done, so its letter is missing and WaitForAll gets
    // to ask while the knocking goes on.
    while (isRefused) {
        co_await Seconds(5);
        co_await Knock();
    }
}

Routine IntroScene::Knock() {
    bool isKnown = false;
    co_await LogInToPlatform(isKnown);
    if (isTurnedAway) co_return;
    const auto result = co_await NetworkManager::Instance()->ApiAccountLogin();
    // With StartUp stopped, neither OpenTown nor GoOutGame is reached from here.
    if (*result == ErrorType::NotExistsUser) co_return startUp.Stop(); // he is asked what becomes of his town
    ShowAccount();
    // A network error counts as a refusal only where there is a server. A known player without one
    // gets in, and other errors don't hold him up either.
    isRefused = !isKnown || (NetworkManager::HasServer() && *result == ErrorType::NetworkError);
}

// Who is signed in elsewhere is known there, everybody else is a guest.
Routine IntroScene::LogInToPlatform(bool& isKnown) {
    auto& setting = SystemUserSetting::Instance();
    const auto member = co_await ZelkManager::Instance().Login(setting.GetPlatform(), setting.GetPlatformId());
    // Handed back through the reference, which stays valid because Knock awaits this routine while
    // holding the variable.
    isKnown = bool(member);
    if (isKnown)
        UserInfoSaveData::Instance().SetIdCreateData(ZelkTime(member->value.member.crt_dt).ticks);
    else
        NetworkManager::Instance()->SendLogMessage("Error", "ZelkLoginFail_Intro : " + WithoutSecrets(member.Error()));
}

// Once, at the very first start.
Routine IntroScene::ShowFilm() {
    constexpr const char* key = "_PlayedIntroVideo";
    auto& local = LocalPreferences::Instance();
    if (!film || local.GetInt(key)) co_return;
    film->SetActive(true);
    co_await Until([this] { return !film; });
    // Noted only after the film has gone, so one that was broken off by closing the game is shown
    // again.
    local.SetInt(key, 1);
    local.Commit();
}
