#include "game/settings/OtherGames.h"

#include "engine/base/Device.h"
#include "engine/scene/Layout.h"
#include "game/core/AppEventLog.h"
#include "game/core/SaveDataManager.h"
#include "game/core/Singleton.h"
#include "game/core/StringValueStore.h"
#include "game/core/TextHelper.h"
#include "game/economy/RewardDisplayUtility.h"
#include "game/economy/UIGoodsDisplay.h"

REGISTER(UIPopupOtherGame, items)
REGISTER(OurGameItem, image, title, reward, OnClick)

void UIPopupOtherGame::Initialization() {
    for (auto& game : AssetSingleton<OtherGames>::Instance().games)
        Layouts::Create("OurGameItem", items).Get<OurGameItem>()->Init(game);
}

void OurGameItem::Init(const OtherGames::Game& shown) {
    game = shown;
    image->SetPicture(game.gameImage);
    title->text = TextHelper::GetText(std::string(NameOf(game.gameType)));
    reward->SetActive(!StringValueStore::Instance().HasKey(RewardKey()));
}

void OurGameItem::OnClick() {
    if (reward->Active()) StartRoutine(GiveCoins());
    Device::OpenAddress(game.gameURL);
}

Routine OurGameItem::GiveCoins() {
    constexpr int coins = 500;
    Rewards rewards;
    rewards.goods = {{UserGoodsKind::Coin, coins}};
    GoodsDisplaysAbovePopups counters;
    SaveDataManager::Instance().SaveTogether([&] {
        rewards.Receive(Rewards::OnArrival);
        StringValueStore::Instance().SetString(RewardKey(), "True");
    });
    AppEventLog::SendEarnVirtualCurrency(UserGoodsKind::Coin, coins, EarnPlacement::OTHER_GAME, EarnSource::FREE);
    reward->SetActive(false);
    co_await FlyingRewardManager::Instance()->Flying(
        RewardDisplayUtility::ToFlyingRewards(rewards, reward->WorldPosition(), {80, 80}));
}
