/*
 * Lets a play read, add and use up goods, and earn rewards. Kind turns the first word into a kind
 * of goods, and ends the command with a PlayError if none has that name.
 */
#include "game/economy/Earn.h"
#include "game/economy/GoodsManager.h"
#include "tests/pilot/Words.h"

static UserGoodsKind Kind(Words& words) {
    auto name = Next<std::string>(words);
    if (auto kind = ParseEnum<UserGoodsKind>(name)) return *kind;
    throw PlayError(fmt::format("no goods are called {}", name));
}

static const Query goods("goods",
                         [](Words& words) { return std::to_string(GoodsManager::Instance().GetGoods(Kind(words))); });

static const Command commands[]{
    // give Coin 50
    {"give",
     [](Pilot&, Words& words) {
         auto kind = Kind(words);
         GoodsManager::Instance().AddGoods(kind, Next<int>(words));
     }},
    {"pay",
     [](Pilot&, Words& words) {
         auto kind = Kind(words);
         GoodsManager::Instance().UseGoods(kind, Next<int>(words));
     }},
    // reward {"blockIDs": ["OWL_01"]}
    {"reward",
     [](Pilot&, Words& words) {
         std::string text;
         // JSON may have blanks in it, so this takes the rest of the line and not one word.
         std::getline(words, text);
         Earn(FromText<Rewards>(text), EarnPlacement::MAILBOX, [] { return true; });
     }},
};
