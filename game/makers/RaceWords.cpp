/*
 * Tries out the notes race and its result without anybody else to race against. Both words build
 * the same made-up board from a number of notes, and the player's place is read off that board, so
 * that the two agree. "race" shows it in a popup and remembers the notes for the next change,
 * while "raced" writes it as a saved result and has the manager load and open that.
 */
#include "game/core/SaveDataManager.h"
#include "game/events/race/RankingManager.h"
#include "game/events/race/UIPopupRanking.h"
#include "game/makers/Words.h"
#include "game/ui/UIManager.h"

static constexpr const char* you = "You";

// The player among nineteen who aren't there, with 100, 200... notes.
static std::vector<RankBoardData> MadeUpRace(int notes) {
    // He goes in first, and the sort is stable, so he wins a tie: with 500 notes he stands before
    // the other one with 500, behind the fourteen from 600 to 1900, and is number 15.
    std::vector<RankBoardData> players{{.Name = you, .Total = notes}};
    for (int i = 0; i < 19; ++i) players.push_back({.Name = std::to_string(i), .Kind = i % 4, .Total = 100 * i + 100});
    std::ranges::stable_sort(players, std::greater(), &RankBoardData::Total);
    for (int i = 0; i < int(players.size()); ++i) players[i].No = i + 1;
    return players;
}

static int PlaceIn(const std::vector<RankBoardData>& players) {
    // Needs a board from MadeUpRace, which has him in it; the result of the search isn't checked.
    return std::ranges::find(players, you, &RankBoardData::Name)->No;
}

static const Cheat words[]{
    // His place in such a race with "race 1950", and how it changes with "race +300" and "race -300".
    {"race",
     [](Words& words) {
         static int notes = 0;
         // Only looks at the sign; Next reads it as part of the number. After "race 1950", "race
         // -300" makes 1650, which is place 4.
         const bool isChange = std::string("+-").find(char((words >> std::ws).peek())) != std::string::npos;
         notes = Next<int>(words) + (isChange ? notes : 0);
         const auto show = [](UIPopupRanking& popup) {
             const auto players = MadeUpRace(notes);
             popup.ShowOther(players, PlaceIn(players));
         };
         constexpr const char* key = "UIPopupRankingTest";
         if (auto popup = UIManager::Instance()->FindPopup<UIPopupRanking>(key))
             show(*popup);
         else
             UIManager::Instance()->OpenPopup<UIPopupRanking>(key, show);
     }},
    // One that is over, with its prize: "raced 1950".
    {"raced",
     [](Words& words) {
         auto& race = RankingManager::Instance();
         const int notes = Next<int>(words);
         const auto players = MadeUpRace(notes);
         // The made-up result goes in after Save and before Load, so that it is what Load finds.
         race.Save();
         SaveDataManager::Instance().WriteRecord("RankingResult",
                                                 RaceResult{100, false, notes, PlaceIn(players), you, 0, {}, players});
         race.Load();
         race.Open();
     }},
};
