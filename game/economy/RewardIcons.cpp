#include "game/economy/RewardIcons.h"

#include "engine/ui/Button.h"

void UIRewardIcon::SetCountText(const std::string& text) {
    if (count) count->text = text;
}

void UIRewardIcon::SetActiveCountText(bool active) {
    if (count) count->object->SetActive(active);
}

void UIRewardIcon::SetGrey(bool grey) {
    icon->grey = grey;
    if (count) count->color = grey ? Color::Hex(0xE1D6C4) : Color();
}

void UIBlock::SetItem(const RewardItem& item) {
    SetBlock(item.id);
    SetCount(item.count);
}

void UIBlock::SetBlock(const std::string& id) {
    blockID = id;
    icon->SetPicture(id);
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

void UIGoods::SetItem(const RewardItem& item) {
    SetGoods(ParseEnum<UserGoodsKind>(item.id).value_or(UserGoodsKind::None), item.count);
}

std::string UIGoods::PictureOf(UserGoodsKind kind) {
    std::string name = NameOf(kind);
    std::ranges::transform(name, name.begin(), ::tolower);
    return "goods_" + name + "_m";
}

void UIGoods::SetGoods(UserGoodsKind kind, int amount) { SetIcon(PictureOf(kind), amount); }

void UIGoods::SetIcon(const std::string& picture, int amount) {
    icon->SetPicture(picture);
    SetCountText(fmt::format("+{}", amount));
}
