#pragma once

#include "engine/base/Random.h"
#include "engine/ui/Button.h"
#include "game/blocks/BlockGuides.h"
#include "game/blocks/components/CreateBlockRechargeComponents.h"
#include "game/blocks/components/ItemBlockComponent.h"
#include "game/blocks/components/SaleBlockComponent.h"
#include "game/blocks/components/TimedBlockComponents.h"
#include "game/blocks/components/WantedCheckBlockComponent.h"
#include "game/board/InGameInspector.h"
#include "game/board/InGameRewardBlockBoxDisplay.h"
#include "game/board/InventorySlotShop.h"
#include "game/economy/EnergyManager.h"
#include "game/economy/GoodsManager.h"
#include "game/economy/RewardBlockBox.h"
#include "game/economy/UserLevelManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/workshops/BlockChangerManager.h"
#include "game/town/workshops/BlockCreaterManager.h"
#include "game/ui/UIManager.h"
#include "tests/game/board/BoardTest.h"

// Somebody plays as people do: gives the neighbours what they ask for, merges what fits, opens and uses what he is
// given, taps producers while there is energy, and makes room before there is none.
class Player : public BoardTest {
protected:
    using IDs = std::set<std::string>;

    // Does one thing and says what.
    std::string Act() {
        if (auto popup = UIManager::Instance()->GetTopPopup()) return Answer(*popup), "popup";
        LookWhatIsWanted();
        const std::pair<const char*, std::function<bool()>> ways[]{
            {"level", [] { return bool(UserLevelManager::Instance().LevelUp(Goods(UserGoodsKind::Exp))); }},
            {"wish", [this] { return Wish(); }},
            {"workshop", [this] { return Craft(); }},
            {"bag", [this] { return TakeFromBag(); }},
            {"merge", [this] { return Merge(); }},
            {"open", OpenBox},
            {"refill", Refill},
            {"take", [] { return TakeGoods(3); }},
            {"reward", [this] { return TakeReward(); }},
            {"tool", [this] { return UseTool(); }},
            {"repair", Repair},
            {"hive", [this] { return MakeRoomBesideHive(); }},
            {"tidy", [this] { return TidyUp(); }},
            {"tap", [this] { return Tap(0) || UseEnergyItem() || Tap(1); }},
            {"shop", [this] { return Shop(); }},
            {"sell", [this] { return FreeCells() == 0 && Sell(anything); }},
        };
        auto way = std::ranges::find_if(ways, [](auto& each) { return each.second(); });
        return way == std::end(ways) ? "idle" : way->first;
    }

    // The clock goes with the game.
    void Pass(double seconds) {
        for (double left = seconds; left > 0; left -= step) {
            now += TimeSpan::FromSeconds(step);
            FinishBackgroundWork();
            world->Frame(step);
        }
    }

    // On a neighbour's board, which is far from workshops and shelves.
    static bool IsInStory() { return GameManager::GetManager()->gameName != "Main"; }
    static int FreeCells() { return int(Map().GetEmptyGridPoints({0, 0}, 100).size()); }
    static bool IsTool(const Block& block) { return block.GetBlockInfo().FindComponentInfo<ItemBlockInfo>(); }

    virtual std::vector<std::string> Wishes() { return WantedBlocks::wishes(GameManager::GetManager()->gameName); }
    // Gives away what is asked for. After the last one he goes home, and comes back with the next quest.
    virtual bool Wish() {
        auto& quests = QuestManager::Instance();
        if (auto quest = quests.GetCurrentQuest()) {
            for (auto& mission : quest->missionInfos)
                if (quests.ClearMission(mission.missionID)) return true;
            if (!quests.ClearQuest(quest->questID)) return false;
            ++questsDone;
            Pass(20);
        }
        if (auto day = quests.GetFinishedDay()) {
            quests.ClearQuest(day->dayID);
            ++daysDone;
        }
        for (auto next : quests.GetReceivableQuests()) quests.ReceiveQuest(next->questID);
        return quests.GetCurrentQuest();
    }

private:
    // What is asked for, or what workshops make it of, and all that can become that.
    void LookWhatIsWanted() {
        wanted.clear();
        for (auto& id : Wishes()) Want(id);
        lacking.clear();
        for (auto& [id, count] : wanted)
            if (Spare(id) < 0) lacking.merge(WhatBecomes(id));
    }
    void Want(const std::string& id) {
        if (id.empty()) return;
        ++wanted[id];
        auto& changers = BlockChangerManager::Instance();
        if (!IsToBeMade(id)) return;
        for (auto changer : changers.GetOpenChangers())
            for (auto recipe : changers.GetRecipeInfos(*changer))
                if (recipe->changeBlockID == id && recipe->IsUnlocked())
                    return Want(recipe->materialBlockID1), Want(recipe->materialBlockID2);
    }
    // How many of these blocks he has beyond those that are asked for.
    int Spare(const std::string& id) const {
        auto count = wanted.find(id);
        return int(Map().GetCountedBlocks(id).size()) - (count == wanted.end() ? 0 : count->second);
    }
    // Its chain, and if nothing on the board makes that, what can become a producer of it.
    static IDs WhatBecomes(const std::string& id) {
        IDs all, goals = ChainOf(id);
        while (!goals.empty()) {
            all.insert(goals.begin(), goals.end());
            if (IsOnBoard([&](auto& block) { return IsFree(block) && Makes(block, goals); })) break;
            IDs makers;
            for (auto& goal : goals)
                for (auto& maker : BlockInfoManager::Instance().GetCreateIndex().GetCreatorBlockIDs(goal))
                    if (!all.contains(maker)) makers.merge(ChainOf(maker));
            goals = makers;
        }
        return all;
    }
    static IDs ChainOf(const std::string& id) {
        const auto chain = BlockInfoManager::Instance().GetMergeChain().GetGroupBlockIDs(id);
        return {chain.begin(), chain.end()};
    }
    static bool Makes(const Block& producer, const IDs& goals) {
        auto& products = BlockInfoManager::Instance().GetCreateIndex().GetCreatableBlockIDs(producer.ID());
        return std::ranges::any_of(products, [&](auto& id) { return goals.contains(id); });
    }
    static bool IsOnBoard(const std::function<bool(const Block&)>& isMeant) {
        return std::ranges::any_of(Map().Blocks(), [&](auto& each) { return isMeant(*each.block); });
    }
    static bool IsFree(const Block& block) { return block.moveState.IsAvailable(); }
    static bool IsProducer(const Block& block) {
        return std::ranges::count(block.GetBlockInfo().category, BlockCategory::Produce);
    }

    // Has workshops make what is asked for, and fetches it.
    bool Craft() {
        if (IsInStory()) return false;
        auto& changers = BlockChangerManager::Instance();
        auto& creaters = BlockCreaterManager::Instance();
        for (auto changer : changers.GetOpenChangers()) {
            if (changers.ReceiveBlock(*changer, 0)) return true;
            for (auto recipe : changers.GetRecipeInfos(*changer))
                if (IsToBeMade(recipe->changeBlockID) &&
                    (recipe->HasMaterials() ? changers.StartChange(*changer, *recipe)
                                            : Spare(BlockChangerManager::universalMaterial) > 0 &&
                                                  changers.StartChangeWithUniversal(*changer, *recipe)))
                    return true;
        }
        return std::ranges::any_of(creaters.GetBlockCreaterInfos(), [&](auto& creater) {
            return creater.IsOpen() && IsToBeMade(creater.createBlockID) && creaters.ReceiveBlock(creater);
        });
    }
    // By a workshop, and it isn't under way.
    bool IsToBeMade(const std::string& id) {
        auto info = BlockInfoManager::Instance().GetBlockInfo(id);
        if (!wanted.contains(id) || !std::ranges::count(info->category, BlockCategory::Craft) || Spare(id) >= 0)
            return false;
        auto& changers = BlockChangerManager::Instance();
        for (auto changer : changers.GetOpenChangers())
            if (std::ranges::count(changers.GetSlotData(*changer).infos, id, &BlockChangerSlotInfo::changeBlockID))
                return false;
        return !std::ranges::count(RewardBlockBox::GetInstance("Main").GetBlockIDs(), id);
    }

    // Picks one of the things that are offered, repairs what he can and uses his tools, but doesn't sell what is rare.
    void Answer(UIPopupBase& popup) {
        if (auto targets = popup.object->Find("Panel/Body/Targets")) {
            const auto buttons = targets->AllBelow<Button>();
            buttons[size_t(chance.Range(0, int(buttons.size())))]->click();
            popup.object->Find("Panel/Body/OK/Button")->Get<Button>()->click();
        }
        auto ok = popup.object->Find("Panel/Body/Buttons/OK");
        const bool isGuide = dynamic_cast<UIPopupTargetingGuide*>(&popup) ||
                             dynamic_cast<UIPopupTargetingGuide_WaitTimeRemover*>(&popup);
        if (ok && (isGuide || ok->GetBelow<Label>()->text.find("Jewel") != std::string::npos))
            ok->Get<Button>()->click();
        UIManager::Instance()->ClosePopupAll();
        Pass(2); // until it's gone
    }

    // Drops something on whatever takes it. What lies under cobwebs comes first, then what is worth most.
    bool Merge() {
        std::tuple<bool, int> best;
        Block *above = nullptr, *below = nullptr;
        for (auto& [cell, other] : Map().Blocks()) {
            const bool takesOthers = other->conditionLockState.IsAvailable();
            for (auto& [from, block] : Map().Blocks()) {
                if (block == other || (!takesOthers && block->ID() != other->ID())) continue;
                if (!IsFree(*block) || Spare(block->ID()) < 1 + IsFree(*other)) continue;
                if (IsTool(*block) && !FitOneCell(*block, *other)) continue;
                if (!block->OnInteractionCheck(*other, *block) && !other->OnInteractionCheck(*other, *block)) continue;
                std::tuple value(!IsFree(*other), block->GetBlockInfo().level + 1);
                if (value > best) best = value, above = block, below = other;
            }
        }
        if (!above) return false;
        return below->OnMerge(*above, true) || above->OnMerge(*below, false);
    }
    static bool FitOneCell(const Block& tool, const Block& other) {
        auto count = [](const Block& block) { return block.object->Get<ItemBlockComponent>()->NestedCount(); };
        return tool.ID() == other.ID() &&
               count(tool) + count(other) <= tool.GetBlockInfo().FindComponentInfo<ItemBlockInfo>()->maxNestedCount;
    }

    // A button that the inspector shows for some block.
    static bool Press(const std::string& name, const std::function<bool(const Block&)>& isMeant) {
        auto inspector = InGameInspector::Instance();
        for (auto& [cell, block] : Map().Blocks()) {
            if (!isMeant(*block)) continue;
            Grid().Select(block);
            if (auto button = inspector->object->Find("Enable/ButtonRoot/" + name))
                return button->Get<Button>()->click(), true;
        }
        return false;
    }
    static bool OpenBox() {
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<SelectBoxBlockInfo>() && block->selectBoxState.IsAvailable())
                return block->OnDoubleTap(), true;
        return !BoxBlockComponent::HasOpeningBox() && Press("Open Button", [](auto& block) {
            return block.GetBlockInfo().template GetComponentInfo<BoxBlockInfo>();
        });
    }
    static bool Refill() {
        return Press("Free Recharge Button", [](auto& block) {
            auto producer = block.object->template Get<CreateBlockRechargeComponent>();
            return producer && !producer->CanCreateBlock();
        });
    }
    static bool Repair() {
        return Press("Repair Button", [](auto& block) {
            auto broken = block.GetBlockInfo().template GetComponentInfo<RepairableBlockInfo>();
            return broken && block.repairState.IsAvailable() && Goods(UserGoodsKind::Jewel) >= broken->repairCost;
        });
    }

    // Coins and the like are worth more merged, so small ones lie until he needs the room.
    static bool TakeGoods(int level) {
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<GoodsBlockInfo>() && block->goodsBlockGetState.IsAvailable() &&
                (block->GetBlockInfo().level >= level || Goods(UserGoodsKind::Energy) < 5))
                return block->OnDoubleTap(), true;
        return false;
    }
    // At once if what is asked for lies in there.
    bool TakeReward() const {
        auto rewards = GameManager::GetManager()->GetObject<InGameRewardBlockBoxDisplay>();
        const bool isUrgent = std::ranges::any_of(RewardBlockBox::GetInstance("Main").GetBlockIDs(),
                                                  [this](auto& id) { return wanted.contains(id); });
        if (!rewards || rewards->RewardCount() == 0 || FreeCells() < (isUrgent ? 1 : 2)) return false;
        return rewards->OnClick(), true;
    }

    bool UseTool() const {
        for (auto& [from, tool] : Map().Blocks()) {
            if (!IsTool(*tool)) continue;
            for (auto& [cell, block] : Map().Blocks())
                if (Helps(tool->GetBlockInfo(), *block) && tool->OnInteractionCheck(*block, *tool))
                    return tool->OnMerge(*block, false);
        }
        return false;
    }
    // To get what is asked for: the joker makes it of the one before, scissors cut it out of the next one, and an
    // hourglass ends the wait for it if there is nothing to tap meanwhile.
    bool Helps(const BlockInfo& tool, const Block& block) const {
        auto& chain = BlockInfoManager::Instance().GetMergeChain();
        auto lacks = [&](const std::string& id) { return wanted.contains(id) && Spare(id) < 0; };
        if (tool.GetComponentInfo<RepairToolBlockInfo>()) return block.repairState.IsAvailable();
        if (tool.GetComponentInfo<WaitTimeRemoverBlockInfo>())
            return Makes(block, lacking) &&
                   !IsOnBoard([&](auto& each) { return Costs(each) >= 0 && Makes(each, lacking); });
        if (Spare(block.ID()) < 1) return false;
        if (tool.GetComponentInfo<LevelUpBlockInfo>())
            return block.GetBlockInfo().level >= 4 && lacks(chain.GetNextBlockID(block.ID()));
        return tool.GetComponentInfo<LevelDownBlockInfo>() && FreeCells() > 0 &&
               lacks(chain.GetPrevBlockID(block.ID()));
    }

    // Producers and whatever else takes energy, or nothing. People stay with one for a while.
    bool Tap(int energy) {
        const bool isFree = EnergyManager::Instance()->IsInfinityState();
        if (!isFree && Goods(UserGoodsKind::Energy) < energy) return false;
        const bool hasRoom = FreeCells() > 0; // what he works on needs none
        std::vector<Block*> ready;
        for (auto& [cell, block] : Map().Blocks())
            if (Costs(*block) == energy &&
                (hasRoom || block->GetBlockInfo().GetComponentInfo<ChangeByEnergyBlockInfo>()))
                ready.push_back(block);
        if (ready.empty()) return false;
        (isFree ? forFree : spent) += energy;
        auto helps = [&](Block* block) { return Makes(*block, lacking); };
        if (chance.Range(0, 8) > 0 && std::ranges::any_of(ready, helps)) {
            std::erase_if(ready, std::not_fn(helps));
            spentOnWishes += isFree ? 0 : energy;
        } else if (auto quest = QuestManager::Instance().GetCurrentQuest()) {
            pastWishes[quest->questID] += energy;
        }
        if (!std::ranges::count(ready, favourite.Get()) || chance.Range(0, 12) == 0)
            favourite = ready[size_t(chance.Range(0, int(ready.size())))];
        return favourite->OnDoubleTap(), true;
    }
    // Below 0 if it can't be tapped. Clearing away brambles costs as good as nothing for what comes of it.
    static int Costs(const Block& block) {
        if (block.GetBlockInfo().GetComponentInfo<ChangeByEnergyBlockInfo>())
            return block.changeByEnergyState.IsAvailable() && Goods(UserGoodsKind::Energy) > 0 ? 0 : -1;
        auto producer = block.object->Get<CreateBlockComponent>();
        auto info = block.GetBlockInfo().FindComponentInfo<CreateBlockInfo>();
        return producer && producer->CanCreateBlock() && IsTab(info->createType)
                   ? int(info->createType) - int(CreateType::Tab_0)
                   : -1;
    }
    static bool UseEnergyItem() {
        const bool isEarly = Goods(UserGoodsKind::Energy) > 20 && FreeCells() > 0;
        if (isEarly || EnergyManager::Instance()->IsInfinityState()) return false;
        for (auto& [cell, block] : Map().Blocks())
            if (block->GetBlockInfo().GetComponentInfo<InfiniteEnergyBlockInfo>() && block->useItemState.IsAvailable())
                return block->OnDoubleTap(), true;
        return false;
    }

    // What works by itself needs an empty cell beside it.
    bool MakeRoomBesideHive() const {
        for (auto& [cell, hive] : Map().Blocks()) {
            auto producer = hive->object->Get<CreateBlockComponent>();
            if (!producer || !producer->CanCreateBlock() || Costs(*hive) >= 0 || !Makes(*hive, lacking)) continue;
            const auto beside = Map().GetGridPointsInRange(cell, 2);
            for (GridPoint away : Map().GetEmptyGridPoints(cell, 100))
                for (GridPoint near : beside)
                    if (Block* block = Map().TryGetBlock(near);
                        block && block != hive && IsFree(*block) && !std::ranges::count(beside, away))
                        return Map().Move(*block, away);
        }
        return false;
    }

    // Buys what helps him, takes the day's present, and energy while it is cheap for him.
    bool Shop() const {
        auto& shop = ShopInfoManager::Instance();
        auto take = [&](int id, int price) {
            auto item = shop.GetShopInfoByID(id);
            return item->IsVisible() && item->IsPurchasable() && item->GetPrice().amount <= price &&
                   shop.PurchaseShopItem(*item);
        };
        const int coins = Goods(UserGoodsKind::Coin), jewels = Goods(UserGoodsKind::Jewel);
        if (!isRegular || IsInStory()) return false;
        for (auto item : shop.GetShopInfoList(ShopType::BLOCK))
            if (lacking.contains(item->GoodsID()) && take(item->shopID, coins / 10)) return true;
        // Whoever has plenty of coins buys what saves him a wait, and keeps his jewels.
        for (auto [tool, item] : {std::pair("SCISSORS_01", 14005), {"TIME_REMOVER_01", 14007}})
            if (!IsOnBoard([&](auto& each) { return each.ID() == tool; }) &&
                !std::ranges::count(InBag(), tool, &Block::ID) && take(item, coins / 20))
                return true;
        return Goods(UserGoodsKind::Energy) == 0 && (take(14001, 0) || take(14002, 0) || take(13002, coins / 10) ||
                                                     take(13003, jewels / 5) || take(13002, coins / 3));
    }

    // Before it gets tight: away with what has no use, what is worth keeping goes into the bag.
    bool TidyUp() { return FreeCells() < 6 && (TakeGoods(1) || Sell({}) || Park() || Sell({false, 12})); }
    static std::vector<Block*> InBag() { return InGameInventory::Instance() ? Bag().Blocks() : std::vector<Block*>(); }
    // Tools wait in the bag, and so does what took long to make, and producers that nobody needs now.
    bool Park() {
        if (!InGameInventory::Instance()) return false;
        Block* best = nullptr;
        for (auto& [cell, block] : Map().Blocks()) {
            auto& info = block->GetBlockInfo();
            const bool waits = IsTool(*block)       ? !info.GetComponentInfo<InfiniteEnergyBlockInfo>()
                               : IsProducer(*block) ? !SaleBlockComponent::hasAnother(*block) && !Makes(*block, lacking)
                                                    : info.level >= 6;
            if (IsFree(*block) && block->useInventoryState.IsAvailable() && waits && !lacking.contains(block->ID()) &&
                !wanted.contains(block->ID()) && (!best || info.level > best->GetBlockInfo().level))
                best = block;
        }
        if (!best) return false;
        auto slot = Bag().SlotShop().GetNextCoinSlotPrice();
        if (!Bag().CanAdd() && slot && slot->price <= Goods(UserGoodsKind::Coin) / 3) Bag().SlotShop().BuyCoinSlot();
        return Bag().CanAdd() && Bag().Add(*best, 0);
    }
    // What is asked for, or makes it. If need be something has to go for it.
    bool TakeFromBag() {
        for (Block* block : InBag())
            if (lacking.contains(block->ID()) || (IsProducer(*block) && SaleBlockComponent::hasAnother(*block)) ||
                (Makes(*block, lacking) && !IsOnBoard([&](auto& each) {
                     return each.GetBlockInfo().groupID == block->GetBlockInfo().groupID && Costs(each) > 0;
                 })))
                return FreeCells() < 2 ? Sell(anything) : Bag().SendToBoard(*block);
        return false;
    }

    // What is worth least, up to a price. What he needs comes last.
    using Worth = std::pair<bool, int>;
    static constexpr Worth anything{true, INT_MAX};
    bool Sell(Worth limit) {
        std::vector<const Block*> makers; // that he taps for what is asked for
        for (auto& [cell, block] : Map().Blocks())
            if (Costs(*block) > 0 && Makes(*block, lacking)) makers.push_back(block);
        SaleBlockComponent* least = nullptr;
        Worth leastWorth = anything;
        for (auto& [cell, block] : Map().Blocks()) {
            auto sale = block->object->Get<SaleBlockComponent>();
            if (!sale || !IsFree(*block) || !sale->IsForSale() || Spare(block->ID()) < 1) continue;
            const Worth worth = HasTheBest(*block) ? Worth() : Worth(IsOfUse(*block, makers), sale->GetSalePrice());
            if (!least || worth < leastWorth) least = sale, leastWorth = worth;
        }
        if (!least || leastWorth > limit) return false;
        sold += IsProducer(least->GetBlock()) ? 0 : (1 << least->GetBlock().GetBlockInfo().level) / 2;
        Grid().Select(nullptr);
        least->Sell();
        return true;
    }
    // Somebody asks for it, more of it comes while he taps for that, or it is part of a producer.
    bool IsOfUse(const Block& block, const std::vector<const Block*>& makers) const {
        return lacking.contains(block.ID()) || IsProducer(block) ||
               std::ranges::any_of(makers, [chain = ChainOf(block.ID())](auto maker) { return Makes(*maker, chain); });
    }
    // Who has a kind of producer at its best needs no more of it.
    static bool HasTheBest(const Block& part) {
        auto isBest = [&](const Block* other) {
            return other != &part && other->GetBlockInfo().groupID == part.GetBlockInfo().groupID &&
                   !other->GetBlockInfo().FindComponentInfo<MergeBlockInfo>();
        };
        return IsProducer(part) && (std::ranges::any_of(InBag(), isBest) ||
                                    std::ranges::any_of(Map().Blocks(), isBest, &GridMap::Entry::block));
    }

    Ref<Block> favourite;
    IDs lacking; // what is wanted, and all that can become that or its producer

protected:
    Random chance{Seed()};
    double step = 0.25;                // seconds from frame to frame
    bool isRegular = false;            // who knows the shop
    std::map<std::string, int> wanted; // blocks that are asked for

    // Energy that he has spent, had for nothing, or sold as blocks.
    int spent = 0, spentOnWishes = 0, forFree = 0, sold = 0, questsDone = 0, daysDone = 0;
    std::map<std::string, int> pastWishes; // energy that did nothing for a quest
};
