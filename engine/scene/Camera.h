#pragma once

#include "engine/scene/Component.h"

// The window or phone screen, in pixels with y up.
struct Screen {
    inline static Vec2 size{720, 1560};
    inline static Rect safeArea{{0, 0}, {720, 1560}}; // free of notches
    inline static Event<> changed;

    static void SetSize(Vec2 size);
};

// Looks at the world from its object's place. The first working one is the main camera.
class Camera : public Component {
    COMPONENT(Camera, Component)

public:
    float halfHeight = 6.4f; // how far it sees up and down, in the world's units

    static Camera* Main();
    // From the world to the screen; a camera at the origin if there is none.
    static Matrix MainView();
    // Where a point of the screen lies in an object's own space.
    static Vec2 Inside(const SceneObject& object, Vec2 screen);

    Matrix View() const;
    Vec2 ToWorld(Vec2 screen) const { return View().Inverse() * screen; }
    Vec2 ToScreen(Vec2 world) const { return View() * world; }
    Vec2 ToViewport(Vec2 world) const { return ToScreen(world) / Screen::size; } // 0 to 1

private:
    void Enabled() override;
    void Disabled() override;
};

// Holds the UI: a rectangle that always covers what the main camera sees, in units of which the whole reference fits
// into the safe area. Tablets and desks show as much as a tall phone.
class Canvas : public Component {
    COMPONENT(Canvas, Component)

public:
    Vec2 reference{720, 1280};
    std::string layer = "UI";
    int order = 0;

    // Pixels for each unit.
    float Scale() const;

private:
    void Created() override { Arrange(); }
    void Arrange() override;
    void BeginDraw(Painter& painter) override;
};

// The place of a sorting layer in content/layers.json; the first is the lowest.
int SortingLayer(std::string_view name);
