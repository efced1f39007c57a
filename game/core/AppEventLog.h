#pragma once

#include "engine/base/Json.h"
#include "engine/scene/Event.h"
#include "game/core/UserGoodsKind.h"

#include <map>
#include <string>

enum class AppEventName; // stands apart, as it grows and half the game includes this file

// Where goods were earned.
ENUM(EarnPlacement, INAPPPURCHASE, COLLECTION_FIRST_BLOCK, INGAME_BLOCK, SHOP, MAILBOX, NOTICE, DAILY_MISSION,
     DAILY_REWARD, WEEKEND_LINE_REWARD, WEEKEND_BONUS_REWARD, WEEKEND_ROUND_ALLCLEAR_REWARD,
     GLOBAL_LAUNCHING_ATTENDANCE, SEASONEVENT_ATTENDANCE, SEASON_EVENT_GAMBLE, WEEKEND_EVENT_ROUND_SHARE,
     POLARBEAR_EVENT_SHARE, ATTENDANCE_MISSION, POSTBOX, PASS_EVENT, ANNIVERSARY_EVENT, GOODS_ORDER, MASTER_POINT,
     OTHER_GAME, RANKING_MY_RECORD, SEASONEVENT_SELECT_REWARD, QUEST, MISSION, LEVEL_UP, SPOT, WORKSHOP, TRAINING)

// How the player came by them.
ENUM(EarnSource, FREE, ADS, JEWEL, IAP, INGAME)

// What goods were spent on.
ENUM(SpendItem, EXPLORE_COMPLETE_NOW, CREATE_TIME_NOW, CHANGE_TIME_NOW, GET_WRAP_BLOCK, SHOP_SURPRISE_BLOCK,
     SHOP_SURPRISE_BLOCK_SLOT, SHOP_SURPRISE_BLOCK_RESET, SHOP_ENERGY, SHOP_COIN, SHOP_DAILY_BLOCK,
     SHOP_CHARACTER_STORY_BLOCK, CHARACTER_STORY_MASTER_POINT_PICK, SEND_EXPLORING, ADD_INVENTORY, WEEKENDEVENT_RECIEVE,
     BLOCK_CHANGER_SLOT, BLOCK_RECHARGE_INSTANT, BLOCK_BOX_INSTANT, SEASON_BOARD_RESET, SEASON_EVENT_GAMBLE,
     GOODS_ORDER)

// For those who make the game: what players do, earn and spend. Every feature tells it here; who passes it on listens.
struct AppEventLog {
    // Texts and numbers. An amount is called "val".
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
