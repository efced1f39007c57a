#pragma once

#include "game/blocks/GridPoint.h"
#include "game/core/DayMark.h"
#include "game/core/Singleton.h"
#include "game/economy/Earn.h"
#include "game/economy/Pay.h"
#include "game/events/LiveEvent.h"
#include "game/events/YearlyTable.h"

#include <set>

struct ShopInfo;

// One of the sixteen: which of the event's prizes is behind it, and whether it is open.
struct GambleBoardRewardItem {
    RECORD(GambleBoardRewardItem)
    int index = 0;
    bool receive = false;
};

struct GambleEventData : EventProgress {
    EXTENDED_RECORD(GambleEventData, EventProgress)
    std::string resourceID;                             // "ACORN": begins or ends the names of all that belongs to it
    std::vector<GambleBoardRewardItem> boardRewardList; // in the order in which they stand there
    int pickCount = 0;                                  // doors opened so far, also of earlier boards
    std::set<int> pickRewardReceived;                   // what has been taken from the shelf, by the doors it asks for
    std::set<int> basketsOpened;
    DailyValue<int> refreshCount;
    bool isStarted = false, isStarted2 = false; // greeted on the board, and then in the town
    std::set<int> hadBefore; // in whose place something else stands on the shelf, as he had it when the event began
};

// A once-a-year round of sixteen doors.
struct GambleEventInfo {
    RECORD(GambleEventInfo)
    std::string eventID, resourceID;
    DateTime startDate, endDate;
    int createPercentage = 0; // that a merge brings a point
    int price = 999;          // of a door, in points
    std::string unlockQuest, popup;
    int refreshprice = 5; // of other doors, in jewels
    std::string used;
};

struct GambleBoardReward {
    RECORD(GambleBoardReward)
    std::string eventID;
    int index = 0, grade = 0;
    Rewards jsonReward;
    int rate = 0;
};

// How many prizes of each grade are behind sixteen doors.
struct GambleBoardRewardGrade {
    RECORD(GambleBoardRewardGrade)
    int grade = 0, minSelect = 0, maxSelect = 0;
};

// An event's first sixteen, by their indices. Those after them are drawn.
struct GambleBoardRewardPreset {
    RECORD(GambleBoardRewardPreset)
    std::string eventID;
    std::vector<int> rewardList;
};

// What stands on the shelf: it comes with so many open doors, and luck has nothing to do with it.
struct GamblePickReward {
    RECORD(GamblePickReward)
    std::string eventID;
    std::vector<int> count;
    std::vector<Rewards> reward;
    std::vector<Rewards> again; // in its place for those who had it before, be it from another year or from the cat
};

// When the squirrel has his baskets out.
struct GambleEventShopInfo {
    RECORD(GambleEventShopInfo)
    std::string eventID;
    DateTime startDate, endDate;
    int shopGroupID = -1;            // while he has none out
    std::string unlockTargetEventID; // only for those who take part in it
};

// Sixteen doors, six times a year. Merging now and then shakes a small thing out of the board, which the squirrel
// keeps. Each opens a door, and he chooses which; after the sixteenth there are sixteen others.
class GambleEventManager : public Singleton<GambleEventManager>, public LiveEventWith<GambleEventData> {
public:
    GambleEventManager() : LiveEventWith("GambleEvent") {}

    const GambleEventData& UserGambleEventInfo() const { return *progress; }
    const GambleBoardReward& RewardBehind(const GambleBoardRewardItem& door) const;
    GamblePickReward Shelf() const;
    int PickPrice() const { return Info().price; }
    int Points() const;
    bool HasPointsOnBoard() const; // the squirrel keeps them there

    // Pays for a door, and opens one by chance. What stood there before is what the player still sees: after the last
    // one there are sixteen others already.
    struct Opened {
        int place = -1; // none if he has too few points
        Earned won;
    };
    Opened Pick();

    // Other things behind all doors: the first time each day for a film, then for jewels.
    bool IsRefreshForFilm() const { return progress->refreshCount.Get() == 0; }
    Price RefreshPrice() const { return {UserGoodsKind::Jewel, IsRefreshForFilm() ? 0 : Info().refreshprice}; }
    bool Refresh(Price price);

    enum class ShelfState { Later, Ready, Taken };
    ShelfState StateOf(size_t step) const;
    // All of it is a house and a coat that the player has from elsewhere. He should know before he opens doors for
    // them, and gets no empty letters.
    static bool IsHisAlready(const Rewards& reward);
    Earned ReceivePickReward(size_t step);

    // The squirrel's baskets: one is in the other, so there is only ever one to open.
    std::vector<const ShopInfo*> Baskets() const;
    void BasketOpened(const ShopInfo& basket);
    std::optional<DateTime> BasketsEnd(int groupID) const;

    // The houses that the cat has left, and the doors with which they come: this event's first, then as the year goes
    // on. One comes as a parcel after the player's first year.
    struct SecondHand {
        std::string houseID, coatID;
        std::optional<DateTime> start;
        int doors = 0, opened = 0;
        std::optional<size_t> step; // of this event's shelf
    };
    std::vector<SecondHand> SecondHandHouses() const;

    int News() const override;
    std::string Picture() const override { return PointID(); }

    std::string PointID() const { return "GAMBLE_POINT_" + progress->resourceID + "_01"; }
    std::string BoxID() const { return "GAMBLE_POINT_BOX_" + progress->resourceID + "_01"; }
    // Something was merged on the main board.
    void MergeEvent(GridPoint cell);
    // Once the squirrel has come to the board, neighbours say what it is about: there, and then in the town.
    Routine GreetOnBoard();
    Routine GreetInTown();

private:
    void Init() override;
    void Loaded() override;
    std::optional<Occasion> Next(DateTime now) const override;
    GambleEventData BeginAnew(const GambleEventData& before, DateTime now) const override;
    Rewards Finish() override;
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned& won) override;

    const GambleEventInfo* CurrentEvent(DateTime now) const;
    const GambleEventInfo& Info() const; // of the one that he plays
    GamblePickReward ShelfOf(const std::string& eventID) const;
    const GambleEventShopInfo& Shop() const;
    int TakeLeftoverPoints() const;

    std::vector<GambleBoardRewardItem> FirstBoard(const std::string& eventID) const;
    std::vector<GambleBoardRewardItem> DrawBoard(const std::string& eventID) const;
    bool IsBoardValid() const;

    std::vector<GambleBoardRewardGrade> grades;
    YearlyTable<GambleEventInfo> events{"EventExcel.Gamble", "GambleEventInfo"};
    YearlyTable<GambleBoardReward> rewards{"EventExcel.Gamble", "GambleBoardReward"};
    YearlyTable<GambleBoardRewardPreset> presets{"EventExcel.Gamble", "GambleBoardRewardPreset"};
    YearlyTable<GamblePickReward> shelves{"EventExcel.Gamble", "GamblePickReward"};
    YearlyTable<GambleEventShopInfo> shops{"EventExcel.GambleShop", "GambleEventShopInfo"};
    Saved<std::set<std::string>> over{*this, "GambleEvent_Over"}; // all that have ended
};
