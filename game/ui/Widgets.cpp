/*
 * Small helpers, independent of each other, that show, copy and order objects of a layout. The
 * recycling list copies a template on demand, keeps the copies and only switches them on and off.
 * The group switch first works out for each object whether the chosen group names it, and then
 * switches them. The sorter orders its active children once, at the end of a frame after it has
 * started.
 */
#include "game/ui/Widgets.h"

#include "engine/base/Content.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Layout.h"

REGISTER(UICheckBox, check)
REGISTER(UIRecycleObject, rootTransform, itemTemplate)
REGISTER(ObjectGroupActivate, groups)
REGISTER(UISort)
REGISTER(UISortItem, sortOrder)

void UIRecycleObject::Init() {
    if (!rootTransform) rootTransform = object;
    if (!itemTemplate && rootTransform->ChildCount() > 0) itemTemplate = rootTransform->Child(0);
    if (itemTemplate) itemTemplate->SetActive(false);
}

void UIRecycleObject::Grow(int count) {
    Init(); // it may be asked before its object has appeared
    // With two items made, GetItem(4) needs five and makes three more, all hidden until
    // SetActiveCount.
    while (itemTemplate && int(itemList.size()) < count) {
        SceneObject& item = Layouts::Copy(*itemTemplate, rootTransform);
        item.SetActive(false);
        item.name = fmt::format("{}_{}", itemTemplate->name, itemList.size());
        itemList.push_back(&item);
    }
}

SceneObject* UIRecycleObject::GetItem(int index) {
    Grow(index + 1);
    return index >= 0 && index < int(itemList.size()) ? itemList[size_t(index)].Get() : nullptr;
}

void UIRecycleObject::SetActiveCount(int count) {
    Grow(count);
    activeCount = count;
    for (int i = 0; i < int(itemList.size()); ++i) itemList[size_t(i)]->SetActive(i < count);
}

void ObjectGroupActivate::SetActive(int index) {
    // Which of them the chosen group has.
    OrderedMap<SceneObject*, bool> shown;
    // An object that groups 0 and 2 both name shows for index 0, since the later false can't undo
    // the true.
    for (int group = 0; group < GetListCount(); ++group) {
        std::istringstream paths(groups[size_t(group)]);
        for (std::string path; paths >> path;) {
            if (SceneObject* found = object->Find(path))
                shown[found] |= group == index;
            else
                LogError("{}: nothing at \"{}\"; there are {}", object->Path(), path,
                         Closest(path, object->PathsBelow()));
        }
    }
    for (auto& [part, isShown] : shown) part->SetActive(isShown);
}

Routine UISort::Sort() {
    co_await EndOfFrame();
    std::vector<UISortItem*> items;
    for (SceneObject* child : object->Children())
        if (auto item = child->Active() ? child->Get<UISortItem>() : nullptr) items.push_back(item);
    std::ranges::stable_sort(items, {}, &UISortItem::sortOrder);
    // Each goes to the end in turn, so children that are inactive or have no UISortItem end up in
    // front.
    for (UISortItem* item : items) item->object->SetLastSibling();
}
