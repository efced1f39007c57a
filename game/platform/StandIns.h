#pragma once

#include "game/core/Singleton.h"
#include "game/platform/OutsideServices.h"

// How a stand-in goes about a call. By itself it answers at once, and what was asked for is done.
struct StandInOrder {
    RECORD(StandInOrder)
    std::string fail;         // why it fails
    double after = 0;         // seconds until it answers
    bool silent = false;      // it never does
    Json answer;              // in place of its own
    std::optional<bool> seen; // whether the player sees its dialogs, films and pages
};

// They serve the `OutsideServices` on this machine, and write each call to calls.jsonl in the data folder, without what
// is secret. Orders for them, by function, are in StandIns.json in content/settings and in the data folder:
//
//   {"Kestrune.purchase": {"fail": "20015"}, "Ads.load": {"after": 5}, "Social.login": {"silent": true}}
class StandIns : public AutoCreatedComponentSingleton<StandIns> {
    COMPONENT(StandIns, AutoCreatedComponentSingleton<StandIns>)

public:
    static Answer<Json> Call(const std::string& function, const Json& arguments);
    static StandInOrder& Order(const std::string& function) { return Instance()->orders[function]; }

    // Plays and tests do without what the player would see, unless an order says otherwise: he has said yes at once.
    inline static Hook<bool()> areSeen = [] { return true; };
    static bool IsSeen(const std::string& function) { return Order(function).seen.value_or(areSeen()); }

    static std::filesystem::path Journal();

private:
    void InstanceCreated() override;
    Routine Serve(std::string function, Json arguments, Answer<Json> answer);

    std::map<std::string, StandInOrder> orders;
};

// A function that does more than to say that it's done. Unless it gives an answer, that is what it says in the end:
//
//   static const StandIn show("Ads.show", [](Json arguments, Answer<Json> answer) -> Routine { ... });
class StandIn {
public:
    using Function = Routine (*)(Json arguments, Answer<Json> answer);
    StandIn(const std::string& function, Function does);
};

// The same without what is nobody else's business, for logs.
Json WithoutSecrets(Json json);
std::string WithoutSecrets(const std::string& text);
