/*
 * Decides which icons of a HUD column are there and how much room they get. Requests only raise a
 * counter that all columns share; each column compares it in LateUpdate, asks its icons through
 * SetVisibleChild and then calls Relayout. That step is virtual: a plain column folds behind an
 * arrow, while a drawer updates its sign and count. What has been seen and folded is kept by the
 * column's object name, outside the component, so it outlives the component itself.
 */
#include "game/ui/UILayoutControl.h"

#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "game/core/Run.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeManager.h"

#include <set>

REGISTER(UILayoutChildBase, OnClickLayoutChild)
REGISTER(UILayoutControl, rectRoot, board, window, arrow, arrowIcon, news, showCountLimit, OnClickArrow)
REGISTER(UILayoutDrawer, sign, signNews, countText, countKey, rise, drawer, OnClickSign)

namespace {
// What the player knows of a column, or he would have to fold it at each visit.
struct Known {
    // Names are only added. An icon that goes and comes back is therefore not new and leaves a
    // folded column folded.
    std::set<std::string> icons;
    bool isFolded = false;
};
PerRun<std::map<std::string, Known>> known;
} // namespace

void UILayoutControl::Started() {
    // The evaluation below answers all requests made so far, so LateUpdate needn't repeat it.
    seenChanges = changes;
    for (SceneObject* icon : rectRoot->Children())
        if (auto child = icon->Get<UILayoutChildBase>()) {
            child->layoutControl = this;
            childList.push_back(child);
        }
    SetVisibleChild();
    TimeManager::dayChanged.Add(this, &UILayoutControl::SetVisibleChild); // some come with a new day
}

void UILayoutControl::LateUpdate() {
    // The counter is stored before the icons are asked. Many requests in a frame cost one
    // evaluation, and one that is made during it is met by the next LateUpdate.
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
    if (board) board->SetActive(true); // clocks only run on what is there
    Known& its = (*known)[object->name];
    for (auto& child : std::vector(childList))
        Contain("An icon of the HUD", [&] {
            // The order of the tests matters: only an icon that is visible is noted as seen, and
            // the first sight of it unfolds the column.
            if (child && Evaluate(*child) && its.icons.insert(child->object->name).second) its.isFolded = false;
        });
    if (board) board->SetActive(!Shown().empty());
    Relayout(false);
}

bool UILayoutControl::ShowNewChildPopup() {
    SetVisibleChild(); // a wish that was fulfilled may have brought some
    for (auto& child : childList)
        if (child && child->HasNewChild()) {
            child->OnClickLayoutChild();
            return true;
        }
    return false;
}

Vec2 UILayoutControl::PlaceOf(const UILayoutChildBase& icon) const {
    const auto icons = Shown();
    // With a limit of 5, the icon with index 4 still has its own place in a folded column, and
    // index 5 gives the arrow. An icon that isn't shown gets the number of icons as its index, so
    // it too gives the arrow when folded.
    const auto number = std::ranges::find(icons, icon.object) - icons.begin();
    const bool isFolded = arrow->Active() && arrowIcon->turn != 0 && number >= showCountLimit;
    return (isFolded ? *arrow : *icon.object).WorldCentre();
}

std::vector<SceneObject*> UILayoutControl::Shown() const {
    std::vector<SceneObject*> icons;
    for (SceneObject* icon : rectRoot->Children())
        if (icon->Active()) icons.push_back(icon);
    return icons;
}

bool UILayoutControl::HasNews(std::span<SceneObject* const> icons) {
    return std::ranges::any_of(icons, [](SceneObject* icon) {
        SceneObject* badge = icon->Find("Badge");
        return badge && badge->Active();
    });
}

void UILayoutControl::OnClickArrow() {
    UiEvents::ExpectPause(); // or a second tap would undo it
    bool& isFolded = (*known)[object->name].isFolded;
    isFolded = !isFolded;
    Relayout(true);
}

// With 7 icons and a limit of 5, the folded window is as high as the first 5, and the news mark
// looks at the other 2. Unfolded, none are left over and the mark goes out. With 5 or fewer the
// arrow goes, but the stored fold is kept for when there are more.
void UILayoutControl::Relayout(bool animate) {
    const auto icons = Shown();
    const bool folds = int(icons.size()) > showCountLimit, isFolded = folds && (*known)[object->name].isFolded;
    const auto inSight = std::span(icons).first(isFolded ? size_t(showCountLimit) : icons.size());
    arrow->SetActive(folds);
    arrowIcon->turn = isFolded ? 180 : 0;
    news->SetActive(HasNews(std::span(icons).subspan(inSight.size())));

    float height = 0;
    for (SceneObject* icon : inSight) height += icon->RectSize().y;
    // A reference, since the tween writes the height through it step by step. A tween that still
    // runs must be stopped before either way of setting it.
    float& now = window->Get<LayoutElement>()->preferred.y;
    if (moving) moving->Stop();
    if (!animate) return void(now = height);
    window->Get<ScrollView>()->SetPosition({0, 1});
    moving = Tween::To(*window, now, height, 0.3f).With(Ease::OutCubic);
}

void UILayoutDrawer::Started() {
    UILayoutControl::Started();
    Show(0);
    Button::anyClick.Add(this, [this](Button& button) {
        if (isOpen && button.object->GetAbove<UILayoutChildBase>()) SetOpen(false);
    });
}

void UILayoutDrawer::Update() {
    if (!isOpen) return;
    for (const Input::Touch& touch : Input::New().touches) {
        if (touch.phase != Input::Touch::Phase::Down) continue;
        // Only the topmost thing under the finger counts. A touch on something of this drawer is
        // left to that thing; one on nothing, or on anything else, closes it.
        const auto below = UiEvents::At(touch.at);
        if (below.empty() || below[0]->object->GetAbove<UILayoutDrawer>() != this) SetOpen(false);
    }
}

Vec2 UILayoutDrawer::PlaceOf(const UILayoutChildBase& icon) const {
    return (isOpen && icon.object->Active() ? *icon.object : *sign).WorldCentre();
}

// Replaces the column's layout entirely, so arrow and window aren't used here. A drawer that loses
// its last icon while open is closed.
void UILayoutDrawer::Relayout(bool) {
    const auto icons = Shown();
    const int count = int(icons.size());
    sign->SetActive(count > 0);
    if (isOpen && count == 0) SetOpen(false);
    signNews->SetActive(HasNews(icons));
    countText->text = countKey.empty() ? std::to_string(count) : TextHelper::GetFormatText(countKey, count);
}

void UILayoutDrawer::OnClickSign() {
    UiEvents::ExpectPause(); // or a second tap would undo it
    SetOpen(!isOpen);
}

void UILayoutDrawer::SetOpen(bool open) {
    isOpen = open;
    if (moving) moving->Stop();
    // Starts from the share reached so far, so that a tap halfway turns the movement round without
    // a jump.
    moving = Tween::Value(*this, shown, open ? 1 : 0, 0.2f, [this](float share) { Show(share); }).With(Ease::OutCubic);
    if (!open) return;
    float delay = 0;
    for (SceneObject* icon : Shown()) {
        icon->scale = {0.01f, 0.01f};
        // Each icon starts 0.03 seconds after the one before: the first at 0.03, the third at
        // 0.09.
        Tween::Scale(*icon, 1, 0.2f).With(Ease::OutBack).Delay(delay += 0.03f);
    }
}

void UILayoutDrawer::Show(float share) {
    // Moves the sign by the difference only, which keeps the place that the layout gave it. With a
    // rise of 40, going from 0.25 to 0.5 adds 10. So `shown` must be updated after this line, and
    // nowhere else.
    sign->position.y += (share - shown) * rise;
    shown = share;
    drawer->alpha = share;
    // Follows the goal, not the share: a drawer that is closing takes no more touches while it
    // fades.
    drawer->touchable = isOpen;
    drawer->object->scale = {1, Mix(0.3f, 1.f, share)};
}
