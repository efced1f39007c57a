#include "game/server/NetworkManager.h"

#include "engine/app/App.h"
#include "engine/base/Crypto.h"
#include "engine/base/Device.h"
#include "engine/scene/UntilDone.h"
#include "game/core/Features.h"
#include "game/core/Footprints.h"
#include "game/core/GameManager.h"
#include "game/core/LanguageManager.h"
#include "game/core/LocalPreferences.h"
#include "game/core/PlayTimer.h"
#include "game/core/SceneManager.h"
#include "game/core/StringValueStore.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/TextHelper.h"
#include "game/core/UserInfoSaveData.h"
#include "game/platform/AdsManager.h"
#include "game/platform/AppServicesManager.h"
#include "game/platform/OutsideServices.h"
#include "game/platform/OutsideSettings.h"
#include "game/server/AppTokenPayload.h"
#include "game/server/Notices.h"
#include "game/server/TwoTowns.h"
#include "game/server/UIPopupInspection.h"
#include "game/ui/UIManager.h"

REGISTER(NetworkManager)

static constexpr const char* rankBoard = "BELWTZNY";

static constexpr double patience = 10; // of a player

void NetworkManager::InstanceCreated() {
    handler = &object->Add<ApiMessageHandler>();
    handler->onNotify.Add(this, [](const BaseNotify& notify) { TimeManager::Instance().SetServerTime(notify.Now); });
    SceneManager::sceneUnloaded.Add(this, [this](auto&) {
        if (further && HasAllOfHere()) GoOnFromThere();
        if (onTheWay) std::exchange(onTheWay, {})();
    });
    App::resumed.Add(this, &NetworkManager::ComeBack);
    StartRoutine(KeepTrying());
}

template <class Request>
NetworkManager::AnswerTo<Request> NetworkManager::Ask(const Request& request, const std::string& name) {
    if (!HasServer() || !SystemUserSetting::IsNetworkReachable()) {
        AnswerTo<Request> offline;
        offline.Give({{ErrorType::NetworkError, "There is no network"}, {}});
        return offline;
    }
    auto answer = handler->ApiMessageRequest(request, name);
    answer.Then(this, [this, asked = access](auto& answer) {
        if (!answer->result.Is(ErrorType::AuthenticationFail) || asked.empty() || asked != access) return;
        access.clear();
        if (answer->result.data == nobodyElse || isBack) return TryLogin();
        // Another device has it now.
        StartRoutine(StartOver("networkerror_auth"));
    });
    return answer;
}

template <class Request>
NetworkManager::AnswerTo<Request> NetworkManager::AskBriefly(const Request& request, const std::string& name) {
    const auto answer = Ask(request, name);
    StartRoutine(LosePatience<Request>(answer));
    return answer;
}

static const ApiResult silence(ErrorType::NetworkError, "The server is silent");

template <class Request>
Routine NetworkManager::LosePatience(AnswerTo<Request> answer) {
    co_await UntilDone(answer, patience);
    answer.Give({silence, {}});
}

template <class Request>
NetworkManager::AnswerTo<Request> NetworkManager::Insist(const Request& request, const Manner& manner) {
    if (!HasServer()) return Ask(request);
    AnswerTo<Request> done;
    StartRoutine(InsistUntilAnswered(request, manner, done));
    return done;
}

static bool CanTell() { return UIManager::Instance() && !SceneManager::Instance()->IsSceneLoading(); }

// A message would go with a scene that is about to change, and lie below what a new one opens first.
static bool IsSettled(bool isHeldUp = false) {
    auto scene = GameManager::GetManager();
    return CanTell() && scene && !scene->IsSceneChanging() && (isHeldUp || scene->Scheduler().IsIdle());
}

static std::optional<MaintenanceData> MaintenanceIn(const ApiResult& result) {
    if (!result.Is(ErrorType::Maintenance) || result.data.empty()) return {};
    return TryFromText<MaintenanceData>(result.data);
}

// An answer that is what it is, however often one asks.
template <class Request>
static bool IsFinal(const ApiResult& result) {
    constexpr bool isLogin = std::is_same_v<Request, ApiAccountLoginRequest>;
    constexpr bool isDeletion = std::is_same_v<Request, ApiAccountDeleteRequest>;
    return result.success || ((isLogin || isDeletion) && result.Is(ErrorType::NotExistsUser));
}

static ErrorType ErrorOf(const ApiResult& result) {
    return result.IsAway() ? ErrorType::NetworkError : ErrorType(result.code);
}

template <class Request>
Routine NetworkManager::InsistUntilAnswered(Request request, Manner manner, AnswerTo<Request> done) {
    constexpr bool makesAccess =
        std::is_same_v<Request, ApiAccountCreateRequest> || std::is_same_v<Request, ApiAccountLoginRequest>;
    const Ref<GameManager> scene = GameManager::GetManager();
    AnswerTo<Request> asked;
    ApiAnswer<typename Request::Notify> answer;
    for (bool again = true, isSilent = false; again;) {
        std::optional<ProgressCover> cover;
        if (manner.covers) cover.emplace();
        if constexpr (!makesAccess) {
            if (!IsOnline()) {
                TryLogin();
                co_await UntilDone(login, patience);
            }
            if (request.GameID.empty()) request.GameID = SystemUserSetting::Instance().GetGameId(); // perhaps new
        }
        if (!isSilent) asked = Ask(request, manner.name); // or what is still under way would be done twice
        co_await UntilDone(asked, patience);
        cover.reset();
        isSilent = !asked.Done();
        if (isSilent)
            answer = {silence, {}};
        else
            answer = *asked;

        if (isLeaving && !makesAccess) co_return void(isHeldUp = true);
        again = !IsFinal<Request>(answer.result);
        if (again) co_await Until(CanTell);
        // Perhaps he has long gone on without, or the title tells him.
        if (!scene || (!manner.covers && answer.result.IsAway())) again = false;
        if (again) {
            if (auto maintenance = MaintenanceIn(answer.result)) {
                const Answer<bool> said = UIPopupInspection::Show(*maintenance, manner.repeats);
                co_await said;
                again = *said;
            } else {
                const Question question = Explain(answer.result, manner.failure);
                const PlayersAnswer said = manner.repeats ? UIManager::Instance()->Ask(question)
                                                          : UIManager::Instance()->ShowMessage(question.text);
                co_await said;
                again = manner.repeats && said;
            }
            if (again && answer.result.Is(ErrorType::NotSupportVersion)) OutsideSettings::Open("store");
        }
    }
    asked.Give(answer); // unless it has come after all
    co_await asked;
    done.Give(*asked);
}

Question NetworkManager::Explain(const ApiResult& result, const std::string& failure) const {
    auto text = [&] {
        if (result.Is(ErrorType::AuthenticationLocked))
            return TextHelper::GetFormatText("block_access", SystemUserSetting::Instance().GetGameId());
        if (result.Is(ErrorType::NotSupportVersion)) return TextHelper::GetText("app_not_support_version");
        // Too long, or not what one calls oneself in a friendly town.
        const bool isName = result.Is(ErrorType::OutOfRangeData) || result.Is(ErrorType::UnavailableData);
        if (isName && failure == "networkerror_rankingnickname")
            return TextHelper::GetText("networkerror_dont_use_nickname");
        return TextHelper::GetText(result.IsNetworkError() ? "check_network" : failure);
    };
    Question question(fmt::format("{}\n({})", text(), result.code), "try_again");
    question.no = "not_now";
    if (result.Is(ErrorType::NotSupportVersion)) question.ok = "notice_type_update";
    return question;
}

// Something has happened to the account that the scene can't go on with.
Routine NetworkManager::StartOver(std::string reason) {
    if (std::exchange(isLeaving, true)) co_return;
    auto canLeave = [this] { return IsSettled(isHeldUp); };
    co_await Until(canLeave);
    const PlayersAnswer isRead =
        UIManager::Instance()->ShowMessage(TextHelper::GetText(reason) + "\n" + TextHelper::GetText("restart_game"));
    co_await isRead;
    co_await Until(canLeave);
    GoToTitle();
}

// Whose town it is changes on the way to the title, as no scene could live through it. There he hears of it.
Routine NetworkManager::Move(std::function<void()> change, std::string news) {
    const std::string text = TextHelper::GetText(news) + "\n" + TextHelper::GetText("restart_game");
    isLeaving = true;
    GoToTitle(std::move(change));
    auto isThere = [this] { return !isLeaving && CanTell(); };
    co_await Until(isThere);
    UIManager::Instance()->ShowMessage(text);
}

void NetworkManager::GoToTitle(std::function<void()> change) {
    onTheWay = [=, this] {
        isLeaving = isHeldUp = isSaving = false; // whoever was held up saves no more
        if (change) change();
        further.reset(); // the title asks anew, if he has gone on here until now
    };
    GameManager::GetManager()->GoIntro(false);
}

template <class T>
static Answer<bool> Succeeded(const Answer<T>& answer) {
    return answer.Read([](auto& answer) { return answer.result.success; });
}

// The account.

static std::string LanguageAndCountry() { return Device::Language() + "/" + Device::Country(); }

void NetworkManager::UseAccess(const std::string& id, const std::string& token) {
    if (id != handler->GetGameID()) further.reset();
    handler->SetGameID(id);
    handler->SetToken(token);
    access = token;
    isTaken = false;
    state++;
}

// What was played on it stays, for the next one.
void NetworkManager::LeaveAccount() {
    UseAccess(RandomLetters(16), "");
    SystemUserSetting::Instance().ClearAccount();
    SystemUserSetting::Instance().Save();
}

// Somebody new may begin, in the same language.
void NetworkManager::ForgetAccount() {
    const std::string id = SystemUserSetting::Instance().GetGameId();
    UseAccess(RandomLetters(16), "");
    handler->ForgetLogs();
    AppServicesManager::Instance()->SetUserId("");
    appToken.clear();
    appTokenPayload.clear();
    LocalPreferences::Instance().CommitTogether([&] {
        accountForgotten(id);
        auto& saves = SaveDataManager::Instance();
        const auto language = saves.GetString(LanguageManager::saveKey);
        SystemUserSetting::Instance().ClearAccount();
        SecurePreferences::DeleteAll();
        saves.DeleteAll();
        StringValueStore::Instance().Clear();
        PlayTimer::Instance()->ResetPlayTime();
        if (language) saves.SetString(LanguageManager::saveKey, *language);
        saves.Flush();
    });
}

template <class Request>
NetworkManager::AnswerTo<Request> NetworkManager::Knock(const Request& request, bool isTold, const char* failure) {
    return isTold ? Insist(request, {.failure = failure, .covers = false}) : Ask(request);
}

// Or he might get two accounts.
Routine NetworkManager::InTurn(Routine next) {
    const RoutineHandle before = login;
    co_await before;
    co_await std::move(next);
}

Answer<ErrorType> NetworkManager::ApiAccountCreate() {
    Answer<ErrorType> done;
    login = StartRoutine(InTurn(Create(true, done)));
    return done;
}

Routine NetworkManager::Create(bool isTold, Answer<ErrorType> done) {
    if (auto& setting = SystemUserSetting::Instance(); !setting.GetGameId().empty() && !setting.GetToken().empty()) {
        done.Give(ErrorType::Successed);
        co_return;
    }
    const bool wasLost = SystemUserSetting::Instance().IsAccountLost();
    const ApiAccountCreateRequest request{Device::System(), Device::Model(), LanguageAndCountry(),
                                          Device::UtcOffset().Hours()};
    const auto answer = co_await Knock(request, isTold, "networkerror_createID");
    if (answer->notify) {
        auto& setting = SystemUserSetting::Instance();
        setting.SetGameId(answer->notify->GameID);
        setting.SetToken(answer->notify->TokenRefresh);
        setting.isNewAccount = true;
        UserInfoSaveData::Instance().SetCommunityReward(false);
        SaveDataManager::Instance().SaveAll();
        handler->SetGameID(setting.GetGameId());
        if (wasLost) {
            co_await Until(CanTell);
            UIManager::Instance()->ShowMessage(TextHelper::GetText("account_lost"));
        }
    }
    done.Give(ErrorOf(answer->result));
}

Answer<ErrorType> NetworkManager::ApiAccountLogin() {
    Answer<ErrorType> done;
    login = StartRoutine(InTurn(Login(true, done)));
    return done;
}

Routine NetworkManager::Login(bool isTold, Answer<ErrorType> done) {
    access.clear(); // it ends as soon as the server hears of this one
    auto& setting = SystemUserSetting::Instance();
    co_await Create(isTold, {});
    if (setting.GetGameId().empty()) {
        done.Give(ErrorType::NetworkError);
        co_return;
    }
    const ApiAccountLoginRequest request{
        setting.GetGameId(), setting.GetZelkMemberId(), setting.GetToken(),          Device::System(),
        Device::Model(),     LanguageAndCountry(),      Device::UtcOffset().Hours(), deepLink};
    const auto answer = co_await Knock(request, isTold, "networkerror_login");
    if (answer->notify) {
        deepLink.clear();
        setting.SetGameId(answer->notify->GameID);
        setting.SetToken(answer->notify->TokenRefresh);
        setting.SetLastLoginTime(answer->notify->Login);
        setting.SetCreateAccountTime(answer->notify->Create);
        setting.Save();
        AppServicesManager::Instance()->SetUserId(setting.GetGameId());
        UseAccess(setting.GetGameId(), answer->notify->TokenAccess);
        // Only the first save can be refused, because another phone has gone on. So the player had better hear of it
        // now. What an older version has done here nobody has counted.
        if (!SaveDataManager::Instance().HasKey(Footprints::saveKey)) Footprints::Leave();
        SaveDataManager::Instance().SendAllAgain();
        const Answer<bool> isSaved;
        SaveDataManager::Instance().ServerSave([isSaved](bool success) { isSaved.Give(success); });
        co_await isSaved;
    }
    done.Give(ErrorOf(answer->result));
    if (answer->result.Is(ErrorType::NotExistsUser)) co_await GiveUp();
}

void NetworkManager::TryLogin() {
    // Whoever is leaving signs in from the title. Until then the account is the other device's.
    if (login.Done() && !isLeaving) login = StartRoutine(Login(false, {}));
}

// Who went on without the server. The title asks by itself.
Routine NetworkManager::KeepTrying() {
    while (true) {
        co_await RealSeconds(30);
        if (!IsOnline() && SceneManager::Instance()->CurrentScene() != SceneManager::title) TryLogin();
    }
}

// If he has played on his other phone meanwhile, he had better hear of it before he goes on here. Any question tells.
void NetworkManager::ComeBack() {
    if (!IsOnline()) return TryLogin();
    isBack = true;
    ApiAccountPostBoxAsync().Then(this, [this](auto&) { isBack = false; });
}

// The account was deleted. What is on this device may be all that is left of a town, so he decides what becomes of it.
Routine NetworkManager::GiveUp() {
    if (std::exchange(isLeaving, true)) co_return; // the title asks him
    auto canLeave = [this] { return IsSettled(isHeldUp); };
    co_await Until(canLeave);
    Question question(TextHelper::GetText("networkerror_not_exist_ID"), "keep_town");
    question.no = "begin_anew";
    const PlayersAnswer keepsIt = UIManager::Instance()->Ask(question);
    co_await keepsIt;
    PlayersAnswer beginsAnew;
    if (!keepsIt) { // or he has only closed it
        question = Question(TextHelper::GetText("begin_anew_ask"), "begin_anew");
        question.no = "keep_town";
        co_await (beginsAnew = UIManager::Instance()->Ask(question));
    }
    co_await Until(canLeave);
    GoToTitle([this, isOver = bool(beginsAnew)] { isOver ? ForgetAccount() : LeaveAccount(); });
}

Answer<bool> NetworkManager::ApiAccountDelete() {
    return Insist(ApiAccountDeleteRequest(), {.failure = "networkerror_deleteID", .repeats = false})
        .Read([this](auto& answer) {
            // Perhaps it went the first time, and the answer got lost.
            const bool isGone = answer.result.success || answer.result.Is(ErrorType::NotExistsUser);
            if (isGone) StartRoutine(Move([this] { ForgetAccount(); }, "delete_account_complete"));
            return isGone;
        });
}

Answer<bool> NetworkManager::ApiAccountPlatformSync(PLATFORM_TYPE platform, const std::string& platformId) {
    Answer<bool> done;
    StartRoutine(Link({"", platform, platformId}, done));
    return done;
}

Routine NetworkManager::Link(ApiAccountPlatformSyncRequest request, Answer<bool> done) {
    const Manner manner{"networkerror_platforsync"};
    // By that the server knows who he is over there.
    const Answer<ErrorType> isKnown;
    login = StartRoutine(InTurn(Login(false, isKnown)));
    {
        const ProgressCover cover;
        co_await UntilDone(isKnown, patience);
    }
    if (!isKnown || *isKnown != ErrorType::Successed) {
        const ApiResult failure(isKnown ? *isKnown : ErrorType::NetworkError, "");
        const PlayersAnswer isRead = UIManager::Instance()->ShowMessage(Explain(failure, manner.failure).text);
        co_await isRead;
        co_return done.Give(false);
    }
    const auto link = co_await Insist(request, manner);
    if (!link->notify || link->notify->Apply) {
        done.Give(link->notify.has_value());
        co_return;
    }
    // What is over there comes whole, or he stays here.
    while (isSaving) co_await NextFrame();
    isSaving = true;
    const std::string id = handler->GetGameID(), token = access;
    UseAccess(link->notify->GameID, link->notify->TokenAccess);
    const ApiAccountDataListUpdateRequest nothing{link->notify->GameID};
    const auto progress = co_await Insist(nothing, manner);
    isSaving = false;
    UseAccess(id, token);
    if (!progress->notify) co_return done.Give(false);

    const int there = progress->notify->Data ? Features::dayNumberIn(*progress->notify->Data) : 1;
    const int here = Features::currentDayNumber();
    std::vector questions{TextHelper::GetFormatText("platform_has_town", there, here)};
    if (here > there || Features::hasPaid()) questions.push_back(TextHelper::GetText("platform_leave_ask"));
    for (auto& text : questions) {
        if (text != questions[0]) { // a thumb that goes on tapping mustn't answer this one, too
            const ProgressCover cover;
            co_await RealSeconds(1);
        }
        Question question(text, "go_there");
        question.no = "stay_here";
        co_await Until(CanTell);
        const PlayersAnswer wantsIt = UIManager::Instance()->Ask(question);
        co_await wantsIt;
        if (!wantsIt) co_return done.Give(false);
    }
    auto goThere = [=, this] {
        UseAccess(link->notify->GameID, ""); // the title signs him in
        auto& setting = SystemUserSetting::Instance();
        setting.SetGameId(link->notify->GameID);
        setting.SetToken(link->notify->TokenRefresh);
        setting.SetFirstCheckQuestNumber(false);
        setting.SetPlatform(LoginPlatform(int(request.PlatformType)), request.PlatformID);
        progress->notify->Data ? TakeOver(*progress->notify) : SaveDataManager::Instance().SaveAll();
        done.Give(true); // whoever asked has gone with the scene
    };
    co_await Move(goThere, "platform_arrived");
    auto& user = UserInfoSaveData::Instance();
    user.SetSyncCount(user.GetSyncCount() + 1);
}

Answer<std::string> NetworkManager::ApiAppTokenGenerate() {
    Answer<std::string> done;
    const std::string text = AppTokenPayload(handler->GetGameID());
    if (text == appTokenPayload) {
        done.Give(appToken);
        return done;
    }
    const std::string& key = AssetSingleton<ServerSettings>::Instance().requestKey;
    Ask(ApiAppTokenGenerateRequest{key, text}).Then(this, [=, this](auto& answer) {
        if (answer->notify) appToken = answer->notify->token, appTokenPayload = text;
        done.Give(answer->notify ? appToken : "");
    });
    return done;
}

// The progress.

void NetworkManager::UserDataUpdate(const SaveDataManager::Texts& data, const std::string& gameId, int saveId,
                                    SaveDataManager::Done done) {
    if (IsOnline()) return void(StartRoutine(Save({gameId, saveId, data}, std::move(done))));
    // Perhaps with the next save. Whoever puts this phone away may be playing on the other one.
    if (!App::Sleeps()) TryLogin();
    done(false);
}

Routine NetworkManager::Save(ApiAccountDataListUpdateRequest request, SaveDataManager::Done done) {
    const int number = ++saves, before = state;
    Footprints footprints = Footprints::Here(); // of what is sent, whatever he does until then
    // Put away, the game may never come to another turn.
    const bool isLast = App::Sleeps() && request.GameID == handler->GetGameID();
    auto isMyTurn = [=, this] { return ((!isSaving || isLast) && !further) || number != saves; };
    while (!isMyTurn()) co_await NextFrame();
    // A newer one has all of it, too.
    if (number != saves || state != before) co_return done(false);
    // Until then another phone may have gone on from the same one, and has this number taken.
    if (!isTaken) request.SID = SystemUserSetting::Instance().GetLastSaveId() + 1;
    footprints.sid = request.SID;
    request.Data[Footprints::saveKey] = ToText(footprints);
    isSaving = true;
    const auto answer = Ask(request);
    answer.Then(this, [=, this](auto& answer) {
        if (!answer->notify || !answer->notify->Apply || state != before) return;
        isTaken = true;
        SystemUserSetting::Instance().SetLastSaveId(answer->notify->SID); // is kept with the next save
        if (App::Sleeps()) SystemUserSetting::Instance().Save();          // which may be none
    });
    co_await answer;
    isSaving = false;
    const bool isSaved = answer->notify && answer->notify->Apply;
    bool staysHere = false;
    // Unless he has signed in anew or left the account meanwhile.
    if (answer->notify && !isSaved && state == before) co_await Settle(*answer->notify, staysHere);
    if (answer->result.Is(ErrorType::NotExistsUser)) access.clear();              // the next login tells him
    if (staysHere || state != before) SaveDataManager::Instance().SendAllAgain(); // what is the same in both, too
    staysHere ? SaveDataManager::Instance().ServerSave(done) : done(isSaved);
}

// The server has another copy than the one on which this town builds.
Routine NetworkManager::Settle(ApiAccountDataListUpdateNotify theirs, bool& staysHere) {
    // It may be one that this phone has sent, and the answer got lost, or somebody has only looked in elsewhere. Older
    // versions leave no footprints, and pass on those that they have found.
    const Footprints there = Footprints::In(*theirs.Data);
    staysHere = there.sid == theirs.SID && Footprints::Here().Include(there);
    if (!staysHere) co_await Replace(theirs, staysHere);
    if (!staysHere) co_return;
    townGivenUp(*theirs.Data);
    Footprints both = Footprints::Here(); // or he would be asked on the other phone once more
    both.Add(there);
    both.Save();
    SystemUserSetting::Instance().SetLastSaveId(theirs.SID);
    SaveDataManager::Instance().Flush();
}

bool NetworkManager::HasAllOfHere() const { return Footprints::In(*further->Data).Include(Footprints::Here()); }

// Another phone has gone on, so its progress takes the place of this one's, as a whole. All that is in a scene lives on
// the progress with which it began, so that happens between two scenes. Only the title is ready for it.
Routine NetworkManager::Replace(ApiAccountDataListUpdateNotify progress, bool& staysHere) {
    const std::string account = handler->GetGameID();
    further = std::move(progress);
    auto isSettled = [] { return IsSettled(); };
    co_await Until(isSettled);
    if (handler->GetGameID() != account) co_return;
    const bool hasBoth = further && !HasAllOfHere();
    if (hasBoth) {
        co_await ChooseTown(*further->Data, staysHere);
        if (staysHere) co_return SaveDataManager::PutAside(*std::exchange(further, {})->Data);
        co_await Until(isSettled);
    }
    if (further && SceneManager::Instance()->CurrentScene() == SceneManager::title) GoOnFromThere();
    if (further)
        co_return void(StartRoutine(hasBoth ? Move([this] { GoOnFromThere(); }, "platform_arrived")
                                            : StartOver("datasync_complete")));
    if (hasBoth) co_return;
    const PlayersAnswer isRead = UIManager::Instance()->ShowMessage(TextHelper::GetText("datasync_complete"));
    co_await isRead;
}

void NetworkManager::GoOnFromThere() {
    townGivenUp(SaveDataManager::Instance().GetAll());
    TakeOver(*std::exchange(further, {}));
}

void NetworkManager::TakeOver(const ApiAccountDataListUpdateNotify& progress) {
    SaveDataManager::Instance().ReplaceAll(*progress.Data, progress.SID);
    if (!SaveDataManager::Instance().HasKey(Footprints::saveKey)) Footprints().Save(); // by an older version
    SaveDataManager::Instance().SendAllAgain();
    state++;
}

// The ranking.

Answer<bool> NetworkManager::SetAddPoint(int round, int point1, int point2, const std::string& name) {
    return Succeeded(Insist(ApiRankBoardSetPointRequest{rankBoard, round, handler->GetGameID(), point1, point2},
                            {.failure = "networkerror_rankingpoint", .name = name}));
}

template <class Notify>
static Answer<RankBoardStateResult> StateOf(const Answer<ApiAnswer<Notify>>& answer) {
    return answer.Read([](auto& answer) {
        if (answer.result.success) return RankBoardStateResult::SUCCESS;
        const bool isUnknown = answer.result.code >= 2001 && answer.result.code <= 2999;
        return isUnknown ? RankBoardStateResult::NO_EXIST_INFO : RankBoardStateResult::FAIL;
    });
}

Answer<RankBoardStateResult> NetworkManager::SetAddPointList(int round, const std::vector<int>& points,
                                                             const std::string& name) {
    return StateOf(AskBriefly(ApiRankBoardSetPointListRequest{rankBoard, round, handler->GetGameID(), points}, name));
}

Answer<bool> NetworkManager::SetNickName(int round, const std::string& name, int kind) {
    return Succeeded(Insist(ApiRankBoardSetUserRequest{rankBoard, round, handler->GetGameID(), name, kind},
                            {.failure = "networkerror_rankingnickname", .repeats = false}));
}

Answer<bool> NetworkManager::SetRankLeave(int round) {
    return Succeeded(Insist(ApiRankBoardSetLeaveRequest{rankBoard, round, handler->GetGameID()},
                            {.failure = "networkerror_rankleave", .repeats = false}));
}

Answer<RankBoardStateResult> NetworkManager::SetRankBoardSetState(int round, int state, const std::string& custom,
                                                                  bool force) {
    const ApiRankBoardSetStateRequest request{rankBoard, round, handler->GetGameID(), state, custom};
    return StateOf(force ? Insist(request, {.failure = "networkerror_grouprewardcustom", .repeats = false})
                         : AskBriefly(request));
}

Answer<ApiAnswer<ApiRankBoardGroupNotify>> NetworkManager::GetRankBoardGroup(int round, bool force) {
    const ApiRankBoardGroupRequest request{rankBoard, round, handler->GetGameID()};
    return force ? Insist(request, {"networkerror_rankinglist"}) : AskBriefly(request);
}

Answer<ApiAnswer<ApiRankBoardInfoNotify>> NetworkManager::GetRankBoardInfo() {
    return AskBriefly(ApiRankBoardInfoRequest{rankBoard});
}

// What features ask.

static std::string Language() { return LanguageFontHelper::GetServerName(LanguageManager::Instance().GetLanguage()); }

Answer<ApiAnswer<ApiAccountPostBoxNotify>> NetworkManager::ApiAccountPostBoxAsync() {
    return Ask(ApiAccountPostBoxRequest{handler->GetGameID(), Language()});
}

Answer<ApiAnswer<ApiAccountPostBoxRewardNotify>> NetworkManager::ApiAccountPostBoxRewardAsync(const std::string& id) {
    return Ask(ApiAccountPostBoxRewardRequest{handler->GetGameID(), id});
}

Answer<ApiAnswer<ApiAppNoticeNotify>> NetworkManager::ApiAppNoticeAsync() {
    return Ask(ApiAppNoticeRequest{handler->GetGameID(), Language()});
}

Answer<ApiAnswer<ApiAppConfigNotify>> NetworkManager::ApiAppConfigAsync(const std::map<std::string, int>& sets) {
    return Ask(ApiAppConfigRequest{sets});
}

Answer<ApiAnswer<ApiGoodsOrderNotify>> NetworkManager::ApiAppGoodsOrderAsync() {
    return Ask(ApiGoodsOrderRequest{handler->GetGameID()});
}

Answer<ApiAnswer<BaseNotify>> NetworkManager::ApiPayVerifyZelk(const ApiPayVerifyZelkRequest& payment) {
    return Ask(payment);
}

Answer<ApiAnswer<BaseNotify>> NetworkManager::ApiDateTime() { return Ask(ApiGameDateTimeRequest()); }

void NetworkManager::ApiAccountEventLog(const std::string& name, const std::string& action,
                                        const AppEventLog::Parameters& parameters) {
    AccountEventLogData record{.eventName = name, .param = parameters};
    if (!action.empty()) record.action = action;
    handler->ApiAccountEventLogAdd(std::move(record));
}

void NetworkManager::ApiSystemLog(LOG_TYPE type, const std::string& message, const std::string& trace) {
    const AppSystemLogData record{type, message, trace};
    handler->ApiAppSystemLogAdd(record);
    if (AdsManager::Consent() == true) OutsideServices::call("CrashReports.log", {{"line", ToText(record)}});
}

void NetworkManager::SendLogMessage(const std::string& kind, const std::string& message, const std::string& detail) {
    handler->ApiLogMessageWrite(kind, message, detail);
    handler->ApiLogMessageFlush();
}
