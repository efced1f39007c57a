/*
 * Opens SDL's window with an OpenGL ES 3 context, turns SDL's events into touches, keys and text
 * for Input, and puts painted frames on the display. ReadEvents empties SDL's queue into Handle.
 * Mouse and fingers both go through Touch, which keeps those that are down in a map, so that each
 * has a number until it ends. Show draws and tells whether the display set the pace, so that the
 * caller knows when to wait by itself.
 */
#include "engine/app/Window.h"

#include "engine/app/App.h"
#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/draw/Pixels.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Camera.h"

#include <csignal>

static bool IsOffscreen() { return SDL_GetCurrentVideoDriver() == std::string_view("offscreen"); }

static void SetIcon(SDL_Window* window, const char* name) {
    auto image = Pixels::Load(Content::Images() / fmt::format("{}.webp", name));
    if (!image) return;
    // The surface only borrows the image's pixels, so the image has to outlive it. Four bytes make
    // a pixel.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(image->pixels.data(), image->width, image->height, 32,
                                                              image->width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

Window::Window(const char* title, const char* icon) {
    // A touch is told once, as what it is.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    // The terminal that it was started from may close, which is no reason to lose anything.
    std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    SDL_Rect free{0, 0, int(Screen::size.x), int(Screen::size.y)};
    SDL_GetDisplayUsableBounds(0, &free);
    constexpr float titleBar = 40;
    // Shrinks both sides alike and never enlarges: with a screen 1920 high and 1000 free, (1000 -
    // 40) / 1920 gives half the size.
    Vec2 size = Screen::size * std::min(1.f, (float(free.h) - titleBar) / Screen::size.y);
    Open(title, size, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    // Beside the desktop's panels.
    SDL_SetWindowPosition(window.get(), free.x + (free.w - int(size.x)) / 2,
                          free.y + (free.h - int(size.y + titleBar)) / 2);
    SDL_SetWindowMinimumSize(window.get(), 240, 400);
    if (*icon) SetIcon(window.get(), icon);
    waits = context && SDL_GL_SetSwapInterval(1) == 0;
}

Window::Window() {
    // Set with override, or a driver named in the environment would win.
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Open("", Screen::size, 0);
}

void Window::Open(const char* title, Vec2 size, uint32_t flags) {
    // SDL looks at these when it makes the window, so they come first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 16);
    auto open = [&](uint32_t kind) {
        return SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.x), int(size.y),
                                flags | kind);
    };
    // If no window can be had with OpenGL, a plain one still brings events, and Show draws nothing
    // there.
    window.reset(open(SDL_WINDOW_OPENGL));
    if (window) context = SDL_GL_CreateContext(window.get());
    if (!context) LogWarning("Nothing can be drawn here: {}", SDL_GetError());
    if (!window) window.reset(open(0));
    FitScreen();
}

Window::~Window() {
    // The context goes before its window, and the window before the video system. Left to its own
    // destructor, the window would go last.
    if (context) SDL_GL_DeleteContext(context);
    window.reset();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::ShowsNothing() const { return (!context || IsOffscreen()) && !SDL_GetHint(SDL_HINT_VIDEODRIVER); }

void Window::FitScreen() {
    int width = 0, height = 0;
    SDL_GetWindowSizeInPixels(window.get(), &width, &height);
    // In pixels, which on a dense display are more than the window's own units. An empty size is
    // ignored, and the screen keeps its last one.
    if (width > 0 && height > 0) Screen::SetSize({float(width), float(height)});
}

void Window::ReadEvents(App& app) {
    for (SDL_Event event; SDL_PollEvent(&event);) Handle(event, app);
}

void Window::Touch(Input::Touch::Phase phase, SDL_FingerID id, Vec2 at) {
    using Phase = Input::Touch::Phase;
    auto finger = fingers.find(id);
    if (phase == Phase::Down && finger == fingers.end()) {
        // The lowest number that no other finger has: with 0 and 2 down, the next gets 1.
        int free = 0;
        while (std::ranges::any_of(fingers, [&](auto& taken) { return taken.second.finger == free; })) ++free;
        finger = fingers.emplace(id, Input::Touch{phase, free, at}).first;
    }
    if (finger == fingers.end()) return; // taken away meanwhile, or a mouse that only passes
    finger->second.phase = phase;
    finger->second.at = at;
    Input::Add(finger->second);
    if (phase == Phase::Up || phase == Phase::Cancel) fingers.erase(finger);
}

void Window::Handle(const SDL_Event& event, App& app) {
    using Phase = Input::Touch::Phase;
    // Mouse positions come in the window's units, not in pixels, so this size turns them into
    // shares; fingers come as shares already. It starts at 1 so that a size that can't be read
    // doesn't divide by 0.
    int width = 1, height = 1;
    SDL_GetWindowSize(window.get(), &width, &height);
    auto mouse = [&](Phase phase, int x, int y) {
        Touch(phase, SDL_MOUSE_TOUCHID, Point(double(x) / width, double(y) / height));
    };
    auto finger = [&](Phase phase) { Touch(phase, event.tfinger.fingerId, Point(event.tfinger.x, event.tfinger.y)); };

    switch (event.type) {
        case SDL_QUIT: // also what SIGINT, SIGTERM and SIGHUP become
            app.Quit();
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) FitScreen();
            // Nobody tells how what was begun in it ends elsewhere.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                while (!fingers.empty()) Touch(Phase::Cancel, fingers.begin()->first, fingers.begin()->second.at);
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_HIDDEN)
                app.SetPaused(true);
            if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_SHOWN)
                app.SetPaused(false);
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT)
                mouse(event.button.state ? Phase::Down : Phase::Up, event.button.x, event.button.y);
            break;
        case SDL_MOUSEMOTION:
            mouse(Phase::Move, event.motion.x, event.motion.y);
            break;
        case SDL_FINGERDOWN:
            finger(Phase::Down);
            break;
        case SDL_FINGERMOTION:
            finger(Phase::Move);
            break;
        case SDL_FINGERUP:
            finger(Phase::Up);
            break;
        case SDL_MOUSEWHEEL:
            Input::AddWheel(Point(double(event.wheel.mouseX) / width, double(event.wheel.mouseY) / height),
                            event.wheel.preciseY);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            SDL_Keycode key = event.key.keysym.sym;
            // The back key is told as Escape, so the game has to know only one of them.
            Input::Add(Input::Key{SDL_GetKeyName(key == SDLK_AC_BACK ? SDLK_ESCAPE : key), event.type == SDL_KEYDOWN});
            break;
        }
        case SDL_TEXTINPUT:
            Input::AddText(event.text.text);
            break;
    }
}

// SDL counts y from above, the screen from below: on a screen of 1000 x 2000, the shares 0.25 and
// 0.25 become 250 and 1500.
Vec2 Window::Point(double x, double y) const { return Screen::size * Vec2{float(x), float(1 - y)}; }

bool Window::Show(const Painter& painter) {
    if (!context) return false;
    Renderer::Draw(painter, int(Screen::size.x), int(Screen::size.y));
    SDL_GL_SwapWindow(window.get());
    if (IsOffscreen()) WaitForLastFrame();
    // Once found hasty, a display isn't asked again, and the caller keeps the pace from then on.
    waits = waits && !IsHasty();
    return waits;
}

// Nothing else waits for frames that no display takes, and they would pile up.
void Window::WaitForLastFrame() {
    const GLsync drawn = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    // Waits for the frame before this one, at most a second, so that drawing stays about a frame
    // behind at most. The first time there is none, and glDeleteSync ignores null.
    if (lastFrame) glClientWaitSync(lastFrame, 0, 1'000'000'000);
    glDeleteSync(std::exchange(lastFrame, drawn));
}

// Some displays say that they wait for their next frame, and don't.
bool Window::IsHasty() {
    SDL_DisplayMode display{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window.get()), &display);
    const double frame = 1. / (display.refresh_rate > 0 ? display.refresh_rate : App::frameRate);
    const uint64_t now = SDL_GetPerformanceCounter(), ticks = now - std::exchange(shown, now);
    // At 60 Hz a frame takes 16.7 ms, and less than 13.3 ms since the last one counts as hasty. A
    // single longer one starts the count anew, so it takes 21 in a row.
    hastyFrames = double(ticks) / double(SDL_GetPerformanceFrequency()) < frame * 0.8 ? hastyFrames + 1 : 0;
    return hastyFrames > 20; // a few follow close on a late one
}
