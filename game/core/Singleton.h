#pragma once

#include "engine/base/Content.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "game/core/Run.h"

#include <typeinfo>

// The name of a class without what stands around it.
std::string ClassName(const std::type_info& type);

// A service of which the run has one. It is made when somebody first asks for it:
//
//   class LanguageManager : public Singleton<LanguageManager> { ... };
//
//   SINGLETON(LanguageManager)   // in LanguageManager.cpp; a MODULE is one by itself
//
//   LanguageManager::Instance().GetLanguage();
template <class T>
class Singleton {
public:
    virtual ~Singleton() = default;

    static T& Instance() {
        if (!instance) Make();
        return *instance;
    }

protected:
    virtual void Init() {}

private:
    // Only its own source file compiles all that it consists of.
    static void Make();
    template <class Type>
    static void MakeHere() {
        if constexpr (std::is_base_of_v<Singleton, Type>) {
            instance = new Type();
            Run::AtEnd([] { delete std::exchange(instance, nullptr); });
            LogInfo("Creat Singleton: {}", ClassName(typeid(Type)));
            try {
                static_cast<Singleton*>(instance)->Init();
            } catch (...) {
                delete std::exchange(instance, nullptr); // nobody shall work with half of it
                throw;
            }
        }
    }

    inline static T* instance = nullptr;
};

#define SINGLETON(Type)            \
    template <>                    \
    void Singleton<Type>::Make() { \
        MakeHere<Type>();          \
    }

// Settings that are content: a record in content/settings, in the file named like its class.
template <class T>
class AssetSingleton {
public:
    static T& Instance() {
        static PerRun<std::optional<T>> instance;
        if (!*instance) *instance = Content::Read<T>(Content::Path("settings", ClassName(typeid(T)) + ".json"));
        return **instance;
    }
};

// What the two kinds of services that are scene components have in common. The first one of its class stays; the object
// of a later one is destroyed before it starts.
template <class T>
class ComponentSingletonBase : public Component {
protected:
    virtual bool KeepAcrossScenes() const { return true; }
    // Stands for `Created`, which a later copy doesn't live through.
    virtual void InstanceCreated() {}

    inline static Ref<T> instance;

private:
    void Created() final {
        if (instance) return object->DestroyNow();
        instance = static_cast<T*>(this);
        if (KeepAcrossScenes()) Run::KeepAcrossScenes(*object);
        InstanceCreated();
    }
};

// One that stands in a scene's layout or is added by somebody. Without it there is none.
template <class T>
class ComponentSingleton : public ComponentSingletonBase<T> {
public:
    static T* Instance() { return ComponentSingletonBase<T>::instance; }
};

// One that comes to life when somebody first asks for it, on an object of its own. While the run ends there is none any
// more, so ask whether it is there in what runs then (`Disabled`, `Destroyed`).
template <class T>
class AutoCreatedComponentSingleton : public ComponentSingletonBase<T> {
public:
    static T* Instance() {
        auto& instance = ComponentSingletonBase<T>::instance;
        if (!instance && !Run::Ending()) {
            LogInfo("Creat Singleton: {}", T::StaticType().name);
            World::Current().root.AddChild(std::string(T::StaticType().name)).template Add<T>();
        }
        return instance;
    }

private:
    bool KeepAcrossScenes() const final { return true; }
};
