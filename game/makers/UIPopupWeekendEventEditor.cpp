/*
 * Shows one board of the weekend event at a time, with its blocks in the rooms of a honeycomb and
 * the reward of its floor. The arrows and the word "floor" both go through Show, which takes a
 * position in the table. The rooms are tool buttons: Show gives them an "info" word, and a tap
 * brings that back to the second cheat below.
 */
#include "game/makers/UIPopupWeekendEventEditor.h"

#include "engine/ui/Image.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/JsonTableAsset.h"
#include "game/economy/RewardIcons.h"
#include "game/events/hotel/WeekendRoundData.h"
#include "game/makers/UIDebugButton.h"
#include "game/makers/Words.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupWeekendEventEditor, boardInfoText, totalReward, honeyComb, OnClickLeft, OnClickRight)

struct WeekendBoard {
    RECORD(WeekendBoard)
    std::string bid; // the floor's
    int subid = 0;   // which of its boards
    std::vector<std::string> blockID;

    std::string Name() const { return fmt::format("{}/{}", bid, subid); }
};
MEMBERS(WeekendBoard, bid, subid, blockID)

static const std::vector<WeekendBoard>& Boards() {
    // Read once and kept, so positions and iterators into it stay good from one call to the next.
    static const auto boards = Table<WeekendBoard>("EventExcel.Weekend", "BoardInfo");
    return boards;
}

void UIPopupWeekendEventEditor::Show(int its) {
    const int count = int(Boards().size());
    // The count is added since the remainder of a negative number is negative. Of 12 boards, -1
    // leads to 11 and 12 to 0. It holds down to minus the count, and there must be at least one
    // board.
    index = (its + count) % count;
    auto& board = Boards()[size_t(index)];
    boardInfoText->text = board.Name();
    // Looked up by the floor alone, so boards that differ just in subid show the same reward.
    for (auto& floor : Table<WeekendRound>("EventExcel.Weekend", "WeekendRound"))
        if (floor.bid == board.bid) totalReward->Show(floor.AllClear());
    const auto rooms = honeyComb->AllBelow<UIDebugButton>();
    for (size_t i = 0; i < rooms.size(); ++i) {
        // Rooms and blocks are matched by their order. A board with fewer blocks than the layout
        // has rooms makes at() throw; further blocks aren't shown.
        rooms[i]->does = "info " + board.blockID.at(i);
        rooms[i]->object->Find("Thing")->Get<Image>()->SetPicture(
            BlockResourceResolver::GetResourceID(board.blockID.at(i)));
    }
}

static const Choices floors("floor", [] {
    std::vector<Choice> choices;
    for (auto& board : Boards()) choices.push_back({board.Name(), ""});
    return choices;
});

static const Cheat words[]{
    // "floor BOARD_01_02/1"
    {"floor",
     [](Words& words) {
         // Compares whole names, such as "BOARD_01_02/1", the same text that the choices above
         // offer.
         const auto found = std::ranges::find(Boards(), Next<std::string>(words), &WeekendBoard::Name);
         if (found == Boards().end()) throw PlayError("there is no such floor");
         UIManager::Instance()->OpenPopup<UIPopupWeekendEventEditor>(
             [&](auto& popup) { popup.Show(int(found - Boards().begin())); });
     }},
    {"info", [](Words& words) { UIRewardIcon::tellAboutBlock(Next<std::string>(words)); }},
};
