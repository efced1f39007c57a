#include "game/economy/RewardIcons.h"

#include "engine/text/Characters.h"
#include "engine/ui/Button.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/GoodsIconHelper.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/ui/UIManager.h"

REGISTER(UIRewardIcon, icon, count)
REGISTER(UIBlock, infoIcon, OnClick)
REGISTER(UIGoods, sign)
REGISTER(UIEventGoods, smallIcon)
REGISTER(UIInfiniteEnergy)
REGISTER(UIHouse, OnClick)
REGISTER(UIAnimal, OnClick)
REGISTER(UIStampWallet, OnClick)

void UIRewardIcon::SetCountText(const std::string& text) {
    if (count) count->text = text;
}

void UIRewardIcon::SetActiveCountText(bool active) {
    if (count) count->object->SetActive(active);
}

void UIBlock::SetItem(const RewardItem& item) {
    SetBlock(item.id);
    SetCount(item.count);
    SetActiveCountText(item.count > 1);
}

void UIBlock::SetBlock(const std::string& id) {
    blockID = id;
    icon->SetPicture(BlockResourceResolver::GetResourceID(id));
}

void UIBlock::SetButtonEnabled(bool enabled) {
    if (auto button = object->Get<Button>()) button->SetEnabled(enabled);
    if (infoIcon) infoIcon->SetActive(enabled);
}

void UIBlock::OnClick() {
    if (clickAction)
        clickAction();
    else if (!blockID.empty())
        showInfo(blockID);
}

void UIGoods::SetItem(const RewardItem& item) { SetGoods(item.GoodsKind(), item.count); }

std::string UIGoods::PictureOf(UserGoodsKind kind) {
    std::string icon = GoodsIconHelper::GetGoodsIcon(kind);
    if (!icon.empty() || kind == UserGoodsKind::None) return icon;
    return "goods_" + InSmallLetters(NameOf(kind)) + "_m";
}

void UIGoods::SetGoods(UserGoodsKind kind, int amount) { SetIcon(PictureOf(kind), amount); }

void UIGoods::SetIcon(const std::string& picture, int amount) {
    icon->SetPicture(picture);
    SetCountText(sign + std::to_string(amount));
}

void UIEventGoods::SetItem(const RewardItem& item) { SetGoods(item.GoodsKind(), item.count); }

void UIEventGoods::SetGoods(UserGoodsKind kind, int amount) {
    icon->SetPicture(GoodsIconHelper::GetRewardIcon(kind, amount));
    if (smallIcon) smallIcon->SetPicture(GoodsIconHelper::GetGoodsIcon(kind));
    SetCountText(std::to_string(amount));
}

void UIHouse::SetHouse(const std::string& id) {
    houseID = id;
    icon->SetPicture(id);
}

void UIAnimal::SetAnimal(const std::string& id) {
    animalID = id;
    icon->SetPicture(id);
}

void UIHouse::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupHouseInfo>([&](auto& popup) { popup.SetHouseID(houseID); });
}

void UIAnimal::OnClick() {
    UIManager::Instance()->OpenPopup<UIPopupAnimalInfo>([&](auto& popup) { popup.SetAnimalID(animalID); });
}
