#pragma once

#include <utility>

// Does something at the end of its scope, be it that of a routine that is cut short.
//
//   const Finally end([eye] { eye->SetActive(false); });
template <class Action>
class Finally {
public:
    explicit Finally(Action action) : action(std::move(action)) {}
    Finally(const Finally&) = delete;
    Finally& operator=(const Finally&) = delete;
    ~Finally() { action(); }

private:
    Action action;
};
