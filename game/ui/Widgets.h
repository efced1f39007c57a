#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class UICheckBox : public Component {
    COMPONENT(UICheckBox, Component)

public:
    bool IsCheck() const { return check->Active(); }
    void SetIsCheck(bool on) { check->SetActive(on); }

private:
    Ref<SceneObject> check;
};

// A list of equal objects, made when they are needed and kept for later.
class UIRecycleObject : public Component {
    COMPONENT(UIRecycleObject, Component)

public:
    // Shows so many of them.
    void SetActiveCount(int count);
    int ActiveCount() const { return activeCount; }
    SceneObject* GetItem(int index);

private:
    void Created() override { Init(); }
    void Init();
    void Grow(int count);

    Ref<SceneObject> rootTransform; // by itself its own object
    Ref<SceneObject> itemTemplate;  // by itself the root's first child; it never shows itself
    std::vector<Ref<SceneObject>> itemList;
    int activeCount = 0;
};

// Shows one group of objects at a time. An object may belong to several:
//
//   <ObjectGroupActivate groups="Lock, Timer Hurry, Timer Take"/>
class ObjectGroupActivate : public Component {
    COMPONENT(ObjectGroupActivate, Component)

public:
    // None of them for an index that there isn't.
    void SetActive(int index);
    int GetListCount() const { return int(groups.size()); }

private:
    std::vector<std::string> groups; // of paths from here
};

// Its children stand in the order of their numbers, the lowest first.
class UISort : public Component {
    COMPONENT(UISort, Component)

    void Started() override { StartRoutine(Sort()); }
    Routine Sort();
};

class UISortItem : public Component {
    COMPONENT(UISortItem, Component)

public:
    int sortOrder = 0;
};
