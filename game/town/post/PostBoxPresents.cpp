/*
 * Turns a letter into things that the player has. Take first checks that this game knows all of
 * the contents, then gives a local letter's at once and has the server hand over the others, whose
 * answer is checked again. Give books the letter and the goods together through Earn, while houses
 * and animals go through MoveIn. What the shop sends by its hook becomes a local letter.
 */
#include "game/town/post/PostBoxPresents.h"

#include "game/core/AppEventName.h"
#include "game/server/NetworkManager.h"
#include "game/server/PostBoxManager.h"
#include "game/shop/ShopInfoManager.h"
#include "game/town/homes/AnimalObject.h"
#include "game/town/homes/HouseInfoManager.h"

// Set as the program starts, so the shop can send letters without knowing the post box.
static const bool connected = ShopHooks::post.Set([](ShopPost post) {
    PostBoxInfo info = PostBoxInfo::Present(post.id, post.titleKey, post.rewards, post.days);
    if (!post.titleFormatKey.empty()) info.titleFormatKey = post.titleFormatKey;
    info.titleArgs = post.titleArgs;
    PostBoxManager::Instance().AddLocalPost(info);
    return true;
});

static bool IsKnown(const Rewards& rewards) {
    using std::ranges::all_of;
    // MoveIn and others read these rows without asking again, so one unknown id holds back the
    // whole letter.
    return all_of(rewards.shopInfos, [](auto& item) { return ShopInfoManager::Instance().GetShopInfoByID(item.id); }) &&
           all_of(rewards.houseIds, [](auto& id) { return HouseInfoManager::Instance().GetHouseInfo(id); }) &&
           all_of(rewards.animalIds, [](auto& id) { return AnimalInfoManager::Instance().GetAnimalInfo(id); });
}

// The reason why it has to wait, as a text's key.
static std::string WhyNotNow(const Rewards& rewards) {
    if (rewards.IsEmpty() || !IsKnown(rewards)) return "postbox_unknown";
    // An animal becomes the cat's current one, so it stays in the letter until she is in the town.
    return rewards.HasAnimal() && !AnimalObject::Find(AnimalKind::CAT) ? "cat_not_receive" : "";
}

Answer<Earned> PostBoxPresents::Take(const PostBoxInfo& post) {
    Answer<Earned> taken;
    // Holds copies, as the server may answer when Take has long returned and the caller's letter
    // is gone.
    auto take = [=](const Rewards& rewards) {
        const std::string problem = WhyNotNow(rewards);
        if (!problem.empty()) return taken.Fail(problem);
        taken.GiveFrom([&] { return Give(post, rewards); });
    };
    const Rewards expected = post.GetRewards();
    // Blocks and goods of a later version aren't among them, but would be gone with the parcel.
    auto isMissing = [](auto& item) { return item.itemCount > 0 && PostBoxInfo::ToRewards({item}).IsEmpty(); };
    // Each entry is converted alone: beside a known one, an unknown one would go unnoticed in the
    // sum.
    if (std::ranges::any_of(post.data.Rewards, isMissing)) {
        taken.Fail("postbox_unknown");
        return taken;
    }
    // A problem that is known already also goes through take, which fails with its reason before
    // the server is asked to claim anything.
    if (post.type == PostBoxInfoType::Client || !WhyNotNow(expected).empty()) {
        take(expected);
        return taken;
    }
    // Tied to the manager and not to whoever asked, so that closing the popup doesn't lose a
    // present already claimed.
    PostBoxManager::Instance().ClaimServerPostAsync(post.data.ID).Then(NetworkManager::Instance(), [=](auto& answer) {
        answer && !answer->IsEmpty() ? take(*answer) : taken.Fail("check_network");
    });
    return taken;
}

Rewards PostBoxPresents::WhatHeLacks(Rewards rewards) {
    auto& houses = HouseInfoManager::Instance();
    std::erase_if(rewards.houseIds, [&](auto& id) { return !houses.GetHouseInfo(id) || houses.IsOwnedHouse(id); });
    std::erase_if(rewards.animalIds, [](auto& id) { return AnimalInfoManager::Instance().IsOwnedAnimal(id); });
    return rewards;
}

Rewards PostBoxPresents::WhatIsNew(Rewards rewards) {
    rewards = WhatHeLacks(std::move(rewards));
    for (auto& letter : PostBoxManager::Instance().GetLocalPosts()) {
        const Rewards its = letter.GetRewards();
        // With houses A and B in the parcel, A owned and B in a letter, none is left.
        std::erase_if(rewards.houseIds, [&](auto& id) { return std::ranges::count(its.houseIds, id) > 0; });
        std::erase_if(rewards.animalIds, [&](auto& id) { return std::ranges::count(its.animalIds, id) > 0; });
    }
    return rewards;
}

// Houses and animals have come by now, and move in.
static void MoveIn(const Rewards& rewards) {
    auto& houses = HouseInfoManager::Instance();
    for (auto& id : rewards.houseIds) {
        // Must come before the next call: a plot's base house that isn't owned yet would be told
        // to wait for its quest. Any other house may still have to wait, and is then owned without
        // standing there.
        houses.AddOwnedHouse(id);
        houses.SetCurrentHouse(houses.GetHouseInfo(id)->category, id);
        AppEventLog::SendEventAction(AppEventName::GET_REWARD_HOUSE, "postbox", {{"val", id}});
    }
    auto& animals = AnimalInfoManager::Instance();
    for (auto& id : rewards.animalIds) {
        animals.AddOwnedAnimal(id);
        animals.SetCurrentAnimal(AnimalKind::CAT, id);
        AppEventLog::SendEventAction(AppEventName::GET_REWARD_ANIMAL, "postbox", {{"val", id}});
    }
}

Earned PostBoxPresents::Give(const PostBoxInfo& post, Rewards rewards) {
    auto take = [&] {
        // Comes first: if the letter is refused, nothing moves in and Earn hears of it. What he
        // lacks is worked out only now, at the moment of giving.
        if (!PostBoxManager::Instance().Receive(post)) return false;
        rewards = WhatHeLacks(rewards);
        MoveIn(rewards);
        for (auto& item : rewards.shopInfos)
            AppEventLog::SendEventAction(AppEventName::SHOP_RESTORE_POSTBOX, std::to_string(item.id));
        return true;
    };
    Rewards others = rewards;
    others.houseIds.clear();
    others.animalIds.clear();
    Earned won = Earn(others, EarnPlacement::POSTBOX, take);
    // Earn was given only the rest. By now take has cut these lists down to what is really new,
    // and the caller learns of it here.
    if (won) won.rewards.houseIds = rewards.houseIds, won.rewards.animalIds = rewards.animalIds;
    return won;
}
