#pragma once

#include "engine/scene/World.h"
#include "engine/ui/UiEvents.h"

#include <functional>

// One run of the game, with or without a window: its frames, and what the player's system does to it.
class App {
public:
    // Told where a phone would tell it. A paused game may be ended without another word, so whoever has something to
    // save saves it when it is paused.
    inline static Event<> paused, resumed, quitting;
    // Every now and then while it is paused, where the system lets it live on.
    inline static Event<> waiting;

    // In a second, where the display doesn't set the pace itself.
    inline static int frameRate = 60;

    App();
    ~App();
    static App& Current();

    // One frame. Time stands still while the game is paused.
    void Step(double seconds, Painter* painter = nullptr);
    void SetPaused(bool pause);
    bool IsPaused() const { return isPaused; }
    // The same for those who don't know whether there is an app.
    static bool Sleeps();

    // Asks for the end: of the player's own will, or the system's.
    void Quit() { quits = true; }
    bool Quits() const { return quits; }
    // Tells the game that it ends. Without this it was killed.
    void End();

    World world;
    UiEvents uiEvents{world};

private:
    bool isPaused = false, quits = false;
};

// Opens a window and lets the game run in it until it is closed. Returns the program's status. The icon is an image
// file's name without its ending.
int RunInWindow(const char* title, const std::function<void()>& start, const char* icon = "");
