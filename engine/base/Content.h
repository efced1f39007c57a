#pragma once

#include "engine/base/Json.h"

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Something in the content is wrong. The program's top level shows the message and stops in good order.
class ContentError : public std::runtime_error {
public:
    // The place is a line and column, a member's path, or empty.
    ContentError(const std::filesystem::path& file, const std::string& place, const std::string& problem);
};

// Where the content lies, and how its files are read. Reading throws a ContentError.
struct Content {
    static const std::filesystem::path& Root(); // the folder content/
    static std::filesystem::path Images();      // pictures by code point, "1f33b.webp"
    static std::filesystem::path Fonts();       // "nunito-latin-900-normal.woff2" and its siblings
    static std::filesystem::path Generated();   // what the build makes out of the content, such as MIDI files

    // Path("tables", key, sheet + ".json")
    template <class... Keys>
    static std::filesystem::path Path(const Keys&... keys) {
        return (Root() / ... / keys);
    }

    static std::string ReadText(const std::filesystem::path& file);
    static Json ReadJson(const std::filesystem::path& file);

    // A record, or a list or map of them. Whoever misspells a member is told what there is.
    template <class T>
    static T Read(const std::filesystem::path& file) {
        T value{};
        try {
            ReadExactly([&] { ReadValue(ReadJson(file), value); });
        } catch (const RecordError& error) {
            throw ContentError(file, error.path, error.problem);
        }
        return value;
    }
};

// "12:5", the line and column of a byte in a text.
std::string LineAndColumn(std::string_view text, size_t offset);

// The few names that come closest to a wrong one, for error messages: "Coin, Corn, Cone".
std::string Closest(std::string_view name, std::vector<std::string> candidates);
