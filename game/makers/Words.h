#pragma once

#include "engine/base/Math.h"

#include <fmt/ranges.h>

#include <functional>
#include <iomanip>
#include <map>
#include <sstream>
#include <stdexcept>
#include <string>

// Why a word can't be done, or what a play finds wrong.
struct PlayError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What stands after a word in its line and hasn't been read yet.
using Words = std::istringstream;

// Takes the next one. A text with blanks stands in quotes.
template <class Value>
Value Next(Words& words) {
    Value value;
    if constexpr (std::is_same_v<Value, std::string>)
        words >> std::quoted(value);
    else
        words >> value;
    if (words) return value;
    throw PlayError("something is missing, or isn't a number");
}

inline std::string Rest(Words& words) {
    std::string rest;
    std::getline(words >> std::ws, rest);
    words.clear(std::ios::eofbit);
    return rest;
}

// A word of the language in which makers talk to the game: in plays, and behind the buttons of their tools. Features
// add those that they need, in a file beside this one:
//
//   static const Cheat own("own", [](Words& words) { ... });
template <class Meaning>
class Word {
public:
    Word(const std::string& name, std::function<Meaning> meaning) { All()[name] = std::move(meaning); }

    static const std::function<Meaning>* Find(const std::string& name) {
        auto found = All().find(name);
        return found == All().end() ? nullptr : &found->second;
    }
    static const std::function<Meaning>& Get(const std::string& name) {
        if (auto found = Find(name)) return *found;
        std::vector<std::string> names;
        for (auto& [known, meaning] : All()) names.push_back(known);
        throw PlayError(fmt::format("unknown word \"{}\"; there are {}", name, fmt::join(names, ", ")));
    }
    static std::map<std::string, std::function<Meaning>>& All() {
        static std::map<std::string, std::function<Meaning>> all;
        return all;
    }
};

using Cheat = Word<void(Words&)>; // does something to the game that a player can't
using Query = Word<std::string(Words&)>;
using Place = Word<Vec2(Words&)>; // in the world

// What may stand for a word that isn't known yet: "quest ?quest" asks for one of those of "quest".
struct Choice {
    std::string value, name;
    std::string picture = "";
};
using Choices = Word<std::vector<Choice>()>;

// One after the other: "quest next; home".
void DoCheats(const std::string& lines);
