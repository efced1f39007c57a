/*
 * Moves a content object inside its parent by finger, wheel, momentum and spring, and lets a bar
 * show and set the position. Drag writes the content's position while a finger holds it, and
 * LateUpdate lets Glide do so when none does. Beyond tells them how far the content is from where
 * it may rest. TellMoved then compares place and size with what was last told and fires the event.
 * Nothing glides before the first SetPosition, which Arrange makes if nobody else has.
 */
#include "engine/ui/ScrollView.h"

#include "engine/scene/Camera.h"
#include "engine/scene/Time.h"

REGISTER(ScrollView, content, horizontal, vertical, elastic, inertia)
REGISTER(ScrollBar, view, handle, axis)

namespace {
constexpr Axis axes[] = {Axis::Horizontal, Axis::Vertical};
constexpr float friction = 2;      // of a flung content: its speed falls by this power of e a second
constexpr float spring = 14;       // how fast it comes back from beyond its ends
constexpr double sampleTime = 0.1; // the last part of a drag, which decides how far it flies
constexpr float notch = 120;       // units that the wheel moves it

// The further it is pulled, the harder it gets.
float Pulled(float beyond, float window) {
    // The result stays below the window's size: in a window of 400, a pull of 400 gives about 142.
    return std::copysign((1 - 1 / (std::abs(beyond) * 0.55f / window + 1)) * window, beyond);
}
} // namespace

Rect ScrollView::ContentArea() const {
    Matrix place = content->Place();
    Rect area = content->LocalRect();
    return {place * area.min, place * area.max};
}

bool ScrollView::CanMove(Axis axis) const {
    // Half a unit of tolerance keeps rounding from making content that fits movable.
    return Scrolls(axis) && content && Along(ContentArea().Size(), axis) > Along(Window().Size(), axis) + 0.5f;
}

Vec2 ScrollView::Beyond() const {
    const Rect area = ContentArea(), window = Window();
    Vec2 way;
    for (Axis axis : axes) {
        if (!Scrolls(axis)) continue;
        // A window from 0 to 100 over content from 20 to 220 gives lower -20 and upper -120, so
        // the way is -20, back to the start. Over content from -50 to 150 both parts are 0.
        float lower = Along(window.min - area.min, axis), upper = Along(window.max - area.max, axis);
        // What is smaller than the window stands at its left or top.
        if (CanMove(axis))
            Along(way, axis) = std::min(lower, 0.f) + std::max(upper, 0.f);
        else
            Along(way, axis) = axis == Axis::Vertical ? upper : lower;
    }
    return way;
}

Vec2 ScrollView::Position() const {
    // An axis that can't move reports its start, left or top. While the content is pulled beyond
    // an end, the value leaves the range from 0 to 1.
    Vec2 position{0, 1};
    for (Axis axis : axes)
        if (CanMove(axis))
            Along(position, axis) =
                Along(Window().min - ContentArea().min, axis) / Along(ContentArea().Size() - Window().Size(), axis);
    return position;
}

void ScrollView::SetPosition(Vec2 position) {
    if (!content) return;
    if (!std::exchange(placed, true)) PinStart();
    World::Current().Arrange(*content); // it may have grown just now
    speed = wheelWay = {};
    const Vec2 before = content->position;
    // Puts the axes that can't move in their place, since the loop below skips them.
    content->position += Beyond();
    for (Axis axis : axes) {
        if (!CanMove(axis)) continue;
        float hidden = Along(ContentArea().Size() - Window().Size(), axis);
        // With 200 hidden, 50 of it before the window, and position 0.5, this adds 50 - 100 = -50,
        // after which 100 lie before the window.
        Along(content->position, axis) +=
            Along(Window().min - ContentArea().min, axis) - Along(position, axis) * hidden;
    }
    grip += content->position - before; // a drag goes on from here
    TellMoved();
}

// Content that grows does so at its end.
void ScrollView::PinStart() {
    // The size is read before the anchors change and set again after, as it may depend on them.
    const Vec2 size = content->RectSize();
    for (Axis axis : axes)
        if (Scrolls(axis))
            for (Vec2* at : {&content->pivot, &content->anchorMin, &content->anchorMax})
                Along(*at, axis) = axis == Axis::Horizontal ? 0 : 1;
    content->SetRectSize(size);
}

void ScrollView::SetPosition(Axis axis, float position) {
    Vec2 both = Position();
    Along(both, axis) = position;
    SetPosition(both);
}

Vec2 ScrollView::PositionOf(const SceneObject& item) const {
    // Times the scale, the centre is in the window's units, like the sizes it is compared with
    // below.
    Vec2 centre = content->WorldPlace().Inverse() * item.WorldCentre() * content->scale;
    Vec2 position = Position();
    for (Axis axis : axes) {
        if (!CanMove(axis)) continue;
        float window = Along(Window().Size(), axis), size = Along(ContentArea().Size(), axis);
        // Content of 1000, a window of 200 and a centre at 500 give 400 of 800 hidden, so 0.5.
        float from = Along(centre - content->LocalRect().min * content->scale, axis) - window / 2;
        Along(position, axis) = std::clamp(from / (size - window), 0.f, 1.f);
    }
    return position;
}

void ScrollView::Stop() {
    // The view that took the drag must be told before it is forgotten below, or it would go on
    // holding the finger.
    if (takesDrag) takesDrag->Stop();
    finger = -1;
    speed = wheelWay = {};
    samples.clear();
    takesDrag = nullptr;
}

// A finger stops what flies, and doesn't press what happens to lie under it.
void ScrollView::PrepareDrag(Pointer& pointer) {
    if (finger >= 0) return;
    if (speed.Length() > 100) pointer.mayClick = false;
    speed = wheelWay = {};
    // The views above stop too, since BeginDrag may pass the drag on to one of them.
    if (auto above = object->Parent()->GetAbove<ScrollView>()) above->PrepareDrag(pointer);
}

ScrollView* ScrollView::ViewAbove(Axis axis) const {
    for (SceneObject* above = object->Parent(); above; above = above->Parent())
        if (auto view = above->Get<ScrollView>(); view && view->Working() && view->CanMove(axis)) return view;
    return nullptr;
}

void ScrollView::BeginDrag(Pointer& pointer) {
    if (finger >= 0 || !content) return;
    finger = pointer.finger;
    // Kept as a difference, so the content doesn't jump to the finger when the drag begins.
    grip = content->position - Camera::Inside(*content->Parent(), pointer.at);
    samples = {{Time::realNow, content->position}};
    Vec2 way = pointer.at - pointer.pressedAt;
    Axis axis = std::abs(way.x) > std::abs(way.y) ? Axis::Horizontal : Axis::Vertical;
    // Decided once for the whole drag. If no view above can move that way either, this one keeps
    // it.
    takesDrag = CanMove(axis) ? nullptr : ViewAbove(axis);
    if (takesDrag) takesDrag->BeginDrag(pointer);
}

void ScrollView::Drag(Pointer& pointer) {
    // After Stop finger is -1, so the rest of that finger's drag does nothing here.
    if (finger != pointer.finger || !content) return;
    if (takesDrag) return takesDrag->Drag(pointer);
    Vec2 to = Camera::Inside(*content->Parent(), pointer.at) + grip;
    for (Axis axis : axes)
        if (CanMove(axis)) Along(content->position, axis) = Along(to, axis);
    // The position was just set from the finger alone, so the pull is reckoned from the full way
    // each time and doesn't add up. In a window of 400, a finger 100 beyond the end leaves the
    // content about 48 beyond it.
    Vec2 beyond = Beyond();
    for (Axis axis : axes) {
        float back = Along(beyond, axis);
        if (!CanMove(axis) || back == 0) continue;
        Along(content->position, axis) += elastic ? back - Pulled(back, Along(Window().Size(), axis)) : back;
    }
    ForgetOldSamples();
    samples.push_back({Time::realNow, content->position});
}

void ScrollView::EndDrag(Pointer& pointer) {
    if (finger != pointer.finger) return;
    finger = -1;
    if (takesDrag) return std::exchange(takesDrag, {})->EndDrag(pointer);
    // If the last sample is older than sampleTime, none is left and the content stays where it was
    // let go. Otherwise 30 units in 0.1 seconds give a speed of 300. A sample from this very
    // moment would mean dividing by zero.
    ForgetOldSamples();
    if (inertia && !samples.empty() && samples[0].time < Time::realNow)
        speed = (content->position - samples[0].position) / float(Time::realNow - samples[0].time);
    samples.clear();
}

void ScrollView::ForgetOldSamples() {
    std::erase_if(samples, [](const Sample& sample) { return sample.time < Time::realNow - sampleTime; });
}

void ScrollView::Scroll(Pointer& pointer) {
    // The wheel moves the vertical axis if it can, else the horizontal one. If neither can move,
    // the turn goes to a view above that moves vertically.
    Axis axis = CanMove(Axis::Vertical) || !CanMove(Axis::Horizontal) ? Axis::Vertical : Axis::Horizontal;
    if (CanMove(axis))
        Along(wheelWay, axis) += pointer.notches * (axis == Axis::Vertical ? -notch : notch);
    else if (ScrollView* above = ViewAbove(Axis::Vertical))
        above->Scroll(pointer);
}

void ScrollView::LateUpdate() {
    if (!content || !placed) return;
    if (finger < 0)
        for (Axis axis : axes) Glide(axis, std::min(Time::realDelta, 0.1f));
    // Also during a drag, and for moves that others have made to the content.
    TellMoved();
}

void ScrollView::Glide(Axis axis, float seconds) {
    // These are references, so Beyond sees each change of at straight away.
    float &at = Along(content->position, axis), &v = Along(speed, axis), &left = Along(wheelWay, axis);
    if (left != 0) {
        // At 60 frames a second a step takes about 22 percent of what is left, 26 of 120 units at
        // first. The last half unit goes at once, or it would never end.
        float step = std::abs(left) < 0.5f ? left : left * (1 - std::exp(-15 * seconds));
        at += step;
        left -= step;
        float back = Along(Beyond(), axis);
        // At an end the rest of the way is dropped, or it would push against the end in later
        // frames.
        if (back != 0) left = 0;
        at += back;
        return;
    }
    float beyond = Along(Beyond(), axis);
    if (beyond != 0 && (!elastic || !CanMove(axis))) {
        at += beyond;
        v = 0;
    } else if (beyond != 0) {
        // A spring that comes to rest without swinging, worked out exactly for any length of frame.
        float x = -beyond, pull = v + spring * x, fade = std::exp(-spring * seconds);
        // x is the distance from the place of rest, so next is what remains of it after this
        // frame. Setting it to 0 lands the content exactly on its end.
        float next = (x + pull * seconds) * fade;
        v = (v - spring * pull * seconds) * fade;
        if (std::abs(next) < 0.3f && std::abs(v) < 5) next = v = 0;
        at += next - x;
    } else if (v != 0) {
        float fade = std::exp(-friction * seconds);
        // The way covered while the speed fades, summed exactly, so the flight hardly depends on
        // the frame rate: a speed of 1000 carries about 500 units.
        at += v * (1 - fade) / friction;
        v = std::abs(v) < 8 ? 0 : v * fade;
        // Elastic content may fly past its end with its speed kept, and the spring above takes
        // over in the next frame.
        if (!elastic) {
            float back = Along(Beyond(), axis);
            at += back;
            if (back != 0) v = 0;
        }
    }
}

Wish ScrollView::Measure(Axis axis) {
    constexpr float smallest = 160; // of what must scroll
    // The second part is what the view has around its window. Content of 500 with nothing around
    // it asks for 500 and at least 160 if it scrolls, content of 90 for 90 in both.
    float all = MeasureObject(*content, axis).preferred + Along(object->RectSize() - Window().Size(), axis);
    return {Scrolls(axis) ? std::min(all, smallest) : all, all, 0};
}

void ScrollView::Arrange() {
    if (!placed) SetPosition({0, 1});
}

void ScrollView::TellMoved() {
    if (content->position == toldPosition && content->RectSize() == toldSize) return;
    // Noted before the event, so a listener that sets the same position again doesn't set it off
    // once more.
    toldPosition = content->position;
    toldSize = content->RectSize();
    moved(Position());
}

void ScrollBar::Created() {
    TakeTouches(*object);
    if (!view) view = object->GetAbove<ScrollView>();
}

void ScrollBar::Drag(Pointer& pointer) {
    if (!view || !handle) return;
    Vec2 room = handle->Parent()->RectSize() - handle->RectSize();
    // Both points are turned into the parent's space, so the difference is in the same units as
    // room. A way of 20 on a track of 300 with a handle of 100 moves the position by 0.1.
    Vec2 way =
        Camera::Inside(*handle->Parent(), pointer.at) - Camera::Inside(*handle->Parent(), pointer.at - pointer.moved);
    if (Along(room, axis) > 0)
        view->SetPosition(axis,
                          std::clamp(Along(view->Position(), axis) + Along(way, axis) / Along(room, axis), 0.f, 1.f));
}

void ScrollBar::Arrange() {
    if (!view || !view->content || !handle) return;
    float share =
        Along(view->content->Parent()->RectSize(), axis) / std::max(Along(view->content->RectSize(), axis), 1.f);
    handle->SetActive(share < 0.999f); // what fits may have been rounded
    // Keeps the handle large enough to grasp in long content.
    share = std::clamp(share, 0.08f, 1.f);
    // The handle's start runs over what it leaves free: with a share of 0.25, position 1 puts it
    // from 0.75 to 1.
    float from = std::clamp(Along(view->Position(), axis), 0.f, 1.f) * (1 - share);
    Along(handle->anchorMin, axis) = from;
    Along(handle->anchorMax, axis) = from + share;
}
