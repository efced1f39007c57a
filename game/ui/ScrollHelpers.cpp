/*
 * Moves scroll views to a place, to an item or page by page, and fades a scroll bar. Positions are
 * shares from 0 to 1, where 0 is left and 1 is the top. Both kinds of movement are tweens kept in
 * a member, and a new one or a drag stops the one before, so that two never pull at the same view.
 */
#include "game/ui/ScrollHelpers.h"

#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"
#include "engine/ui/LayoutGroup.h"

REGISTER(MagicScrollView)
REGISTER(ScrollSnapRect, startingPage, pageIcons, MoveNextPage, MovePreviousPage)
REGISTER(UIScrollBarFade, speed)

void MagicScrollView::MovementScroll(Vec2 position, float seconds, Callback<> onEnd) {
    auto view = object->Get<ScrollView>();
    if (movement) movement->Stop();
    view->Stop();
    Vec2 from = view->Position();
    // An axis that doesn't scroll keeps its value, and so doesn't count in the distance below.
    if (!view->horizontal) position.x = from.x;
    if (!view->vertical) position.y = from.y;
    if ((position - from).Length() < 1e-4f) seconds = 0; // it is there
    // A callback still waiting from an earlier movement is replaced here and not called any more.
    this->onEnd = std::move(onEnd);
    movement = Tween::Value(*view, 0, 1, seconds,
                            [=, view = Ref(view)](float share) { view->SetPosition(Mix(from, position, share)); });
    movement->With(Ease::OutQuad).Then([this] { End(); });
}

// A drag ends the movement early, and whoever waits for it is told just as if it had arrived.
void MagicScrollView::BeginDrag(Pointer&) {
    if (movement) movement->Stop();
    End();
}

// Emptied before it is called, so that it runs once and may itself start a movement with a new
// callback.
void MagicScrollView::End() { std::exchange(onEnd, {})(); }

// Brings the item's upper left corner to that of the window, shifted by the offset, as far as the
// content can scroll.
void MagicScrollView::MovementScroll(const SceneObject& item, Vec2 offset, float seconds, Callback<> onEnd) {
    auto view = object->Get<ScrollView>();
    const SceneObject& window = *view->content->Parent();
    const Rect area = window.LocalRect(), own = item.LocalRect();
    Vec2 corner = window.WorldPlace().Inverse() * (item.WorldPlace() * Vec2{own.min.x, own.max.y});
    Vec2 way = Vec2{area.min.x, area.max.y} + offset - corner;
    // How much of the content doesn't fit into the window; a position of 1 stands for that whole
    // length.
    Vec2 hidden = view->content->RectSize() * view->content->scale - area.Size();
    Vec2 to = view->Position();
    // With 400 hidden, an item 100 to the right of the window's corner adds 0.25 to x, and one 100
    // below it takes 0.25 from y. Where nothing is hidden the position stays, which also avoids
    // dividing by zero.
    if (hidden.x > 0) to.x = std::clamp(to.x - way.x / hidden.x, 0.f, 1.f);
    if (hidden.y > 0) to.y = std::clamp(to.y - way.y / hidden.y, 0.f, 1.f);
    MovementScroll(to, seconds, std::move(onEnd));
}

Axis ScrollSnapRect::Along() const { return object->Get<ScrollView>()->horizontal ? Axis::Horizontal : Axis::Vertical; }

int ScrollSnapRect::PageCount() const { return object->Get<ScrollView>()->content->ChildCount(); }

void ScrollSnapRect::Started() {
    SceneObject& content = *object->Get<ScrollView>()->content;
    const Axis axis = Along();
    const Vec2 page = content.Parent()->RectSize();
    // One window across, and along the axis as many as there are pages: three of 700 make 2100.
    // Without pages it is still one window long.
    Vec2 size = page;
    ::Along(size, axis) *= float(std::max(PageCount(), 1));
    content.SetRectSize(size);
    for (int i = 0; i < PageCount(); i++) {
        // The lower left corner of the first page. The others follow to the right or downwards, so
        // that with a width of 700 the third begins 1400 further on.
        const Vec2 corner{content.LocalRect().min.x, content.LocalRect().max.y - page.y};
        const float way = float(i) * ::Along(page, axis);
        SetPlace(*content.Child(i), Axis::Horizontal, corner.x + (axis == Axis::Horizontal ? way : 0), page.x);
        SetPlace(*content.Child(i), Axis::Vertical, corner.y - (axis == Axis::Vertical ? way : 0), page.y);
    }
    JumpToPage(startingPage);
}

Vec2 ScrollSnapRect::PositionOf(int page) const {
    // Of five pages, number 1 lies at 0.25, or at 0.75 in a vertical view, which begins at the
    // top. A single page would divide by zero.
    float share = PageCount() > 1 ? float(page) / float(PageCount() - 1) : 0;
    return Along() == Axis::Horizontal ? Vec2{share, 1} : Vec2{0, 1 - share};
}

// False without pages.
bool ScrollSnapRect::Choose(int page) {
    if (movement) movement->Stop();
    if (PageCount() == 0) return false;
    // Asking for a page beyond either end gives the first or last one, so callers may simply add
    // or subtract one.
    currentPage = std::clamp(page, 0, PageCount() - 1);
    if (pageIcons)
        for (int i = 0; i < pageIcons->ChildCount(); i++) pageIcons->Child(i)->Child(0)->SetActive(i == currentPage);
    // Called as soon as the page is chosen, before the view has moved there, and also when it is
    // the same page as before.
    onPageMoveComplete(currentPage);
    return true;
}

void ScrollSnapRect::JumpToPage(int page) {
    if (Choose(page)) object->Get<ScrollView>()->SetPosition(PositionOf(currentPage));
}

void ScrollSnapRect::MoveToPage(int page) {
    if (!Choose(page)) return;
    auto view = object->Get<ScrollView>();
    Vec2 from = view->Position(), to = PositionOf(currentPage);
    movement = Tween::Value(*view, 0, 1, 0.3f,
                            [=, view = Ref(view)](float share) { view->SetPosition(Mix(from, to, share)); });
    movement->With(Ease::OutQuint);
}

void ScrollSnapRect::BeginDrag(Pointer&) {
    if (movement) movement->Stop();
    // The content's place rather than the pointer's; EndDrag measures from here how far the page
    // itself has moved.
    dragStart = object->Get<ScrollView>()->content->position;
}

void ScrollSnapRect::EndDrag(Pointer&) {
    constexpr float swipe = 30 - UiEvents::dragThreshold; // before that nothing has moved
    const Vec2 way = dragStart - object->Get<ScrollView>()->content->position;
    // Content moved to the left or upwards leads to the next page, so both count as forward.
    const float forward = Along() == Axis::Horizontal ? way.x : -way.y;
    // One comparison at most is true, which gives one page on, one back or none. With none the
    // view glides back to its current page.
    MoveToPage(currentPage + (forward > swipe) - (forward < -swipe));
}

// One turn of it comes in several parts.
void ScrollSnapRect::Scroll(Pointer& pointer) {
    // A horizontal pager within another scroll view leaves the wheel to that one, so that the
    // outer view can still be scrolled above it.
    auto around = object->Parent()->GetAbove<ScrollView>();
    if (around && Along() == Axis::Horizontal) {
        object->Get<ScrollView>()->Stop(); // it has felt the wheel, too
        return around->Scroll(pointer);
    }
    // What arrives while the page is still moving is dropped, or a single turn would skip several
    // pages.
    if (!movement || movement->Done()) MoveToPage(currentPage + (pointer.notches > 0 ? -1 : 1));
}

void UIScrollBarFade::Update() {
    const double stay = 3;
    // Renewed in each frame of a drag, so the three seconds begin when it ends.
    if (object->Get<ScrollBar>()->view->Dragging()) lastDrag = Time::now;
    float target = Time::now - lastDrag < stay ? 1 : 0, step = speed * Time::delta;
    auto group = object->Get<CanvasGroup>();
    // At most one step a frame, and never past the target: with a speed of 2 the bar takes half a
    // second to appear or go.
    group->alpha += std::clamp(target - group->alpha, -step, step);
}
