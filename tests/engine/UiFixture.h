#pragma once

#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/ui/UiEvents.h"

#include <gmock/gmock.h>

#include <fstream>

// A screen of 720 × 1560 pixels on which a unit is a pixel; places are measured from its middle.
class UiFixture : public testing::Test {
protected:
    UiFixture() {
        Screen::SetSize({720, 1560});
        canvas = &world.root.AddChild("Canvas");
        canvas->Add<Canvas>();
        Frame();
    }

    // Builds a layout from its text.
    SceneObject& Build(const std::string& xml) {
        static const auto folder = std::filesystem::temp_directory_path() / fmt::format("ui{}", getpid());
        static int number = 0;
        std::filesystem::create_directories(folder);
        Layouts::AddFolder(folder);
        std::string key = fmt::format("Ui{}", ++number);
        std::ofstream(folder / (key + ".xml")) << xml;
        SceneObject& object = Layouts::Create(key, canvas);
        std::filesystem::remove_all(folder);
        return object;
    }

    void Frame(int count = 1) {
        while (count-- > 0) world.Frame(1 / 60., &painter);
    }
    void Touch(Input::Touch::Phase phase, Vec2 at, int finger = 0) {
        Input::Add({phase, finger, at + Screen::size / 2});
        Frame();
    }
    void Press(Vec2 at, int finger = 0) { Touch(Input::Touch::Phase::Down, at, finger); }
    void MoveTo(Vec2 at, int finger = 0) { Touch(Input::Touch::Phase::Move, at, finger); }
    void LetGo(Vec2 at, int finger = 0) { Touch(Input::Touch::Phase::Up, at, finger); }
    void Tap(Vec2 at) {
        Press(at);
        LetGo(at);
    }

    World world;
    UiEvents events{world};
    Painter painter;
    SceneObject* canvas;
};
