#pragma once

#include "server/Database.h"
#include "server/Refusal.h"

#include <functional>

// The rankings: a new round each week, from Monday to Sunday. Whoever joins gets into a group of thirty, in which
// neighbours play along.
class RankBoards {
public:
    RankBoards(Database& database, const std::function<DateTime()>& clock);

    ApiRankBoardInfoNotify Info(const ApiRankBoardInfoRequest& request);
    ApiRankBoardGroupNotify Group(const ApiRankBoardGroupRequest& request);
    BaseNotify Join(const ApiRankBoardSetUserRequest& request);
    BaseNotify AddPoints(const ApiRankBoardSetPointRequest& request);
    BaseNotify AddPointList(const ApiRankBoardSetPointListRequest& request);
    BaseNotify SetState(const ApiRankBoardSetStateRequest& request);
    BaseNotify Leave(const ApiRankBoardSetLeaveRequest& request);

    // Whether these points haven't been counted yet. Asked again under the same name they have. All do without one.
    bool IsNew(int round, const std::string& account, const std::string& points);

private:
    // As a text. Throws if it's neither past, nor the one that runs or comes next.
    std::string Checked(int round) const;
    double Passed(int round) const;
    void ForgetTwo(const std::string& table, int round);
    // Sets what stands there about the player. Throws if he isn't in it.
    template <class Request>
    void Change(const Request& request, const std::string& what, Database::Row values);
    template <class Request>
    void Add(const Request& request, int64_t point1, int64_t point2);

    Database& database;
    const std::function<DateTime()>& clock;
};
