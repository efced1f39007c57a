#pragma once

#include "game/core/TimeManager.h"
#include "game/economy/Rewards.h"
#include "game/server/Notices.h"
#include "game/server/Protocol.h"

ENUM(PostBoxInfoType, Server, Client)

// What lies in the post box: news, a letter or a present. Those that the game itself sends are of the type `Client`:
//
//   PostBoxManager::Instance().AddLocalPost(PostBoxInfo::Present("house_1", "house_name_1", rewards, 30));
struct PostBoxInfo {
    RECORD(PostBoxInfo)
    PostBoxInfoType type = PostBoxInfoType::Server;
    PostBoxData data;
    // The title of the game's own, as keys of texts and what goes into them.
    std::optional<std::string> titleKey;
    std::optional<std::vector<std::string>> titleArgs;
    std::optional<std::string> titleFormat, titleFormatKey;
    DateTime startDate;
    std::optional<Instant> since;             // the same time
    std::optional<NoticeMainData> noticeData; // then `data` is empty

    static PostBoxInfo News(const NoticeMainData& notice);
    static PostBoxInfo Present(const std::string& id, const std::string& titleKey, const Rewards& rewards, int days);

    bool IsNotice() const { return noticeData.has_value(); }
    bool HasNoRewards() const { return data.Rewards.empty(); }
    bool IsPresent() const { return !IsNotice() && !HasNoRewards(); }
    const std::string& GetID() const { return IsNotice() ? noticeData->ID : data.ID; }
    bool WaitsForEver() const;   // houses and coats that the game has sent
    DateTime GetEndDate() const; // in UTC
    Rewards GetRewards() const { return ToRewards(data.Rewards); }

    // As it stands in the list, and when it is read.
    std::string GetTitle() const;
    std::string GetBodyText() const;
    std::string GetHeadline() const;
    std::string GetContents() const;

    // What this version doesn't know of them is left out.
    static Rewards ToRewards(const std::vector<GameRewardItem>& items);
    static std::vector<GameRewardItem> ToItems(const Rewards& rewards);
};
