#pragma once

#include "engine/animation/Tween.h"
#include "engine/scene/Callback.h"
#include "engine/ui/ScrollView.h"

#include <optional>

// Moves the scroll view on its object by itself, quickly at first, until the player takes hold of it. The next movement
// ends the one before, whose end isn't told.
class MagicScrollView : public Component, public IBeginDrag {
    COMPONENT(MagicScrollView, Component)

public:
    // To a position of the view; RecyclingList and ScrollView know those of their items.
    void MovementScroll(Vec2 position, float seconds, Callback<> onEnd = {});
    // Until the item stands in the upper left corner, so far from it, or as near as the ends allow.
    void MovementScroll(const SceneObject& item, Vec2 offset, float seconds, Callback<> onEnd = {});

private:
    void BeginDrag(Pointer& pointer) override;
    void End();

    std::optional<Tween> movement;
    Callback<> onEnd;
};

// Pages in the scroll view on its object, each as large as the view. A drag turns one of them, however short or slow it
// is. So does the wheel, unless a list around them takes it.
//
//   <ScrollView content="Pages" horizontal="true" vertical="false"/><ScrollSnapRect pageIcons="Dots"/>
class ScrollSnapRect : public Component, public IBeginDrag, public IEndDrag, public IScroll {
    COMPONENT(ScrollSnapRect, Component)

public:
    int startingPage = 0;
    Ref<SceneObject> pageIcons; // one for each page; the first child of the current one's shows

    int PageCount() const;
    int CurrentPage() const { return currentPage; }
    void MoveToPage(int page);
    void JumpToPage(int page); // at once
    void MoveNextPage() { MoveToPage(currentPage + 1); }
    void MovePreviousPage() { MoveToPage(currentPage - 1); }
    Event<int> onPageMoveComplete; // told as the movement begins

private:
    void Started() override;
    void BeginDrag(Pointer& pointer) override;
    void EndDrag(Pointer& pointer) override;
    void Scroll(Pointer& pointer) override;

    Axis Along() const;
    Vec2 PositionOf(int page) const;
    bool Choose(int page);

    int currentPage = 0;
    Vec2 dragStart; // the content's place
    std::optional<Tween> movement;
};

// A scroll bar that goes once the player has dragged its view, and comes back while he does. Its object has a
// CanvasGroup.
class UIScrollBarFade : public Component {
    COMPONENT(UIScrollBarFade, Component)

    void Update() override;

    float speed = 3;            // a full fade takes a third of a second
    double lastDrag = INFINITY; // to come
};
