#pragma once

#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/ui/UiEvents.h"

#include <gmock/gmock.h>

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
        Layouts::Add("Built", xml);
        return Layouts::Create("Built", canvas);
    }

    void Frame(int count = 1) {
        while (count-- > 0) world.Frame(1 / 60., &painter);
    }
    // As long as a thumb needs that means something new.
    void Pause() { Frame(30); }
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
