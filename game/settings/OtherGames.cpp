/*
 * Lists the games of the asset in a popup, where a click on an item opens its game's address.
 * OurGameItem builds on OtherGameItem and pays coins before the address opens, as long as its
 * reward is showing.
 */
#include "game/settings/OtherGames.h"

#include "engine/scene/Layout.h"
#include "game/core/AppEventName.h"
#include "game/core/KeyValueSaveData.h"
#include "game/core/Singleton.h"
#include "game/core/TextHelper.h"
#include "game/economy/Earn.h"
#include "game/platform/OutsideSettings.h"
#include "game/server/AppConfig.h"

REGISTER(UIPopupOtherGame, items)
REGISTER(OtherGameItem, image, title, OnClick)
REGISTER(OurGameItem, reward)

void UIPopupOtherGame::Initialization() {
    for (auto& game : AssetSingleton<OtherGames>::Instance().games)
        Layouts::Create("OurGameItem", items).Get<OurGameItem>()->Init(game);
}

void OtherGameItem::Init(const OtherGames::Game& shown) {
    game = shown;
    image->SetPicture(game.gameImage);
    title->text = TextHelper::GetText(std::string(NameOf(game.gameType)));
}

void OtherGameItem::OnClick() { OutsideSettings::OpenAddress(game.gameURL); }

void OurGameItem::Init(const OtherGames::Game& shown) {
    // First, because RewardKey reads the game that the base class stores here.
    OtherGameItem::Init(shown);
    reward->SetActive(AppConfig::Instance().GetAppEtcInfoConfig().PresentsForLooking &&
                      !KeyValueSaveData::Instance().HasKey(RewardKey()));
}

void OurGameItem::OnClick() {
    if (reward->Active()) {
        // Hidden before the coins are given, so that another click goes straight to the address.
        reward->SetActive(false);
        auto note = [this] {
            // The key carries the game's kind, so a note for one game leaves the present of the
            // next one standing.
            KeyValueSaveData::Instance().SetString(RewardKey(), "True");
            return true;
        };
        Earn({.goods = {{UserGoodsKind::Coin, 500}}}, EarnPlacement::OTHER_GAME, note).Fly(reward->WorldPosition());
    }
    OtherGameItem::OnClick();
}
