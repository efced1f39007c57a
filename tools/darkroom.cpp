// Takes the pictures of the neighbours' album, so that many of them can be shown at once. Each is drawn from the layout
// of its name:  darkroom FOLDER NAME...

#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/Background.h"
#include "engine/base/Log.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"

#include <SDL2/SDL.h>

#include <iostream>

constexpr int side = 400;  // in pixels: as large as it gets in the album on a phone
constexpr int finer = 2;   // drawn larger first, for smooth edges
constexpr int frames = 20; // until everybody stands as he should

static void Print(const std::string& layout, const std::filesystem::path& file) {
    App app;
    Painter painter;
    SceneObject& picture = Layouts::Create(layout);
    for (int i = 0; i < frames; ++i) {
        app.Step(1 / 60., &painter);
        FinishBackgroundWork();
    }
    const float scale = float(side * finer) / picture.RectSize().x;
    painter.Clear(Screen::size);
    app.world.Draw(painter, picture, Matrix::Place(Screen::size / 2, 0, {scale, scale}));
    painter.Sort();
    std::filesystem::create_directories(file.parent_path());
    if (!Renderer::Capture(painter, side * finer, side * finer).Shrunk(side, side).Save(file))
        throw std::runtime_error("can't write " + file.string());
}

int main(int count, char** words) try {
    SetLogLevel(LogLevel::Warning);
    Screen::SetSize(Vec2{1, 1} * float(side * finer));
    Window window;
    if (!SDL_GL_GetCurrentContext()) throw std::runtime_error("nothing can be drawn here");
    for (int i = 2; i < count; ++i) Print(words[i], std::filesystem::path(words[1]) / (std::string(words[i]) + ".jpg"));
    return 0;
} catch (const std::exception& error) {
    std::cerr << "darkroom: " << error.what() << '\n';
    return 1;
}
