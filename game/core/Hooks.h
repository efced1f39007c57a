#pragma once

#include "game/core/Run.h"

#include <functional>
#include <type_traits>
#include <vector>

// A `Hook` that any number of them answer, each for his part: their lists are joined, and one yes is enough.
//
//   inline static Hooks<std::vector<BlockInTown>(const std::string& blockID)> ways;
//   static const bool connected = BlockInTown::ways.Add(WaysFor);
template <class Signature>
class Hooks;

template <class Result, class... Args>
class Hooks<Result(Args...)> {
public:
    using Answer = std::function<Result(Args...)>;

    bool Add(Answer answer) {
        answers.push_back(std::move(answer));
        return true;
    }
    void AddForThisRun(Answer answer) {
        Add(std::move(answer));
        Run::AtEnd([this] { answers.pop_back(); });
    }

    Result operator()(const std::remove_cvref_t<Args>&... args) const {
        Result all{};
        for (auto& answer : answers)
            if constexpr (std::is_same_v<Result, bool>)
                all = all || answer(args...);
            else
                for (auto& one : answer(args...)) all.push_back(one);
        return all;
    }

private:
    std::vector<Answer> answers;
};
