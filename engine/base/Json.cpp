/*
 * Reads and writes JSON for records, lists and enumerations, and decides what happens to parts
 * that don't fit. Errors travel upward as RecordError and gain a step of their path at each level.
 * A state of each thread, set by ReadWhatFits or ReadExactly around a read, tells the levels
 * between whether to throw, to leave a part out or to refuse unknown members.
 */
#include "engine/base/Json.h"
#include "engine/base/Content.h"
#include "engine/base/JsonSigns.h"

#include <charconv>

// The names in "A, B = 5, C".
std::vector<std::string> SplitNames(std::string_view list) {
    std::vector<std::string> names;
    // Commas within parentheses belong to a value: "A = F(1, 2), B" has two names.
    int depth = 0;
    bool inName = true;
    for (char c : list) {
        depth += (c == '(') - (c == ')');
        if (c == ',' && depth == 0)
            inName = true, names.emplace_back();
        else if (c == '=')
            inName = false;
        else if (inName && c != ' ') {
            // A comma starts each name but the first, which starts with its first character. An
            // empty list thus gives no names.
            if (names.empty()) names.emplace_back();
            names.back() += c;
        }
    }
    return names;
}

EnumNames::EnumNames(std::string_view list, std::initializer_list<EnumCounter> counters) {
    auto names = SplitNames(list);
    // Names and counters come from the same list in the same order: Apple, Pear = 5, Plum pairs up
    // with 0, 5 and 6.
    for (size_t i = 0; i < names.size(); i++) values.emplace_back(names[i], counters.begin()[i]);
}

// Where two names share a number, the one declared first is given.
std::string EnumNames::Name(int64_t value) const {
    for (auto& [name, number] : values)
        if (number == value) return name;
    return std::to_string(value);
}

// Names go before numbers. A number has to fill the whole text, so "5x" is nothing, but it needn't
// belong to a declared value: ReadEnum checks that itself.
std::optional<int64_t> EnumNames::Parse(std::string_view text) const {
    for (auto& [name, number] : values)
        if (name == text) return number;
    int64_t number;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

RecordError& RecordError::Under(const std::string& step) {
    // The path grows from the inside out: "x", then "[3].x", then "items[3].x". An index follows a
    // name without a point. The problem is kept apart, so that the message can be made anew each
    // time.
    path = step + (path.empty() || path[0] == '[' ? "" : ".") + path;
    message = (path.empty() ? "" : path + ": ") + problem;
    return *this;
}

namespace {
struct Reading {
    std::vector<std::string>* leftOut = nullptr; // by ReadWhatFits so far, or none where everything has to fit
    bool isEntry = false; // which goes as a whole if a member doesn't fit; only lists in it do without some of theirs
    bool isExact = false; // whether members that nobody knows are errors
};
// The functions that read a member have no parameter for this, so it is kept beside them, one for
// each thread.
thread_local Reading reading;

// Sets the state for one scope and puts the former back, also when an exception leaves it. The
// handlers in ReadItems and ReadEntries count on that: when they run, the state of the list's
// owner holds again, not that of the entry.
struct Within {
    explicit Within(Reading now) : before(std::exchange(reading, now)) {}
    ~Within() { reading = before; }
    Reading before;
};
} // namespace

// Notes the problem and lets reading go on, or throws it to the next level. If the second record
// of a list has a bad member "x", ReadMembers throws it on, as half a record is no use, and
// ReadItems notes "[1].x" and goes on with the third.
static void LeaveOut(RecordError& error, const std::string& step, bool isMember = false) {
    error.Under(step);
    if (!reading.leftOut || (isMember && reading.isEntry)) throw error;
    reading.leftOut->push_back(error.what());
}

void ReadItems(const Json& json, const std::function<void(const Json& item)>& read) {
    if (!json.is_array()) FailReading("a list", json);
    for (size_t i = 0; i < json.size(); i++) {
        try {
            // Passes on the list of problems, so that lists within this item can leave out entries
            // of their own.
            Within entry({reading.leftOut, true, reading.isExact});
            read(json[i]);
        } catch (RecordError& error) {
            LeaveOut(error, fmt::format("[{}]", i));
        }
    }
}

void ReadEntries(const Json& json, const std::function<void(const std::string& key, const Json& item)>& read) {
    if (!json.is_object()) FailReading("an object", json);
    for (auto& [key, item] : json.items()) {
        try {
            Within entry({reading.leftOut, true, reading.isExact});
            read(key, item);
        } catch (RecordError& error) {
            LeaveOut(error, key);
        }
    }
}

void AddItem(Json& list, Json item) { list.push_back(std::move(item)); }
void AddEntry(Json& object, const std::string& key, Json item) { object[key] = std::move(item); }

std::string ReadWhatFits(const std::function<void()>& read) {
    std::vector<std::string> problems;
    {
        // The inner block ends this state before the result is put together.
        Within here({&problems});
        try {
            read();
        } catch (const std::exception& error) {
            // What nobody below could leave out ends the reading but is reported like the rest. An
            // empty result means that everything fitted.
            problems.push_back(error.what());
        }
    }
    if (problems.size() > 5) problems.resize(5), problems.push_back("...");
    return fmt::format("{}", fmt::join(problems, "; "));
}

void ReadExactly(const std::function<void()>& read) {
    // With no list for problems, the first thing that doesn't fit is thrown.
    Within here({.isExact = true});
    read();
}

// Throws in every case, which is why functions that return a value can end with it.
void FailReading(const char* expected, const Json& json) {
    // Lists and objects may be endless.
    std::string found = json.is_object() ? "an object" : json.is_array() ? "a list" : DumpJson(json);
    if (found.size() > 60) found = found.substr(0, 60) + "...";
    throw RecordError(fmt::format("{} belongs here, not {}", expected, found));
}

int64_t ReadInteger(const Json& json, int64_t min, uint64_t max) {
    // Compared without a sign, so that the upper half of uint64_t passes if `max` allows it. Such
    // a number comes back with the same bits, as a negative int64_t.
    if (json.is_number_unsigned() && json.get<uint64_t>() <= max) return int64_t(json.get<uint64_t>());
    // is_number_integer holds for unsigned numbers too. Without the second test one that was too
    // large above would pass here.
    if (json.is_number_integer() && !json.is_number_unsigned() && json.get<int64_t>() >= min)
        return json.get<int64_t>();
    // Other writers put 5.0 for 5.
    if (json.is_number_float()) {
        double number = json.get<double>();
        // Below 1e15 a double holds whole numbers exactly. 5.5 fails at std::floor.
        if (number == std::floor(number) && std::abs(number) < 1e15 && number >= double(min) && number <= double(max))
            return int64_t(number);
    }
    FailReading("a whole number in the member's range", json);
}

double ReadNumber(const Json& json) {
    if (!json.is_number()) FailReading("a number", json);
    return json.get<double>();
}

int64_t ReadEnum(const Json& json, const EnumNames& names) {
    std::optional<int64_t> value;
    if (json.is_string())
        value = names.Parse(json.get_ref<const std::string&>());
    else
        value = ReadInteger(json, INT32_MIN, INT32_MAX);
    // Only declared values pass. For Apple, Pear = 5, Plum, the inputs "Pear", "5", 5 and 5.0 all
    // give 5, while 3 fails. A text that didn't parse equals no number and fails too.
    for (auto& [name, number] : names.values)
        if (number == value) return number;
    FailReading("a number or a name of the enumeration", json);
}

// Numbers without a name are fine: what stands under them isn't lost, and nobody looks it up.
int64_t ReadKeyNumber(const std::string& key, const EnumNames& names) {
    if (auto value = names.Parse(key)) return *value;
    FailReading(names.values.empty() ? "a number" : "a number or a name of the enumeration", key);
}

static void RefuseUnknown(const Json& json, const std::vector<RecordMember>& members) {
    std::vector<std::string> names;
    for (auto& member : members) names.emplace_back(member.name);
    for (auto& [name, value] : json.items())
        if (name[0] != '$' && !std::ranges::count(names, name))
            throw RecordError(fmt::format("there is no \"{}\" here, but {}", name, Closest(name, names)));
}

void ReadMembers(const Json& json, const std::vector<RecordMember>& members) {
    if (!json.is_object()) FailReading("an object", json);
    size_t known = 0;
    for (auto& member : members) {
        auto found = json.find(member.name);
        // A missing member is no error and keeps the value it has.
        if (found == json.end()) continue;
        ++known;
        try {
            member.Read(*found);
        } catch (RecordError& error) {
            LeaveOut(error, std::string(member.name), true);
        }
    }
    // Counting is enough to see that something is unknown, and only then are the names compared.
    // "$" names count as well, so RefuseUnknown may find nothing to refuse.
    if (reading.isExact && known < json.size()) RefuseUnknown(json, members);
}

Json WriteMembers(const std::vector<RecordMember>& members, const std::vector<RecordMember>& fresh, JsonStyle style) {
    Json json = Json::object();
    for (size_t i = 0; i < members.size(); i++) {
        auto value = members[i].Write(style);
        // Lean leaves out what equals the same member in `fresh`, whose order has to match. If a
        // count is 3 there and 3 here, it isn't written, and ReadMembers later leaves the 3 of a
        // new record in place.
        if (style == JsonStyle::Lean && !members[i].keepDefault && (value.is_null() || value == fresh[i].Write(style)))
            continue;
        json.emplace(members[i].name, std::move(value));
    }
    return json;
}

Json ParseJson(std::string_view text) {
    // Whoever copies or writes it goes down as deep as it is nested.
    ForEachSign(text, [depth = 0](char sign, auto&) mutable {
        // Measures depth, not the number of brackets: "[[1],[2]]" reaches 2. This runs before the
        // parser, so that a text nested deeper than 200 never becomes a Json.
        depth += (sign == '[' || sign == '{') - (sign == ']' || sign == '}');
        if (depth > 200) throw RecordError("it is nested too deep");
    });
    return Json::parse(text);
}

// Everything on one line. Bytes that aren't valid UTF-8 are replaced instead of throwing, so
// FailReading can quote them.
std::string DumpJson(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }
