/*
 * Collects what can be touched from each drawn frame and sends later input to the components
 * there. The constructor hooks three steps into the world: reading input, sending events, and
 * taking the targets from the painter. Send leads each finger through Press, Move and Release, and
 * its Pointer remembers between them which objects were chosen at the press. Beside that, thumbs
 * remember what was on the screen at earlier taps, and IsMeant uses them to refuse taps on
 * something that has just come there.
 */
#include "engine/ui/UiEvents.h"

#include "engine/input/InputActions.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

#include <ranges>

namespace {

template <class Handler>
std::vector<Ref<Component>> Handlers(SceneObject& object) {
    std::vector<Ref<Component>> handlers;
    for (const auto& component : object.Components())
        if (component->Working() && dynamic_cast<Handler*>(component.get())) handlers.push_back(component.get());
    return handlers;
}

// The nearest object with a handler.
template <class Handler>
SceneObject* Above(SceneObject* object) {
    while (object && Handlers<Handler>(*object).empty()) object = object->Parent();
    return object;
}

template <class Handler>
void Tell(SceneObject* object, void (Handler::*event)(Pointer&), Pointer& pointer) {
    if (!object) return;
    // The list is made before the first call, so each component is checked again: an earlier
    // handler may have destroyed it or switched it off.
    for (const auto& component : Handlers<Handler>(*object))
        if (component && component->Working())
            Contain([&] { return "A touch on " + Object::Describe(component); },
                    [&] { (dynamic_cast<Handler&>(*component).*event)(pointer); });
}

SceneObject* TopAt(Vec2 screen) {
    auto graphics = UiEvents::At(screen);
    return graphics.empty() ? nullptr : graphics[0]->object;
}

// Pixels for each unit around an object.
float UnitsAt(const SceneObject& object) {
    Canvas* canvas = object.GetAbove<Canvas>();
    return canvas ? canvas->Scale() : 1;
}

// How much of a finger's way moves something there.
float WayOfDrag(SceneObject& dragged, Vec2 way) {
    // An axis along which no handler moves doesn't count: for a list that only goes up and down, a
    // way of (30, 5) is 5 long.
    for (Axis axis : {Axis::Horizontal, Axis::Vertical})
        if (std::ranges::none_of(Handlers<IDrag>(dragged),
                                 [&](auto& component) { return dynamic_cast<IDrag&>(*component).MovesAlong(axis); }))
            Along(way, axis) = 0;
    return way.Length();
}

uint64_t lastClick = 0; // the frame of it
double doneAt = 0;      // when what was tapped last came to do something else

} // namespace

UiEvents::UiEvents(World& world) {
    // Targets and thumbs are static and outlive this object, so those of an earlier world are
    // dropped here.
    Input::Reset();
    targets.clear();
    thumbs.clear();
    world.readActions.Add(this, [] {
        Input::Next();
        InputActions::Send();
    });
    world.sendUiEvents.Add(this, &UiEvents::Send);
    world.drawn.Add(this, [](const Painter& painter) {
        targets.clear();
        for (const auto& [graphic, area, place, clip] : painter.Targets())
            if (place.Scale() > 0) targets.push_back({graphic, area, clip, place}); // or it would be everywhere
    });
}

std::vector<Graphic*> UiEvents::At(Vec2 screen) {
    std::vector<Graphic*> found;
    for (const Target& target : targets)
        if (target.graphic && target.graphic->Working() && target.Covers(screen)) found.push_back(target.graphic);
    std::ranges::reverse(found);
    return found;
}

bool UiEvents::Thumb::IsAt(Vec2 screen) const {
    // A twelfth of the shorter side: 90 pixels on a screen of 1080 by 1920.
    return (screen - at).Length() < std::min(Screen::size.x, Screen::size.y) / 12;
}

bool UiEvents::Thumb::Knows(Vec2 screen) const {
    SceneObject* now = TopAt(screen);
    // Only the area counts here, even if the graphic is gone by now: something lay there, so the
    // place wasn't bare, and what has replaced it is unknown to the thumb.
    const auto lay =
        std::ranges::find_if(before | std::views::reverse, [&](const Target& target) { return target.Covers(screen); });
    const bool wasBare = lay == before.rend();
    if (!now || wasBare) return !now && wasBare;
    constexpr double rest = 1; // whoever goes on after that means it
    if (isDone && Time::realNow - doneAt < rest) return false;
    return lay->graphic && Above<IPointerClick>(lay->graphic->object) == Above<IPointerClick>(now);
}

bool UiEvents::IsMeant(Vec2 screen) {
    constexpr double longest = 2.5;
    return std::ranges::all_of(thumbs, [&](const Thumb& thumb) {
        // A thumb that began at 10 and is prolonged to 12.7 goes on until 12.5 at most. After
        // that, or elsewhere, it has no say.
        const bool goesOn = Time::realNow < std::min(thumb.until, thumb.since + longest) && thumb.IsAt(screen);
        return !goesOn || thumb.Knows(screen);
    });
}

void UiEvents::Prolong(Vec2 screen, double seconds) {
    // This never shortens the time: a press at 10 lasts until 10.44, and a release at 10.1 would
    // only give 10.3.
    for (Thumb& thumb : thumbs)
        if (thumb.IsAt(screen)) thumb.until = std::max(thumb.until, Time::realNow + seconds);
}

void UiEvents::ExpectPause() {
    doneAt = Time::realNow;
    for (Thumb& thumb : thumbs) thumb.isDone = true;
}

void UiEvents::Send() {
    using Phase = Input::Touch::Phase;
    for (const Input::Touch& touch : Input::New().touches) {
        if (touch.phase == Phase::Down) Press(touch);
        auto found = pointers.find(touch.finger);
        if (touch.phase == Phase::Down || found == pointers.end()) continue;
        // A release moves first, so the last bit of way can still begin a drag and take the click
        // away.
        Move(found->second, touch.at);
        if (touch.phase == Phase::Move) continue;
        Release(found->second, touch.phase == Phase::Cancel);
        pointers.erase(touch.finger);
    }
    for (const Input::Wheel& wheel : Input::New().wheel) Scroll(wheel);
}

void UiEvents::Press(const Input::Touch& touch) {
    Pointer& pointer = pointers[touch.finger] = {};
    pointer.finger = touch.finger;
    pointer.at = pointer.pressedAt = touch.at;
    SceneObject* top = TopAt(touch.at);
    pointer.pressed = Above<IPointerDown>(top);
    pointer.clicked = Above<IPointerClick>(top);
    pointer.dragged = Above<IDrag>(top);
    if (!IsMeant(touch.at)) {
        // The drag is kept, so a list can still be moved by a finger whose tap isn't meant.
        pointer.pressed = pointer.clicked = {};
    } else if (pointer.clicked || !top) { // or it is a tap that nobody hears, which uncovers nothing
        std::erase_if(thumbs, [&](const Thumb& thumb) { return thumb.until < Time::realNow || thumb.IsAt(touch.at); });
        // Until is 0 for now; Prolong sets it and so must come after this.
        thumbs.push_back({touch.at, Time::realNow, 0, targets});
    }
    Prolong(touch.at, 0.44); // half a second is calm, also where a frame takes a twentieth
    // Two fingers on one button are one click, or a hasty player would buy twice.
    for (const auto& [finger, other] : pointers)
        if (finger != touch.finger && other.mayClick && other.clicked && other.clicked == pointer.clicked)
            pointer.mayClick = false;
    Tell(pointer.dragged, &IDrag::PrepareDrag, pointer);
    Tell(pointer.pressed, &IPointerDown::PointerDown, pointer);
}

void UiEvents::Move(Pointer& pointer, Vec2 to) {
    pointer.moved = to - pointer.at;
    pointer.at = to;
    if (!pointer.dragged || pointer.moved == Vec2{}) return;
    if (!pointer.dragging) {
        // Measured from the press and not from the last event, so slow steps add up. At a canvas
        // scale of 2 the threshold is 32 pixels.
        const float way = WayOfDrag(*pointer.dragged, to - pointer.pressedAt);
        if (!mayDrag || way <= dragThreshold * UnitsAt(*pointer.dragged)) return;
        pointer.dragging = true;
        pointer.mayClick = false;
        std::erase_if(thumbs, [&](const Thumb& thumb) { return thumb.IsAt(pointer.pressedAt); });
        // A list that moves takes the press away from its buttons.
        if (pointer.pressed != pointer.dragged)
            Tell(std::exchange(pointer.pressed, {}), &IPointerUp::PointerUp, pointer);
        // Told after the press has been released and before the first Drag, which follows at once.
        Tell(pointer.dragged, &IBeginDrag::BeginDrag, pointer);
    }
    Tell(pointer.dragged, &IDrag::Drag, pointer);
}

void UiEvents::Release(Pointer& pointer, bool lost) {
    pointer.moved = {};
    Prolong(pointer.pressedAt, 0.2); // some rest for a while
    Tell(pointer.pressed, &IPointerUp::PointerUp, pointer);
    // Uses clicked unchecked, so the condition below asks for that first. With 0.1 the point goes
    // a tenth of the way to the centre: from 100 to 90 if the centre is at 0.
    auto isOnIt = [&](float inwards) { // a pressed button shrinks away from a finger at its edge
        const Vec2 centre = Camera::MainView() * pointer.clicked->WorldCentre();
        return Above<IPointerClick>(TopAt(Mix(pointer.at, centre, inwards))) == pointer.clicked;
    };
    // Nobody has seen yet what a click has changed, so another finger's in the same frame would be a blind one.
    if (pointer.mayClick && !lost && lastClick != Time::frame && pointer.clicked && (isOnIt(0) || isOnIt(0.1f))) {
        lastClick = Time::frame;
        Tell(pointer.clicked, &IPointerClick::PointerClick, pointer);
    }
    // Also told when the finger is lost, which costs only the click.
    if (pointer.dragging) Tell(pointer.dragged, &IEndDrag::EndDrag, pointer);
}

void UiEvents::Scroll(const Input::Wheel& wheel) {
    Pointer pointer;
    pointer.at = pointer.pressedAt = wheel.at;
    pointer.notches = wheel.notches;
    Tell(Above<IScroll>(TopAt(wheel.at)), &IScroll::Scroll, pointer);
}
