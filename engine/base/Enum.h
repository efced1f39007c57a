#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// ENUM(Fruit, Apple, Pear = 5, Plum) is `enum class Fruit { Apple, Pear = 5, Plum };` whose values know their names:
//   NameOf(Fruit::Pear)        "Pear", or the number where a value has no name
//   ParseEnum<Fruit>("Pear")   by name or number, or nothing
//   EnumValues<Fruit>()        all of them, in declared order
// It stands outside of classes.
#define ENUM(Name, ...)                                    \
    enum class Name { __VA_ARGS__ };                       \
    inline const EnumNames& NamesOf(Name) {                \
        static const EnumNames names = [] {                \
            EnumCounter::next = 0;                         \
            EnumCounter __VA_ARGS__;                       \
            return EnumNames(#__VA_ARGS__, {__VA_ARGS__}); \
        }();                                               \
        return names;                                      \
    }

// Declared with the enumeration's own list, variables of this type count up as its values do.
struct EnumCounter {
    static inline thread_local int next = 0;
    int value = next++;

    EnumCounter() = default;
    EnumCounter(int value) : value(value) { next = value + 1; }
    EnumCounter(const EnumCounter&) = default;
    EnumCounter& operator=(const EnumCounter&) = default;
    operator int() const { return value; }
};

struct EnumNames {
    std::vector<std::pair<std::string, int>> values;

    EnumNames(std::string_view list, std::initializer_list<EnumCounter> counters);
    std::string Name(int64_t value) const;
    std::optional<int64_t> Parse(std::string_view text) const;
};

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E value) {
    NamesOf(value);
};

template <NamedEnum E>
std::string NameOf(E value) {
    return NamesOf(value).Name(int64_t(value));
}

// So that a test that fails says what it has got.
template <NamedEnum E>
std::ostream& operator<<(std::ostream& out, E value) {
    return out << NameOf(value);
}

template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view text) {
    auto value = NamesOf(E()).Parse(text);
    return value ? std::optional(E(*value)) : std::nullopt;
}

template <NamedEnum E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (auto& [name, value] : NamesOf(E()).values) values.push_back(E(value));
    return values;
}
