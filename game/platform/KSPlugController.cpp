/*
 * Carries calls to the library and brings its answers back to whoever waits for them. An answer
 * that comes from the call itself is rewritten as a message and enters where the library's own
 * messages do; those that come in pieces are joined first. From there a message goes to the
 * handler registered for its id or, if it is for "main", by its method to an event or a slot.
 */
#include "game/platform/KSPlugController.h"

#include "engine/base/Crypto.h"
#include "game/platform/StandIns.h"

REGISTER(KSPlugController)

void KSPlugController::InstanceCreated() {
    object->name = "Kestrune"; // by which the library finds it
    // An entry without a handler makes the name known, so that a message nobody listens to yet
    // isn't reported as unregistered.
    for (auto method : {"onLogin", "onLogout", "onPurchase", "onRestoreCompletedPurchases", "onRestoreCompleted",
                        "onPriceLocalization", "onPriceLocalizationCache", "onRequest", "onCheckPublisherPolicy",
                        "onCheckSubscriptionStatus", "onConflict", "onLink", "onUnlink", "onSwap", "onLeave"})
        slots[method];
    for (auto method :
         {"onViewClose", "onViewError", "onRetryPurchase", "onUnfinishPurchaseCount", "onRetryUnfinishedPurchaseStart",
          "onRetryUnfinishedPurchaseEnd", "onReceiveNotification", "onPromotion", "onPromotionFail", "onForceClose",
          "onInspection", "onFinishPurchase", "onCredentialStatus"})
        events[method];
}

void KSPlugController::Call(const std::string& function, const Json& arguments, const std::string& answer) {
    LogInfo("KS::{} {}", function, DumpJson(WithoutSecrets(arguments)));
    auto done = OutsideServices::call("Kestrune." + function, arguments);
    // Without a name for the answer the outcome is ignored, a failure too.
    if (answer.empty()) return;
    done.Then(this, [=, this, to = arguments.value("id", "main")](const Answer<Json>& done) {
        // Stand-ins fail with a code.
        Json failure = {{"response_code", 300}, {"value", {{"result_code", done.Error()}, {"result_msg", ""}}}};
        OnEvent(done ? fmt::format("{}|{}|{}", to, answer, DumpJson(*done))
                     : fmt::format("{}|{}Fail|{}", to, answer, DumpJson(failure)));
    });
}

// The caller has to put the id among the arguments as "id". It serves for one message; a second
// one finds it gone and is only logged.
std::string KSPlugController::Register(KSEventHandler handler) {
    std::string id = RandomLetters(32);
    waiting[id] = std::move(handler);
    return id;
}

static void Tell(const KSEventHandler& handler, const std::string& method, const std::string& payload) {
    if (auto& hears = method.find("Fail") == method.npos ? handler.Success : handler.Fail) hears(payload);
}

// Its parts between "|", of which the last one may have some itself.
static std::vector<std::string> Split(const std::string& message, size_t count) {
    // "a|b|c|d" in 3 parts gives "a", "b" and "c|d", so a payload may contain the separator.
    std::vector<std::string> parts;
    size_t from = 0;
    while (parts.size() + 1 < count) {
        const size_t end = message.find('|', from);
        if (end == message.npos) throw std::runtime_error("something is missing");
        parts.push_back(message.substr(from, end - from));
        from = end + 1;
    }
    parts.push_back(message.substr(from));
    return parts;
}

void KSPlugController::OnEvent(const std::string& message) {
    std::vector<std::string> parts;
    if (!Contain("A message of the publisher's library", [&] { parts = Split(message, 3); })) return;
    auto &to = parts[0], &method = parts[1], &payload = parts[2];
    if (auto asked = waiting.extract(to)) return Tell(asked.mapped(), method, payload);

    auto event = events.find(method);
    // "onLoginFail" finds the slot "onLogin". Events are looked up by the full name, as
    // "onPromotionFail" is one of its own.
    auto slot = slots.find(method.ends_with("Fail") ? method.substr(0, method.size() - 4) : method);
    if (to != "main" || (event == events.end() && slot == slots.end()))
        LogWarning("Unregistered callback handler: {}", method);
    else if (event != events.end())
        event->second(payload);
    else if (slot->first == "onPurchase" && !slot->second.Success) // bought before this run
        events["onRetryPurchase"](payload);
    else
        Tell(slot->second, method, payload);
}

void KSPlugController::OnEvent2(const std::string& message) {
    Contain("A piece of a message of the publisher's library", [&] {
        auto parts = Split(message, 5);
        const int number = std::stoi(parts[2]), count = std::stoi(parts[3]);
        // The map sorts by number, so pieces may arrive as 3, 1, 2 and are still joined as 1, 2,
        // 3.
        auto& arrived = pieces[parts[0] + parts[1]];
        if (!arrived.emplace(number, parts[4]).second) throw std::runtime_error("the same piece twice");
        if (int(arrived.size()) < count) return;
        std::string whole;
        for (auto& [place, piece] : arrived) whole += piece;
        // Erased before delivery, so that the next message for this recipient and method begins
        // with an empty entry. `arrived` refers to the erased entry and must not be used below.
        pieces.erase(parts[0] + parts[1]);
        OnEvent(parts[0] + "|" + parts[1] + "|" + whole);
    });
}
