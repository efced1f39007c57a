/*
 * Steers the scene's camera by virtual ones and lets objects glide. Virtual cameras keep
 * themselves in `cameras` while they are enabled; LateUpdate lets each of them follow its target,
 * picks the live one and blends the real camera towards it. Glide stands apart and moves only its
 * own object.
 */
#include "engine/animation/CameraRig.h"

#include "engine/animation/Ease.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

REGISTER(VirtualCamera, priority, halfHeight, follow, offset, damping, land)
REGISTER(CameraRig, blend)
REGISTER(Glide, drag)

static std::vector<VirtualCamera*> cameras; // in the order in which they began to work

void VirtualCamera::Enabled() {
    cameras.push_back(this);
    fresh = true;
}

void VirtualCamera::Disabled() { std::erase(cameras, this); }

Vec2 VirtualCamera::Within(Vec2 place) const {
    if (land == Vec2{}) return place;
    const Vec2 seen{halfHeight * Screen::size.x / Screen::size.y, halfHeight};
    // With halfHeight 6.4 on a screen of 1000 by 2000 it sees 3.2 to each side, so land {10, 5}
    // leaves room {6.8, 0}. Where the land is smaller than the view, it stays in the middle.
    const Vec2 room{std::max(0.f, land.x - seen.x), std::max(0.f, land.y - seen.y)};
    return {std::clamp(place.x, -room.x, room.x), std::clamp(place.y, -room.y, room.y)};
}

void VirtualCamera::Follow() {
    Vec2 target = (follow ? follow->WorldPosition() : object->WorldPosition()) + offset;
    // Nearly all of the way within the damping's time, whatever the frame rate.
    auto share = [&](float seconds) { return seconds > 0 && !fresh ? 1 - std::exp(-4.6f * Time::delta / seconds) : 1; };
    at = Within(at + (target - at) * Vec2{share(damping.x), share(damping.y)});
    fresh = false;
}

void CameraRig::LateUpdate() {
    VirtualCamera* next = nullptr;
    for (VirtualCamera* camera : cameras) {
        // Those that aren't live follow too, so a blend to one needn't wait for it to catch up.
        camera->Follow();
        if (!next || camera->priority >= next->priority) next = camera;
    }
    Camera* camera = object->Get<Camera>();
    if (!next || !camera) return;
    if (next != live) {
        blending = live ? blend : 0;
        passed = 0;
        live = next;
        // Taken from where the camera stands now, so a change amid a blend goes on without a jump.
        fromAt = object->WorldPosition();
        fromHeight = camera->halfHeight;
    }
    passed += Time::delta;
    float share = passed < blending ? Eased(Ease::InOutSine, passed / blending) : 1;
    object->SetWorldPosition(Mix(fromAt, live->at, share));
    camera->halfHeight = Mix(fromHeight, live->halfHeight, share);
}

void Glide::Animate() {
    if (!Moving()) return;
    float left = std::exp(-drag * Time::delta);
    // The exact way covered while slowing down: speed 10 with drag 5 rests after about 2 units at
    // any frame rate.
    object->SetWorldPosition(object->WorldPosition() + velocity * (drag > 0 ? (1 - left) / drag : Time::delta));
    velocity = velocity * left;
    // The decay alone would only come near zero, and Moving would stay true.
    if (velocity.Length() < 0.01f) Stop();
}
