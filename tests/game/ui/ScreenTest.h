/*
 * Gives a test a layout and simulated input. The layout must contain a UIManager, since Ui and Get
 * reach everything through its instance, and Get needs a path that exists. Input is queued and
 * then a frame runs to handle it, so a Tap takes two frames, one for the press and one for the
 * release.
 */
#pragma once

#include "engine/draw/Painter.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Layout.h"
#include "engine/ui/UiEvents.h"
#include "game/ui/UIManager.h"
#include "tests/game/core/GameTest.h"

// A run of the game with a screen of its own, and a finger on it.
class ScreenTest : public GameTest {
protected:
    explicit ScreenTest(const char* layout = "UIManager") {
        Layouts::Create(layout);
        Frames(0.1);
    }
    static UIManager& Ui() { return *UIManager::Instance(); }
    static SceneObject& Get(const std::string& path) { return *Ui().object->Find(path); }

    void Touch(SceneObject& object, Input::Touch::Phase phase, int finger = 0) {
        // The world is drawn before the touch is placed, so the finger meets the current picture.
        world->Draw(painter);
        Input::Add({phase, finger, Camera::MainView() * object.WorldCentre()});
        Frames(1 / 60.);
    }
    void Tap(SceneObject& object) {
        Touch(object, Input::Touch::Phase::Down);
        Touch(object, Input::Touch::Phase::Up);
    }
    void PressBack() {
        for (bool down : {true, false}) {
            Input::Add(Input::Key{"Escape", down});
            Frames(1 / 60.);
        }
    }

    UiEvents events{*world};
    Painter painter;
};
