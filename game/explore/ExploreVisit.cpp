/*
 * Ties the map to the rest of the game. A lesson leads the player from the town's button to his
 * first search, and a visit step starts it once the quest before it is cleared. For other screens,
 * WaysFor tells where a block can be found and Notices who is still under way; both lead back
 * through LookAt, which is put in as a request and runs until the map is closed. They are hooked
 * in by the constant at the end, when the program loads.
 */
#include "game/blocks/BlockInfoManager.h"
#include "game/board/InGameNotice.h"
#include "game/board/UIPopupBlockInfo.h"
#include "game/core/AppEventName.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/explore/ExplorePopups.h"
#include "game/explore/OutgameExploreButton.h"
#include "game/explore/UIPopupExplore.h"
#include "game/platform/SoundId.h"
#include "game/town/OutGamePopupRequest.h"
#include "game/town/quests/QuestManager.h"
#include "game/tutorial/VisitLessons.h"
#include "game/ui/UIManager.h"

// How the player learns of the map, and what leads there from elsewhere.

namespace {

auto& Explore() { return ExploreInfoManager::Instance(); }
// Null while the map isn't open; those who call this count on it.
UIPopupExplore* Map() { return UIManager::Instance()->FindPopup<UIPopupExplore>(); }

} // namespace

LESSON(TutorialDataFirstExploreOpen) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_EXPLORATION);
    stage.SetSpeaker("CHAR_EDEN");
    auto button = UIManager::Instance()->object->GetBelow<OutgameExploreButton>();
    auto open = [&] { return !Map() && button && stage.ShowButton(button->Button(), "tutorial_guide_014"); };
    co_await stage.Guide(open);
    // The guide can also end without the map, for instance if there is no button; then there is
    // nothing to explain.
    if (!Map()) co_return;
    stage.Rest();
    co_await stage.Talk("009");

    bool hasSeenCamp = false;
    auto search = Explore().GetAreaByID(CAreaInfo::FindNew);
    auto eden = Explore().GetCharacterByID("CHAR_EDEN");
    // Asks from the last step back to the first, so that the lesson goes on from wherever the
    // player is, even if he closes something or runs ahead. It is over once the first search has
    // left a trace: a failed try, or a place not yet looked at.
    auto guide = [&] {
        auto map = Map();
        if (!map || Explore().GetFailedSearches() || !Explore().GetUnseenAreas().empty()) return false;
        if (auto gate = UIManager::Instance()->FindPopup<UIPopupExploreGo>()) {
            const bool isThere = stage.ShowButton(gate->SendButton(), "tutorial_guide_018");
            // SeeOff hides the button while she walks, so for about 1.2 seconds there is nothing
            // to point at.
            if (!isThere) stage.Rest(); // all look after her
            return isThere;
        }
        auto chosen = map->CurrentSelectArea();
        // Stays true after the card is closed, or he would be sent to the camp again instead of on
        // to the mist. Choosing any other place counts as well.
        hasSeenCamp |= chosen != nullptr;
        if (Explore().GetStatus(*search) != ExploreStatus::READY) // she's out, or back already
            return stage.ShowButton(map->ButtonOf(Explore().GetExplorer(*search)->characterID), "");
        if (chosen == search) return stage.ShowButton(map->ButtonOf(eden->characterID), "tutorial_guide_017");
        if (chosen) return stage.ShowButton(map->CardClose(), ""); // once he has read it
        if (!hasSeenCamp) return stage.ShowButton(map->PlaceOf(CAreaInfo::MainCamp), "tutorial_guide_015");
        return stage.ShowButton(map->MistButton(), "tutorial_guide_016");
    };
    co_await stage.Guide(guide, 3); // she takes her time to go
}

VISIT_STEP(ExploreLesson) {
    auto button = UIManager::Instance()->object->GetBelow<OutgameExploreButton>();
    if (!button || !QuestManager::Instance().IsQuestCleared("Q_001_17")) co_return;
    if (!Explore().IsOpenExploreMenu()) button->ButtonDirection();
    co_await Teach(TutorialDataFirstExploreOpen);
}

static Routine LookAt(const CAreaInfo* area) {
    if (Map()) co_return; // somebody is just coming home there
    Ref map = UIManager::Instance()->OpenPopup<UIPopupExplore>({}, SoundId::EFFECT_popup_explore_open);
    co_await Seconds(0.3); // all of it comes first
    // The popup may have been closed during the wait, so the reference is tested again.
    if (map && area) map->OnClickAreaItem(area);
    co_await WaitForPopupClose(map);
}

// The places where one finds a block, or what it is made of. Those that nobody has found yet are all the mist.
static std::vector<BlockInTown> WaysFor(const std::string& blockID) {
    auto chain = BlockInfoManager::Instance().GetMergeChain().GetGroupBlockIDs(blockID);
    // Keeps the block and what comes before it in the chain, since higher ones can't be merged
    // into it. For the third of A1, A2, A3, A4 this leaves A1 to A3.
    if (auto higher = std::ranges::find(chain, blockID); higher != chain.end()) chain.erase(higher + 1, chain.end());
    std::vector<BlockInTown> ways;
    if (!Explore().IsOpenExploreMenu()) return ways;
    std::string inTheMist;
    auto add = [&](const CAreaInfo& area, const char* sign, const std::string& find) {
        BlockInTown way{area.Name(), sign};
        way.product = find;
        // Holds the row of the table by reference, not the loop's variable, so it can be used long
        // after this function has returned.
        way.go = [&area] { OutGamePopupRequest::Request([&area] { return LookAt(&area); }); };
        ways.push_back(way);
    };
    for (auto& area : Explore().GetAreaInfos()) {
        // Takes the first find in the area's own order that is in the chain, not the one closest
        // to the block wanted.
        auto find = std::ranges::find_first_of(area.jsonReward_blockid, chain, {}, &CAreaInfo::Find::blockID);
        if (find == area.jsonReward_blockid.end()) continue;
        if (area.IsFindNew() || !Explore().IsOpen(area))
            inTheMist = find->blockID;
        else
            add(area, "Map", find->blockID);
    }
    // Left out when a search could find no more places.
    if (!inTheMist.empty() && Explore().CanFindNewArea())
        add(*Explore().GetAreaByID(CAreaInfo::FindNew), "Cloud", inTheMist);
    return ways;
}

// Who will be back while the player is on the board.
static std::vector<InGameNoticeData> Notices() {
    std::vector<InGameNoticeData> notices;
    for (auto& area : Explore().GetAreaInfos())
        if (const double seconds = Explore().GetSecondsLeft(area); seconds > 0)
            notices.push_back({Instant::Now() + TimeSpan::FromSeconds(seconds), "InGameNoticeItem_Orange",
                               "collection_icon_explor",
                               TextHelper::GetFormatText("explore_back", Explore().GetExplorer(area)->Name()),
                               [] { OutGamePopupRequest::Request([] { return LookAt(nullptr); }); }});
    return notices;
}

// Nothing here calls the two functions by name; this makes them known at load. The second is added
// only if the first Add returns true.
static const bool connected = BlockInTown::ways.Add(WaysFor) && InGameNotice::underWay.Add(Notices);
