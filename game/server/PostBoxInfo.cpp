/*
 * Builds post box entries, either around a notice or as a present made on this device, and works
 * out what the player reads of them and until when. Rewards are kept as a flat list of items:
 * ToItems writes it when a present is made, and ToRewards sorts such a list back into kinds. The
 * two must agree on what id and count mean for each kind, or rewards change on the way.
 */
#include "game/server/PostBoxInfo.h"

#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"

MEMBERS(PostBoxInfo, type, data, titleKey, titleArgs, titleFormat, titleFormatKey, startDate, since, noticeData)

PostBoxInfo PostBoxInfo::News(const NoticeMainData& notice) {
    PostBoxInfo info;
    info.noticeData = notice;
    return info;
}

PostBoxInfo PostBoxInfo::Present(const std::string& id, const std::string& titleKey, const Rewards& rewards, int days) {
    PostBoxInfo info{.type = PostBoxInfoType::Client, .titleKey = titleKey};
    info.startDate = TimeManager::Instance().GetUtcNow();
    // Taken together with startDate: GetEndDate measures the time gone by from here, apart from
    // the calendar date.
    info.since = Instant::Now();
    info.data.ID = id;
    info.data.Expired = info.startDate.AddDays(days);
    info.data.Rewards = ToItems(rewards);
    return info;
}

bool PostBoxInfo::WaitsForEver() const {
    const Rewards rewards = GetRewards();
    return type == PostBoxInfoType::Client && (rewards.HasHouse() || rewards.HasAnimal());
}

// The clock may have been years behind when it was sent, or be ahead now. Neither takes anything away.
DateTime PostBoxInfo::GetEndDate() const {
    if (IsNotice()) return noticeData->EndDate;
    // Houses and animals given by the game itself stay for 1200 months, a hundred years, beyond
    // their stored date.
    if (WaitsForEver()) return data.Expired.AddMonths(1200);
    if (!since) return data.Expired;
    // With 7 days given and 2 gone by, 5 are left. If the clock has jumped 30 days ahead, now plus
    // 5 days is later than Expired and wins; if it was set back, Expired wins.
    const TimeSpan left = data.Expired - startDate - (Instant::Now() - *since);
    return std::max(data.Expired, TimeManager::Instance().GetUtcNow() + left);
}

// The map is sorted, so this is the text with the smallest key, whichever language that may be.
static std::string First(const std::map<std::string, std::string>& texts) {
    return texts.empty() ? "" : texts.begin()->second;
}

static std::string KindOf(const PostBoxInfo& info) {
    return info.IsNotice() ? NoticeTypeText::GetNoticeTypeText(NOTICE_TYPE(info.noticeData->NoticeType))
                           : NoticeTypeText::GetPostBoxTypeText(POSTBOX_TYPE(info.data.PostType));
}

std::string PostBoxInfo::GetTitle() const {
    if (IsNotice()) return KindOf(*this);
    const std::string title = First(data.Title);
    // With rewards the title names the kind, even if the entry brings its own title; that one
    // shows only where there is nothing to collect.
    if (data.PostType != int(POSTBOX_TYPE::NONE)) return HasNoRewards() && !title.empty() ? title : KindOf(*this);
    if (!titleKey) return title;

    const std::string text = TextHelper::GetText(*titleKey);
    // A format from the text tables goes before one stored in the entry. Without either, the text
    // stands alone.
    const std::string format = titleFormatKey ? TextHelper::GetText(*titleFormatKey) : titleFormat.value_or("");
    if (format.empty()) return text;
    // The translated text is the first argument, and titleArgs come after it.
    std::vector<FormatArgument> arguments{text};
    if (titleArgs) arguments.insert(arguments.end(), titleArgs->begin(), titleArgs->end());
    return FormatList(format, arguments);
}

std::string PostBoxInfo::GetBodyText() const {
    // GetTitle already shows a notice's kind, so its own title moves down into the body.
    if (IsNotice()) return First(noticeData->Title);
    return HasNoRewards() ? First(data.Text) : "";
}

std::string PostBoxInfo::GetHeadline() const {
    const std::string title = First(IsNotice() ? noticeData->Title : data.Title);
    return title.empty() ? KindOf(*this) : title;
}

std::string PostBoxInfo::GetContents() const { return First(IsNotice() ? noticeData->Contents : data.Text); }

Rewards PostBoxInfo::ToRewards(const std::vector<GameRewardItem>& items) {
    Rewards rewards;
    for (auto& item : items) {
        auto repeat = [&](std::vector<std::string>& ids, const std::string& id) {
            // A count below zero would turn into a huge size for insert, hence the lower bound;
            // 250 of something become 100 entries.
            ids.insert(ids.end(), std::clamp(item.itemCount, 0, 100), id);
        };
        switch (UserGoodsKind(item.itemType)) {
            case UserGoodsKind::None:
                // None stands for blocks here, and an id that BlockInfoManager doesn't know is
                // dropped.
                if (BlockInfoManager::Instance().GetBlockInfo(item.itemId)) repeat(rewards.blockIDs, item.itemId);
                break;
            case UserGoodsKind::AnimalHouse:
                repeat(rewards.houseIds, item.itemId);
                break;
            case UserGoodsKind::Animal:
                repeat(rewards.animalIds, item.itemId);
                break;
            case UserGoodsKind::InfiniteEnergy:
                // The count is a length in seconds: 600 makes one entry of 600, not 600 entries.
                if (item.itemCount > 0) rewards.infiniteEnergy.push_back(item.itemCount);
                break;
            case UserGoodsKind::StampBoxes:
                repeat(rewards.stampBoxes, Rewards::PostID);
                break;
            case UserGoodsKind::ShopRestore:
                rewards.shopInfos.push_back({std::atoi(item.itemId.c_str())});
                break;
            default:
                // The number may be none of the enum's values after the cast, so it is looked up
                // first; unknown kinds and counts below one give nothing.
                if (std::ranges::count(EnumValues<UserGoodsKind>(), UserGoodsKind(item.itemType)) && item.itemCount > 0)
                    rewards.goods.push_back({UserGoodsKind(item.itemType), item.itemCount});
        }
    }
    return rewards;
}

std::vector<GameRewardItem> PostBoxInfo::ToItems(const Rewards& rewards) {
    std::vector<GameRewardItem> items;
    auto add = [&](UserGoodsKind kind, const std::string& id, int count) {
        items.push_back({.itemType = int(kind), .itemId = id, .itemCount = count});
    };
    // Equal blocks share an item, so three of one id become a count of 3, which ToRewards repeats
    // three times. Houses and animals get an item each.
    for (auto& [id, count] : rewards.GetBlockCounts()) add(UserGoodsKind::None, id, count);
    for (auto& goods : rewards.goods) add(goods.goodsType, "", goods.count);
    for (auto& id : rewards.houseIds) add(UserGoodsKind::AnimalHouse, id, 1);
    for (auto& id : rewards.animalIds) add(UserGoodsKind::Animal, id, 1);
    for (int seconds : rewards.infiniteEnergy) add(UserGoodsKind::InfiniteEnergy, "", seconds);
    for (auto& [id, count] : rewards.GetStampBoxCounts(false)) add(UserGoodsKind::StampBoxes, "", count);
    for (auto& item : rewards.shopInfos) add(UserGoodsKind::ShopRestore, std::to_string(item.id), 1);
    return items;
}
