#pragma once

#include "engine/scene/Answer.h"
#include "engine/scene/Routine.h"
#include "game/core/Saved.h"
#include "game/core/Singleton.h"
#include "game/server/PostBoxInfo.h"

#include <set>

// The player's post box: the server's news and letters, and presents that the game itself sends. The server gives a
// present as often as it is asked. What the player has had is part of his progress, so an answer that gets lost costs
// him nothing, and neither does another device.
class PostBoxManager : public Singleton<PostBoxManager>, public ISaveLoad {
public:
    struct PostBoxDB {
        RECORD(PostBoxDB)
        std::vector<PostBoxInfo> additionalPostBoxDataList;        // the game's own that wait
        std::vector<PostBoxInfo> removedAdditionalPostBoxDataList; // what he has had from the server
        std::set<std::string> checkedNoticeSet;                    // news and letters that he has read
    };

    // Asks the server if that was half an hour ago or on another day. False if it has nothing to say.
    Answer<bool> RefreshAsync();
    Answer<bool> FetchAllAsync();

    // Something to look at, something to take.
    bool HasNewMail() const;
    bool HasReceivablePost() const;
    // All that he can read or take now: unread news first, then letters, then presents, each by the time that is left.
    std::vector<PostBoxInfo> GetAll() const;
    int CountNew() const;

    const std::vector<NoticeMainData>& GetNotices() const { return notices; }
    std::vector<PostBoxInfo> GetVisibleServerPosts() const;
    const std::vector<PostBoxInfo>& GetLocalPosts() const { return db->additionalPostBoxDataList; }

    // Saving is left to the caller, together with the reason for the post.
    void AddLocalPost(const PostBoxInfo& info);
    bool ExistsLocalPost(const std::function<bool(const PostBoxInfo&)>& predicate) const {
        return std::ranges::any_of(GetLocalPosts(), predicate);
    }
    // What is in a server's post, as the server says now.
    Answer<Rewards> ClaimServerPostAsync(const std::string& id);
    // He gets it in the same save. False if he has had it already.
    bool Receive(const PostBoxInfo& info);

    // News and letters.
    void MarkNoticeChecked(const std::string& id);
    bool IsNoticeUnchecked(const std::string& id) const;

    // There may be more or less to take than before.
    inline static Event<bool> mailChanged;
    // Its points are worth something now.
    inline static Hook<bool()> isGambleEvent;

private:
    void Loaded() override;
    Routine FetchAll(Answer<bool> done);
    Answer<bool> FetchNoticesAsync();
    Answer<bool> FetchPostsAsync();
    bool IsReceived(const PostBoxInfo& info) const;
    bool IsToRead(const std::string& id) const;

    std::vector<NoticeMainData> notices;
    std::vector<PostBoxInfo> serverPosts;
    Saved<PostBoxDB, JsonStyle::Lean> db{*this, "PostBoxData"};
    DateTime lastFetchTime;
    std::string account; // whose post this is
};
