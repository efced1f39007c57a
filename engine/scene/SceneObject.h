#pragma once

#include "engine/scene/Component.h"

#include <memory>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct LayoutSource;

// A node of the scene: a name, a place, children, and components that carry all behaviour.
//
// Its place is that of its pivot, measured from the anchor point of its parent's rectangle. Objects without a size have
// their rectangle shrunk to their pivot, so this is an ordinary transform for them. 100 units of the UI are one unit of
// the world; a canvas scales by that, so both share one space.
class SceneObject final : public Object {
public:
    explicit SceneObject(std::string name = "Object");
    ~SceneObject() override;

    std::string name;

    Vec2 position;
    float turn = 0; // in degrees, against the clock
    Vec2 scale{1, 1};
    Vec2 pivot{0.5f, 0.5f};                            // the share of the own rectangle that lies at the position
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}; // shares of the parent's rectangle; apart, they stretch
    Vec2 size;                                         // added to what the anchors stretch

    // Where it lies, worked out from the tree as it stands.
    Vec2 RectSize() const;
    Rect LocalRect() const; // around the own pivot
    Matrix Place() const;   // from the own space to the parent's
    Matrix WorldPlace() const;
    Vec2 WorldPosition() const { return WorldPlace().move; }
    void SetWorldPosition(Vec2 position);
    Vec2 WorldCentre() const { return WorldPlace() * LocalRect().Centre(); }
    // Sets the size whatever the anchors are.
    void SetRectSize(Vec2 size);

    // The tree. Objects marked for destruction no longer count as children.
    SceneObject* Parent() const { return parent; }
    enum class Keep { Local, World }; // which place stays the same
    void SetParent(SceneObject* parent, Keep keep = Keep::Local);
    auto Children() const {
        return std::span(children.data(), living) | std::views::transform(&std::unique_ptr<SceneObject>::get);
    }
    int ChildCount() const { return int(living); }
    SceneObject* Child(int index) const { return children[size_t(index)].get(); }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetLastSibling() { SetSiblingIndex(1 << 30); }
    SceneObject& AddChild(std::string name);
    SceneObject& AddChild(std::unique_ptr<SceneObject> child);
    void DestroyChildren();
    // By names, "Panel/Buy/Text", also inactive ones.
    SceneObject* Find(std::string_view path);
    // The first active one below with this name, depth first.
    SceneObject* FindActive(std::string_view name);
    std::string Path() const;
    std::string Description() const override { return Path(); }
    std::vector<std::string> PathsBelow() const;

    bool Active() const { return active; }
    void SetActive(bool active);
    bool ActiveInTree() const { return activeInTree; }

    // Takes effect with the end of the frame's work, or at once. Memory goes when the call stack has unwound, so an
    // object may end itself from its own routine or listener.
    void Destroy();
    void DestroyNow();
    bool Destroying() const { return ending; }

    void Changed() override;
    // How often it, or something below it, has changed.
    uint32_t Changes() const { return changes; }

    // Components. `T` may be a base class or an interface.
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(T::StaticType()));
    }
    Component& Add(const ComponentType& type);
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }
    template <class T>
    T* Get() const {
        for (const auto& component : components)
            if (!component->ending)
                if (auto found = As<T>(*component)) return found;
        return nullptr;
    }
    template <class T>
    T& GetOrAdd() {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    // On itself or the nearest object above that has one.
    template <class T>
    T* GetAbove() const {
        for (const SceneObject* object = this; object; object = object->parent)
            if (auto found = object->Get<T>()) return found;
        return nullptr;
    }
    // On itself or below, depth first. Inactive objects count only if asked for.
    template <class T>
    T* GetBelow(bool inactive = false) const {
        if (!inactive && !active) return nullptr;
        if (auto found = Get<T>()) return found;
        for (SceneObject* child : Children())
            if (auto found = child->GetBelow<T>(inactive)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> AllBelow(bool inactive = false) const {
        std::vector<T*> all;
        CollectBelow(all, inactive);
        return all;
    }

    // The layout element it was made from, so that it can be copied.
    std::shared_ptr<const LayoutSource> source;

private:
    friend class World;
    friend class Component;
    using ComponentList = std::vector<Ref<Component>>;

    // Kinds of components know their bases, which is far quicker to ask than the language. Interfaces have to be cast.
    template <class T>
    static T* As(Component& component) {
        if constexpr (requires { requires std::same_as<typename T::Self, T>; })
            return component.Type().Is(T::StaticType()) ? static_cast<T*>(&component) : nullptr;
        else
            return dynamic_cast<T*>(&component);
    }
    template <class T>
    void CollectBelow(std::vector<T*>& all, bool inactive) const {
        if (!inactive && !active) return;
        for (const auto& component : components)
            if (!component->ending)
                if (auto found = As<T>(*component)) all.push_back(found);
        for (SceneObject* child : Children()) child->CollectBelow(all, inactive);
    }
    std::unique_ptr<SceneObject> Detach();
    void CountArranging(int change);
    void RefreshActive();
    void RefreshActive(bool above, ComponentList& waking, ComponentList& resting);
    bool IsIn(const SceneObject& tree) const;
    void CollectUnended(ComponentList& list);
    void ExpireAll();
    void Wake(const ComponentList& components);

    SceneObject* parent = nullptr;
    std::vector<std::unique_ptr<SceneObject>> children; // those marked for destruction stand last
    size_t living = 0;
    mutable size_t place = 0; // among its siblings when it was last asked for
    uint32_t changes = 0;
    int arranging = 0; // working components on it and below that arrange
    std::vector<std::unique_ptr<Component>> components;
    bool active = true, activeInTree = false, ending = false;
};

template <class T>
void ReadField(const Attribute& attribute, SceneObject& object, Ref<T>& value) {
    ReadReference(attribute, object, [&value](SceneObject& found) {
        if constexpr (std::same_as<T, SceneObject>)
            value = &found;
        else
            value = found.Get<T>();
        return value != nullptr;
    });
}
