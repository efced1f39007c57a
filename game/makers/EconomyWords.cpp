/*
 * Changes what the player owns by typed commands: goods are given, paid or set, and rewards arrive
 * at once or as post. Each command takes its arguments from the stream of words in the order they
 * were typed, so a kind of goods comes before its amount. The managers of the economy then do the
 * work. A kind with an unknown name ends the command in a PlayError before any goods have moved.
 */
#include "game/core/AppEventName.h"
#include "game/economy/Earn.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/UserLevelManager.h"
#include "game/makers/Words.h"
#include "game/server/PostBoxManager.h"
#include "game/stories/album/UIPopupMasterPointSummon.h"
#include "game/ui/UIManager.h"

static UserGoodsKind Kind(Words& words) {
    auto name = Next<std::string>(words);
    if (auto kind = ParseEnum<UserGoodsKind>(name)) return *kind;
    throw PlayError(fmt::format("no goods are called {}", name));
}

static const Query goods("goods",
                         [](Words& words) { return std::to_string(GoodsManager::Instance().GetGoods(Kind(words))); });

static const Choices amounts("amount", [] {
    std::vector<Choice> choices;
    for (int amount : {0, 1, 10, 100, 1000, 10000, 100000}) choices.push_back({std::to_string(amount), ""});
    return choices;
});

static const Cheat commands[]{
    // give Coin 50
    {"give",
     [](Words& words) {
         // The kind is read in a statement of its own. C++ doesn't fix the order in which a call's
         // arguments are evaluated, so inside the call the amount might be taken from the words
         // first.
         auto kind = Kind(words);
         GoodsManager::Instance().AddGoods(kind, Next<int>(words));
     }},
    {"pay",
     [](Words& words) {
         auto kind = Kind(words);
         GoodsManager::Instance().UseGoods(kind, Next<int>(words));
     }},
    // As many as that, whatever there was before: "have Coin 0".
    {"have",
     [](Words& words) {
         auto kind = Kind(words);
         // Only the difference is added: with 30 there, "have Coin 50" adds 20 and "have Coin 10"
         // adds -20.
         GoodsManager::Instance().AddGoods(kind, Next<int>(words) - GoodsManager::Instance().GetGoods(kind));
     }},
    // reward {"blockIDs": ["OWL_01"]}
    {"reward",
     [](Words& words) {
         // JSON may hold spaces, so the whole rest of the line is taken instead of the next word.
         std::string text;
         std::getline(words, text);
         Earn(FromText<Rewards>(text), EarnPlacement::MAILBOX, [] { return true; });
     }},
    // The same out of an envelope, before the player's eyes.
    {"unpack",
     [](Words& words) {
         // Earn comes first, as the popup is given what it returned.
         const Earned won = Earn(FromText<Rewards>(Rest(words)), EarnPlacement::MAILBOX, [] { return true; });
         UIManager::Instance()->OpenPopup<UIPopupMasterPointPick>([&](auto& popup) { popup.Pick(won); });
     }},
    // What he has learned since his last level is gone.
    {"unlearn",
     [](Words&) {
         auto& goods = GoodsManager::Instance();
         goods.UseGoods(UserGoodsKind::Exp,
                        UserLevelManager::Instance().GetLevelExp(goods.GetGoods(UserGoodsKind::Exp)));
     }},
    // A present from the game itself: post {"houseIds": ["CAT_TREE"]}
    {"post",
     [](Words& words) {
         const auto rewards = ParseJson(Rest(words)).get<Rewards>();
         PostBoxManager::Instance().AddLocalPost(PostBoxInfo::Present("present", "mail", rewards, 30));
     }},
};
