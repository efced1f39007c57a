/*
 * Builds picture names from a kind of goods, an amount, or both. Amounts become a numbered stage
 * by counting the limits they have reached, and gamble pictures take their resource from the
 * runningGamble hook.
 */
#include "game/core/GoodsIconHelper.h"

#include "engine/text/Characters.h"

// How many of the rising limits an amount has reached.
static int Step(int amount, std::initializer_list<int> limits) {
    return int(std::ranges::count_if(limits, [&](int limit) { return amount >= limit; }));
}

static std::string GambleResource() {
    // An unanswered hook gives an empty text, as does having no event, and then the acorn stands
    // in.
    const std::string id = GoodsIconHelper::runningGamble();
    return id.empty() ? "acorn" : InSmallLetters(id);
}

std::string GoodsIconHelper::GetGoodsIcon(UserGoodsKind kind) {
    switch (kind) {
        case UserGoodsKind::None:
            return "";
        case UserGoodsKind::ShopBlockReset:
            return "goods_refresh_m";
        case UserGoodsKind::InvenSlot:
            return "goods_inven_m";
        case UserGoodsKind::GamblePoint:
            return "goods_gamble_" + GambleResource() + "_m";
        case UserGoodsKind::PassEvent:
            return "goods_mouse_m";
        default:
            // Other names follow from the enum: Coin gives goods_coin_m. Renaming a value
            // therefore changes which picture is asked for.
            return "goods_" + InSmallLetters(NameOf(kind)) + "_m";
    }
}

std::string GoodsIconHelper::GetRewardIcon(UserGoodsKind kind, int amount) {
    switch (kind) {
        case UserGoodsKind::Energy:
            // 120 reaches 50 and 100, so Step gives 2 and the picture is evt_energy_03.
            return fmt::format("evt_energy_{:02}", 1 + Step(amount, {50, 100, 200, 300}));
        case UserGoodsKind::Jewel:
            return fmt::format("evt_jewel_{:02}", 1 + Step(amount, {10, 30, 50, 100}));
        case UserGoodsKind::Coin:
            return fmt::format("evt_coin_{:02}", 1 + Step(amount, {300, 500, 1000, 3000}));
        default:
            return GetGoodsIcon(kind);
    }
}

std::string GoodsIconHelper::GetJewelPackIcon(int amount) {
    // Nothing is added to the count here: 100 gives 01, 600 gives 03, and 7000 or more gives 06.
    return fmt::format("shop_pack_jewel_{:02}", Step(amount, {100, 250, 500, 1000, 3000, 7000}));
}

std::string GoodsIconHelper::GetInvenPackIcon(int slots) {
    return slots < 2 ? "shop_pack_inven_01" : slots < 4 ? "shop_pack_inven_02" : "shop_pack_inven_04";
}

std::string GoodsIconHelper::GetGamblePackIcon(int amount) {
    std::string resource = GambleResource();
    // Just the acorn has a second picture, from 500 on.
    return "shop_pack_" + resource + (resource == "acorn" && amount > 499 ? "_02" : "_01");
}

const char* GoodsIconHelper::GetPlateStyle(UserGoodsKind kind) {
    switch (kind) {
        case UserGoodsKind::Coin:
            return "Plate/coin";
        case UserGoodsKind::Jewel:
            return "Plate/jewel";
        case UserGoodsKind::Energy:
        case UserGoodsKind::InfiniteEnergy:
            return "Plate/energy";
        default:
            return "Plate/thing";
    }
}

void GoodsIconHelper::FitImageHeight(Image& image, float maximum) {
    const Picture* picture = image.Shown();
    // A picture 200 high with a maximum of 100 is scaled by 0.5; the 1 keeps smaller ones from
    // being enlarged.
    if (picture) image.SetNativeSize(std::min(1.f, maximum / picture->size.y));
}
