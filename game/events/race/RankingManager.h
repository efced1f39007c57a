#pragma once

#include "game/core/DayMark.h"
#include "game/core/Singleton.h"
#include "game/events/LiveEvent.h"
#include "game/server/Protocol.h"
#include "game/town/quests/MissionGiver.h"

// The player's own side of one race.
struct CRankingInfo : EventProgress {
    EXTENDED_RECORD(CRankingInfo, EventProgress)
    int round = 0;
    bool isPlaying = false;
    std::string nickName;       // on Reed's list
    int iconId = 0;             // who runs for him
    int joinCount = 0;          // races in which he has taken part
    int preRankingNo = 0;       // the place that he has seen last
    int preGroupTotalPoint = 0; // and his notes
    int myBestPoint = 0;        // the most notes that he has ever had in a race
    bool isShowGiveup = false;  // he has been asked whether he would rather leave
    std::vector<bool> isStepTaken;
    std::vector<std::string> missions; // what is asked for now
    int receiveMissionCount = 0;       // drawn so far
};

// Notes on their way to the server. They bear the name under which they count once, however often they arrive, and
// from whichever of the player's phones.
struct SentNotes {
    RECORD(SentNotes)
    int round = 0;
    std::string name;
    int points = 0;
};

// How the last race has ended.
struct RaceResult {
    RECORD(RaceResult)
    int round = 0;
    bool isTaken = true;
    int total = 0, place = 0;
    std::string nickName;
    int iconId = 0;
    std::vector<Rewards> shelf;      // what was left on it, which he has got at the end
    std::vector<RankBoardData> list; // once the server has counted
};

// The Monday race, for those who know the end of the story: who is the nicest? Whoever joins has seven wishes at a time
// on the washing line, and each brings sticky notes. They fill his own shelf, for which he needs nobody. What place
// they bring is known by the server, with which this talks behind his back.
class RankingManager : public Singleton<RankingManager>, public LiveEventWith<CRankingInfo>, public MissionGiver {
public:
    struct Prize {
        RECORD(Prize)
        int rank = 0, score = 0; // one or the other
        std::string round_limit; // the last race in which it holds; those without come after that
        Rewards jsonRewards;
    };

    RankingManager() : LiveEventWith("RankingInfo") {}

    const CRankingInfo& RankingInfo() const { return *progress; }
    bool IsPlaying() const { return IsOn() && progress->isPlaying; }
    int TotalPoint() const;
    int BestPoint() const { return std::max(progress->myBestPoint, TotalPoint()); }
    std::string CharacterPicture(int iconId) const;
    const std::vector<std::string>& RankingCharacters() const { return characters; }
    // When the next one begins, if that is known.
    std::optional<DateTime> NextStart() const;

    // The thirty as they stood last, the first one first. Empty until the server has said so.
    const std::vector<RankBoardData>& RankList() const { return board->RankList; }
    const RankBoardData* Mine() const;
    void SetPreRankingNo(int place) { progress->preRankingNo = place; }
    void SetPreGroupTotalPoint(int notes) { progress->preGroupTotalPoint = notes; }

    // Prizes of places, and of the player's own notes.
    std::vector<const Prize*> PersonalRewards(int round) const { return ForRound(personal, round); }
    std::vector<const Prize*> Shelf() const { return ForRound(shelf, progress->round); }
    bool IsTaken(int step) const { return progress->isStepTaken.at(step); }
    bool IsReached(int step) const { return TotalPoint() >= Shelf().at(step)->score; }
    Earned ReceiveStep(int step);

    // Once the server knows of it.
    void Join(const std::string& name, int iconId);
    void Leave();
    // For those whose story goes on meanwhile. Each race asks once by itself.
    bool CanLeave() const;
    bool AsksToLeave();

    // Other wishes than these. A film that the player has watched for them holds until they are there.
    bool NeedsFilm() const;
    void PayReset();
    bool CanReset() const { return resets->Get() < resetsPerDay && lastReset->IsFinished(); }
    int ResetsLeft() const { return resetsPerDay - resets->Get(); }
    DateTime NextReset() const;
    void ResetMission();
    static constexpr int resetsPerDay = 3;

    // The race that is over, once all have been counted.
    const RaceResult* Result() const { return !result->isTaken && !result->list.empty() ? &*result : nullptr; }
    Rewards ResultPrize() const;
    Earned RecieveReward();

    // With the server, for as long as the scene stands. The player waits for none of it.
    static Routine KeepInTouch();

    bool IsShown() const override { return IsOn() || Result(); }
    int News() const override;
    std::string Picture() const override;
    std::vector<const MissionInfo*> GetOpenMissions() const override;
    // They hang on the wish, apart from what else it brings.
    int NotesFor(const MissionInfo& mission) const;

private:
    void Init() override;
    void Loaded() override;
    std::vector<const Prize*> ForRound(const std::vector<Prize>& prizes, int round) const;
    std::optional<Occasion> Next(DateTime now) const override;
    CRankingInfo BeginAnew(const CRankingInfo& before, DateTime now) const override;
    Rewards Finish() override;
    void StopRunning();
    UIPopupBase* OpenPopup() override;
    UIPopupBase* OpenGoodbye(const Earned&) override;

    void SetCleared(const MissionInfo& mission) override;
    void DrawMissions();
    void AddPoint(int points);
    int TakeNotes();

    void RunOn();
    void Count(const ApiRankBoardGroupNotify& group);
    bool IsNextUnknown() const;
    Routine Talk();
    Routine AskWhenNextIs();
    Routine SendNotes();
    Routine AskHowItEnded();
    Routine AskHowItStands();

    Saved<ApiRankBoardInfoNotify> info{*this, "RankingBoardInfo"};
    Saved<ApiRankBoardGroupNotify> board{*this, "RankingBoard"}; // shown until there is a newer one
    Saved<std::vector<SentNotes>> unsent{*this, "RankingPoints"};
    Saved<RaceResult> result{*this, "RankingResult"};
    Saved<DailyValue<int>> resets{*this, "RankingMissionResetCount"};
    Saved<CountdownTimer> lastReset{*this, "RankingMissionLastReset"};
    Saved<bool> isResetPaid{*this, "RankingMissionResetPaid"};

    std::vector<std::string> characters;
    std::vector<MissionInfo> missions;
    std::map<std::string, int> notes;
    std::vector<Prize> personal, shelf;

    bool wantsBoard = true, wantsInfo = true, isServerSilent = false, sawEnd = false;
};
