#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"

#include <optional>

class UILayoutControl;

// An icon of the HUD: an event, a pack, a way to somewhere. It says itself whether it is there.
class UILayoutChildBase : public Component {
    COMPONENT(UILayoutChildBase, Component)

public:
    // Asked once for each evaluation of the column, since it may do more than answer.
    virtual bool IsVisible() { return true; }
    virtual void SetVisible(bool) {}
    virtual void AfterVisible() {} // for those that are
    // Something that the player should see at once when the town opens.
    virtual bool HasNewChild() { return false; }
    virtual void OnClickLayoutChild() {}

    Ref<UILayoutControl> layoutControl;
};

// A column of the HUD. Icons that aren't wanted now take no room. It folds: then it shows only its first icons, and its
// arrow brings back the others. For the run it keeps in mind what the player has seen and folded.
//
//   UILayoutControl::SetDirtyLayout(); // whoever changes what decides about an icon: all columns ask them anew
class UILayoutControl : public Component {
    COMPONENT(UILayoutControl, Component)

public:
    // Takes effect with the end of the frame, or when the HUD is back.
    static void SetDirtyLayout() { ++changes; }

    void SetVisibleChild(); // at once
    // Of one kind, which must not change how many there are.
    template <class T>
    void SetVisibleChild() {
        for (auto& child : childList)
            if (dynamic_cast<T*>(child.Get())) return void(Evaluate(*child));
    }
    // A popup that an icon has opened is closed.
    void OnChangeChild(UILayoutChildBase&) { SetVisibleChild(); }
    // Where the player sees it, or the arrow or sign behind which it waits.
    virtual Vec2 PlaceOf(const UILayoutChildBase& icon) const;
    // Opens the first icon that has something new.
    bool ShowNewChildPopup();

protected:
    void Enabled() override { seenChanges = changes - 1; } // clocks stood still while the HUD was hidden
    void Started() override;
    void LateUpdate() override;
    std::vector<SceneObject*> Shown() const; // the icons that are there
    // Whether something waits behind one of them.
    static bool HasNews(std::span<SceneObject* const> icons);
    virtual void Relayout(bool animate);

    Ref<SceneObject> rectRoot; // holds the icons
    std::optional<Tween> moving;

private:
    static bool Evaluate(UILayoutChildBase& child);
    void OnClickArrow();

    Ref<SceneObject> board;            // there while an icon is
    Ref<SceneObject> window;           // through which they are seen
    Ref<SceneObject> arrow, arrowIcon; // if it folds
    Ref<SceneObject> news;             // something waits behind one that is folded away
    int showCountLimit = 5;            // when folded
    std::vector<Ref<UILayoutChildBase>> childList;
    inline static int changes = 0;
    int seenChanges = 0;
};

// Icons that wait behind a sign with their number. A tap on it brings them out, the next one, wherever, puts them away.
class UILayoutDrawer : public UILayoutControl {
    COMPONENT(UILayoutDrawer, UILayoutControl)

public:
    Vec2 PlaceOf(const UILayoutChildBase& icon) const override;

private:
    void Started() override;
    void Update() override;
    void Relayout(bool animate) override;
    void OnClickSign();
    void SetOpen(bool open);
    void Show(float share); // of the way out

    Ref<SceneObject> sign, signNews;
    Ref<Label> countText;
    std::string countKey; // of a text around the number
    float rise = 0;       // how far the sign goes up when they come out
    Ref<CanvasGroup> drawer;
    bool isOpen = false;
    float shown = 0;
};
