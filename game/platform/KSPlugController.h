#pragma once

#include "engine/base/Json.h"
#include "engine/scene/Event.h"
#include "game/core/Singleton.h"

// Who hears an answer of the publisher's library: its payload, as a rule JSON.
struct KSEventHandler {
    std::function<void(const std::string&)> Success, Fail;
};

// The door to the publisher's library, Kestrune, which knows the player and takes his money. It answers with messages,
// "to|method|payload": to the id that was among the arguments, or to "main", where the method says whom it concerns.
class KSPlugController : public AutoCreatedComponentSingleton<KSPlugController> {
    COMPONENT(KSPlugController, AutoCreatedComponentSingleton<KSPlugController>)

public:
    // The functions' names and the order of their arguments are the library's own. Some answer, by the method that is
    // named here or, if they fail, by the same with "Fail" behind it.
    void Call(const std::string& function, const Json& arguments = Json::object(), const std::string& answer = "");
    // An id for one answer.
    std::string Register(KSEventHandler handler);

    // Who hears the answers to "main", by their method, until somebody else takes his place.
    std::map<std::string, KSEventHandler> slots;
    // What the library says unasked.
    std::map<std::string, Event<const std::string&>> events;

    // Where its messages arrive: whole, or in pieces, "to|method|2|3|the second of three".
    void OnEvent(const std::string& message);
    void OnEvent2(const std::string& message);

private:
    void InstanceCreated() override;

    std::map<std::string, KSEventHandler> waiting; // by id
    std::map<std::string, std::map<int, std::string>> pieces;
};
