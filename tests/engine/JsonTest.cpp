/*
 * Turns records into JSON text and back, and checks which deviations are accepted and how the
 * others are reported. The RECORD lists decide which members take part and in what order. FromText
 * passes over members it doesn't know, while Content::Read, which works on files, refuses them and
 * puts the file's name and the place before the message.
 */
#include "engine/base/Content.h"
#include "engine/base/DateTime.h"
#include "tests/HeardLog.h"

#include <gmock/gmock.h>

#include <fstream>
#include <map>
#include <set>

#include <unistd.h>

// Numbers go on from the name before, so Apple is 0 and Plum 6.
ENUM(Fruit, Apple, Pear = 5, Plum, Cherry = -1)

struct Slot {
    RECORD(Slot, id, count)
    std::optional<std::string> id;
    // Not 0, so that a lean text has to keep a count of 0 and may drop a 1.
    int count = 1;
};

struct Basket {
    RECORD(Basket, owner, best)
    std::string owner;
    Fruit best = Fruit::Pear;
};

struct FullBasket : Basket {
    // The base's members are written first, then these in this order.
    EXTENDED_RECORD(FullBasket, Basket, ticks, weight, open, slots, byFruit, byNumber, days, label, filled, rest)
    int64_t ticks = 0;
    float weight = 0;
    bool open = false;
    std::vector<Slot> slots;
    // Keeps the order of arrival, Plum before Apple, where the std::map below sorts by number: 2
    // before 10.
    OrderedMap<Fruit, int> byFruit;
    std::map<int, std::string> byNumber;
    std::set<int> days;
    // Written as a name, "Cherry", where the plain enumeration in best is written as its number.
    ByName<Fruit> label;
    DateTime filled;
    Json rest;
};

TEST(Json, WritesWhatItReads) {
    const std::string full =
        R"({"owner":"Ann","best":6,"ticks":638999999999999999,"weight":0.1,"open":true,)"
        R"("slots":[{"id":null,"count":1},{"id":"","count":0}],"byFruit":{"Plum":2,"Apple":1,"77":3},)"
        R"("byNumber":{"2":"b","10":"a"},"days":[1,3],"label":"Cherry","filled":"2026-03-02T09:00:00Z",)"
        R"("rest":{"z":1,"a":[null]}})";
    // Compares the text exactly: ticks has more digits than a double can hold, 0.1 must not grow a
    // tail, and the key 77, which has no name, stays a number.
    EXPECT_EQ(ToText(FromText<FullBasket>(full)), full);

    // Lean: what a fresh record has anyway is left out, but an empty text isn't nothing, and neither is an unusual 0.
    auto basket = FromText<FullBasket>(R"({"slots":[{},{"id":"","count":0}]})");
    // Empty texts, lists and maps stay, while numbers, flags and enumerations go when they equal
    // the default. The first slot is left as {} to keep its place.
    EXPECT_EQ(ToText(basket, JsonStyle::Lean),
              R"({"owner":"","slots":[{},{"id":"","count":0}],"byFruit":{},"byNumber":{},"days":[]})");
}

TEST(Json, ReadsWhatOthersWrite) {
    auto basket = FromText<FullBasket>(
        R"({"new":1,"best":"Plum","owner":null,"ticks":5.0,"label":5,"slots":[{"count":3}],"byFruit":{"5":1}})");
    EXPECT_EQ(basket.best, Fruit::Plum);
    // 5.0 fits a whole number because nothing is behind the point; 1.5 is refused in the next
    // test.
    EXPECT_EQ(basket.ticks, 5);
    EXPECT_EQ(basket.label, Fruit::Pear);
    EXPECT_EQ(basket.slots.at(0).count, 3);
    EXPECT_EQ(basket.byFruit.at(Fruit::Pear), 1);

    // Finds the member by its exact name, so "Owner" is none.
    EXPECT_TRUE(SetMember(basket, "owner", "Bob"));
    EXPECT_EQ(basket.owner, "Bob");
    EXPECT_FALSE(SetMember(basket, "Owner", "Cid"));
}

TEST(Json, NamesTheMemberThatDoesNotFit) {
    struct {
        const char *text, *path;
    } cases[] = {
        {R"({"slots":[{},{"count":"x"}]})", "slots[1].count: "},
        {R"({"slots":[{"count":3000000000}]})", "slots[0].count: "},
        {R"({"slots":[{"count":1.5}]})", "slots[0].count: "},
        {R"({"byFruit":{"Fig":1}})", "byFruit.Fig: "},
        {R"({"best":"Fig"})", "best: "},
        {R"({"best":99})", "best: "},
        {R"({"open":1})", "open: "},
        {R"({"days":{}})", "days: "},
        {R"({"filled":"yesterday"})", "filled: "},
        {R"([])", ""},
    };
    // The try is inside the loop, so a case that reads without complaint is noted and the next
    // still runs.
    for (auto& each : cases) try {
            FromText<FullBasket>(each.text);
            ADD_FAILURE() << each.text;
        } catch (const RecordError& error) {
            EXPECT_TRUE(std::string(error.what()).starts_with(each.path)) << error.what();
        }

    HeardLog log;
    EXPECT_FALSE(TryFromText<Basket>("{"));
    EXPECT_FALSE(TryFromText<Basket>("[]"));
    // Nesting this deep is refused with an error instead of being followed down. In the next line
    // the brackets stand inside a text, behind an escaped quote too, and don't count.
    EXPECT_FALSE(TryFromText<Json>(std::string(100000, '[') + std::string(100000, ']')));
    EXPECT_TRUE(TryFromText<Json>("[\"" + std::string(1000, '[') + "\\\"\"]"));
    EXPECT_EQ(log.errors.size(), 3u);
}

TEST(Json, EnumerationsKnowTheirNames) {
    EXPECT_EQ(NameOf(Fruit::Plum), "Plum");
    EXPECT_EQ(NameOf(Fruit(42)), "42");
    EXPECT_EQ(ParseEnum<Fruit>("Cherry"), Fruit::Cherry);
    EXPECT_EQ(ParseEnum<Fruit>("-1"), Fruit::Cherry);
    EXPECT_EQ(ParseEnum<Fruit>("plum"), std::nullopt);
    // In the order of declaration, not of value: Cherry is -1 and still last.
    EXPECT_EQ(EnumValues<Fruit>(), (std::vector{Fruit::Apple, Fruit::Pear, Fruit::Plum, Fruit::Cherry}));
}

TEST(Content, ErrorsNameThePlace) {
    auto file = std::filesystem::temp_directory_path() / fmt::format("content-{}.json", getpid());
    // Gives the message without the file's name, so it starts at the colon before the place, or
    // nothing if the text was read.
    auto message = [&](const char* text) -> std::string {
        // The stream is a temporary and closes at the end of this line, so the text is in the file
        // before Read opens it.
        std::ofstream(file) << text;
        try {
            Content::Read<FullBasket>(file);
        } catch (const ContentError& error) {
            return std::string(error.what()).substr(file.string().size());
        }
        return "";
    };
    EXPECT_EQ(message("{}"), "");
    EXPECT_THAT(message("{\n  \"a\": 1,,\n}"), testing::StartsWith(":2:10: syntax error"));
    EXPECT_THAT(message(R"({"slots":[7]})"), testing::StartsWith(":slots[0]: an object"));
    EXPECT_THAT(message(R"({"slots":[{"cuont":7}]})"),
                testing::HasSubstr(R"(:slots[0]: there is no "cuont" here, but count)"));
    // A name starting with $ is let through as a note, the quoted "count": in its text isn't taken
    // for a member, and two slots may both have a count.
    EXPECT_EQ(message(R"({"slots":[{"$note":"\"count\":","count":7},{"count":7}]})"), "");
    EXPECT_THAT(message("{\"byFruit\":{\"Plum\":1,\n \"Plum\":2}}"),
                testing::StartsWith(R"(:2:3: there is another "Plum")"));
    std::filesystem::remove(file);
    EXPECT_THROW(Content::ReadText(file), ContentError);
    // Case weighs less than a wrong letter, so Coin comes before Corn; ten characters cover just
    // these two.
    EXPECT_EQ(Closest("coin", {"House", "Corn", "Coin"}).substr(0, 10), "Coin, Corn");
}
