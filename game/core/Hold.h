#pragma once

#include <utility>

// The flag is set for as long as this lives.
class Hold {
public:
    explicit Hold(bool& flag) : flag(flag), before(std::exchange(flag, true)) {}
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold() { flag = before; }

private:
    bool& flag;
    const bool before;
};
