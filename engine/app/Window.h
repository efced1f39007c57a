#pragma once

#include "engine/base/Owned.h"
#include "engine/input/Input.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <map>

class App;
class Painter;

// The window that the game is seen in, and the way in for touches and keys.
class Window {
public:
    // Of a phone's shape, as large as the desktop allows.
    explicit Window(const char* title, const char* icon = "");
    // Exactly as large as the screen already is, and unseen: for pictures and measurements.
    Window();
    ~Window();
    Window(const Window&) = delete;

    // Whether the player sees nothing: without a display, or where it can't draw. Who names a driver of that kind in
    // SDL_VIDEODRIVER, as tests do, means it.
    bool ShowsNothing() const;
    // Passes on all that has happened since the last call.
    void ReadEvents(App& app);
    // True if this waited for the display's next frame.
    bool Show(const Painter& painter);

private:
    void Open(const char* title, Vec2 size, uint32_t flags);
    void FitScreen();
    void WaitForLastFrame();
    bool IsHasty();
    void Handle(const SDL_Event& event, App& app);
    void Touch(Input::Touch::Phase phase, SDL_FingerID id, Vec2 at);
    Vec2 Point(double x, double y) const; // of the screen, from shares of the window counted from above

    Owned<SDL_Window, SDL_DestroyWindow> window;
    std::map<SDL_FingerID, Input::Touch> fingers; // that lie on it, the mouse too, as last told
    SDL_GLContext context = nullptr;
    GLsync lastFrame = nullptr; // done once it has been drawn
    bool waits = false;
    uint64_t shown = 0; // when the last frame was
    int hastyFrames = 0;
};
