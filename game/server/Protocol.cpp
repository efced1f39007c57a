/*
 * Lists the fields of the protocol's records, derives a request's command from its type, and
 * checks those answers that could harm an account or its progress. The checks are the WasRead
 * methods, which look at the filled fields and throw RecordError if the answer can't be used. A
 * field added to a record in the header needs its name in the list here as well.
 */
#include "game/server/Protocol.h"

#include "game/core/Singleton.h"

std::string CommandOf(const std::type_info& request) {
    // Cuts both ends off the type's name: ApiAppNoticeRequest has 19 letters, and 19 - 3 - 7
    // leaves the 9 of "AppNotice". The ends aren't compared, so a request has to be named this
    // way, or its command comes out clipped.
    constexpr std::string_view before = "Api", after = "Request";
    std::string name = ClassName(request);
    return name.substr(before.size(), name.size() - before.size() - after.size());
}

MEMBERS(ApiResult, success, code, message, data)
MEMBERS(BaseNotify, Now)

static void NeedAll(std::initializer_list<std::string_view> texts) {
    // A text that was never filled in is empty too, so one test finds both missing and empty ones.
    if (std::ranges::count(texts, "")) throw RecordError("a part of the account is missing");
}
void ApiAccountCreateNotify::WasRead() { NeedAll({GameID, TokenRefresh}); }
void ApiAccountLoginNotify::WasRead() { NeedAll({GameID, TokenRefresh, TokenAccess}); }
void ApiAccountPlatformSyncNotify::WasRead() {
    // With `Apply` the player keeps the account he has, so these may be empty.
    if (!Apply) NeedAll({GameID, TokenRefresh, TokenAccess});
}

// Lists of answers leave out Now, which BaseNotify lists for itself.
MEMBERS(ApiAccountCreateNotify, GameID, TokenRefresh)
MEMBERS(ApiAccountCreateRequest, OS, Model, Language, GMT)
MEMBERS(ApiAccountLoginNotify, GameID, TokenRefresh, TokenAccess, Create, Login, EventList)
MEMBERS(ApiAccountLoginRequest, GameID, MemberID, TokenRefresh, OS, Model, Language, GMT, DeepLink)
MEMBERS(ApiAccountDeleteRequest, GameID)
MEMBERS(ApiAccountPlatformSyncNotify, Apply, GameID, TokenRefresh, TokenAccess)
MEMBERS(ApiAccountPlatformSyncRequest, GameID, PlatformType, PlatformID)
MEMBERS(ApiAccountDataListUpdateNotify, Apply, SID, Data)
void ApiAccountDataListUpdateNotify::WasRead() {
    // This has to come before the next check: a refusal whose entries are all empty ends up with
    // no data, and is then turned down like one without `Data`.
    if (Data) std::erase_if(*Data, [](auto& entry) { return entry.second.empty(); }); // it was null
    if (!Apply && (!Data || Data->empty())) throw RecordError("the server refused the progress, but has none itself");
    // Checked with and without `Apply`. 0 and 1,000,000,000 pass, -1 and 1,000,000,001 don't.
    if (SID < 0 || SID > maxSaveId) throw RecordError("no save has this number");
}
MEMBERS(ApiAccountDataListUpdateRequest, GameID, SID, Data)
std::vector<RecordMember> ApiGameDateTimeRequest::Members() { return {}; }
MEMBERS(ApiAppTokenGenerateNotify, token)
MEMBERS(ApiAppTokenGenerateRequest, key, payload)

MEMBERS(AppConfigData, Name, SID, Data)
MEMBERS(ApiAppConfigNotify, Config)
MEMBERS(ApiAppConfigRequest, ConfigName)

MEMBERS(GameRewardItem, id, itemType, itemId, itemCount)
MEMBERS(PostBoxData, ID, GameID, PostType, Title, Text, Rewards, TargetID, Expired)
MEMBERS(ApiAccountPostBoxNotify, PostBoxList)
MEMBERS(ApiAccountPostBoxRequest, GameID, Language)
MEMBERS(ApiAccountPostBoxRewardNotify, Rewards)
MEMBERS(ApiAccountPostBoxRewardRequest, GameID, PostBoxID)
MEMBERS(NoticeMainData, ID, StoreType, NoticeType, StartDate, EndDate, Sort, Title, Contents, Links, Images)
MEMBERS(ApiAppNoticeNotify, NoticeList)
MEMBERS(ApiAppNoticeRequest, GameID, Language)
MEMBERS(ApiGoodsOrderNotify, Orders)
MEMBERS(ApiGoodsOrderRequest, GameID)
MEMBERS(ApiPayVerifyZelkRequest, user_id, product_id, item_id, receipt_id, pay_id, app_id, member_id, token)

MEMBERS(ApiRankBoardInfoNotify, Round, StartDate, EndDate, CustomJson)
MEMBERS(ApiRankBoardInfoRequest, BID)
MEMBERS(RankBoardData, No, GameID, Name, Kind, Total, Point1, Point2, Count1, Count2, State, Custom)
MEMBERS(ApiRankBoardGroupNotify, Round, UserRank, RankList)
MEMBERS(ApiRankBoardGroupRequest, BID, Round, GameID)
MEMBERS(ApiRankBoardSetUserRequest, BID, Round, GameID, Name, Kind)
MEMBERS(ApiRankBoardSetPointRequest, BID, Round, GameID, Point1, Point2)
MEMBERS(ApiRankBoardSetPointListRequest, BID, Round, GameID, PointList)
MEMBERS(ApiRankBoardSetStateRequest, BID, Round, GameID, State, Custom)
MEMBERS(ApiRankBoardSetLeaveRequest, BID, Round, GameID)

MEMBERS(AccountEventLogData, date, gameId, eventName, action, param)
MEMBERS(ApiAccountEventLogRequest, LogList)
MEMBERS(AppSystemLogData, type, msg, trace)
MEMBERS(ApiAppSystemLogRequest, logList)
MEMBERS(ApiLogMessageRequest, message)
