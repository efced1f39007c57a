#pragma once

#include "engine/base/DateTime.h"

#include <map>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

// What the game and its server say to each other. A request `ApiSomethingRequest` is the command "Something", and names
// the record that answers it.
std::string CommandOf(const std::type_info& request);

ENUM(ErrorType, UnknownError = -1, Successed = 0, NetworkError = 1, Maintenance = 900, NotFoundCommand = 1001,
     DataReadError, DataExecuteError, DataConvertError, DataBaseError, NotDataFormat = 1101, NotExistsParameter,
     NotAllowData, NotAllowParameter, AlreadyProcessing, NotExistsUser = 2001, NotExistsData, UsedAlreadyData,
     LimitOverData, NotTargetData, HasAlreadyData, OutOfRangeData, NotValidData, UnavailableData, ExpiredData,
     NotSupportVersion = 2101, AuthenticationFail = 9000, AuthenticationLocked)
ENUM(STORE_TYPE, NONE, GOOGLE, APPLE, SAMSUNG, FACEBOOK)
ENUM(PLATFORM_TYPE, NONE, PLAYGAMES, GAMECENTER, FACEBOOK, GOOGLE, APPLE)
ENUM(LOG_TYPE, INFO, WARNING, ERROR, EXCEPTION)

// How a call went: an ErrorType, or the status of a failed HTTP exchange.
struct ApiResult {
    RECORD(ApiResult)
    ApiResult() = default;
    ApiResult(int code, std::string message) : success(code == 0), code(code), message(std::move(message)) {}
    ApiResult(ErrorType code, std::string message = "") : ApiResult(int(code), std::move(message)) {}

    bool success = false;
    int code = 0;
    std::string message, data;

    bool Is(ErrorType type) const { return code == int(type); }
    bool IsNetworkError() const { return code >= 1 && code <= 599; }
    // Nobody answers, or somebody who isn't this server.
    bool IsAway() const { return IsNetworkError() || code < 0; }
};

// The data of an AuthenticationFail if no other device has the account: the server has only lost who signed in.
inline constexpr const char* nobodyElse = "nobody else";

// Every answer brings the server's clock.
struct BaseNotify {
    RECORD(BaseNotify)
    DateTime Now;
};

// The account. An answer without its names and keys is none, or it would cost the player his own.

struct ApiAccountCreateNotify : BaseNotify {
    EXTENDED_RECORD(ApiAccountCreateNotify, BaseNotify)
    void WasRead();
    std::string GameID, TokenRefresh;
};
struct ApiAccountCreateRequest {
    RECORD(ApiAccountCreateRequest)
    using Notify = ApiAccountCreateNotify;
    std::string OS, Model, Language;
    int GMT = 0;
};

struct ApiAccountLoginNotify : BaseNotify {
    EXTENDED_RECORD(ApiAccountLoginNotify, BaseNotify)
    void WasRead();
    std::string GameID, TokenRefresh, TokenAccess;
    DateTime Create, Login;
    std::vector<std::string> EventList;
};
struct ApiAccountLoginRequest {
    RECORD(ApiAccountLoginRequest)
    using Notify = ApiAccountLoginNotify;
    std::string GameID, MemberID, TokenRefresh, OS, Model, Language;
    int GMT = 0;
    std::string DeepLink;
};

struct ApiAccountDeleteRequest {
    RECORD(ApiAccountDeleteRequest)
    using Notify = BaseNotify;
    std::string GameID;
};

// Without `Apply` the platform's user has another account already, whose id and tokens these are.
struct ApiAccountPlatformSyncNotify : BaseNotify {
    EXTENDED_RECORD(ApiAccountPlatformSyncNotify, BaseNotify)
    void WasRead();
    bool Apply = false;
    std::string GameID, TokenRefresh, TokenAccess;
};
struct ApiAccountPlatformSyncRequest {
    RECORD(ApiAccountPlatformSyncRequest)
    using Notify = ApiAccountPlatformSyncNotify;
    std::string GameID;
    PLATFORM_TYPE PlatformType = PLATFORM_TYPE::NONE;
    std::string PlatformID;
};

// Without `Apply` the server's progress is the newer one, and `Data` all of it. Nobody saves as often as `maxSaveId`:
// more would leave no room to count on.
inline constexpr int maxSaveId = 1'000'000'000;
struct ApiAccountDataListUpdateNotify : BaseNotify {
    EXTENDED_RECORD(ApiAccountDataListUpdateNotify, BaseNotify)
    void WasRead(); // refuses what is neither
    bool Apply = false;
    int SID = 0;
    std::optional<std::map<std::string, std::string>> Data;
};
struct ApiAccountDataListUpdateRequest {
    RECORD(ApiAccountDataListUpdateRequest)
    using Notify = ApiAccountDataListUpdateNotify;
    std::string GameID;
    int SID = 0;
    std::map<std::string, std::string> Data; // what has changed
};

struct ApiGameDateTimeRequest {
    RECORD(ApiGameDateTimeRequest)
    using Notify = BaseNotify;
};

struct ApiAppTokenGenerateNotify : BaseNotify {
    EXTENDED_RECORD(ApiAppTokenGenerateNotify, BaseNotify)
    std::string token;
};
struct ApiAppTokenGenerateRequest {
    RECORD(ApiAppTokenGenerateRequest)
    using Notify = ApiAppTokenGenerateNotify;
    std::string key, payload;
};

// Switches and events.

struct AppConfigData {
    RECORD(AppConfigData)
    std::string Name;
    int SID = 0;
    std::map<std::string, std::string> Data; // JSON texts
};
struct ApiAppConfigNotify : BaseNotify {
    EXTENDED_RECORD(ApiAppConfigNotify, BaseNotify)
    std::map<std::string, AppConfigData> Config;
};
struct ApiAppConfigRequest {
    RECORD(ApiAppConfigRequest)
    using Notify = ApiAppConfigNotify;
    std::map<std::string, int> ConfigName; // the sets with the SIDs that are known here
};

// Mail, notices and goods from outside. Kinds are numbers, so that one that this version doesn't know costs nobody the
// rest of the list.

struct GameRewardItem {
    RECORD(GameRewardItem)
    int id = 0, itemType = 0;
    std::string itemId;
    int itemCount = 0;
};

struct PostBoxData {
    RECORD(PostBoxData)
    std::string ID, GameID;
    int PostType = 0;                               // a POSTBOX_TYPE
    std::map<std::string, std::string> Title, Text; // by language; only the one asked for is sent
    std::vector<GameRewardItem> Rewards;
    std::string TargetID;
    DateTime Expired;
};
struct ApiAccountPostBoxNotify : BaseNotify {
    EXTENDED_RECORD(ApiAccountPostBoxNotify, BaseNotify)
    std::vector<PostBoxData> PostBoxList;
};
struct ApiAccountPostBoxRequest {
    RECORD(ApiAccountPostBoxRequest)
    using Notify = ApiAccountPostBoxNotify;
    std::string GameID, Language;
};

struct ApiAccountPostBoxRewardNotify : BaseNotify {
    EXTENDED_RECORD(ApiAccountPostBoxRewardNotify, BaseNotify)
    std::vector<GameRewardItem> Rewards;
};
struct ApiAccountPostBoxRewardRequest {
    RECORD(ApiAccountPostBoxRewardRequest)
    using Notify = ApiAccountPostBoxRewardNotify;
    std::string GameID, PostBoxID;
};

struct NoticeMainData {
    RECORD(NoticeMainData)
    std::string ID;
    int StoreType = 0, NoticeType = 0; // a STORE_TYPE, a NOTICE_TYPE
    DateTime StartDate, EndDate;
    int Sort = 0;
    std::map<std::string, std::string> Title, Contents; // by language, as in the post box
    std::map<std::string, std::string> Links;           // addresses by the links' names in `Contents`
    std::map<std::string, std::string> Images;
};
struct ApiAppNoticeNotify : BaseNotify {
    EXTENDED_RECORD(ApiAppNoticeNotify, BaseNotify)
    std::vector<NoticeMainData> NoticeList;
};
struct ApiAppNoticeRequest {
    RECORD(ApiAppNoticeRequest)
    using Notify = ApiAppNoticeNotify;
    std::string GameID, Language;
};

struct ApiGoodsOrderNotify : BaseNotify {
    EXTENDED_RECORD(ApiGoodsOrderNotify, BaseNotify)
    std::vector<GameRewardItem> Orders;
};
struct ApiGoodsOrderRequest {
    RECORD(ApiGoodsOrderRequest)
    using Notify = ApiGoodsOrderNotify;
    std::string GameID;
};

struct ApiPayVerifyZelkRequest {
    RECORD(ApiPayVerifyZelkRequest)
    using Notify = BaseNotify;
    std::string user_id, product_id, item_id, receipt_id, pay_id, app_id, member_id, token;
};

// The ranking.

struct ApiRankBoardInfoNotify : BaseNotify {
    EXTENDED_RECORD(ApiRankBoardInfoNotify, BaseNotify)
    int Round = 0;
    int64_t StartDate = 0, EndDate = 0; // ticks in UTC, without the end itself
    std::string CustomJson;
};
struct ApiRankBoardInfoRequest {
    RECORD(ApiRankBoardInfoRequest)
    using Notify = ApiRankBoardInfoNotify;
    std::string BID;
};

struct RankBoardData {
    RECORD(RankBoardData)
    int No = 0;
    std::string GameID, Name;
    int Kind = 0, Total = 0, Point1 = 0, Point2 = 0, Count1 = 0, Count2 = 0, State = 0;
    std::string Custom;
};
struct ApiRankBoardGroupNotify : BaseNotify {
    EXTENDED_RECORD(ApiRankBoardGroupNotify, BaseNotify)
    int Round = 0;
    std::optional<RankBoardData> UserRank; // none for those who haven't joined
    std::vector<RankBoardData> RankList;
};
struct ApiRankBoardGroupRequest {
    RECORD(ApiRankBoardGroupRequest)
    using Notify = ApiRankBoardGroupNotify;
    std::string BID;
    int Round = 0;
    std::string GameID;
};

struct ApiRankBoardSetUserRequest {
    RECORD(ApiRankBoardSetUserRequest)
    using Notify = BaseNotify;
    std::string BID;
    int Round = 0;
    std::string GameID, Name;
    int Kind = 0;
};
struct ApiRankBoardSetPointRequest {
    RECORD(ApiRankBoardSetPointRequest)
    using Notify = BaseNotify;
    std::string BID;
    int Round = 0;
    std::string GameID;
    int Point1 = 0, Point2 = 0;
};
struct ApiRankBoardSetPointListRequest {
    RECORD(ApiRankBoardSetPointListRequest)
    using Notify = BaseNotify;
    std::string BID;
    int Round = 0;
    std::string GameID;
    std::vector<int> PointList;
};
struct ApiRankBoardSetStateRequest {
    RECORD(ApiRankBoardSetStateRequest)
    using Notify = BaseNotify;
    std::string BID;
    int Round = 0;
    std::string GameID;
    int State = 0;
    std::string Custom;
};
struct ApiRankBoardSetLeaveRequest {
    RECORD(ApiRankBoardSetLeaveRequest)
    using Notify = BaseNotify;
    std::string BID;
    int Round = 0;
    std::string GameID;
};

// What the game tells those who make it.

struct AccountEventLogData {
    RECORD(AccountEventLogData)
    DateTime date;
    std::string gameId, eventName;
    std::optional<std::string> action;
    std::map<std::string, Json> param;
};
struct ApiAccountEventLogRequest {
    RECORD(ApiAccountEventLogRequest)
    using Notify = BaseNotify;
    std::vector<AccountEventLogData> LogList;
};

struct AppSystemLogData {
    RECORD(AppSystemLogData)
    LOG_TYPE type = LOG_TYPE::INFO;
    std::string msg, trace;
};
struct ApiAppSystemLogRequest {
    RECORD(ApiAppSystemLogRequest)
    using Notify = BaseNotify;
    std::vector<AppSystemLogData> logList;
};

struct ApiLogMessageRequest {
    RECORD(ApiLogMessageRequest)
    using Notify = BaseNotify;
    std::string message;
};
