#pragma once

#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/DateTime.h"
#include "engine/draw/Painter.h"
#include "engine/input/Input.h"

#include <optional>

// Plays a running game as a player does: touches what can be seen and reads what it says, in fixed steps of time. The
// words of its commands are in the files *Words.cpp.
class Pilot {
public:
    // The time begins where it is told and goes with the game's. The device's clock may be ahead of it.
    Pilot(const std::function<void()>& start, DateTime time, TimeSpan clockAhead);
    // Who asks for the time after that hears the device's own.
    ~Pilot() {
        DateTime::SetClock({});
        Uptime::SetClock({});
    }

    // Throws what is wrong with the line, or with what it found.
    void Do(const std::string& line);

    // Does a line, lets so many seconds pass, and tells what that cost.
    std::string Measure(double seconds, const std::string& line);

    // A frame of so many sixtieths of a second.
    void Step(int length = 1);
    void Wait(double seconds);
    void Touch(Input::Touch::Phase phase, Vec2 at);
    // Touches fall on what was last seen.
    void Look() { app.world.Draw(painter); }
    void TakePicture(const std::filesystem::path& file);
    void OpenWindow() {
        if (!window) window.emplace();
    }

    DateTime Now() const;
    void SetNow(DateTime to);
    TimeSpan clockAhead;

    App app;
    struct {
        std::string name;
        int stepsLeft = 0, pictures = 0;
    } film;

private:
    Painter painter;
    bool touching = false;
    std::optional<std::vector<double>> measured; // when each frame was done, in milliseconds of this thread's own time
    std::optional<Window> window;                // opened for the first picture
    DateTime began;
    int64_t steps = 0;
};
