/*
 * Moves a reward's picture from its source to its counter in one of two ways: through the middle
 * of the screen with a pause and a curve, or straight after a delay. Both set up place, picture
 * and size in Begin, run as a routine and end in Land, which destroys the object and calls the
 * flight's callback.
 */
#include "game/economy/UIFlyingReward.h"

#include "engine/scene/Camera.h"

REGISTER(UIFlyingReward, image, centerWaitAni, centerParticle)

void UIFlyingReward::Flying(RewardFlight flight, bool waitAtCenter, bool flip) {
    Begin(flight);
    if (flip) image->object->scale.x = -1;
    // Begin has read the flight by now; the routine takes it over because it outlives this call.
    StartRoutine(FlyByCenter(std::move(flight), waitAtCenter));
}

void UIFlyingReward::FlyingPass(RewardFlight flight, float delay) {
    Begin(flight);
    StartRoutine(FlyStraight(std::move(flight), delay));
}

void UIFlyingReward::Begin(const RewardFlight& flight) {
    object->SetWorldPosition(flight.from);
    image->SetPicture(flight.picture);
    image->object->SetRectSize(flight.fromSize);
}

// Those that come one right after the other take turns beside it, so that each is seen.
static float OffCentre() {
    static double last = 0;
    static int count = 0;
    // Starts less than a second apart count up, a longer gap begins again at 0. On a shorter side
    // of 1000, four quick ones stand at 0, -240, 240 and 0.
    count = std::abs(Time::now - std::exchange(last, Time::now)) < 1 ? count + 1 : 0;
    constexpr std::array sides{0.f, -0.24f, 0.24f};
    return sides[size_t(count) % sides.size()] * std::min(Screen::size.x, Screen::size.y);
}

Routine UIFlyingReward::FlyByCenter(RewardFlight flight, bool waitAtCenter) {
    Vec2 center = Camera::MainView().Inverse() * (Screen::size / 2 + Vec2{OffCentre(), 0});
    co_await FlyTo(center, 0.5f);
    Tween::Scale(*object, 2, 0.1f);
    if (waitAtCenter && centerWaitAni) centerWaitAni->Play();
    if (waitAtCenter && centerParticle) centerParticle->Play();
    co_await Seconds(waitAtCenter ? 0.95 : 0.15);

    // Each takes a bend of its own. The rules' chance stays out of it.
    static Random random(0);
    Vec2 way = flight.to - center;
    // For a way of (100, 200) the bend lies between -50 and 50 sideways and 140 along the height.
    Vec2 bend = center + Vec2{way.x * random.Range(-0.5f, 0.5f), way.y * 0.7f};
    std::vector<Vec2> path{bend, flight.to};
    Tween::Scale(*object, 1, 0.6f).With(Ease::Linear);
    Resize(flight.toSize, 0.6f);
    co_await Tween::Fly(*object, path, 0.6f).With(Ease::InCirc);
    Land(flight);
}

Routine UIFlyingReward::FlyStraight(RewardFlight flight, float delay) {
    co_await Seconds(delay);
    // Takes as long as the flight, so that the size is right on arrival.
    Resize(flight.toSize, 0.5f);
    co_await FlyTo(flight.to, 0.5f);
    Land(flight);
}

Tween UIFlyingReward::FlyTo(Vec2 to, float seconds) { return Tween::Fly(*object, {to}, seconds).With(Ease::InCirc); }

void UIFlyingReward::Resize(Vec2 to, float seconds) {
    Tween::To(*image, image->object->size, to, seconds).With(Ease::Linear);
}

void UIFlyingReward::Land(const RewardFlight& flight) {
    object->Destroy();
    flight.landed();
}
