#pragma once

#include <utility>

// The flag is set for as long as this lives, or the first one of several.
class Hold {
public:
    explicit Hold(bool& flag) : flag(flag), before(std::exchange(flag, true)) {}
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    ~Hold() {
        if (!before) flag = false;
    }

private:
    bool& flag;
    const bool before;
};
