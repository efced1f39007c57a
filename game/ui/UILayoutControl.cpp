#include "game/ui/UILayoutControl.h"

#include "engine/ui/LayoutGroup.h"
#include "game/core/TimeManager.h"

REGISTER(UILayoutChildBase, OnClickLayoutChild)
REGISTER(UILayoutControl, rectRoot, arrow, arrowIcon, showCountLimit, OnClickArrow)

void UILayoutControl::Started() {
    seenChanges = changes;
    if (!rectRoot) rectRoot = object;
    for (SceneObject* icon : rectRoot->Children())
        if (auto child = icon->Get<UILayoutChildBase>()) {
            child->layoutControl = this;
            childList.push_back(child);
        }
    SetVisibleChild();
    Relayout(false);
    TimeManager::dayChanged.Add(this, &UILayoutControl::SetVisibleChild); // some come with a new day
}

void UILayoutControl::LateUpdate() {
    if (std::exchange(seenChanges, changes) != changes) SetVisibleChild();
}

bool UILayoutControl::Evaluate(UILayoutChildBase& child) {
    bool isVisible = child.IsVisible();
    child.object->SetActive(isVisible);
    child.SetVisible(isVisible);
    if (isVisible) child.AfterVisible();
    return isVisible;
}

void UILayoutControl::SetVisibleChild() {
    int count = 0;
    for (auto& child : std::vector(childList))
        if (child && Evaluate(*child)) ++count;
    if (count == visibleCount) return;
    if (count > visibleCount) isFolded = false; // so that a new one is seen
    visibleCount = count;
    Relayout(false);
}

bool UILayoutControl::ShowNewChildPopup() {
    for (auto& child : childList)
        if (child && child->HasNewChild()) {
            child->OnClickLayoutChild();
            return true;
        }
    return false;
}

void UILayoutControl::OnClickArrow() {
    isFolded = !isFolded;
    Relayout(true);
}

float UILayoutControl::HeightOf(int count) const {
    auto group = rectRoot->Get<VerticalLayout>();
    float height = group->padding.Size().y - group->spacing;
    for (SceneObject* icon : rectRoot->Children())
        if (icon->Active() && count-- > 0) height += icon->RectSize().y + group->spacing;
    return std::max(height, 0.f);
}

void UILayoutControl::Relayout(bool animate) {
    if (!arrow) return;
    const bool allFit = visibleCount <= showCountLimit;
    arrow->SetActive(!allFit);
    arrowIcon->turn = isFolded ? 180 : 0;
    const float height = HeightOf(isFolded && !allFit ? showCountLimit : visibleCount);
    if (heightTween) heightTween->Stop();
    if (!animate) return rectRoot->SetRectSize({rectRoot->RectSize().x, height});
    heightTween = Tween::Value(*this, rectRoot->RectSize().y, height, 0.3f, [this](float now) {
        rectRoot->SetRectSize({rectRoot->RectSize().x, now});
    });
    heightTween->With(Ease::OutCubic);
}
