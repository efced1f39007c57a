#include "server/GameServer.h"

#include "engine/base/Crypto.h"
#include "game/core/Singleton.h"
#include "game/core/SystemUserSetting.h"
#include "game/platform/StandInStore.h"
#include "game/platform/ZelkManager.h"
#include "game/shop/LastingPurchase.h"

#include <fstream>
#include <random>
#include <ranges>

MEMBERS(ServerFault, code, status, body, after, lost, times)
MEMBERS(ServerRules, minimumVersion, maintenance, newcomers, blocked, orders, faults)

static std::filesystem::path FolderOf(const std::filesystem::path& file) {
    return file == ":memory:" ? "" : std::filesystem::absolute(file).parent_path();
}

GameServer::GameServer(const std::filesystem::path& file, ServerOf whom)
    : isClockTrue(whom == ServerOf::Everybody),
      whom(whom),
      settings(AssetSingleton<ServerSettings>::Instance()),
      standInsKey(StandInStore::Key()),
      envelope(settings),
      database(file),
      folder(FolderOf(file)) {
    OpenFile();
    ReadKeys();
    ReadRules();
    On(this, &GameServer::Create, For::Anybody);
    On(this, &GameServer::Login, For::Anybody);
    On(this, &GameServer::Delete);
    On(this, &GameServer::Link);
    On(this, &GameServer::Save);
    On(this, &GameServer::Config, For::Anybody);
    On(this, &GameServer::Notices);
    On(this, &GameServer::Posts);
    On(this, &GameServer::PostReward);
    On(this, &GameServer::Orders);
    On(this, &GameServer::Verify);
    On(this, &GameServer::Token);
    On(this, &GameServer::Clock, For::Anybody);
    On(this, &GameServer::Keep<ApiAccountEventLogRequest>, For::Anybody);
    On(this, &GameServer::Keep<ApiAppSystemLogRequest>, For::Anybody);
    On(this, &GameServer::Keep<ApiLogMessageRequest>, For::Anybody);
    On(&ranking, &RankBoards::Info);
    On(&ranking, &RankBoards::Group);
    On(&ranking, &RankBoards::Join);
    On(&ranking, &RankBoards::AddPoints);
    On(&ranking, &RankBoards::AddPointList);
    On(&ranking, &RankBoards::SetState);
    On(&ranking, &RankBoards::Leave);
}

void GameServer::OpenFile() {
    // Killed at any moment it keeps everything.
    database.Run("PRAGMA journal_mode = WAL");
    database.Run("PRAGMA synchronous = NORMAL");
    // With many players that takes too long.
    if (whom == ServerOf::ThisDevice && database.Run("PRAGMA quick_check(1)")[0][0] != "ok")
        throw std::runtime_error("The file is damaged");
    // An account's `sid` is that of its last save, or -1.
    database.AddTable("accounts",
                      "id TEXT PRIMARY KEY, refresh TEXT, access TEXT, created TEXT, sid INTEGER DEFAULT -1");
    database.AddTable("saves", "account TEXT, key TEXT, value TEXT, PRIMARY KEY (account, key)");
    // Those whose next save takes the place of the last one, instead of adding to it.
    database.AddTable("newcomers", "account TEXT PRIMARY KEY");
    database.AddTable("deleted", "account TEXT PRIMARY KEY");
    // Who logged in, as the publisher has sealed it. Nobody has looked at the seal yet.
    database.AddTable("members", "account TEXT PRIMARY KEY, member TEXT");
    database.AddTable("links", "platform INTEGER, user TEXT, account TEXT, PRIMARY KEY (platform, user)");
    database.AddTable("payments", "receipt TEXT PRIMARY KEY, account TEXT, time TEXT"); // when it was first heard of
    database.AddTable("logs", "time TEXT, command TEXT, log TEXT");
    database.Run("CREATE INDEX IF NOT EXISTS kinds ON logs (command)");
    database.Run("CREATE INDEX IF NOT EXISTS linked ON links (account)");
    database.Run("CREATE INDEX IF NOT EXISTS payers ON payments (account)");
    // What a power cut takes back the game makes up for with its next start, but until then the player's other phone
    // would meet half a save.
    if (whom == ServerOf::Everybody) database.OpenLog();
}

static std::string ReadKey(const std::filesystem::path& file) {
    std::string key;
    std::ifstream(file) >> key;
    if (key.empty()) throw std::runtime_error(file.string() + " is empty, or closed to this server's user");
    return key;
}

// Its own is made at the first start, unless somebody has put his there.
void GameServer::ReadKeys() {
    if (folder.empty()) return void(ownKey = RandomLetters(32)); // a file in memory
    if (const auto publishers = folder / "publisher-key"; std::filesystem::exists(publishers))
        publishersKey = ReadKey(publishers);
    else if (whom == ServerOf::Everybody)
        LogWarning("There is no publisher-key: whoever plays on this machine can say that he is anybody");
    const auto file = folder / "server-key";
    std::error_code none; // or one that a kill has left empty
    if (!std::filesystem::exists(file) || std::filesystem::file_size(file, none) == 0) {
        std::ofstream made(file);
        using std::filesystem::perms;
        std::filesystem::permissions(file, perms::owner_read | perms::owner_write);
        made << RandomLetters(32) << '\n';
    }
    ownKey = ReadKey(file);
}

GameServer::Reply GameServer::Answer(const std::string& body, const std::string& name, const std::string& address) {
    std::optional<Call> call;
    ApiResult result;
    try {
        auto [sender, command] = envelope.OpenRequest(body);
        Json data = ParseJson(command.data);
        call = Call{std::move(sender), std::move(command), std::move(data), name, address};
    } catch (const std::exception& error) {
        result = {ErrorType::DataReadError, error.what()};
    }
    std::optional<ServerFault> fault;
    std::unique_lock lock(oneAtATime);
    if (call) {
        ReadRules();
        fault = NextFault(call->command.cmd);
        if (fault) closing.wait_for(lock, std::chrono::duration<double>(fault->after), [this] { return isClosed; });
        result = fault && fault->code ? ApiResult(fault->code, "") : Do(*call);
    }
    if (!result.success) doorman.TurnDown(address, NameOf(ErrorType(result.code)));
    doorman.Report();
    lock.unlock();
    if (result.success && !Contain("Waiting for the disk", [this] { database.Sync(); }))
        result = ErrorType::DataExecuteError;
    if (fault && fault->lost) return {"", 504};
    if (fault && (fault->status || !fault->body.empty())) return {fault->body, fault->status ? fault->status : 200};
    return {envelope.SealAnswer(result)};
}

void GameServer::Close() {
    std::lock_guard lock(oneAtATime);
    isClosed = true;
    closing.notify_all();
}

// Those of the game, and what the file beside the database says otherwise.
void GameServer::ReadRules() {
    const auto own = folder / "server-rules.json";
    auto textOf = [](const std::filesystem::path& file) -> std::string {
        try {
            return Content::ReadText(file);
        } catch (const ContentError&) {
            return ""; // somebody else's, perhaps; such rules can't be read
        }
    };
    std::vector<std::string> texts{textOf(Content::Path("server", "Rules.json"))};
    std::error_code error;
    if (std::filesystem::exists(own, error)) texts.push_back(textOf(own));
    const bool isStart = rulesTexts.empty();
    if (texts == std::exchange(rulesTexts, texts)) return;
    auto read = [&] {
        ServerRules fresh;
        for (auto& text : texts) ReadValue(ParseJson(text), fresh);
        rules = std::move(fresh);
    };
    if (Contain("Reading " + own.string(), [&] { ReadExactly(read); })) return;
    if (isStart) throw std::runtime_error("There are no rules to go by");
    LogWarning("The last rules hold until it can be read");
}

std::optional<ServerFault> GameServer::NextFault(const std::string& command) {
    for (auto& name : {command, std::string()})
        if (auto found = rules.faults.find(name); found != rules.faults.end() && found->second.times-- > 0)
            return found->second;
    return {};
}

ApiResult GameServer::Do(const Call& call) {
    const ApiCommand& command = call.command;
    ApiResult result(ErrorType::Successed);
    try {
        if (call.sender.aid != appId) throw Refusal{ErrorType::NotAllowData};
        if (auto& pause = rules.maintenance; pause && pause->StartDate <= clock() && clock() < pause->EndDate)
            throw Refusal{ErrorType::Maintenance, ToText(*pause)};
        if (command.ver != ApiCommand().ver || SystemUserSetting::IsVersionLower(command.aver, rules.minimumVersion))
            throw Refusal{ErrorType::NotSupportVersion};
        auto found = commands.find(command.cmd);
        if (found == commands.end()) throw Refusal{ErrorType::NotFoundCommand};
        result.data = database.InOneGo([&] { return found->second(call); });
    } catch (const Refusal& refusal) {
        result = {refusal.reason, NameOf(refusal.reason)};
        result.data = refusal.data;
    } catch (const std::exception& error) {
        if (doorman.IsNews(error.what())) LogError("A request failed: {}", error.what());
        result = ErrorType::DataExecuteError;
    }
    return result;
}

template <class Request>
static Request Read(const Json& data) {
    Request request;
    try {
        ReadValue(data, request);
        for (auto& member : request.Members())
            if (!data.contains(member.name)) throw Refusal{ErrorType::NotExistsParameter};
    } catch (const std::exception&) {
        throw Refusal{ErrorType::DataReadError};
    }
    return request;
}

// Whom a request is about. Those that don't say it are about who sends them.
template <class Request>
static const std::string& AccountOf(const Request& request, const ApiSignature& sender) {
    if constexpr (requires { request.GameID; }) return request.GameID;
    if constexpr (requires { request.user_id; }) return request.user_id;
    return sender.uid;
}

template <class Owner, class Request, class... Caller>
void GameServer::On(Owner* owner, typename Request::Notify (Owner::*answer)(const Request&, Caller...), For whom) {
    commands[CommandOf(typeid(Request))] = [=, this](const Call& call) {
        const auto request = Read<Request>(call.data);
        const std::string& account = AccountOf(request, call.sender);
        if (rules.blocked.contains(account)) throw Refusal{ErrorType::AuthenticationLocked};
        if (whom == For::Players) CheckAccess(account, call.sender.token);
        typename Request::Notify notify;
        // All else may be asked as often as one likes.
        constexpr bool addsUp = std::is_same_v<Request, ApiRankBoardSetPointRequest> ||
                                std::is_same_v<Request, ApiRankBoardSetPointListRequest>;
        bool isNew = true;
        if constexpr (addsUp) isNew = ranking.IsNew(request.Round, account, call.name);
        if (isNew) notify = (owner->*answer)(request, static_cast<Caller>(call)...);
        if (isClockTrue) notify.Now = clock();
        return ToText(notify);
    };
}

void GameServer::AddAccount(const std::string& id, const std::string& secret) {
    database.Run("INSERT INTO accounts (id, refresh, created) VALUES (?, ?, ?)", {id, secret, clock().Text()});
}

// What his phone signs in with. By the seal the server knows its own word, even if its file is older than the account.
std::string GameServer::TokenFor(const std::string& id, const std::string& secret) const {
    return secret + "." + ToBase64Url(HmacSha256(ownKey, id + "|" + secret));
}

// Whoever played on this account until now has to log in again. His changes were made to what may not be the last
// state any more.
std::string GameServer::NewAccess(const std::string& id) {
    std::string access = RandomLetters(32);
    database.Run("UPDATE accounts SET access = ? WHERE id = ?", {access, id});
    database.Run("INSERT OR IGNORE INTO newcomers VALUES (?)", {id});
    return access;
}

bool GameServer::IsDeleted(const std::string& id) {
    return !database.Run("SELECT account FROM deleted WHERE account = ?", {id}).empty();
}

void GameServer::CheckAccess(const std::string& id, const std::optional<std::string>& token) {
    auto account = database.Run("SELECT access FROM accounts WHERE id = ?", {id});
    if (account.empty() && IsDeleted(id)) throw Refusal{ErrorType::NotExistsUser};
    if (account.empty() || account[0][0].empty()) throw Refusal{ErrorType::AuthenticationFail, nobodyElse};
    if (!token || !IsSame(account[0][0], *token)) throw Refusal{ErrorType::AuthenticationFail};
}

// One that can be read out to somebody, such as "4K7Q-M2XD".
static std::string ReadableId() {
    constexpr std::string_view letters = "23456789ABCDEFGHJKMNPQRSTUVWXYZ";
    std::random_device chance;
    std::uniform_int_distribution<size_t> letter(0, letters.size() - 1);
    std::string id = "1234-5678";
    for (char& each : id)
        if (each != '-') each = letters[letter(chance)];
    return id;
}

ApiAccountCreateNotify GameServer::Create(const ApiAccountCreateRequest&, const Call& call) {
    ApiAccountCreateNotify notify;
    do notify.GameID = ReadableId();
    while (IsDeleted(notify.GameID) || !database.Run("SELECT id FROM accounts WHERE id = ?", {notify.GameID}).empty());
    const std::string secret = RandomLetters(32);
    doorman.LetIn(call.address, rules.newcomers);
    AddAccount(notify.GameID, secret);
    notify.TokenRefresh = TokenFor(notify.GameID, secret);
    return notify;
}

static bool IsId(const std::string& text) {
    constexpr size_t today = 9, once = 16; // letters
    return (text.size() == today || text.size() == once) &&
           std::ranges::all_of(text, [](unsigned char letter) { return std::isalnum(letter) || letter == '-'; });
}

ApiAccountLoginNotify GameServer::Login(const ApiAccountLoginRequest& request, const Call& call) {
    if (request.GameID.empty() || request.TokenRefresh.empty()) throw Refusal{ErrorType::NotExistsParameter};
    if (IsDeleted(request.GameID)) throw Refusal{ErrorType::NotExistsUser};
    // Older versions gave phones no more than the secret.
    const std::string secret = request.TokenRefresh.substr(0, request.TokenRefresh.find('.'));
    const std::string token = TokenFor(request.GameID, secret);
    auto find = [&] { return database.Run("SELECT refresh, created FROM accounts WHERE id = ?", {request.GameID}); };
    auto account = find();
    if (account.empty()) {
        if (!IsId(request.GameID)) throw Refusal{ErrorType::NotAllowParameter};
        // Strangers may know his id. Who has nothing better, such as who has played with his game's own server until
        // now, moves into a new account with all that his phone has.
        if (whom == ServerOf::Everybody && !IsSame(token, request.TokenRefresh)) {
            const auto made = Create({}, call);
            auto moved = request;
            moved.GameID = made.GameID;
            moved.TokenRefresh = made.TokenRefresh;
            return Login(moved, call);
        }
        // This server's file was lost. That must not cost the player what his phone still has.
        AddAccount(request.GameID, secret);
        account = find();
    }
    if (!IsSame(account[0][0], secret)) throw Refusal{ErrorType::AuthenticationFail};

    ApiAccountLoginNotify notify;
    notify.GameID = request.GameID;
    notify.TokenRefresh = token; // stays the same: the answer may get lost
    notify.TokenAccess = NewAccess(request.GameID);
    database.Run("INSERT OR REPLACE INTO members VALUES (?, ?)", {request.GameID, request.MemberID});
    KeepLink(request.GameID, call);
    notify.Create = DateTime::ParseUtc(account[0][1]).value_or(DateTime());
    notify.Login = clock();
    return notify;
}

// Of a town that he is about to leave: what he has paid for there and never got, as all answers were lost. It is for
// whatever town his store tells of it next.
void GameServer::ForgetUndelivered(const std::string& account) {
    database.Run(
        "DELETE FROM payments WHERE account = ?1 AND NOT EXISTS (SELECT * FROM saves WHERE account = ?1 AND key = ?2 "
        "AND instr(value, json_quote(receipt)))",
        {account, UserShopData::saveKey});
}

BaseNotify GameServer::Delete(const ApiAccountDeleteRequest& request) {
    ForgetUndelivered(request.GameID);
    database.Run("DELETE FROM accounts WHERE id = ?", {request.GameID});
    database.Run(
        "DELETE FROM counted_points WHERE account = ?1 AND round IN (SELECT round FROM racers WHERE account = ?1)",
        {request.GameID});
    for (std::string table : {"saves", "newcomers", "links", "members", "racers"})
        database.Run("DELETE FROM " + table + " WHERE account = ?", {request.GameID});
    database.Run("DELETE FROM logs WHERE instr(log, ?)", {request.GameID});
    database.Run("UPDATE payments SET account = '' WHERE account = ?", {request.GameID}); // each still counts once
    // Or the player's other devices would bring it back.
    database.Run("INSERT INTO deleted VALUES (?)", {request.GameID});
    return {};
}

// The key of the stand-ins is in every game, so it counts for games on this machine only.
bool GameServer::HasPublisher(const Call& call) const { return !publishersKey.empty() || call.address.empty(); }

// By what the publisher seals.
const std::string& GameServer::PublishersKey(const Call& call) const {
    if (!HasPublisher(call)) throw std::runtime_error("publisher-key is missing for payments, links and support");
    return publishersKey.empty() ? standInsKey : publishersKey;
}

// As such tokens count time.
static int64_t SecondsSince1970(DateTime time) { return (time - DateTime::Of(1970, 1, 1)).ticks / TimeSpan::second; }

namespace {
struct Member {
    RECORD(Member, sub, exp)
    std::string sub;
    int64_t exp = INT64_MAX; // until then it counts
};
} // namespace

// Who plays on it: "GOOGLE|anna", or nobody if the publisher hasn't said so.
std::string GameServer::MemberOf(const std::string& account, const Call& call) {
    const auto sealed = database.Run("SELECT MAX(member) FROM members WHERE account = ?", {account})[0][0];
    const auto text = OpenToken(sealed, PublishersKey(call));
    const auto member = text ? TryFromText<Member>(*text) : std::nullopt;
    return member && SecondsSince1970(clock()) < member->exp ? member->sub : "";
}

// His phone shows him as signed in over there, so his next one has to find this town. The link may have gone with the
// account that he had before, or be younger than a copy that was put back.
void GameServer::KeepLink(const std::string& account, const Call& call) {
    if (!HasPublisher(call)) return;
    const std::string member = MemberOf(account, call);
    for (auto platform : EnumValues<LoginPlatform>())
        if (const auto provider = ZelkManager::ProviderOf(platform) + "|";
            platform != LoginPlatform::NONE && member.starts_with(provider))
            database.Run("INSERT OR IGNORE INTO links VALUES (?, ?, ?)",
                         {std::to_string(int(platform)), member.substr(provider.size()), account});
}

ApiAccountPlatformSyncNotify GameServer::Link(const ApiAccountPlatformSyncRequest& request, const Call& call) {
    if (request.PlatformType == PLATFORM_TYPE::NONE || request.PlatformID.empty())
        throw Refusal{ErrorType::NotAllowParameter};
    // Or whoever knows a user's name over there could take his town.
    const std::string provider = ZelkManager::ProviderOf(LoginPlatform(request.PlatformType));
    if (MemberOf(request.GameID, call) != provider + "|" + request.PlatformID) throw Refusal{ErrorType::NotTargetData};
    Database::Row user{std::to_string(int(request.PlatformType)), request.PlatformID};
    auto link = database.Run("SELECT account FROM links WHERE platform = ? AND user = ?", user);

    ApiAccountPlatformSyncNotify notify;
    notify.Apply = link.empty() || link[0][0] == request.GameID;
    if (link.empty()) database.Run("INSERT INTO links VALUES (?, ?, ?)", {user[0], user[1], request.GameID});
    notify.GameID = notify.Apply ? request.GameID : link[0][0];
    if (!notify.Apply) ForgetUndelivered(request.GameID);
    auto tokens = database.Run("SELECT refresh, access FROM accounts WHERE id = ?", {notify.GameID});
    notify.TokenRefresh = TokenFor(notify.GameID, tokens[0][0]);
    // His other phone plays on: he may yet stay here. Since a copy was put back there may be none.
    notify.TokenAccess = tokens[0][1].empty() ? NewAccess(notify.GameID) : tokens[0][1];
    return notify;
}

ApiAccountDataListUpdateNotify GameServer::Save(const ApiAccountDataListUpdateRequest& request) {
    if (request.SID < 0 || request.SID > maxSaveId) throw Refusal{ErrorType::NotAllowParameter};
    std::map<std::string, std::string> saved;
    for (auto& row : database.Run("SELECT key, value FROM saves WHERE account = ?", {request.GameID}))
        saved[row[0]] = row[1];
    int sid = std::stoi(database.Run("SELECT sid FROM accounts WHERE id = ?", {request.GameID})[0][0]);

    auto isSaved = [&](auto& entry) {
        auto found = saved.find(entry.first);
        return found != saved.end() && found->second == entry.second;
    };
    ApiAccountDataListUpdateNotify notify;
    const bool hasNone = std::ranges::all_of(saved, [](auto& entry) { return entry.second.empty(); });
    // The same once more: the answer got lost.
    const bool isSame = request.SID == sid && std::ranges::all_of(request.Data, isSaved);
    notify.Apply = request.SID > sid || isSame || hasNone;
    if (!notify.Apply) {
        notify.SID = sid;
        notify.Data = std::move(saved);
        return notify;
    }
    notify.SID = request.SID;
    // Who has just come sends all that he has. What others had beyond that isn't part of it.
    if (!request.Data.empty() &&
        !database.Run("DELETE FROM newcomers WHERE account = ? RETURNING account", {request.GameID}).empty()) {
        database.Run("DELETE FROM saves WHERE account = ?", {request.GameID});
        saved.clear();
    }
    for (auto& [key, value] : request.Data) {
        saved[key] = value;
        database.Run("INSERT OR REPLACE INTO saves VALUES (?, ?, ?)", {request.GameID, key, value});
    }
    size_t size = 0;
    for (auto& [key, value] : saved) size += key.size() + value.size();
    // A phone has to be able to send all of it at once, where each quotation mark takes more room.
    if (size > Envelope::maxSave / 2 || saved.size() > Envelope::maxValues / 4) throw Refusal{ErrorType::LimitOverData};
    database.Run("UPDATE accounts SET sid = ? WHERE id = ?", {std::to_string(request.SID), request.GameID});
    return notify;
}

ApiAppConfigNotify GameServer::Config(const ApiAppConfigRequest& request) {
    ApiAppConfigNotify notify;
    auto sets =
        Content::Read<std::map<std::string, std::map<std::string, Json>>>(Content::Path("server", "Config.json"));
    for (auto& [set, known] : request.ConfigName) {
        auto& values = sets[set]; // none if the makers have taken it out
        // Its number changes with whatever changes in it.
        AppConfigData data{set, int(std::hash<std::string>()(ToText(values)) % INT32_MAX)};
        for (auto& [name, value] : values) data.Data[name] = DumpJson(value);
        if (known != data.SID) notify.Config[set] = std::move(data);
    }
    return notify;
}

static void KeepOneLanguage(std::map<std::string, std::string>& texts, const std::string& language) {
    for (std::string each : {language, std::string("EN")})
        if (auto text = texts.find(each); text != texts.end()) {
            texts = {{each, text->second}};
            return;
        }
}

namespace {
// News that come back, such as each week.
struct Notice : NoticeMainData {
    EXTENDED_RECORD(Notice, NoticeMainData, every, days, beforeMaintenance)
    int every = 0;                  // so many days after the start the next one begins
    double days = 1;                // for so long
    bool beforeMaintenance = false; // then, and only if there will be one
};

// A post for each player, so many days after he has come, or for all of them at once.
struct Post : PostBoxData {
    EXTENDED_RECORD(Post, PostBoxData, day, StartDate, days)
    int day = 0;
    std::optional<DateTime> StartDate;
    int days = 30; // for so long
};
} // namespace

ApiAppNoticeNotify GameServer::Notices(const ApiAppNoticeRequest& request) {
    ApiAppNoticeNotify notify;
    for (auto& notice : Content::Read<std::vector<Notice>>(Content::Path("server", "Notices.json"))) {
        if (notice.every > 0 && clock() > notice.StartDate) {
            const int64_t times = (clock() - notice.StartDate).ticks / (notice.every * TimeSpan::day);
            notice.StartDate = notice.StartDate.AddDays(double(times * notice.every));
            notice.ID += fmt::format("_{}", times);
        }
        if (notice.beforeMaintenance) {
            if (!rules.maintenance) continue;
            notice.StartDate = rules.maintenance->StartDate.AddDays(-notice.days);
            notice.ID += fmt::format("_{}", notice.StartDate.Text());
        }
        notice.EndDate = notice.StartDate.AddDays(notice.days);
        if (notice.EndDate < clock()) continue;
        KeepOneLanguage(notice.Title, request.Language);
        KeepOneLanguage(notice.Contents, request.Language);
        notify.NoticeList.push_back(notice);
    }
    return notify;
}

std::vector<PostBoxData> GameServer::PostsOf(const std::string& account, const std::string& language) {
    std::vector<PostBoxData> posts;
    const std::string created = database.Run("SELECT created FROM accounts WHERE id = ?", {account})[0][0];
    const DateTime came = DateTime::ParseUtc(created).value_or(clock());
    for (auto& post : Content::Read<std::vector<Post>>(Content::Path("server", "Posts.json"))) {
        const DateTime sent = post.StartDate.value_or(came.AddDays(post.day));
        post.Expired = sent.AddDays(post.days);
        if (clock() < sent || post.Expired <= clock()) continue;
        post.GameID = account;
        KeepOneLanguage(post.Title, language);
        KeepOneLanguage(post.Text, language);
        posts.push_back(post);
    }
    return posts;
}

ApiAccountPostBoxNotify GameServer::Posts(const ApiAccountPostBoxRequest& request) {
    ApiAccountPostBoxNotify notify;
    notify.PostBoxList = PostsOf(request.GameID, request.Language);
    return notify;
}

// As often as he asks: an answer may get lost. What he has had stands in his progress, which also knows it when another
// device's progress took its place.
ApiAccountPostBoxRewardNotify GameServer::PostReward(const ApiAccountPostBoxRewardRequest& request) {
    ApiAccountPostBoxRewardNotify notify;
    const auto posts = PostsOf(request.GameID, "");
    const auto post = std::ranges::find(posts, request.PostBoxID, &PostBoxData::ID);
    if (post == posts.end()) throw Refusal{ErrorType::NotExistsData};
    notify.Rewards = post->Rewards;
    return notify;
}

// The same goes for these.
ApiGoodsOrderNotify GameServer::Orders(const ApiGoodsOrderRequest& request) {
    ApiGoodsOrderNotify notify;
    for (auto& account : {std::string(), request.GameID})
        if (auto found = rules.orders.find(account); found != rules.orders.end())
            notify.Orders.insert(notify.Orders.end(), found->second.begin(), found->second.end());
    return notify;
}

BaseNotify GameServer::Verify(const ApiPayVerifyZelkRequest& payment, const Call& call) {
    if (!IsSame(StandInStore::TokenFor(payment.pay_id, payment.receipt_id, payment.product_id, PublishersKey(call)),
                payment.token))
        throw Refusal{ErrorType::NotValidData};
    constexpr size_t longest = 200; // it is kept for ever
    if (payment.receipt_id.size() > longest) throw Refusal{ErrorType::OutOfRangeData};
    database.Run("INSERT OR IGNORE INTO payments VALUES (?, ?, ?)",
                 {payment.receipt_id, payment.user_id, clock().Text()});
    const auto known = database.Run("SELECT account, time FROM payments WHERE receipt = ?", {payment.receipt_id})[0];
    if (known[0] == payment.user_id) return {};
    // Nobody but his store tells a phone of a payment, so he has moved into another town. What lasts comes along.
    const DateTime paid = DateTime::ParseUtc(known[1]).value_or(DateTime());
    if (clock() >= EndOfPurchase(ShopCatalogue(), payment.product_id, paid)) throw Refusal{ErrorType::UsedAlreadyData};
    return {};
}

// What stands in it about him may come from anybody, but not who he is.
ApiAppTokenGenerateNotify GameServer::Token(const ApiAppTokenGenerateRequest& request, const Call& call) {
    constexpr size_t longest = 4000; // it is one text of the request, so nobody has counted what is in it
    Json payload = Json::parse(request.payload.substr(0, longest), nullptr, false);
    if (request.key != settings.requestKey || !payload.is_object()) throw Refusal{ErrorType::NotAllowParameter};
    const std::string& account = call.sender.uid;
    payload["gameId"] = payload["sub"] = account;
    payload["memberId"] = MemberOf(account, call);
    payload["iat"] = SecondsSince1970(clock()); // so that the pages can refuse an old one
    ApiAppTokenGenerateNotify notify;
    notify.token = SealToken(DumpJson(payload), ownKey);
    return notify;
}

template <class Request>
BaseNotify GameServer::Keep(const Request& log) {
    Request kept = log;
    std::string kind = CommandOf(typeid(Request));
    if constexpr (requires { kept.LogList; }) {
        // A phone may still tell of somebody who has just gone.
        std::erase_if(kept.LogList, [this](auto& record) { return IsDeleted(record.gameId); });
        if (std::ranges::count(kept.LogList, "ERROR", &AccountEventLogData::eventName)) kind = "Error";
    }
    // Anybody may send them, and it may be a player's own phone.
    constexpr size_t longest = 32'000;
    database.Run("INSERT INTO logs VALUES (?, ?, ?)", {clock().Text(), kind, ToText(kept).substr(0, longest)});
    // A thousand of each kind, or what happens every day would push out what has gone wrong.
    database.Run(
        "DELETE FROM logs WHERE rowid IN (SELECT rowid FROM logs WHERE command = ? ORDER BY rowid DESC "
        "LIMIT -1 OFFSET 1000)",
        {kind});
    return {};
}
