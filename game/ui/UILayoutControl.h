#pragma once

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"

#include <optional>

class UILayoutControl;

// An icon in a column of the HUD: an event, a pack, a way to somewhere. It says itself whether it is there.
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

// A column of the HUD. Icons that aren't wanted now take no room. With an arrow it folds: it then shows only its first
// icons, and the arrow brings back the others.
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
    // Opens the first icon that has something new.
    bool ShowNewChildPopup();

private:
    void Started() override;
    void LateUpdate() override;
    bool Evaluate(UILayoutChildBase& child);
    void OnClickArrow();
    void Relayout(bool animate);
    float HeightOf(int count) const;

    Ref<SceneObject> rectRoot; // holds the icons; by itself the column does
    Ref<SceneObject> arrow, arrowIcon;
    int showCountLimit = 3; // when folded
    std::vector<Ref<UILayoutChildBase>> childList;
    inline static int changes = 0;
    int seenChanges = 0;
    int visibleCount = 0;
    bool isFolded = false;
    std::optional<Tween> heightTween;
};
