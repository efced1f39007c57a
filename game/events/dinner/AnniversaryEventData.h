#pragma once

#include "game/economy/Rewards.h"
#include "game/events/LiveEvent.h"

// Somebody who has come to eat: his dishes, and what he leaves under the last plate.
struct AnniversaryGuest {
    RECORD(AnniversaryGuest)
    int index = 0; // of his row in the table
    std::vector<std::string> requireblocks;
    std::vector<bool> report; // which of them he has had
    Rewards reward;

    bool IsFull() const { return std::ranges::all_of(report, std::identity()); }
    void WasRead() { report.resize(requireblocks.size()); }
};

// A dish that hides a coin. It is out once the dish has been made.
struct AnniversaryCoin {
    RECORD(AnniversaryCoin)
    std::string bid;
    bool isFound = false, isSeen = false;
};

// One dinner.
struct AnniversaryConfig {
    RECORD(AnniversaryConfig)
    std::string eid;
    DateTime sdate, edate;
    std::string unlock_quest;
    int share_limit = 0, purchase_id = 0;                // how often telling others pays, and the cook's basket
    Rewards share_reward, collect_reward, collect_again; // the last for those who have the presents from another year
};

struct AnniversaryEventData : EventProgress {
    EXTENDED_RECORD(AnniversaryEventData, EventProgress)
    AnniversaryConfig config;             // as it was on the first evening
    int currentExchangeCoinStep = 0;      // the course, counted from 0
    std::vector<AnniversaryGuest> guests; // of this course, and last whoever sits under the table
    int blockMissionCompleteCount = 0;    // how many of those have eaten
    std::vector<AnniversaryCoin> coins;
    bool isRecieveCollectReward = false;
    int paidCoins = 0; // at the end, which comes again if the clock was wrong
    int shareCount = 0;

    void WasRead(); // without its guests a dinner begins anew

    int FoundCoins() const { return int(std::ranges::count_if(coins, &AnniversaryCoin::isFound)); }
    bool HasAllCoins() const { return FoundCoins() == int(coins.size()); }
    bool HasBegun() const;     // somebody has had something
    bool IsCourseOver() const; // all at the table have eaten
};
