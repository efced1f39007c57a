#include "server/RankBoards.h"

#include "engine/base/Content.h"
#include "engine/base/Random.h"

#include <numeric>

namespace {
// Somebody from next door. He collects about so many points in a round.
struct Neighbour {
    RECORD(Neighbour, Name, Kind, points)
    std::string Name;
    int Kind = 0, points = 0;
};
} // namespace

// The first round's Monday.
static const DateTime first = DateTime::Of(2024, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
static DateTime StartOf(int round) { return first.AddDays(7 * (round - 1)); }

RankBoards::RankBoards(Database& database, const std::function<DateTime()>& clock) : database(database), clock(clock) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS ranks (board TEXT, round INTEGER, account TEXT, name TEXT, kind INTEGER, "
        "point1 INTEGER DEFAULT 0, point2 INTEGER DEFAULT 0, state INTEGER DEFAULT 0, custom TEXT DEFAULT '', "
        "PRIMARY KEY (board, round, account))");
}

static int RoundAt(DateTime time) { return 1 + int(std::max<int64_t>(0, (time - first).ticks) / (7 * TimeSpan::day)); }

std::string RankBoards::Checked(int round) const {
    if (round < 1 || round > RoundAt(clock())) throw Refusal{ErrorType::NotExistsData};
    return std::to_string(round);
}

ApiRankBoardInfoNotify RankBoards::Info(const ApiRankBoardInfoRequest&) {
    ApiRankBoardInfoNotify notify;
    notify.Round = RoundAt(clock());
    notify.StartDate = StartOf(notify.Round).ticks;
    notify.EndDate = StartOf(notify.Round + 1).ticks;
    return notify;
}

ApiRankBoardGroupNotify RankBoards::Group(const ApiRankBoardGroupRequest& request) {
    ApiRankBoardGroupNotify notify;
    notify.Round = request.Round;
    auto& list = notify.RankList;
    for (auto& row : database.Run("SELECT account, name, kind, point1, point2, state, custom FROM ranks "
                                  "WHERE board = ? AND round = ?",
                                  {request.BID, Checked(request.Round)})) {
        RankBoardData player{.GameID = row[0], .Name = row[1], .Kind = std::stoi(row[2]), .Custom = row[6]};
        player.Point1 = std::stoi(row[3]);
        player.Point2 = std::stoi(row[4]);
        player.State = std::stoi(row[5]);
        list.push_back(player);
    }
    const double passed = std::clamp((clock() - StartOf(request.Round)).TotalSeconds() / (7 * 86400), 0., 1.);
    Random chance{uint64_t(request.Round)};
    for (auto& each : Content::Read<std::vector<Neighbour>>(Content::Path("server", "Neighbours.json")))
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
    const auto letters = std::ranges::count_if(request.Name, [](char byte) { return (byte & 0xC0) != 0x80; });
    if (letters < 2 || letters > 16) throw Refusal{ErrorType::OutOfRangeData};
    // Names are shown as they are written.
    if (request.Name.find_first_of("<>\n\r\t") != std::string::npos) throw Refusal{ErrorType::UnavailableData};
    database.Run(
        "INSERT INTO ranks (board, round, account, name, kind) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET name = excluded.name, kind = excluded.kind",
        {request.BID, Checked(request.Round), request.GameID, request.Name, std::to_string(request.Kind)});
    return {};
}

template <class Request>
void RankBoards::Change(const Request& request, const std::string& what, Database::Row values) {
    values.insert(values.end(), {request.BID, Checked(request.Round), request.GameID});
    const auto done = database.Run(what + " WHERE board = ? AND round = ? AND account = ? RETURNING account", values);
    if (done.empty()) throw Refusal{ErrorType::NotExistsData};
}

// Nobody collects more at a time, however long he has been away.
static std::string Points(int64_t points) {
    if (points < 0 || points > 100'000) throw Refusal{ErrorType::OutOfRangeData};
    return std::to_string(points);
}

BaseNotify RankBoards::AddPoints(const ApiRankBoardSetPointRequest& request) {
    Change(request, "UPDATE ranks SET point1 = MIN(point1 + ?, 1e9), point2 = MIN(point2 + ?, 1e9)",
           {Points(request.Point1), Points(request.Point2)});
    return {};
}

BaseNotify RankBoards::AddPointList(const ApiRankBoardSetPointListRequest& request) {
    const int64_t sum = std::accumulate(request.PointList.begin(), request.PointList.end(), int64_t());
    Change(request, "UPDATE ranks SET point1 = MIN(point1 + ?, 1e9)", {Points(sum)});
    return {};
}

BaseNotify RankBoards::SetState(const ApiRankBoardSetStateRequest& request) {
    Change(request, "UPDATE ranks SET state = ?, custom = ?", {std::to_string(request.State), request.Custom});
    return {};
}

BaseNotify RankBoards::Leave(const ApiRankBoardSetLeaveRequest& request) {
    Change(request, "DELETE FROM ranks", {});
    return {};
}
