/*
 * Keeps the current app and drives the game's frames. RunInWindow opens the window, makes the app
 * and the painter, calls the start function and loops: it reads events, which may pause the app or
 * ask it to quit, steps the app and shows what was painted. Step runs waiting work, audio and
 * world in that order, and none of them during a pause.
 */
#include "engine/app/App.h"

#include "engine/app/Window.h"
#include "engine/audio/Audio.h"
#include "engine/base/Background.h"
#include "engine/base/Contain.h"
#include "engine/base/Log.h"
#include "engine/draw/Painter.h"

#include <SDL2/SDL.h>

static App* current = nullptr;

App::App() { current = this; }

App::~App() { current = nullptr; }

App& App::Current() { return *current; }

bool App::Sleeps() { return current && current->isPaused; }

void App::Step(double seconds, Painter* painter) {
    if (isPaused) return;
    RunMainThreadWork();
    Audio::Main().Update(seconds);
    world.Frame(seconds, painter);
}

void App::SetPaused(bool pause) {
    if (pause == isPaused) return;
    isPaused = pause;
    Audio::Main().SetPaused(pause);
    pause ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
    pause ? paused() : resumed();
}

void App::End() {
    // Paused first, so that whoever saves on a pause has done so before quitting is told.
    SetPaused(true);
    quitting();
}

int RunInWindow(const char* title, const std::function<void()>& start, const char* icon) {
    constexpr double longest = 0.1; // after a stall the game goes on where it was
    try {
        Window window(title, icon);
        if (window.ShowsNothing()) throw std::runtime_error("The game needs a display that can draw with OpenGL ES 3");
        App app;
        Painter painter;
        Audio::Main().Open();
        start();
        // Counted from here, so the time that start took isn't part of the first frame.
        uint64_t last = SDL_GetPerformanceCounter();
        auto elapsed = [&] {
            return double(SDL_GetPerformanceCounter() - last) / double(SDL_GetPerformanceFrequency());
        };
        // Where Show didn't wait, the rest of the frame is slept: at 60 frames a second, 5 ms of
        // work leave 11 ms.
        auto frame = [&] {
            double seconds = elapsed();
            last = SDL_GetPerformanceCounter();
            app.Step(std::min(seconds, longest), &painter);
            if (app.IsPaused()) {
                App::waiting();
                // Without a place to put the event, it stays in the queue for ReadEvents.
                SDL_WaitEventTimeout(nullptr, 100);
            } else if (!window.Show(painter))
                SDL_Delay(uint32_t(1000 * std::max(0., 1. / App::frameRate - elapsed())));
        };
        while (true) {
            window.ReadEvents(app);
            if (app.Quits()) break;
            Contain("A frame", frame);
        }
        app.End();
        return 0;
    } catch (const std::exception& error) {
        LogError("{}", error.what());
        return 1;
    }
}
