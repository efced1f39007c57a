#pragma once

#include "engine/base/Content.h"

// A kind of record that has a folder of its own below content/, one to a file. Each is read when it is first asked for,
// and made ready by its own `Prepare` if it has one.
template <class T>
struct Library {
    static const T& Find(const char* folder, std::string_view name) {
        if (auto found = All().find(name); found != All().end()) return found->second;
        auto file = Content::Path(folder, std::string(name) + ".json");
        if (!std::filesystem::exists(file))
            throw ContentError(file, "", "no such file; near are " + Closest(name, Names(folder)));
        // One may build on another.
        static std::vector<std::string_view> reading;
        if (std::ranges::count(reading, name)) throw ContentError(file, "", "it builds on itself");
        struct Reading {
            explicit Reading(std::string_view name) { reading.push_back(name); }
            ~Reading() { reading.pop_back(); }
        } guard(name);
        try {
            return Add(name, Content::Read<T>(file));
        } catch (const RecordError& error) {
            throw ContentError(file, error.path, error.problem);
        }
    }

    // One that comes from elsewhere than the content.
    static const T& Add(std::string_view name, T value) {
        if constexpr (requires { value.Prepare(); }) value.Prepare();
        return All().insert_or_assign(std::string(name), std::move(value)).first->second;
    }

    static std::vector<std::string> Names(const char* folder) {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(Content::Path(folder)))
            if (entry.path().extension() == ".json")
                names.push_back(entry.path().lexically_relative(Content::Path(folder)).replace_extension());
        std::ranges::sort(names);
        return names;
    }

private:
    static std::map<std::string, T, std::less<>>& All() {
        static std::map<std::string, T, std::less<>> all;
        return all;
    }
};
