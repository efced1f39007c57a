#pragma once

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"

#include <nlohmann/json.hpp>

#include <exception>
#include <functional>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// JSON whose objects keep their members' order.
using Json = nlohmann::ordered_json;

// Records travel as JSON. A struct declares itself with a line, and names its members in its source file, in the order
// in which they are written:
//
//   struct Goods {                      // in Goods.h
//       RECORD(Goods)
//       GoodsKind kind = GoodsKind::Coin;
//       int count = 0;
//   };
//
//   MEMBERS(Goods, kind, count)         // in Goods.cpp
//
// Those of one source file, and templates, name them at once: RECORD(Goods, kind, count). In a header this would have
// everybody who includes it compile all its reading and writing.
//
// Members may be numbers, texts, enumerations (written as numbers, read by number or name), records, lists, sets,
// maps with text, number or enumeration keys, optionals (null), Json, and whatever nlohmann's to_json and from_json
// know. Missing members and nulls leave a member as it was, unknown ones are ignored but by `ReadExactly`. A record
// that has a `WasRead()` can put itself right there.
#define RECORD(Type, ...) EXTENDED_RECORD(Type, NoRecord __VA_OPT__(, ) __VA_ARGS__)

// A record with the members of another one before its own.
#define EXTENDED_RECORD(Type, Base, ...) \
    using Record = Type;                 \
    using BaseRecord = Base;             \
    std::vector<RecordMember> Members() __VA_OPT__({LIST_MEMBERS(__VA_ARGS__)});

#define MEMBERS(Type, ...) \
    std::vector<RecordMember> Type::Members() { LIST_MEMBERS(__VA_ARGS__) }

#define LIST_MEMBERS(...)                                                   \
    static const std::vector<std::string> names = SplitNames(#__VA_ARGS__); \
    return ListMembers(BaseRecord::Members(), names __VA_OPT__(, ) __VA_ARGS__);

// What is written: every member, or only those that say more than a fresh record does. Texts, lists and maps are
// written even when empty, since an empty one differs from none.
enum class JsonStyle { Full, Lean };

// A value of another kind than the record has there, and the path to it: "posts[2].goods.count".
class RecordError : public std::exception {
public:
    explicit RecordError(std::string problem) : problem(std::move(problem)), message(this->problem) {}
    RecordError& Under(const std::string& step);
    const char* what() const noexcept override { return message.c_str(); }

    std::string path, problem;

private:
    std::string message;
};

// One member of one record, whatever its type.
struct RecordMember {
    std::string_view name;
    void* value;
    void (*read)(void* value, const Json& json);
    Json (*write)(const void* value, JsonStyle style);
    bool keepDefault; // written in lean style too

    void Read(const Json& json) const { read(value, json); }
    Json Write(JsonStyle style = JsonStyle::Full) const { return write(value, style); }
};

struct NoRecord {
    static std::vector<RecordMember> Members() { return {}; }
};

template <class T>
concept IsRecord = std::is_same_v<typename T::Record, T>;

// An enumeration that is written as its name.
template <NamedEnum E>
struct ByName {
    E value{};

    ByName() = default;
    ByName(E value) : value(value) {}
    operator E() const { return value; }
};

template <class T>
void ReadValue(const Json& json, T& value);
template <class T>
Json WriteValue(const T& value, JsonStyle style = JsonStyle::Full);

// The library's own calls would have every file compile its whole parser and writer.
Json ParseJson(std::string_view text);
std::string DumpJson(const Json& json);

template <class T>
std::string ToText(const T& value, JsonStyle style = JsonStyle::Full) {
    return DumpJson(WriteValue(value, style));
}

// Throws a RecordError or the parser's own error.
template <class T>
T FromText(std::string_view text) {
    T value{};
    ReadValue(ParseJson(text), value);
    return value;
}

// For saves and answers from outside: what can't be read is logged, and nothing comes back.
template <class T>
std::optional<T> TryFromText(std::string_view text);

// For what must go on whatever stands there: in the reading within, a member that can't be read stays as it is, and an
// entry of a list or map that can't is left out. Returns what was wrong, or an empty text.
std::string ReadWhatFits(const std::function<void()>& read);

// For what the makers write: in the reading within, a member that its record doesn't know is an error, unless it begins
// with a "$".
void ReadExactly(const std::function<void()>& read);

// Sets a member by its name; false if there is none of that name.
template <IsRecord T>
bool SetMember(T& record, std::string_view name, const Json& json) {
    for (auto& member : record.Members())
        if (member.name == name) return member.Read(json), true;
    return false;
}

#include "engine/base/JsonValues.h"
