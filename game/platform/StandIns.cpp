/*
 * Serves calls to outside services with functions registered by name. StandIn objects enter them
 * in a table while the program starts. Each call runs as a routine that writes the journal,
 * follows the order given for that function, and otherwise runs what is registered.
 */
#include "game/platform/StandIns.h"

#include "engine/base/Device.h"

#include <fstream>

REGISTER(StandIns)
MEMBERS(StandInOrder, fail, after, silent, answer, seen)

static std::map<std::string, StandIn::Function>& Functions() {
    // Made at first use, so StandIn objects in other files can register whichever file is
    // initialised first.
    static std::map<std::string, StandIn::Function> functions;
    return functions;
}

StandIn::StandIn(const std::string& function, Function does) { Functions()[function] = does; }

static const bool connected = OutsideServices::call.Set(StandIns::Call);

Answer<Json> StandIns::Call(const std::string& function, const Json& arguments) {
    Answer<Json> answer; // while the run ends nobody waits for it
    if (auto standIns = Instance()) standIns->StartRoutine(standIns->Serve(function, arguments, answer));
    return answer;
}

std::filesystem::path StandIns::Journal() { return Device::DataFolder() / "calls.jsonl"; }

void StandIns::InstanceCreated() {
    std::ofstream(Journal(), std::ios::trunc);
    // The data folder comes second, so its order for a function replaces the whole one from the
    // settings.
    for (auto& folder : {Content::Path("settings"), Device::DataFolder()}) {
        auto file = folder / "StandIns.json";
        if (!std::filesystem::exists(file)) continue;
        Contain("Reading orders for stand-ins", [&] {
            for (auto& [function, order] : Content::Read<std::map<std::string, StandInOrder>>(file))
                orders[function] = order;
        });
    }
}

Routine StandIns::Serve(std::string function, Json arguments, Answer<Json> answer) {
    Json call = {{"call", function}, {"arguments", WithoutSecrets(arguments)}};
    std::ofstream(Journal(), std::ios::app) << DumpJson(call) << '\n';

    const StandInOrder order = orders[function];
    // Silence comes before all else and leaves the caller without an answer. A delay holds for
    // ordered failures and answers too, and a failure goes before an answer.
    if (order.silent) co_return;
    if (order.after > 0) co_await RealSeconds(order.after);
    if (!order.fail.empty()) co_return answer.Fail(order.fail);
    if (!order.answer.is_null()) co_return answer.Give(order.answer);
    try {
        if (auto does = Functions().find(function); does != Functions().end()) co_await does->second(arguments, answer);
        answer.Give(Json::object());
    } catch (...) {
        answer.Fail(CaughtError());
    }
}

// Works on a copy and goes down into objects and lists: {"access_token": "x", "id": 3} becomes
// {"access_token": "...", "id": 3}.
Json WithoutSecrets(Json json) {
    static const std::vector<std::string> secrets{"secret", "token", "password", "_key"};
    for (auto& [name, value] : json.items()) {
        auto isIn = [&name = name](auto& secret) { return name.find(secret) != name.npos; };
        if (value.is_structured())
            value = WithoutSecrets(value);
        else if (json.is_object() && std::ranges::any_of(secrets, isIn))
            value = "...";
    }
    return json;
}

std::string WithoutSecrets(const std::string& text) {
    try {
        return DumpJson(WithoutSecrets(ParseJson(text)));
    } catch (const std::exception&) {
        return text; // plain words, which have none
    }
}
