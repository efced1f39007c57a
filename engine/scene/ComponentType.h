#pragma once

#include "engine/base/Enum.h"
#include "engine/base/ForEach.h"
#include "engine/base/Json.h"
#include "engine/base/Math.h"
#include "engine/scene/Event.h"
#include "engine/scene/Ref.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class Component;
class SceneObject;
class LayoutBuilder;

// A value as a layout writes it. Wrong ones stop the load with file, line and what would fit.
struct Attribute {
    std::string_view name;
    std::string text;
    LayoutBuilder& builder;

    [[noreturn]] void Fail(const std::string& problem) const;
};

void ReadField(const Attribute& attribute, SceneObject& object, float& value);
void ReadField(const Attribute& attribute, SceneObject& object, int& value);
void ReadField(const Attribute& attribute, SceneObject& object, bool& value);
void ReadField(const Attribute& attribute, SceneObject& object, std::string& value);
void ReadField(const Attribute& attribute, SceneObject& object, Vec2& value);
void ReadField(const Attribute& attribute, SceneObject& object, Color& value);
void ReadField(const Attribute& attribute, SceneObject& object, Event<>& value); // "Component.Action"
template <class... Args>
void ReadField(const Attribute& attribute, SceneObject& object, Event<Args...>& value) {
    Event<> action;
    ReadField(attribute, object, action);
    value.Add(&object, [action](Args...) { action(); });
}

// Has "Component.Action" done by the nearest such component above the object, or by the first in the scene.
void CallAction(SceneObject& object, std::string_view action);

// References are paths; they are looked up when the whole layout stands.
void ReadReference(const Attribute& attribute, SceneObject& object, std::function<bool(SceneObject&)> take);
template <class T>
void ReadField(const Attribute& attribute, SceneObject& object, Ref<T>& value);

[[noreturn]] void FailEnum(const Attribute& attribute, const EnumNames& names);
template <NamedEnum T>
void ReadField(const Attribute& attribute, SceneObject&, T& value) {
    if (auto parsed = ParseEnum<T>(attribute.text))
        value = *parsed;
    else
        FailEnum(attribute, NamesOf(T()));
}

// Lists are parted by commas.
std::vector<std::string> SplitList(std::string_view text);
template <class T>
void ReadField(const Attribute& attribute, SceneObject& object, std::vector<T>& values) {
    auto parts = SplitList(attribute.text);
    values.assign(parts.size(), {});
    for (size_t i = 0; i < parts.size(); ++i)
        ReadField({attribute.name, parts[i], attribute.builder}, object, values[i]);
}

// A number that clips and tweens can move.
using Number = std::variant<std::monostate, float*, int*, bool*>;
inline Number NumberIn(float& value, std::string_view) { return &value; }
inline Number NumberIn(int& value, std::string_view) { return &value; }
inline Number NumberIn(bool& value, std::string_view) { return &value; }
Number NumberIn(Vec2& value, std::string_view part);  // "x", "y"
Number NumberIn(Color& value, std::string_view part); // "r", "g", "b", "a"
template <class T>
Number NumberIn(T&, std::string_view) {
    return {};
}

// What the engine knows of a kind of component: its name, its base, the fields that layouts may set and the actions
// that they may name. `REGISTER` makes one.
struct ComponentType {
    struct Member {
        std::string_view name;
        void (*set)(Component&, const Attribute&) = nullptr; // of fields
        Number (*number)(Component&, std::string_view part) = nullptr;
        void (*call)(Component&) = nullptr; // of actions
    };
    // The steps of a frame that this kind takes part in.
    struct Steps {
        bool update, animate, lateUpdate, arrange, beforeDraw, beginDraw, draw;
    };

    std::string_view name;
    const ComponentType* base;
    std::unique_ptr<Component> (*create)(); // none for abstract ones
    Steps steps;
    std::vector<Member> members;

    bool Is(const ComponentType& other) const;
    // Also looks into the bases.
    const Member* Find(std::string_view member) const;
    std::vector<std::string> MemberNames(bool actions) const;

    static const ComponentType* Named(std::string_view name);
    static std::vector<std::string> Names();
    static bool Register(std::string_view name, const ComponentType& (*type)());

    // Compiled once for each field and action there is, so this is kept plain.
    template <class C, void (C::*action)()>
    static constexpr Member MemberOf(std::string_view memberName) {
        return {.name = memberName, .call = [](Component& component) { (static_cast<C&>(component).*action)(); }};
    }
    // A field, or an inherited action.
    template <class C, auto member>
    requires(!std::same_as<decltype(member), void (C::*)()>) static constexpr Member
        MemberOf(std::string_view memberName) {
        if constexpr (std::is_member_function_pointer_v<decltype(member)>)
            return {.name = memberName, .call = [](Component& component) { (static_cast<C&>(component).*member)(); }};
        else
            return {.name = memberName,
                    .set =
                        [](Component& component, const Attribute& attribute) {
                            auto& self = static_cast<C&>(component);
                            ReadField(attribute, *self.object, self.*member);
                        },
                    .number = [](Component& component,
                                 std::string_view part) { return NumberIn(static_cast<C&>(component).*member, part); }};
    }
    template <class T>
    static std::unique_ptr<Component> Create() {
        return std::make_unique<T>();
    }
    template <class T>
    static constexpr auto Creator() -> std::unique_ptr<Component> (*)() {
        if constexpr (std::is_abstract_v<T>)
            return nullptr;
        else
            return &Create<T>;
    }
};

// Declares a component inside its class, with its base.
#define COMPONENT(Name, BaseName)                                       \
public:                                                                 \
    using Self = Name;                                                  \
    using Base = BaseName;                                              \
    static const ComponentType& StaticType();                           \
    const ComponentType& Type() const override { return StaticType(); } \
                                                                        \
private:

// Stands in the source file of each component, with the fields and actions that layouts, clips and tools may use. Here
// because the table takes long to compile, and a component's header is read by many.
#define REGISTER(Name, ...)                                                                                        \
    const ComponentType& Name::StaticType() {                                                                      \
        static const ComponentType type{                                                                           \
            #Name,                                                                                                 \
            &Base::StaticType(),                                                                                   \
            ComponentType::Creator<Name>(),                                                                        \
            {COMPONENT_STEP(Update), COMPONENT_STEP(Animate), COMPONENT_STEP(LateUpdate), COMPONENT_STEP(Arrange), \
             COMPONENT_STEP(BeforeDraw), COMPONENT_DRAW_STEP(BeginDraw), COMPONENT_DRAW_STEP(Draw)},               \
            {FOR_EACH(COMPONENT_MEMBER, __VA_ARGS__)}};                                                            \
        return type;                                                                                               \
    }                                                                                                              \
    static const bool registered##Name = ComponentType::Register(#Name, &Name::StaticType);

#define COMPONENT_STEP(step) !std::is_same_v<decltype(&Self::step), void (Component::*)()>
#define COMPONENT_DRAW_STEP(step) !std::is_same_v<decltype(&Self::step), void (Component::*)(Painter&)>
#define COMPONENT_MEMBER(member) ComponentType::MemberOf<Self, &Self::member>(#member),
