/*
 * Fills the popups that explain rewards, and picks the right one for a given thing. TellAbout for
 * an item chooses by its kind; TellAbout for a whole reward either passes one item on to it or
 * goes straight to Explain. Explain opens the general help popup and fills it through its chained
 * setters. Houses and animals share one popup code and differ in the prefix of their texts.
 */
#include "game/economy/RewardHelpPopups.h"

#include "engine/scene/Layout.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/LocalizationManager.h"
#include "game/economy/RewardIcons.h"
#include "game/economy/StampPopups.h"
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
        // A copy with a single list filled, so that a reward of coins and blocks shows just its
        // coins here.
        Rewards shown;
        if (each.HasGoods())
            shown.goods = each.goods;
        else if (each.HasBlock())
            shown.blockIDs = each.blockIDs;
        else
            shown.infiniteEnergy = each.infiniteEnergy;
        std::ranges::move(GetRewardItems(shown, true), std::back_inserter(items));
    }
    // With a count of 1, LookOf gives no "x3" for the icon to show.
    for (auto& item : items)
        if (item.kind == RewardItemKind::BLOCK) item.count = 1; // which ones, not how many
    // Replaces what the root held, so calling SetRewards again doesn't pile up icons.
    CreateRewardItemViews(items, *rootTransform);
    return *this;
}

void UIPopupCreateBlockHelp::Init(const std::string& blockID) {
    auto& blocks = BlockInfoManager::Instance();
    auto& texts = LocalizationManager::Instance();
    auto info = blocks.GetBlockInfo(blockID);
    // Has to come before the info is used below, as an unknown id gives null.
    if (!info) return Close();
    SetTitle(texts.GetText("block_name_" + blockID));
    auto add = [&](const std::string& id, const std::string& chance) {
        auto& icon = *Layouts::Create("RewardIcon", rootTransform).Get<UIRewardIcon>();
        icon.SetBlock(id);
        // Ids outside the list skip the lookup. A listed one shows its price if it has sale info,
        // and otherwise falls back to the chance.
        auto product = std::ranges::count(showCountTextBlockIDs, id) > 0 ? blocks.GetBlockInfo(id) : nullptr;
        // Without a product there is nothing to ask for sale info, so the null is passed on.
        auto sale = product ? product->FindComponentInfo<SaleBlockInfo>() : nullptr;
        icon.SetCountText(sale ? fmt::format("<sprite name=Coin>{}", sale->price) : chance);
    };
    if (auto box = info->FindComponentInfo<CreateBlockInfo>()) {
        descText->text = texts.GetFormatText("lucky_box_desc", box->createCount);
        // The chance is the count's share of the bag: 1 of 8 gives 12.5%. Starting with 100. makes
        // it a floating-point division, which keeps the fraction.
        for (auto& [id, count] : box->jsonCreateBlockInfos) add(id, Format("{0:0.#}%", 100. * count / box->BagSize()));
    } else { // he chooses
        descText->text = texts.GetText("block_info_" + blockID);
        // A choice has no odds, so the chance is empty and SetCountText hides the label unless
        // there is a price.
        for (auto& id : blocks.GetCreateIndex().GetCreatableBlockIDs(blockID)) add(id, "");
    }
}

void UIPopupHouseInfo::Show(const std::string& kind, const std::string& id) {
    auto& texts = LocalizationManager::Instance();
    // The prefix and id make the text keys: "animal" and "cat" give "animal_name_cat", and
    // "animal_info_cat" below. The id alone is also the picture.
    SetTitle(texts.GetText(kind + "_name_" + id));
    descText->text = texts.GetText(kind + "_info_" + id);
    icon->SetPicture(id);
}

// What goods are for, or endless energy.
static void Explain(const Rewards& goods) {
    // The first entry decides the text, even if several kinds of goods follow. Callers must pass
    // goods or infinite energy, since anything else would be explained as infinite energy.
    const auto kind = goods.HasGoods() ? goods.goods[0].goodsType : UserGoodsKind::InfiniteEnergy;
    auto& texts = LocalizationManager::Instance();
    UIManager::Instance()->OpenPopup<UIPopupRewardHelp>([&](auto& popup) {
        popup.SetTitleText(texts.GetText("postbox_type_gift"))
            .SetDescText(texts.GetText("goods_info_" + NameOf(kind)))
            .SetRewards({goods});
    });
}

void TellAbout(const RewardItem& item) {
    auto& ui = *UIManager::Instance();
    switch (item.kind) {
        case RewardItemKind::BLOCK:
            // An icon can be set to an empty block id, which has nothing to explain.
            if (!item.id.empty()) UIRewardIcon::tellAboutBlock(item.id);
            break;
        case RewardItemKind::GOODS:
            Explain({.goods = {{item.GoodsKind(), item.count}}});
            break;
        case RewardItemKind::INFINITE_ENERGY:
            Explain({.infiniteEnergy = {item.count}});
            break;
        // Both lead to the same explanation, whatever the item's id.
        case RewardItemKind::STAMP_BOX:
        case RewardItemKind::MASTER_POINT:
            ui.OpenPopup<UIPopupPostInfo>([](auto& popup) { popup.SetPostType(PostInfoType::REWARD_POST); });
            break;
        case RewardItemKind::HOUSE:
            ui.OpenPopup<UIPopupHouseInfo>([&](auto& popup) { popup.SetHouseID(item.id); });
            break;
        case RewardItemKind::ANIMAL:
            ui.OpenPopup<UIPopupAnimalInfo>([&](auto& popup) { popup.SetAnimalID(item.id); });
            break;
    }
}

void TellAbout(const Rewards& reward) {
    const auto items = GetRewardItems(reward, true);
    // Goods and energy are passed over at first, so a reward of coins and a house explains the
    // house. With coins and jewels alone, the whole reward goes to Explain and both are shown in
    // one popup.
    auto thing = std::ranges::find_if(items, [](const RewardItem& item) {
        return item.kind != RewardItemKind::GOODS && item.kind != RewardItemKind::INFINITE_ENERGY;
    });
    if (thing != items.end())
        TellAbout(*thing);
    else if (!items.empty())
        Explain(reward);
}
