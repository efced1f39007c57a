/*
 * Turns values into JSON and back, choosing a branch from the value's type at compile time. A
 * record lists its members as pointers with two functions made for their type, and these lead back
 * to ReadValue and WriteValue, so records within records are handled by recursion. Reading fills a
 * value that already exists, and a null leaves it alone unless it is an optional or Json. The
 * order of the branches matters, since some types fit several.
 */
#pragma once

// How each kind of value is read and written: the inner part of Json.h, which includes it.
#include "engine/base/Json.h"
#include "engine/base/Log.h"

std::vector<std::string> SplitNames(std::string_view list);
void ReadMembers(const Json& json, const std::vector<RecordMember>& members);
Json WriteMembers(const std::vector<RecordMember>& members, const std::vector<RecordMember>& fresh, JsonStyle style);
int64_t ReadInteger(const Json& json, int64_t min, uint64_t max);
double ReadNumber(const Json& json);
int64_t ReadEnum(const Json& json, const EnumNames& names);
int64_t ReadKeyNumber(const std::string& key, const EnumNames& names);
[[noreturn]] void FailReading(const char* expected, const Json& json);

// Each entry counts whole or not at all.
void ReadItems(const Json& json, const std::function<void(const Json& item)>& read);
void ReadEntries(const Json& json, const std::function<void(const std::string& key, const Json& item)>& read);
void AddItem(Json& list, Json item);
void AddEntry(Json& object, const std::string& key, Json item);

template <class T>
concept IsMap = requires {
    typename T::mapped_type;
};
// A std::string fits this too: ReadValue takes it in an earlier branch, WriteValue excludes it by
// name, and through MemberOf it gets `keepDefault`, as lists do.
template <class T>
concept IsList = !IsMap<T> && !std::is_same_v<T, Json> && requires(T list) {
    typename T::value_type;
    list.insert(list.end(), *list.begin());
};

template <class T>
constexpr bool isOptional = false;
template <class T>
constexpr bool isOptional<std::optional<T>> = true;
template <class T>
constexpr bool isByName = false;
template <class T>
constexpr bool isByName<ByName<T>> = true;

template <class Key>
Key ReadKey(const std::string& text) {
    if constexpr (std::is_constructible_v<Key, std::string>)
        return Key(text);
    else if constexpr (NamedEnum<Key>)
        return Key(ReadKeyNumber(text, NamesOf(Key())));
    else
        return Key(ReadKeyNumber(text, EnumNames("", {})));
}

template <class Key>
std::string WriteKey(const Key& key) {
    if constexpr (NamedEnum<Key>)
        return NameOf(key);
    else if constexpr (std::is_integral_v<Key>)
        return std::to_string(key);
    else
        return key;
}

template <class T>
void ReadValue(const Json& json, T& value) {
    if constexpr (std::is_same_v<T, Json>) {
        value = json;
    } else if constexpr (isOptional<T>) {
        // Comes before the general null test, since null empties an optional. `emplace` starts
        // from a fresh value, so members missing in the JSON get their defaults and not what the
        // optional held before.
        if (json.is_null())
            value.reset();
        else
            ReadValue(json, value.emplace());
    } else if (json.is_null()) {
        // As if it were missing.
    } else if constexpr (std::is_same_v<T, bool>) {
        // bool is an integral type too, so the next branch would otherwise take it as a number
        // from 0 to 1.
        if (!json.is_boolean()) FailReading("true or false", json);
        value = json.get<bool>();
    } else if constexpr (std::is_integral_v<T>) {
        value = T(ReadInteger(json, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if constexpr (std::is_floating_point_v<T>) {
        value = T(ReadNumber(json));
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (!json.is_string()) FailReading("a text", json);
        value = json.get_ref<const std::string&>();
    } else if constexpr (isByName<T>) {
        ReadValue(json, value.value);
    } else if constexpr (NamedEnum<T>) {
        value = T(ReadEnum(json, NamesOf(T())));
    } else if constexpr (IsRecord<T>) {
        // The list points into `value`. If reading a member throws out of here, WasRead isn't
        // called.
        ReadMembers(json, value.Members());
        if constexpr (requires { value.WasRead(); }) value.WasRead();
    } else if constexpr (IsMap<T>) {
        // Collected apart, so a throw leaves the old map whole, and success replaces it instead of
        // merging. Of two texts that give the same key, the later one wins.
        T read;
        ReadEntries(json, [&read](const std::string& key, const Json& json) {
            typename T::mapped_type item{};
            ReadValue(json, item);
            read[ReadKey<typename T::key_type>(key)] = std::move(item);
        });
        value = std::move(read);
    } else if constexpr (IsList<T>) {
        // As with maps, a throw keeps the old list. A std::set drops doubles here: [3, 3] gives
        // one item.
        T read;
        ReadItems(json, [&read](const Json& json) {
            typename T::value_type item{};
            ReadValue(json, item);
            read.insert(read.end(), std::move(item));
        });
        value = std::move(read);
    } else {
        try {
            json.get_to(value);
        } catch (const Json::exception& error) {
            throw RecordError(error.what());
        }
    }
}

template <class T>
Json WriteValue(const T& value, JsonStyle style) {
    if constexpr (isOptional<T>) {
        return value ? WriteValue(*value, style) : Json();
    } else if constexpr (std::is_same_v<T, float>) {
        // 0.1f stays 0.1 and doesn't become 0.10000000149011612.
        return std::isfinite(value) ? Json(std::stod(fmt::format("{}", value))) : Json();
    } else if constexpr (isByName<T>) {
        return NameOf(value.value);
    } else if constexpr (std::is_enum_v<T>) {
        return std::underlying_type_t<T>(value);
    } else if constexpr (IsRecord<T>) {
        // Members() serves reading as well, hence isn't const.
        auto members = const_cast<T&>(value).Members();
        if (style == JsonStyle::Full) return WriteMembers(members, {}, style);
        // Must outlive the call below, because its member list points into it.
        T fresh{};
        return WriteMembers(members, fresh.Members(), style);
    } else if constexpr (IsMap<T>) {
        Json json = Json::object();
        for (auto& [key, item] : value) AddEntry(json, WriteKey(key), WriteValue(item, style));
        return json;
    } else if constexpr (IsList<T> && !std::is_same_v<T, std::string>) {
        Json json = Json::array();
        // The item's type is named for the sake of a vector of bool, whose iterators give proxies:
        // WriteValue then sees a bool.
        for (const typename T::value_type& item : value) AddItem(json, WriteValue(item, style));
        return json;
    } else {
        return value;
    }
}

template <class T>
RecordMember MemberOf(std::string_view name, T& value) {
    // The lambdas capture nothing and so become plain function pointers; they alone still know T.
    // Neither the pointer nor the view owns anything, so the record and its names must outlive the
    // list.
    return {name, &value, [](void* value, const Json& json) { ReadValue(json, *static_cast<T*>(value)); },
            [](const void* value, JsonStyle style) { return WriteValue(*static_cast<const T*>(value), style); },
            IsList<T> || IsMap<T>};
}

template <class... Fields>
std::vector<RecordMember> ListMembers(std::vector<RecordMember> members, const std::vector<std::string>& names,
                                      Fields&... fields) {
    members.reserve(members.size() + names.size());
    // The comma fold runs from left to right, so the first name meets the first field. Without
    // fields, `name` goes unused.
    [[maybe_unused]] auto name = names.begin();
    (members.push_back(MemberOf(*name++, fields)), ...);
    return members;
}

template <class T>
std::optional<T> TryFromText(std::string_view text) {
    try {
        return FromText<T>(text);
    } catch (const std::exception& error) {
        LogError("Can't read a stored or sent record: {}", error.what());
        return {};
    }
}
