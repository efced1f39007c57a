#pragma once

#include "game/shop/ShopSlots.h"

ENUM(PackType, BEGINNER, FOOD, END, WEEKEND = 4, SUPPORT, INVENTORY, BLACK_FRIDAY = 8, SURVIVAL, BOARD_ROW)

// Packs one below the other, and the neighbour who has packed them. All kinds of packs look the same: what is in them
// stands in the shop's tables, who packed them in the source file.
class UIPopupPackBase : public UIPopupStall {
    COMPONENT(UIPopupPackBase, UIPopupStall)

public:
    // Opens it, unless there is nothing to buy.
    static UIPopupPackBase* Open(PackType type, std::vector<const ShopInfo*> items);
    static UIPopupPackBase* OpenSupport();
    static std::string Title(PackType type);
    // Of those that the player hasn't asked for he sees one a day.
    static bool MayOpenItself();
    // In the town they had their turn when it opened first. Between two wishes nothing is for sale.
    inline static PerRun<bool> hadTurn;
    static void NoMoreToday();

    void SetShopPackage(PackType type, std::vector<const ShopInfo*> items);
    void SetWords(const std::string& text) { words->text = text; }
    void Refresh() override;

private:
    void Destroyed() override;
    bool IsOffered(const ShopInfo& item) const;
    void AddSlot(const ShopInfo& item);

    Ref<SceneObject> packs, seller;
    Ref<Label> words;
    PackType packType = PackType::BEGINNER;
    std::vector<const ShopInfo*> shopInfoList;
};
