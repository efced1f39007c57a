/*
 * Switches a row of tabs, and the pages that belong to them by index. Init gathers the tabs, tells
 * each whose it is and focuses the one asked for. From then on a click goes from the button to
 * OnClickTab, which turns the old tab off and the new one on, shows its page and calls onFocus.
 */
#include "game/ui/UITabParent.h"

#include "engine/ui/Label.h"

REGISTER(UITabButton, on, off, noti, OnClick)
REGISTER(UITabParent, tabTrList, onFocusParentRoot, pages)

void UITabButton::OnClick() {
    if (tabs) tabs->OnClickTab(*this);
}

void UITabButton::SetNoti(bool mark) {
    if (noti) noti->SetActive(mark);
}

void UITabButton::SetText(const std::string& text) {
    for (auto& state : {on, off})
        if (auto label = state ? state->GetBelow<Label>(true) : nullptr) label->text = text;
}

void UITabButton::Show(bool current) {
    if (on) on->SetActive(current);
    if (off) off->SetActive(!current);
}

void UITabParent::Started() {
    // Somebody may have called Init with another index already.
    if (!current) Init(0);
}

void UITabParent::Init(int startIndex) {
    if (!pages && object->Parent()) pages = object->Parent()->Find("Pages");
    if (tabTrList.empty())
        for (UITabButton* tab : object->AllBelow<UITabButton>(true)) tabTrList.push_back(tab);
    for (auto& tab : tabTrList) {
        tab->tabs = this;
        // When Init runs again the current tab keeps its look, since OnClickTab returns early for
        // it and wouldn't turn it on again.
        if (tab != current) tab->ButtonOff();
    }
    if (UITabButton* start = GetTabButton(startIndex)) OnClickTab(*start);
    RefreshNoti();
}

void UITabParent::OnClickTab(UITabButton& tab) {
    if (&tab == current || std::ranges::any_of(closeBans, [](auto& isBanned) { return isBanned(); })) return;
    if (current) {
        if (onFocusParentRoot) current->object->SetParent(object);
        current->ButtonOff();
    }
    current = &tab;
    if (onFocusParentRoot) tab.object->SetParent(onFocusParentRoot);
    tab.ButtonOn();
    currentIndex = int(std::ranges::find(tabTrList, &tab, &Ref<UITabButton>::Get) - tabTrList.begin());
    for (int i = 0; pages && i < pages->ChildCount(); ++i) pages->Child(i)->SetActive(i == currentIndex);
    onFocus(currentIndex);
}

UITabButton* UITabParent::GetTabButton(int index) const {
    return index >= 0 && index < int(tabTrList.size()) ? tabTrList[size_t(index)].Get() : nullptr;
}
