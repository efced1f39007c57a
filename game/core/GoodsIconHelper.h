#pragma once

#include "engine/ui/Image.h"
#include "game/core/Hook.h"
#include "game/core/UserGoodsKind.h"

#include <string>

// The names of the pictures that stand for goods and for packs of them in the shop.
struct GoodsIconHelper {
    static std::string GetGoodsIcon(UserGoodsKind kind);
    static std::string GetRewardIcon(UserGoodsKind kind, int amount); // a pile that grows with the amount

    static std::string GetJewelPackIcon(int amount);
    static std::string GetInvenPackIcon(int slots);
    static std::string GetEnergyPackIcon(int) { return "shop_pack_energy"; }
    static std::string GetGamblePackIcon(int amount);

    static std::string GetStampWalletIcon() { return "goods_stampwallet"; }
    static std::string GetSupportTicketIcon() { return "pack_support_ticketicon01"; }
    static std::string GetInfiniteEnergyIcon() { return "reward_infinite_energy"; }

    // The house style of what lies behind its picture, wherever it is sold or won.
    static const char* GetPlateStyle(UserGoodsKind kind);

    // The picture's own size, or a smaller one if it is higher than that.
    static void FitImageHeight(Image& image, float maximum);

    // The resource id of the gamble event that runs, or empty: the event puts its own answer here.
    inline static Hook<std::string()> runningGamble;
};
