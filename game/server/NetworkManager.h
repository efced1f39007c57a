#pragma once

#include "game/core/AppEventLog.h"
#include "game/core/SaveDataManager.h"
#include "game/server/ApiMessageHandler.h"
#include "game/ui/Question.h"

enum class RankBoardStateResult { SUCCESS, FAIL, NO_EXIST_INFO };

// All that the game asks of its server:
//
//   auto answer = co_await NetworkManager::Instance()->ApiAccountPostBoxAsync();
//   if (answer->notify) Show(answer->notify->PostBoxList); // else answer->result says why not
//
// The account and the ranking are the player's own business. He waits for those, hears what went wrong, and tries again
// or goes on without: nothing may depend on the server that can't be made up for later. For all else, such as the copy
// of his progress, he never waits.
class NetworkManager : public AutoCreatedComponentSingleton<NetworkManager> {
    COMPONENT(NetworkManager, AutoCreatedComponentSingleton<NetworkManager>)

public:
    // Without an address in the settings, as in tests, all calls fail and nobody hears of it.
    static bool HasServer() { return !AssetSingleton<ServerSettings>::Instance().address.empty(); }
    // Logged in. If not, the game is played on this device, and tries again by itself with each save for the server.
    bool IsOnline() const { return !access.empty(); }
    // With which somebody opened the game. The server hears of it once.
    inline static std::string deepLink;

    // For those who have no account. What they have played belongs to it from now on. Successed if there is one; or why
    // the player goes on without.
    Answer<ErrorType> ApiAccountCreate();
    // Successed, once it is clear whether another device has come further; NotExistsUser if the account was deleted, of
    // which the player hears next; or why he goes on without the server.
    Answer<ErrorType> ApiAccountLogin();
    // If the server has deleted it, it is forgotten here, too, on the way to the title. Whoever keeps something of an
    // account beside the progress hears whose.
    Answer<bool> ApiAccountDelete();
    inline static Event<const std::string&> accountForgotten;
    // Ties a platform's user to the account. If he has another one already he may go on with that, from the title.
    Answer<bool> ApiAccountPlatformSync(PLATFORM_TYPE platform, const std::string& platformId);
    // For pages that have to know who opens them. Empty if there is none.
    Answer<std::string> ApiAppTokenGenerate();

    // The copy of the progress: SaveDataManager calls it. Where another phone has gone on with the town, the first save
    // after a login is refused, and one of the two towns makes way. Whoever has something in it that mustn't get lost
    // hears of that before.
    inline static Event<const SaveDataManager::Texts& /*town*/> townGivenUp;
    void UserDataUpdate(const SaveDataManager::Texts& data, const std::string& gameId, int saveId,
                        SaveDataManager::Done done);

    // The ranking in one of its rounds. With `force` the player waits and hears what goes wrong. If he has lost the
    // access meanwhile there is no answer, as the scene ends. Without it, somebody answers within ten seconds; whoever
    // has him wait for that covers the screen himself.
    //
    // Points bear a name, which is saved with them: RandomLetters(8). Until they have arrived they are sent again as
    // they were, under that name, and the server counts them once. New ones go out after them, under another name.
    Answer<bool> SetAddPoint(int round, int point1, int point2, const std::string& name);
    Answer<RankBoardStateResult> SetAddPointList(int round, const std::vector<int>& points, const std::string& name);
    Answer<bool> SetNickName(int round, const std::string& name, int kind);
    Answer<bool> SetRankLeave(int round);
    Answer<RankBoardStateResult> SetRankBoardSetState(int round, int state, const std::string& custom, bool force);
    // Without a `UserRank` the server has lost him, with its file perhaps: he joins again, and sends his total anew.
    Answer<ApiAnswer<ApiRankBoardGroupNotify>> GetRankBoardGroup(int round, bool force);
    Answer<ApiAnswer<ApiRankBoardInfoNotify>> GetRankBoardInfo();

    // What else features ask. One attempt each, and the player hears of no failure.
    Answer<ApiAnswer<ApiAccountPostBoxNotify>> ApiAccountPostBoxAsync();
    Answer<ApiAnswer<ApiAccountPostBoxRewardNotify>> ApiAccountPostBoxRewardAsync(const std::string& postBoxId);
    Answer<ApiAnswer<ApiAppNoticeNotify>> ApiAppNoticeAsync();
    Answer<ApiAnswer<ApiAppConfigNotify>> ApiAppConfigAsync(const std::map<std::string, int>& sets);
    Answer<ApiAnswer<ApiGoodsOrderNotify>> ApiAppGoodsOrderAsync();
    Answer<ApiAnswer<BaseNotify>> ApiPayVerifyZelk(const ApiPayVerifyZelkRequest& payment);
    Answer<ApiAnswer<BaseNotify>> ApiDateTime();

    // For those who make the game. These go out in batches, and wait for better times if need be.
    void ApiAccountEventLog(const std::string& name, const std::string& action = "",
                            const AppEventLog::Parameters& parameters = {});
    void ApiSystemLog(LOG_TYPE type, const std::string& message, const std::string& trace);
    void ApiSystemErrorLog(const std::string& message, const std::string& trace) {
        ApiSystemLog(LOG_TYPE::ERROR, message, trace);
    }
    void SendLogMessage(const std::string& kind, const std::string& message, const std::string& detail = "");

private:
    // What the player hears of a failure, and whether he may try again. The title has no cover: it shows by itself how
    // far it is, and who doesn't answer.
    struct Manner {
        std::string failure;
        bool repeats = true, covers = true;
        std::string name = {}; // of what may arrive only once
    };
    template <class Request>
    using AnswerTo = Answer<ApiAnswer<typename Request::Notify>>;

    void InstanceCreated() override;

    // One attempt, of which the player hears nothing.
    template <class Request>
    AnswerTo<Request> Ask(const Request& request, const std::string& name = "");
    // For those who don't wait for ever.
    template <class Request>
    AnswerTo<Request> AskBriefly(const Request& request, const std::string& name = "");
    template <class Request>
    Routine LosePatience(AnswerTo<Request> answer);
    // The player waits for it.
    template <class Request>
    AnswerTo<Request> Insist(const Request& request, const Manner& manner);
    template <class Request>
    Routine InsistUntilAnswered(Request request, Manner manner, AnswerTo<Request> done);
    Question Explain(const ApiResult& result, const std::string& failure) const;

    Routine InTurn(Routine next);
    // The title tells the player what goes wrong, later attempts don't.
    template <class Request>
    AnswerTo<Request> Knock(const Request& request, bool isTold, const char* failure);
    Routine Create(bool isTold, Answer<ErrorType> done);
    Routine Login(bool isTold, Answer<ErrorType> done);
    Routine GiveUp();
    void TryLogin();
    Routine KeepTrying();
    void ComeBack();
    Routine Link(ApiAccountPlatformSyncRequest request, Answer<bool> done);
    Routine Save(ApiAccountDataListUpdateRequest request, SaveDataManager::Done done);
    Routine Settle(ApiAccountDataListUpdateNotify theirs, bool& staysHere);
    Routine Replace(ApiAccountDataListUpdateNotify progress, bool& staysHere);
    bool HasAllOfHere() const;
    void GoOnFromThere();
    Routine StartOver(std::string reason);
    Routine Move(std::function<void()> change, std::string news);
    void GoToTitle(std::function<void()> change = {});
    void LeaveAccount();
    void ForgetAccount();
    void UseAccess(const std::string& id, const std::string& token);
    void TakeOver(const ApiAccountDataListUpdateNotify& progress);

    Ref<ApiMessageHandler> handler;
    std::string access;     // to the account, while the player is online
    bool isLeaving = false; // the scene ends as soon as the player has read why
    bool isHeldUp = false;  // and one of its steps waits for an answer that won't come
    bool isBack = false;    // from elsewhere, perhaps from the player's other phone
    bool isSaving = false;  // one at a time, or the older one may arrive last
    bool isTaken = false;   // the server has taken a save since the login
    int saves = 0;
    int state = 0;       // another one with each login and each progress that takes over: all has to be sent again
    RoutineHandle login; // one at a time, too
    std::string appToken, appTokenPayload;
    // What another device has saved, and with what the next scene begins.
    std::optional<ApiAccountDataListUpdateNotify> further;
    std::function<void()> onTheWay; // what else happens between the two, on the way to the title
};
