/*
 * Lets a ring of pooled icons grow at one place and then move to another, with one callback for
 * the first to land and one after the last. PlayUI converts world places for icons below the
 * canvas, while PlayTo aims at a counter and sets it counting. Fly takes the icons from the pool,
 * and each goes back as it lands.
 */
#include "game/economy/GoodsIconFlight.h"

#include "engine/animation/Tween.h"
#include "engine/ui/SpriteRenderer.h"
#include "game/core/GoodsIconHelper.h"
#include "game/economy/InGameGoodsIcon.h"
#include "game/economy/UIGoodsDisplay.h"
#include "game/ui/AddressableObjectPools.h"
#include "game/ui/UIManager.h"

void GoodsIconFlight::PlayUI(Component& host, GoodsIconFlight flight) {
    auto& ui = *UIManager::Instance();
    flight.from = ui.WorldPositionToCanvasPosition(flight.from);
    flight.to = ui.WorldPositionToCanvasPosition(flight.to);
    host.StartRoutine(Fly(std::move(flight), ui.FlyingParent()));
}

// Nothing reads `waiting`: the last callback holds it so that it lives until the icons have
// landed. If the counter isn't visible, nothing flies and this share of it ends at once.
void GoodsIconFlight::PlayTo(UserGoodsKind counter, int count, Vec2 from, std::shared_ptr<const void> waiting) {
    const Ref display = UIGoodsDisplay::Find(counter);
    if (!display || !display->object->ActiveInTree()) return;
    GoodsIconFlight icons;
    icons.picture = GoodsIconHelper::GetGoodsIcon(counter);
    icons.count = count;
    icons.from = from;
    icons.to = display->IconPosition();
    icons.radius = 0.25f;
    icons.onFirstEnd = {display, [display] { display->ApplyChangedValue(); }};
    icons.onEnd = {display, [waiting] {}};
    Play(*UIManager::Instance(), std::move(icons));
}

static const float iconScale = 0.27f; // since their pictures are large

// Spreads the icons evenly, starting at the top: of four with radius 0.25, the first is at (0,
// 0.25) and the second at (0.25, 0). A single one stays in the middle.
static Vec2 InRing(int index, int count, float radius) {
    float angle = 2 * std::numbers::pi_v<float> * float(index) / float(count);
    return count == 1 ? Vec2() : Vec2{std::sin(angle), std::cos(angle)} * radius;
}

Routine GoodsIconFlight::Fly(GoodsIconFlight flight, SceneObject* parent) {
    // Below a parent lengths are a hundred times as large, so an icon grows to 27 instead of 0.27.
    const float unit = parent ? 100 : 1, size = unit * iconScale;
    std::vector<Ref<InGameGoodsIcon>> icons;
    for (int i = 0; i < flight.count; i++) {
        auto icon = AddressableObjectPools::Get<InGameGoodsIcon>("InGameGoodsIcon");
        if (!icon) { // the scene is ending
            for (auto& shown : icons) AddressableObjectPools::Release(shown->object);
            // Whoever waits for the end still hears of it, though no icon has landed and
            // onFirstEnd is left out.
            flight.onEnd();
            co_return;
        }
        icons.push_back(icon);
        icon->object->Get<SpriteRenderer>()->SetPicture(flight.picture);
        if (parent) icon->object->SetParent(parent);
        icon->object->position = flight.from + InRing(i, flight.count, flight.radius);
        icon->object->scale = {};
        Tween::Scale(*icon->object, size, 0.2f);
        if (flight.interval > 0) co_await Seconds(flight.interval);
    }
    // The last icon began to grow last, so the others are ready by then. With a count of 0 there
    // is none to ask, and onEnd follows directly.
    co_await Until([&] { return icons.empty() || icons.back()->object->scale.x == size; });

    auto arrived = std::make_shared<int>(0);
    for (auto& icon : icons) {
        auto land = [icon, arrived, onFirstEnd = flight.onFirstEnd] {
            AddressableObjectPools::Release(icon->object);
            // The old value is compared, so just the first to land finds 0.
            if ((*arrived)++ == 0) onFirstEnd();
        };
        if (parent)
            icon->MoveByLocalPosition(flight.to, unit, land);
        else
            icon->Move(flight.to, unit, land);
        if (flight.interval > 0) co_await Seconds(flight.interval);
    }
    co_await Until([&] { return *arrived == flight.count; });
    flight.onEnd();
}
