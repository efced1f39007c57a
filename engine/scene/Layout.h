#pragma once

#include "engine/scene/SceneObject.h"

#include <pugixml.hpp>

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A layout file, read once.
struct LayoutFile {
    std::string key, path, text;
    pugi::xml_document document;

    // What `use` means here: the nearest layout of that name, beside this one or in a folder above.
    const std::string& KeyOf(const std::string& name) const;

private:
    mutable std::map<std::string, std::string> keys;
};

using LayoutParameters = std::map<std::string, std::string, std::less<>>;

// An element of a layout and the values its `{parameters}` have there, which it shares with those around it.
struct LayoutSource {
    std::shared_ptr<const LayoutFile> file;
    pugi::xml_node element;
    std::shared_ptr<const LayoutParameters> parameters;

    void Set(const std::string& parameter, const std::string& value);
};

// What stands in a scene or a popup: XML files under content/layouts, found by key. docs/architecture.md shows how they
// are written.
class Layouts {
public:
    // Everything below it exists and its references are set when its components hear that they are created.
    static SceneObject& Create(std::string_view key, SceneObject* parent = nullptr,
                               const LayoutParameters& values = {});
    // Another one like it, made from the same element, beside it or under another parent.
    static SceneObject& Copy(SceneObject& original, SceneObject* parent = nullptr);
    static bool Exists(std::string_view key);
    static std::vector<std::string> Keys();
    // Layouts of tests: a folder of them, or a single one as text, which takes the place of an older one.
    static void AddFolder(const std::filesystem::path& folder);
    static void Add(const std::string& key, const std::string& text);
};

// Makes one tree. It hangs nowhere until it is whole.
class LayoutBuilder {
public:
    std::unique_ptr<SceneObject> Build(const LayoutSource& source);
    void Later(std::function<void()> step) { later.push_back(std::move(step)); }
    [[noreturn]] void Fail(const std::string& problem) const;
    SceneObject* Top() const { return top; }

private:
    std::unique_ptr<SceneObject> BuildObject(const LayoutSource& source);
    void Fill(SceneObject& object, const LayoutSource& source);
    void AddChildren(SceneObject& object, LayoutSource source);
    void AddComponent(SceneObject& object, const LayoutSource& source);
    std::vector<std::pair<std::string, std::string>> Attributes(const LayoutSource& source);
    std::string Substitute(std::string_view text, const LayoutSource& source);
    std::string ValueOf(std::string_view words, const LayoutSource& source);

    LayoutSource at; // for messages
    SceneObject* top = nullptr;
    std::vector<LayoutSource> inside; // the elements whose `use` has led here
    std::vector<std::function<void()>> later;
};

// The named styles and values of content/layouts/Styles.xml: `style="Panel"` stands for a group of attributes, "ink"
// for a colour.
class Styles {
public:
    static const std::vector<std::pair<std::string, std::string>>* Find(std::string_view name);
    static std::vector<std::string> Names();
    // Gives a component that is there already the fields of a style.
    static void Apply(Component& component, std::string_view name);
    // The text itself if it names nothing.
    static std::string_view Value(std::string_view name);
};
