// Lets the game go through a play, in fixed steps of time and without a window.
//
//   pilot [--data DIR] [--size 720x1560] [--notch 0] [--home 0] [--clock 2026-03-02T09:00:00]
//         [--zone UTC] [--layout KEY] PLAY
//
// The notch above and the home bar below take that many pixels from the screen.
// A play is a text file, or - for the standard input, with a command a line: those below, in the files *Words.cpp
// beside this one, and in game/makers. --layout shows a layout instead of starting the game. Without --data the game
// saves in a fresh folder, which goes with the pilot.

#include "engine/base/Content.h"
#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "game/core/Game.h"
#include "tests/pilot/Game.h"

#include <cstdlib>
#include <fstream>
#include <iostream>

namespace fs = std::filesystem;

static std::string Do(Game& game, const std::string& line) {
    std::istringstream words(line);
    std::string word, key, text;
    words >> word;
    if (word.empty() || word[0] == '#') return "";
    if (word == "store") {
        words >> key >> std::ws;
        std::getline(words, text);
        game.saved[key] = text;
        return "";
    }
    if (word == "restart") {
        std::string problem = game.End();
        return problem.empty() ? game.Start() : problem;
    }
    if (word == "kill") {
        game.Kill();
        return game.Start();
    }
    return game.Do(line);
}

static int Play(const std::string& name, Game& game) {
    std::ifstream file(name == "-" ? "/dev/stdin" : name);
    if (!file) {
        fmt::print(stderr, "There is no play {}\n", name);
        return 1;
    }
    std::string line = "start", problem = game.Start();
    int number = 0;
    while (problem.empty() && std::getline(file, line)) {
        ++number;
        problem = Do(game, line);
    }
    if (problem.empty()) {
        line = "end";
        problem = game.End();
    }
    if (problem.empty()) return 0;
    fmt::print(stderr, "{}:{}: {}: {}\n", name, number, line, problem);
    return 1;
}

int main(int count, char** words) {
    std::map<std::string, std::string> options{{"--data", ""},
                                               {"--size", "720x1560"},
                                               {"--notch", "0"},
                                               {"--home", "0"},
                                               {"--clock", "2026-03-02T09:00:00"},
                                               {"--zone", "UTC"},
                                               {"--layout", ""}};
    int next = 1;
    for (; next + 1 < count && options.contains(words[next]); next += 2) options[words[next]] = words[next + 1];
    Vec2 size;
    auto clock = DateTime::Parse(options["--clock"]);
    if (next != count - 1 || !clock || std::sscanf(options["--size"].c_str(), "%fx%f", &size.x, &size.y) != 2) {
        fmt::print(stderr,
                   "pilot [--data DIR] [--size WxH] [--notch PIXELS] [--home PIXELS] [--clock TIME] [--zone ZONE] "
                   "[--layout KEY] PLAY\n");
        return 2;
    }

    // The same on every machine.
    setenv("TZ", options["--zone"].c_str(), 1);
    setenv("LANG", "en_US.UTF-8", 1);
    unsetenv("LANGUAGE");
    SetLogLevel(LogLevel::Warning);
    Screen::SetSize(size);
    Screen::safeArea = {{0, std::stof(options["--home"])}, {size.x, size.y - std::stof(options["--notch"])}};
    Layouts::AddFolder(Content::Path("../tests/layouts"));

    fs::path data = options["--data"];
    if (data.empty()) {
        std::string fresh = fs::temp_directory_path() / "pilot-XXXXXX";
        data = mkdtemp(fresh.data());
    }
    Device::SetDataFolder(data);

    int status = 0;
    {
        Game game([layout = options["--layout"]] { layout.empty() ? StartGame() : void(Layouts::Create(layout)); },
                  clock->ToUtc());
        status = Play(words[next], game);
    }
    if (options["--data"].empty()) fs::remove_all(data);
    return status;
}
