#pragma once

#include "engine/base/Json.h"
#include "engine/scene/Event.h"
#include "game/core/UserGoodsKind.h"

#include <map>
#include <string>

// Their names are in AppEventName.h: they grow with the game, of which half includes this file.
enum class AppEventName;
enum class EarnPlacement; // where goods were earned
enum class SpendItem;     // what they were spent on

// How the player came by them.
ENUM(EarnSource, FREE, ADS, JEWEL, IAP, INGAME)

// For those who make the game: what players do, earn and spend. Every feature tells it here; who passes it on listens.
struct AppEventLog {
    // Texts and numbers. An amount is called "val", a second one "val2".
    using Parameters = std::map<std::string, Json>;
    // The event's name, then the action, which says more exactly what it was about.
    inline static Event<const std::string&, const std::string&, const Parameters&> sent;

    // For names that hold a number or an id, such as ENTER_DAY_3.
    static void SendEventName(const std::string& name) { sent(name, "", {}); }
    static void SendEventAction(AppEventName event, const std::string& action = "", const Parameters& parameters = {});
    static void SendEventAction(AppEventName event, const std::string& action, int value) {
        SendEventAction(event, action, {{"val", value}});
    }
    // For those who look for what went wrong; players have no part in it.
    static void SendEventError(const std::string& action, const Parameters& parameters) {
        sent("ERROR", action, parameters);
    }
    static void SendEarnVirtualCurrency(UserGoodsKind kind, int amount, EarnPlacement placement, EarnSource source);
    static void SendSpendVirtualCurrency(UserGoodsKind kind, int amount, SpendItem item);
    // For real money. The action is the store's name for the transaction.
    static void SendEventPurchase(const std::string& productId, double price, const std::string& currency,
                                  const std::string& action);
};
