#pragma once

#include "engine/base/DateTime.h"

#include <functional>
#include <map>
#include <string>

// The game in a process of its own, so that a restart finds nothing but what was saved, a kill is a real one, and a
// crash is told like any other problem. Whatever is done to it returns what went wrong, or an empty text.
class Game {
public:
    Game(std::function<void()> start, DateTime time) : start(std::move(start)), time(time) {}
    ~Game() { Kill(); }
    Game(const Game&) = delete;

    std::string Start();
    std::string Do(const std::string& command);
    // As a player would.
    std::string End();
    void Kill();

    // What the next start finds saved, whatever the running game saves until then.
    std::map<std::string, std::string> saved;

private:
    [[noreturn]] void Run();
    std::string Answer();
    std::string Wait();

    std::function<void()> start;
    DateTime time; // as of the last answer
    TimeSpan clockAhead;
    int process = 0, socket = -1;
};
