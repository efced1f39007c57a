/*
 * Keeps the player's mail: news and posts fetched from the server and held in memory, and the
 * game's own posts, which lie in the save. A visit calls RefreshAsync, which fetches both server
 * lists if they are old; the queries then filter and sort by dates and by what was received or
 * read. Receive settles a post, by removing a local one or noting down a server's. Mail that
 * arrives, is added, received or read raises mailChanged.
 */
#include "game/server/PostBoxManager.h"

#include "game/core/AppEventLog.h"
#include "game/core/AppEventName.h"
#include "game/core/GameManager.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/VisitSteps.h"
#include "game/server/NetworkManager.h"

MEMBERS(PostBoxManager::PostBoxDB, additionalPostBoxDataList, removedAdditionalPostBoxDataList, checkedNoticeSet)

MODULE(PostBoxManager)

static const bool connected = Rewards::post.Set([](const std::string& titleKey, const Rewards& present) {
    // The ticks tell two presents of one title apart, as Receive finds a post by its id: "gift"
    // sent at tick 1200 becomes "gift_1200".
    const std::string id = fmt::format("{}_{}", titleKey, TimeManager::Instance().GetUtcNow().ticks);
    PostBoxManager::Instance().AddLocalPost(PostBoxInfo::Present(id, titleKey, present, 30));
});

// The town doesn't wait for the postman.
VISIT_STEP(Mail) {
    PostBoxManager::Instance().RefreshAsync();
    co_return;
}

static DateTime Now() { return TimeManager::Instance().GetUtcNow(); }

void PostBoxManager::Loaded() {
    const std::string& current = SystemUserSetting::Instance().GetGameId();
    // The same account loaded again keeps what was fetched. For another one the server's lists go,
    // and the emptied time makes them count as old; local posts come with the save and need no
    // clearing.
    if (std::exchange(account, current) == current) return;
    notices.clear();
    serverPosts.clear();
    lastFetchTime = {};
}

Answer<bool> PostBoxManager::RefreshAsync() {
    const DateTime now = TimeManager::Instance().GetNow();
    // Also if the clock was ahead then.
    const bool isOld = now - lastFetchTime >= TimeSpan::FromMinutes(30) || now.Date() != lastFetchTime.Date();
    if (isOld && NetworkManager::Instance()->IsOnline()) return FetchAllAsync();
    Answer<bool> nothing;
    nothing.Give(false);
    return nothing;
}

Answer<bool> PostBoxManager::FetchAllAsync() {
    // Set before the requests go out, so that a second RefreshAsync in the meantime finds the
    // lists fresh and doesn't ask twice.
    lastFetchTime = TimeManager::Instance().GetNow();
    Answer<bool> done;
    NetworkManager::Instance()->StartRoutine(FetchAll(done));
    return done;
}

Routine PostBoxManager::FetchAll(Answer<bool> done) {
    // Both requests are under way before the first wait, so they run side by side.
    const auto news = FetchNoticesAsync(), posts = FetchPostsAsync();
    co_await news;
    co_await posts;
    const bool isAllHere = *news && *posts;
    // A read mark goes once its news or letter is gone from the server. That takes both lists:
    // with one missing, marks of mail that still exists could be lost.
    if (isAllHere)
        std::erase_if(db->checkedNoticeSet, [this](auto& id) { return !IsToRead(id); });
    else
        lastFetchTime = {}; // the next visit asks again
    done.Give(isAllHere);
}

Answer<bool> PostBoxManager::FetchNoticesAsync() {
    Answer<bool> done;
    auto network = NetworkManager::Instance();
    network->ApiAppNoticeAsync().Then(network, [this, done](auto& answer) {
        if (answer->notify) {
            notices = answer->notify->NoticeList;
            mailChanged(HasReceivablePost());
        }
        // Given on failure too, or FetchAll would wait for ever. The earlier news then stays.
        done.Give(answer->notify.has_value());
    });
    return done;
}

Answer<bool> PostBoxManager::FetchPostsAsync() {
    Answer<bool> done;
    auto network = NetworkManager::Instance();
    network->ApiAccountPostBoxAsync().Then(network, [this, done](auto& answer) {
        if (answer->notify) {
            // The new list replaces the old one whole, and its posts keep the default type,
            // Server. Saved posts are forgotten later: one that ended on 1 January goes when the
            // server's clock has passed 1 April.
            serverPosts.clear();
            for (auto& post : answer->notify->PostBoxList) serverPosts.push_back({.data = post});
            // By the server's clock, if it says so: the device's may be months ahead by mistake.
            for (auto list : {&db->additionalPostBoxDataList, &db->removedAdditionalPostBoxDataList})
                std::erase_if(*list, [&](auto& post) { return post.GetEndDate().AddMonths(3) < answer->notify->Now; });
            mailChanged(HasReceivablePost());
        }
        done.Give(answer->notify.has_value());
    });
    return done;
}

bool PostBoxManager::IsReceived(const PostBoxInfo& info) const {
    return std::ranges::any_of(db->removedAdditionalPostBoxDataList,
                               [&](auto& had) { return had.type == info.type && had.data.ID == info.data.ID; });
}

std::vector<PostBoxInfo> PostBoxManager::GetVisibleServerPosts() const {
    std::vector<PostBoxInfo> posts;
    for (auto& post : serverPosts) {
        // A single reward of this kind holds back the whole post while isGambleEvent says no. It
        // stays in serverPosts and shows up when the hook says yes.
        const bool hasPoints =
            std::ranges::count(post.data.Rewards, int(UserGoodsKind::GamblePoint), &GameRewardItem::itemType);
        if ((!hasPoints || isGambleEvent()) && !IsReceived(post)) posts.push_back(post);
    }
    return posts;
}

bool PostBoxManager::HasNewMail() const {
    return HasReceivablePost() ||
           std::ranges::any_of(notices, [](auto& news) { return news.StartDate < Now() && Now() < news.EndDate; });
}

bool PostBoxManager::HasReceivablePost() const {
    auto isThere = [](auto& post) { return Now() < post.GetEndDate(); };
    return std::ranges::any_of(GetVisibleServerPosts(), isThere) || std::ranges::any_of(GetLocalPosts(), isThere);
}

std::vector<PostBoxInfo> PostBoxManager::GetAll() const {
    std::vector<PostBoxInfo> all;
    for (auto& news : notices)
        if (news.StartDate <= Now() && Now() <= news.EndDate) all.push_back(PostBoxInfo::News(news));
    for (auto& posts : {GetVisibleServerPosts(), GetLocalPosts()})
        for (auto& post : posts)
            if (Now() < post.GetEndDate()) all.push_back(post);
    std::ranges::stable_sort(all, {}, [this](auto& info) {
        // Unread news gets 0, read news 1, letters 2 and presents 3; the end date decides within a
        // rank. So unread news that ends next week stands before read news that ends tomorrow.
        const int rank = info.IsNotice() ? !IsNoticeUnchecked(info.GetID()) : info.IsPresent() ? 3 : 2;
        return std::pair(rank, info.GetEndDate());
    });
    return all;
}

// Presents count until they are received, news and letters until they are read: two unread news, a
// read letter and a present make 3.
int PostBoxManager::CountNew() const {
    return int(std::ranges::count_if(
        GetAll(), [this](auto& info) { return info.IsPresent() || IsNoticeUnchecked(info.GetID()); }));
}

static void Tell(AppEventName event, const PostBoxInfo& info) {
    AppEventLog::SendEventAction(event, "POSTBOX", {{"val", ToText(info.data.Rewards)}});
}

void PostBoxManager::AddLocalPost(const PostBoxInfo& info) {
    Tell(AppEventName::POSTBOX_ADD, info);
    db->additionalPostBoxDataList.push_back(info);
    mailChanged(HasReceivablePost());
}

// Marks nothing as had, so it can be asked again after a failure, which throws with the server's
// message. Receive has to follow.
Answer<Rewards> PostBoxManager::ClaimServerPostAsync(const std::string& id) {
    return NetworkManager::Instance()->ApiAccountPostBoxRewardAsync(id).Read([](auto& answer) {
        if (!answer.notify) throw std::runtime_error(answer.result.message);
        return PostBoxInfo::ToRewards(answer.notify->Rewards);
    });
}

bool PostBoxManager::Receive(const PostBoxInfo& info) {
    auto& waiting = db->additionalPostBoxDataList;
    const auto own = std::ranges::find(waiting, info.data.ID, [](auto& post) { return post.data.ID; });
    // A local post must still be waiting, a server's must not be noted as received. Otherwise
    // nothing is changed, logged or raised.
    if (info.type == PostBoxInfoType::Client ? own == waiting.end() : IsReceived(info)) return false;
    // Logged before the erasing: `info` may be a reference into the waiting list itself, from
    // GetLocalPosts, and would no longer be this post afterwards.
    Tell(AppEventName::POSTBOX_REMOVE, info);
    if (info.type == PostBoxInfoType::Client)
        waiting.erase(own);
    else
        db->removedAdditionalPostBoxDataList.push_back(info); // the server gives it as often as it is asked
    mailChanged(HasReceivablePost());
    return true;
}

bool PostBoxManager::IsToRead(const std::string& id) const {
    return std::ranges::count(notices, id, &NoticeMainData::ID) ||
           std::ranges::any_of(serverPosts, [&](auto& post) { return post.data.ID == id && post.HasNoRewards(); });
}

void PostBoxManager::MarkNoticeChecked(const std::string& id) {
    if (IsToRead(id)) db->checkedNoticeSet.insert(id);
    mailChanged(HasReceivablePost());
}

// Also false for presents and unknown ids, which IsToRead turns down.
bool PostBoxManager::IsNoticeUnchecked(const std::string& id) const {
    return IsToRead(id) && !db->checkedNoticeSet.contains(id);
}
