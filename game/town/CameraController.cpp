/*
 * Turns fingers, the wheel and calls from code into a place and a zoom of the town's camera.
 * Update reads the input, and Animate draws the camera back within the border once nobody holds
 * it. The place is kept in the object itself, and the zoom changes in Show alone, which applies
 * the limits. Whoever takes over goes through Move first, which ends a travel, a glide and the
 * settling.
 */
#include "game/town/CameraController.h"

#include "engine/base/Polygon.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"
#include "engine/ui/UiEvents.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/OutGameObjectUIRoot.h"

REGISTER(BoundaryInfo, receiveQuestID, points)
REGISTER(CameraController, maxZoomOut, maxZoomIn, eye, glide, borders)
REGISTER(PaleWhilePulled)

namespace {
constexpr double sampleTime = 0.1; // seconds
constexpr float resistance = 0.4f; // how far it follows the fingers beyond the border

// How much of a way is done in this frame, if nearly all of it takes so long.
float Share(float seconds) { return 1 - std::exp(-4.6f * Time::delta / seconds); }

// By something other than the signs in the town.
bool IsCovered(Vec2 screen) {
    auto touched = UiEvents::At(screen);
    return !touched.empty() && !touched[0]->object->GetAbove<OutGameObjectUIRoot>();
}
} // namespace

void CameraController::Move(Vec2 position) {
    if (travel) travel->Stop();
    glide->Stop();
    settles = false;
    Show(position, zoom);
}

void CameraController::Zoom(float to, Vec2 center) {
    to = Allowed(to);
    // Moves nothing, but stops whatever else is moving the camera.
    Move(Position());
    // The distance to the kept point changes against the zoom: going from 1 to 2, a camera 4 units
    // away from it ends 2 units away.
    Show(center + (Position() - center) * (zoom / to), to);
}

Routine CameraController::LookAt(Vec2 position, float to) {
    Move(Position());
    // Measured to where the camera can really go, as it may already stand as near as possible to a
    // target beyond the land.
    const float way = (eye->Within(position) - Position()).Length();
    if (way < 0.05f && std::abs(Allowed(to) - zoom) < 0.01f) co_return; // nobody waits for what doesn't move
    isPlayers = false;
    auto show = [this, from = Position(), fromZoom = zoom, position, to](float share) {
        Show(Mix(from, position, share), Mix(fromZoom, to, share));
    };
    travel = Tween::Value(*this, 0, 1, 0.6f, show).With(Ease::InOutQuad);
    // Waits for a copy, because a later call may put another tween into the field meanwhile.
    co_await Tween(*travel);
}

void CameraController::Update() {
    for (const Input::Touch& touch : Input::New().touches) {
        using Phase = Input::Touch::Phase;
        if (touch.phase == Phase::Move) continue;
        // Removed at both down and up, so a finger is never listed twice. One that came down on
        // something else isn't added when it slides onto the town.
        std::erase(fingers, touch.finger);
        if (touch.phase == Phase::Down && !IsCovered(touch.at)) fingers.push_back(touch.finger);
    }
    if (!fingers.empty())
        Hold();
    else if (grip.fingers)
        LetGo();
    TurnWheel();
}

void CameraController::Hold() {
    // With one finger both are the same, which makes the spread 0. Of three or more, the first and
    // the last count.
    const Input::Finger *first = Input::Find(fingers.front()), *second = Input::Find(fingers.back());
    if (!first || !second) return fingers.clear(); // the system took them away
    const Vec2 middle = (first->at + second->at) / 2;
    const float spread = (first->at - second->at).Length();
    // A finger came or went: the grip starts anew from what is shown now, or the view would jump
    // to the new middle.
    if (grip.fingers != fingers.size()) {
        Move(Position());
        // Undoes the resistance that is applied again below: a camera 0.4 beyond the border was
        // pulled by 1, and 0.4 / 0.4 gives that back.
        grip = {fingers.size(), Pulled(Position(), 1 / resistance) + Offset(middle, zoom), spread, zoom, middle,
                grip.pulls};
        samples.clear();
    }
    grip.pulls |= (middle - grip.from).Length() > UiEvents::dragThreshold;
    // Fingers that go from 200 to 300 apart make a zoom of 1 into 1.5. A single finger has no
    // spread to divide by and keeps the zoom.
    const float to = Allowed(grip.spread > 1 ? grip.zoom * spread / grip.spread : grip.zoom);
    Show(Pulled(grip.place - Offset(middle, to), resistance), to);
    isPlayers |= grip.pulls;

    // The newest sample has an age of 0, so the loop below stops before the list is empty.
    samples.push_back({Time::now, Position()});
    while (Time::now - samples.front().time > sampleTime) samples.pop_front();
}

void CameraController::LetGo() {
    grip.fingers = 0;
    grip.pulls = false;
    settles = true;
    // A single sample gives neither a way nor a time to divide by.
    if (samples.size() < 2) return;
    const auto &first = samples.front(), &last = samples.back();
    glide->Start((last.position - first.position) / float(last.time - first.time));
}

void CameraController::TurnWheel() {
    for (const Input::Wheel& wheel : Input::New().wheel) {
        if (IsCovered(wheel.at)) continue;
        // Builds on the wanted zoom, not on the one reached so far, so quick notches add up: three
        // of them from 1 ask for 1.728.
        wheelZoom = Allowed(wheelZoom.value_or(zoom) * std::pow(1.2f, wheel.notches));
        wheelAt = wheel.at;
    }
    if (!wheelZoom) return;
    // Zoom clears the settling through Move, so the border doesn't pull against the wheel; it is
    // turned on again at the end.
    Zoom(Mix(zoom, *wheelZoom, Share(0.25f)), Position() + Offset(wheelAt, zoom));
    isPlayers = true;
    if (std::abs(zoom / *wheelZoom - 1) > 0.001f && fingers.empty()) return;
    wheelZoom.reset();
    settles = true;
}

void CameraController::Animate() {
    if (settles && !grip.fingers) Settle();
    Show(Position(), zoom); // the window may have another size
}

void CameraController::Settle() {
    // A share of 0 gives the closest point of the border, or the place itself if that lies within.
    const Vec2 home = Pulled(Position(), 0);
    if ((home - Position()).Length() < 0.005f) {
        // While it still glides it may yet cross the border, so the check goes on.
        settles = glide->Moving();
        return;
    }
    glide->Stop();
    object->SetWorldPosition(Mix(Position(), home, Share(0.35f)));
}

void CameraController::Show(Vec2 position, float to) {
    zoom = Allowed(to);
    eye->halfHeight = HalfHeight(zoom);
    object->SetWorldPosition(eye->Within(position));
}

float CameraController::Allowed(float to) const {
    // The zoom at which the view just fits the land in both directions; on a small land it takes
    // the place of maxZoomOut.
    const float wholeLand = HalfHeight(1) / std::min(eye->land.y, eye->land.x * Screen::size.y / Screen::size.x);
    return std::clamp(to, std::max(maxZoomOut, wholeLand), maxZoomIn);
}

// Wide windows would show more land than there is to see.
float CameraController::HalfHeight(float to) const {
    constexpr float tall = 7.8f, wide = 12;
    // At 1920 by 1080 the width decides with 12 * 1080 / 1920 = 6.75, on a square screen the
    // height with 7.8.
    return std::min(tall, wide * Screen::size.y / Screen::size.x) / to;
}

Vec2 CameraController::Offset(Vec2 screen, float at) const {
    return (screen - Screen::size / 2) * (2 * HalfHeight(at) / Screen::size.y);
}

Vec2 CameraController::Pulled(Vec2 position, float share) const {
    const BoundaryInfo* last = nullptr;
    for (BoundaryInfo* info : borders->AllBelow<BoundaryInfo>())
        if (info->receiveQuestID.empty() || QuestManager::Instance().IsQuestReceived(info->receiveQuestID)) last = info;
    if (!last) return position;
    Polygon border{last->points};
    // Changes the polygon's own points; those of the component stay in its object's space.
    for (Vec2& point : border.points) point = last->object->WorldPlace() * point;
    if (border.Contains(position)) return position;
    // 0 lands on the border, 1 changes nothing, and 2.5 goes further out.
    return Mix(border.Closest(position), position, share);
}

void PaleWhilePulled::Animate() {
    const auto camera = CameraController::Instance();
    float& alpha = object->Get<CanvasGroup>()->alpha;
    // Without a camera it fades back to full.
    alpha = Mix(alpha, camera && camera->IsPulled() ? 0.4f : 1.f, Share(0.2f));
}
