#include "server/RankBoards.h"

#include "engine/base/Content.h"
#include "engine/base/Random.h"
#include "engine/text/Characters.h"
#include "server/RunnerName.h"

#include <numeric>

namespace {
// Somebody from next door, by the key of his name. He collects about so many points in a round.
struct Neighbour {
    RECORD(Neighbour, Name, Kind, points)
    std::string Name;
    int Kind = 0, points = 0;
};

// It begins while it's Monday all over the world, and ends two hours before the next one.
const DateTime first = DateTime::Of(2026, 1, 5, 10, 0, 0, DateTime::Kind::Utc);
constexpr int64_t length = 166 * TimeSpan::hour, week = 7 * TimeSpan::day;

constexpr int places = 30;         // of a group
constexpr int playersPerTeam = 16; // neighbours take the other places
constexpr int figures = 6;         // one of which runs for a player
constexpr int64_t most = 8000;     // points that somebody could collect who never sleeps
constexpr int64_t head = 500;      // by which he may be ahead if he begins on a full board
constexpr int kept = 10;           // rounds, for those whose phone has been asleep
} // namespace

static DateTime StartOf(int round) { return first + TimeSpan{(round - 1) * week}; }
static DateTime EndOf(int round) { return StartOf(round) + TimeSpan{length}; }

// The one that runs, or the next one.
static int RoundAt(DateTime time) {
    const int64_t passed = (time - first).ticks;
    return passed < length ? 1 : 2 + int((passed - length) / week);
}

RankBoards::RankBoards(Database& database, const std::function<DateTime()>& clock) : database(database), clock(clock) {
    database.AddTable("racers",
                      "board TEXT, round INTEGER, account TEXT, team INTEGER, name TEXT, kind INTEGER, "
                      "point1 INTEGER DEFAULT 0, point2 INTEGER DEFAULT 0, state INTEGER DEFAULT 0, "
                      "custom TEXT DEFAULT '', PRIMARY KEY (board, round, account)");
    database.Run("CREATE INDEX IF NOT EXISTS teams ON racers (board, round, team)");
    database.Run("CREATE INDEX IF NOT EXISTS rounds ON racers (round)");
    database.Run("CREATE INDEX IF NOT EXISTS accounts_of_racers ON racers (account)");
    database.AddTable("counted_points", "round INTEGER, account TEXT, name TEXT, PRIMARY KEY (round, account, name)");
}

// How much of it: from 0 to 1.
double RankBoards::Passed(int round) const {
    return std::clamp(double((clock() - StartOf(round)).ticks) / length, 0., 1.);
}

std::string RankBoards::Checked(int round) const {
    if (round < 1 || round > RoundAt(clock())) throw Refusal{ErrorType::NotExistsData};
    return std::to_string(round);
}

// Whatever is new sees off two old ones, so that nobody has to wait until a whole round has gone. A clock that is a
// year ahead for a moment takes nobody's of today for old.
void RankBoards::ForgetTwo(const std::string& table, int round) {
    database.Run(
        fmt::format("DELETE FROM {0} WHERE rowid IN (SELECT rowid FROM {0} WHERE round BETWEEN {1} AND {2} "
                    "LIMIT 2)",
                    table, round - 4 * kept, round - kept));
}

ApiRankBoardInfoNotify RankBoards::Info(const ApiRankBoardInfoRequest&) {
    ApiRankBoardInfoNotify notify;
    notify.Round = RoundAt(clock());
    notify.StartDate = StartOf(notify.Round).ticks;
    notify.EndDate = EndOf(notify.Round).ticks;
    return notify;
}

ApiRankBoardGroupNotify RankBoards::Group(const ApiRankBoardGroupRequest& request) {
    ApiRankBoardGroupNotify notify;
    notify.Round = request.Round;
    auto& list = notify.RankList;
    // Who isn't in it looks on at the first team. Of the others nobody hears more than what the list shows.
    for (auto& row :
         database.Run("SELECT account, name, kind, point1, point2, state, custom FROM racers WHERE board = ?1 AND "
                      "round = ?2 AND team = IFNULL((SELECT team FROM racers WHERE board = ?1 AND round = ?2 AND "
                      "account = ?3), 0)",
                      {request.BID, Checked(request.Round), request.GameID})) {
        RankBoardData player{.Name = row[1], .Kind = std::stoi(row[2])};
        player.Point1 = std::stoi(row[3]);
        player.Point2 = std::stoi(row[4]);
        if (row[0] == request.GameID) {
            player.GameID = row[0];
            player.State = std::stoi(row[5]);
            player.Custom = row[6];
        }
        list.push_back(player);
    }
    const double passed = Passed(request.Round);
    Random chance{uint64_t(request.Round)};
    for (auto& each : Content::Read<std::vector<Neighbour>>(Content::Path("server", "Neighbours.json")))
        if (list.size() < places)
            list.push_back({.GameID = "neighbour_" + each.Name,
                            .Name = each.Name,
                            .Kind = each.Kind,
                            .Point1 = int(each.points * chance.Range(0.6f, 1.4f) * passed)});

    for (auto& each : list) each.Total = each.Point1 + each.Point2;
    std::ranges::stable_sort(list, std::greater(), &RankBoardData::Total);
    for (int i = 0; i < int(list.size()); i++) {
        list[i].No = i + 1;
        if (list[i].GameID == request.GameID) notify.UserRank = list[i];
    }
    return notify;
}

BaseNotify RankBoards::Join(const ApiRankBoardSetUserRequest& request) {
    constexpr size_t longest = 200; // a letter may have any number of marks
    if (request.Name.size() > longest) throw Refusal{ErrorType::OutOfRangeData};
    const int letters = CountCharacters(request.Name);
    if (letters < 2 || letters > 8) throw Refusal{ErrorType::OutOfRangeData};
    if (!IsFitForAll(request.Name)) throw Refusal{ErrorType::UnavailableData};
    if (request.Kind < 0 || request.Kind >= figures) throw Refusal{ErrorType::NotAllowParameter};
    const std::string round = Checked(request.Round);
    if (clock() < StartOf(request.Round) || clock() >= EndOf(request.Round)) throw Refusal{ErrorType::ExpiredData};
    // The last team takes him, or a new one if it is full.
    const auto last = database.Run(
        "SELECT MAX(team), COUNT(*) FROM racers WHERE board = ?1 AND round = ?2 AND team = (SELECT MAX(team) FROM "
        "racers WHERE board = ?1 AND round = ?2)",
        {request.BID, round})[0];
    const int team = last[0].empty() ? 0 : std::stoi(last[0]) + std::stoi(last[1]) / playersPerTeam;
    // Nobody runs in two races at once. The "+" has SQLite look for the account, not for all of this round.
    database.Run("DELETE FROM racers WHERE account = ? AND +round = ? AND board != ?",
                 {request.GameID, round, request.BID});
    database.Run(
        "INSERT INTO racers (board, round, account, team, name, kind) VALUES (?, ?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET name = excluded.name, kind = excluded.kind",
        {request.BID, round, request.GameID, std::to_string(team), request.Name, std::to_string(request.Kind)});
    ForgetTwo("racers", request.Round);
    return {};
}

bool RankBoards::IsNew(int round, const std::string& account, const std::string& points) {
    if (points.empty()) return true;
    const std::string known = Checked(round);
    ForgetTwo("counted_points", round);
    return !database
                .Run("INSERT OR IGNORE INTO counted_points VALUES (?, ?, ?) RETURNING name",
                     {known, account, points.substr(0, 64)})
                .empty();
}

template <class Request>
void RankBoards::Change(const Request& request, const std::string& what, Database::Row values) {
    values.insert(values.end(), {request.BID, Checked(request.Round), request.GameID});
    const auto done = database.Run(
        "UPDATE racers SET " + what + " WHERE board = ? AND round = ? AND account = ? RETURNING account", values);
    if (done.empty()) throw Refusal{ErrorType::NotExistsData};
}

// What is too much is cut off: if it was refused it would come again and again.
template <class Request>
void RankBoards::Add(const Request& request, int64_t point1, int64_t point2) {
    Checked(request.Round);
    const int64_t limit = head + int64_t(most * Passed(request.Round));
    point1 = std::clamp<int64_t>(point1, 0, most);
    point2 = std::clamp<int64_t>(point2, 0, most);
    const std::string left = fmt::format("MAX({} - point1 - point2, 0)", limit);
    Change(request,
           fmt::format("point1 = point1 + MIN({1}, {0}), point2 = point2 + MIN({2}, {0} - MIN({1}, {0}))", left, point1,
                       point2),
           {});
}

BaseNotify RankBoards::AddPoints(const ApiRankBoardSetPointRequest& request) {
    Add(request, request.Point1, request.Point2);
    return {};
}

BaseNotify RankBoards::AddPointList(const ApiRankBoardSetPointListRequest& request) {
    Add(request, std::accumulate(request.PointList.begin(), request.PointList.end(), int64_t()), 0);
    return {};
}

BaseNotify RankBoards::SetState(const ApiRankBoardSetStateRequest& request) {
    Change(request, "state = ?, custom = ?", {std::to_string(request.State), request.Custom});
    return {};
}

BaseNotify RankBoards::Leave(const ApiRankBoardSetLeaveRequest& request) {
    database.Run("DELETE FROM racers WHERE board = ? AND round = ? AND account = ?",
                 {request.BID, Checked(request.Round), request.GameID});
    database.Run("DELETE FROM counted_points WHERE round = ? AND account = ?",
                 {std::to_string(request.Round), request.GameID});
    return {};
}
