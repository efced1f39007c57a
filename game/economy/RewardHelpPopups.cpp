#include "game/economy/RewardHelpPopups.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/RewardIcons.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupRewardHelp, descText, rootTransform)
REGISTER(UIPopupCreateBlockHelp, descText, rootTransform, showCountTextBlockIDs)
REGISTER(UIPopupHouseInfo, descText, icon)
REGISTER(UIPopupAnimalInfo)

UIPopupRewardHelp& UIPopupRewardHelp::SetTitleText(const std::string& text) {
    SetTitle(text);
    return *this;
}

UIPopupRewardHelp& UIPopupRewardHelp::SetDescText(const std::string& text) {
    descText->text = text;
    return *this;
}

UIPopupRewardHelp& UIPopupRewardHelp::SetRewards(const std::vector<Rewards>& rewards) {
    std::vector<RewardItem> items;
    for (auto& each : rewards) {
        Rewards shown;
        if (each.HasGoods())
            shown.goods = each.goods;
        else if (each.HasBlock())
            shown.blockIDs = each.blockIDs;
        else
            shown.infiniteEnergy = each.infiniteEnergy;
        std::ranges::move(GetRewardItems(shown, true), std::back_inserter(items));
    }
    for (auto& [item, icon] : CreateRewardItemViews(items, *rootTransform))
        icon->Get<UIRewardIcon>()->SetActiveCountText(item.kind == RewardItemKind::GOODS);
    return *this;
}

void UIPopupCreateBlockHelp::Init(const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    auto& texts = LocalizationManager::Instance();
    auto info = blocks.GetBlockInfo(blockID);
    if (!info) return Close();
    SetTitle(texts.GetText("block_name_" + blockID));
    auto add = [&](const std::string& id, const std::string& chance) {
        auto& icon = *Layouts::Create("UIBlock_GoodsCount", rootTransform).Get<UIBlock>();
        icon.SetBlock(id);
        auto product = std::ranges::count(showCountTextBlockIDs, id) > 0 ? blocks.GetBlockInfo(id) : nullptr;
        auto sale = product ? product->FindComponentInfo<SaleBlockInfo>() : nullptr;
        icon.SetActiveCountText(product || !chance.empty());
        icon.SetCountText(sale ? fmt::format("<sprite name=Coin>{}", sale->price) : chance);
    };
    if (auto box = info->FindComponentInfo<CreateBlockInfo>()) {
        descText->text = texts.GetFormatText("lucky_box_desc", box->createCount);
        for (auto& [id, count] : box->jsonCreateBlockInfos)
            add(id, fmt::format("{}%", std::lround(100. * count / box->BagSize())));
    } else { // he chooses
        descText->text = texts.GetText("block_info_" + blockID);
        for (auto& id : blocks.GetCreateIndex().GetCreatableBlockIDs(blockID)) add(id, "");
    }
}

void UIPopupHouseInfo::Show(const std::string& kind, const std::string& id) {
    auto& texts = LocalizationManager::Instance();
    SetTitle(texts.GetText(kind + "_name_" + id));
    descText->text = texts.GetText(kind + "_info_" + id);
    icon->SetPicture(id);
}

void TellAbout(const Rewards& reward) {
    auto& ui = *UIManager::Instance();
    if (reward.HasBlock()) return UIBlock::showInfo(reward.blockIDs[0]);
    if (reward.HasStampBoxes()) return UIStampWallet::showInfo();
    if (reward.HasHouse()) {
        ui.OpenPopup<UIPopupHouseInfo>([&](auto& popup) { popup.SetHouseID(reward.houseIds[0]); });
    } else if (reward.HasAnimal()) {
        ui.OpenPopup<UIPopupAnimalInfo>([&](auto& popup) { popup.SetAnimalID(reward.animalIds[0]); });
    } else if (reward.HasGoods() || reward.HasInfiniteEnergy()) {
        const auto kind = reward.HasGoods() ? reward.goods[0].goodsType : UserGoodsKind::InfiniteEnergy;
        auto& texts = LocalizationManager::Instance();
        ui.OpenPopup<UIPopupRewardHelp>([&](auto& popup) {
            popup.SetTitleText(texts.GetText("postbox_type_gift"))
                .SetDescText(texts.GetText("goods_info_" + NameOf(kind)))
                .SetRewards({reward});
            for (auto icon : popup.object->template AllBelow<UIRewardIcon>()) icon->SetActiveCountText(true);
        });
    }
}
