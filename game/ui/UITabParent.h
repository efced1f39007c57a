#pragma once

#include "engine/scene/Callback.h"
#include "engine/ui/Button.h"

#include <functional>
#include <vector>

class UITabParent;

// One tab. Kinds of their own say what they look like.
class UITabButton : public Component {
    COMPONENT(UITabButton, Component)

public:
    virtual bool Noti() const { return noti && noti->Active(); }
    virtual void SetNoti(bool mark);
    virtual void SetText(const std::string& text);
    virtual void ButtonOn() { Show(true); }
    virtual void ButtonOff() { Show(false); }

private:
    friend UITabParent;
    void OnClick();
    void Show(bool current);

    Ref<SceneObject> on, off; // there while it is the current one, and otherwise
    Ref<SceneObject> noti;    // the mark for news
    Ref<UITabParent> tabs;
};

// A row of tabs, of which one is the current one. Pages need no code:
//
//   <object use="Tabs"><object use="Tab" key="coins"/><object use="Tab" key="jewels"/></object>
//   <object name="Pages"><object name="Coins"/><object name="Jewels"/></object>
class UITabParent : public Component {
    COMPONENT(UITabParent, Component)

public:
    // By itself all tabs below.
    std::vector<Ref<UITabButton>> tabTrList;
    Ref<SceneObject> pages; // one child for each tab, that of the current one shows; by itself "Pages" beside this
    // Where the current tab hangs meanwhile, to lie above what the others lie behind.
    Ref<SceneObject> onFocusParentRoot;

    // Focuses a tab and tells of it, unless it is the current one already.
    void Init(int startIndex);
    void OnClickTab(UITabButton& tab);
    Callback<int> onFocus;
    // While one of them says so the tabs stay as they are.
    std::vector<std::function<bool()>> closeBans;

    int CurrentTabButtonIndex() const { return currentIndex; }
    UITabButton* GetTabButton(int index) const;

    // The marks for news.
    virtual void RefreshNoti() {}

private:
    void Started() override;

    Ref<UITabButton> current;
    int currentIndex = 0;
};
