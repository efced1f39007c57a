#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

// What can be referred to and destroyed: scene objects and components.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    // It looks different now: who keeps what was drawn (`Still`) must know. The tree itself, tweens and clips say so;
    // code that sets a field of something below a `Still` does it here.
    virtual void Changed() {}

    // What the log calls it.
    virtual std::string Description() const { return "something"; }
    static std::string Describe(const Object* object) { return object ? object->Description() : "something gone"; }

protected:
    Object();
    // From here on every `Ref` to it reads as none.
    void Expire();

private:
    template <class T>
    friend class Ref;
    inline static std::vector<uint32_t> generations; // of each slot; an odd one is in use
    uint32_t slot, generation;
};

// The only way to keep hold of an object that one doesn't own: it reads as none once the object is destroyed. `T` may
// be an interface that some component implements.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : pointer(object) {
        if (!object) return;
        const Object* base;
        if constexpr (std::derived_from<T, Object>)
            base = object;
        else
            base = dynamic_cast<const Object*>(object);
        slot = base->slot;
        generation = base->generation;
    }
    template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other) : Ref(other.Get()) {}

    T* Get() const { return pointer && Object::generations[slot] == generation ? pointer : nullptr; }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }

private:
    T* pointer = nullptr;
    uint32_t slot = 0, generation = 0;
};
