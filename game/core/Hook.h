#pragma once

#include "game/core/Run.h"

#include <functional>

// How a folder asks something of those after it, which it doesn't know. Until somebody answers, the answer is what
// stands beside the question, or else a fresh value:
//
//   inline static Hook<bool(const std::string& questId)> isQuestCleared = [](auto&) { return true; };
//
// Who knows it says so in his source file:
//
//   static const bool connected = Features::isQuestCleared.Set([](auto& questId) { ... });
template <class Signature>
class Hook;

template <class Result, class... Args>
class Hook<Result(Args...)> {
public:
    using Answer = std::function<Result(Args...)>;

    Hook() = default;
    template <class Function>
    Hook(Function answer) : forGood(std::move(answer)) {}
    Hook(const Hook&) = delete;

    bool Set(Answer answer) {
        forGood = std::move(answer);
        return true;
    }
    // In place of the other one, until this run ends.
    void SetForThisRun(Answer answer) {
        forThisRun = std::move(answer);
        Run::AtEnd([this] { forThisRun = nullptr; });
    }

    Result operator()(Args... args) const {
        auto& answer = forThisRun ? forThisRun : forGood;
        return answer ? answer(std::forward<Args>(args)...) : Result();
    }

private:
    Answer forGood, forThisRun;
};
