/*
 * Works out the matrices between world, screen pixels and UI canvas. Cameras enter and leave a
 * shared list through their hooks; the first one gives MainView, from which Inside and
 * Canvas::Arrange reckon backwards to the world.
 */
#include "engine/scene/Camera.h"

#include "engine/base/Content.h"
#include "engine/draw/Painter.h"

REGISTER(Camera, halfHeight)
REGISTER(Canvas, reference, layer, order)

namespace {
std::vector<Camera*> cameras;

// Pixels for each world unit: a screen 1560 high with a halfHeight of 6.4 gives 780 / 6.4 =
// 121.875. The camera's own place lands in the middle of the screen.
Matrix ViewFrom(const Matrix& camera, float halfHeight) {
    float pixels = Screen::size.y / 2 / halfHeight;
    return Matrix{{pixels, 0}, {0, pixels}, Screen::size / 2} * camera.Inverse();
}
} // namespace

void Screen::SetSize(Vec2 to) {
    if (to == size) return;
    size = to;
    // A new size resets the safe area to the whole screen, so margins for notches have to be set
    // again afterwards.
    safeArea = {{0, 0}, to};
    changed();
}

Camera* Camera::Main() { return cameras.empty() ? nullptr : cameras.front(); }

Matrix Camera::MainView() {
    // This half height cancels out in ViewFrom and leaves 100 canvas units for each world unit.
    return Main() ? Main()->View() : ViewFrom({}, Screen::size.y / 2 / (100 * Canvas().Scale()));
}

Vec2 Camera::Inside(const SceneObject& object, Vec2 screen) {
    return (MainView() * object.WorldPlace()).Inverse() * screen;
}

Matrix Camera::View() const { return ViewFrom(object->WorldPlace(), halfHeight); }

void Camera::Enabled() { cameras.push_back(this); }

void Camera::Disabled() { std::erase(cameras, this); }

float Canvas::Scale() const {
    const float width = Screen::safeArea.Width(), height = Screen::safeArea.Height();
    const bool isPhone = width < 0.62f * height; // tablets are 16:10 and wider
    // 1200 by 1600 is no phone: the smaller of 1200 / 720 and 1600 / 1560 gives about 1.03.
    return std::min(width / reference.x, height / (isPhone ? reference.y : 1560));
}

void Canvas::Arrange() {
    Matrix toWorld = Camera::MainView().Inverse();
    object->SetWorldPosition(toWorld * (Screen::size / 2));
    // Pixels for each unit times the world's length of one pixel.
    object->scale = Vec2{1, 1} * (Scale() * toWorld.right.Length());
    object->size = Screen::size / Scale();
}

void Canvas::BeginDraw(Painter& painter) {
    painter.state.layer = SortingLayer(layer);
    painter.state.order = order;
}

int SortingLayer(std::string_view name) {
    static const auto layers = Content::Read<std::vector<std::string>>(Content::Path("layers.json"));
    auto found = std::ranges::find(layers, name);
    if (found != layers.end()) return int(found - layers.begin());
    LogError("No sorting layer {}; there are {}", name, fmt::join(layers, ", "));
    return 0;
}
