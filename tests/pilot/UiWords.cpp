#include "engine/scene/Layout.h"
#include "game/core/SceneManager.h"
#include "game/economy/Pay.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/ui/ShortMessage.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "tests/pilot/Words.h"

static UIManager& Ui() {
    if (auto manager = UIManager::Instance()) return *manager;
    throw PlayError("the scene has no UIManager");
}

static const Query popup("popup", [](Words&) {
    auto top = Ui().GetTopPopup();
    return top ? top->object->name : "none";
});

static const Command commands[]{
    // To another scene, also one of tests/layouts.
    {"go", [](Pilot&, Words& words) { SceneManager::Instance()->SceneLoad(Next<std::string>(words)); }},
    {"open",
     [](Pilot&, Words& words) {
         auto key = Next<std::string>(words);
         if (!Ui().OpenPopup<UIPopupBase>(key)) throw PlayError("no popup can be made of it");
     }},
    {"message", [](Pilot&, Words& words) { Ui().ShowMessage(Rest(words)); }},
    {"ask", // for 25 jewels
     [](Pilot&, Words& words) {
         Question question(Rest(words), "buy");
         question.picture = "Tulip";
         question.price = Price{UserGoodsKind::Jewel, 25}.ToText();
         Ui().Ask(question, [] {});
     }},
    {"say", // "say bottom TEXT", or at a point of the canvas
     [](Pilot&, Words& words) {
         auto place = Next<std::string>(words);
         Vec2 at;
         if (place == "at") words >> at.x >> at.y;
         auto& message = ShortMessage::Show(Rest(words), 36, 2);
         place == "at" ? message.SetLocalPosition(at) : message.SetFullScreenMode(ShortMessage::Bottom);
     }},
    // "dialog DialogExcel.Tutorial_Normal, Shop_02"
    {"dialog", [](Pilot&, Words& words) { UIDialog::Play(Rest(words)); }},
    // fly {"goods": [{"goodsType": "Coin", "count": 5}]}
    {"fly",
     [](Pilot&, Words& words) {
         auto rewards = FromText<Rewards>(Rest(words));
         rewards.Receive(Rewards::OnArrival);
         auto flying = RewardDisplayUtility::ToFlyingRewards(rewards, {}, {120, 120});
         FlyingRewardManager::Instance()->Flying(std::move(flying));
     }},
    {"toast", [](Pilot&, Words& words) { Ui().ToastMessage(Rest(words)); }},
    {"progress", [](Pilot&, Words& words) { Ui().SetProgressOn(Next<std::string>(words) == "on"); }},
};
