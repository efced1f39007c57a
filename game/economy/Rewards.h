#pragma once

#include "engine/base/Json.h"
#include "game/core/Hook.h"
#include "game/core/UserGoodsKind.h"

struct RewardGoodsInfo {
    RECORD(RewardGoodsInfo)
    UserGoodsKind goodsType = UserGoodsKind::None;
    int count = 0;
};

// Something bought earlier that is given again.
struct RestoreShopInfo {
    RECORD(RestoreShopInfo)
    int id = 0;
};

struct StampDrawResult {
    RECORD(StampDrawResult)
    std::string stampID;
    bool isDuplicate = true; // the player had it in full, or there was none to draw
};

// What the player gets for something: tables, posts and events all say it in this form, and `Earn` gives it. In JSON it
// stands as an object or as a text that holds one.
struct Rewards {
    // Ids of pictures that stand for a post and for an animal.
    static constexpr const char *PostID = "DEFAULT", *AnimalID = "ANIMAL";

    std::vector<std::string> blockIDs;
    std::vector<RewardGoodsInfo> goods;
    std::vector<RestoreShopInfo> shopInfos;
    std::vector<std::string> houseIds, animalIds;
    std::vector<int> infiniteEnergy; // in seconds
    std::vector<std::string> stampBoxes;
    std::vector<StampDrawResult> stampBoxesResult; // what was in them

    bool HasBlock() const { return !blockIDs.empty(); }
    bool HasGoods() const { return !goods.empty(); }
    bool HasShopInfos() const { return !shopInfos.empty(); }
    bool HasHouse() const { return !houseIds.empty(); }
    bool HasAnimal() const { return !animalIds.empty(); }
    bool HasInfiniteEnergy() const { return !infiniteEnergy.empty(); }
    bool HasStampBoxes() const { return !stampBoxes.empty(); }

    bool IsEmpty() const;
    void Add(const Rewards& more);
    void Add(const std::string& id); // a block, or by the PostID a stamp box

    // How many of each, in the order in which they first appear.
    using Counts = OrderedMap<std::string, int>;
    static Counts CountEqual(const std::vector<std::string>& ids);
    Counts GetBlockCounts() const { return CountEqual(blockIDs); }
    Counts GetGoodsCounts() const; // by the names of their kinds
    Counts GetStampBoxCounts(bool newStampsOnly) const;

    // Draws a stamp and adds it to the player's, unless he has it in full. The character stories answer.
    inline static Hook<StampDrawResult()> drawStamp;
    // What else is kept elsewhere: the bag, the post box and the shop answer.
    inline static Hook<void(int count, const std::string& reason)> addBagPlaces;
    inline static Hook<void(const std::string& titleKey, const Rewards& present)> post;
    inline static Hook<void(int shopID)> giveShopItem;
};
void to_json(Json& json, const Rewards& rewards);
void from_json(const Json& json, Rewards& rewards);
