/*
 * Puts a yes-or-no question to the player and hands the caller an Answer straight away, before he
 * has decided. Ask opens the popup, gives it the same Answer and lets one of two methods fill in
 * what he would lose. Yes gives true and closes; being destroyed in another way gives false. So
 * the caller gets an answer however the popup ends.
 */
#include "game/events/race/UIPopupRankingAsk.h"

#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/events/race/RankingManager.h"
#include "game/platform/RewardVideo.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupRankingAsk, leave, others, OnClickYes)

static RankingManager& Race() { return RankingManager::Instance(); }

template <class Fill>
Answer<bool> UIPopupRankingAsk::Ask(Fill fill) {
    Answer<bool> said;
    auto ask = [&](UIPopupRankingAsk& popup) {
        // The popup gets its Answer before it is filled, so that a yes or its destruction reaches
        // whoever holds the returned one.
        popup.said = said;
        (popup.*fill)();
    };
    // With no popup there is nobody to answer, so the waiting caller is told no here.
    if (!UIManager::Instance()->OpenPopup<UIPopupRankingAsk>(ask)) said.Give(false);
    return said;
}

Answer<bool> UIPopupRankingAsk::WantsToLeave() { return Ask(&UIPopupRankingAsk::ShowWhatGoes); }
Answer<bool> UIPopupRankingAsk::WantsOtherWishes() { return Ask(&UIPopupRankingAsk::ShowWishes); }

static void Write(SceneObject& where, const std::string& text) { where.Get<Label>()->text = text; }

// His notes. What is ready on the shelf he gets before.
void UIPopupRankingAsk::ShowWhatGoes() {
    SetTitle(TextHelper::GetText("race_leave_title"));
    // Both questions share one layout, and each hides the other's half.
    others->SetActive(false);
    const std::string notes = std::to_string(Race().TotalPoint());
    leave->Find("Sky/Runner")->Get<UIRaceRunner>()->Show(Race().RankingInfo().iconId, notes);
    Write(*leave->Find("Lose/Things/Note/Text"), notes);
    bool hasReady = false;
    for (int step = 0; step < int(Race().Shelf().size()); ++step) {
        // Steps not yet reached bring nothing, and taken ones have been paid out already.
        if (!Race().IsReached(step) || Race().IsTaken(step)) continue;
        Layouts::Create("race/Ready", leave->Find("Lose/Things"))
            .Get<UIRewardRow>()
            ->Show(Race().Shelf()[step]->jsonRewards);
        hasReady = true;
    }
    Write(*leave->Find("Info"), TextHelper::GetText("race_leave_info"));
    Write(*leave->Find("Lose/Text"), TextHelper::GetText(hasReady ? "race_leave_shelf" : "race_leave_lose"));
    Write(*leave->Find("Left"), TextHelper::GetText("race_leave_keep"));
}

// What goes back into the sack.
void UIPopupRankingAsk::ShowWishes() {
    SetTitle(TextHelper::GetText("ranking_reset_title"));
    leave->SetActive(false);
    int ready = 0;
    for (auto mission : Race().GetOpenMissions()) {
        Layouts::Create("race/Wish", others->Find("Lose/Things")).Get<UIRaceWish>()->Show(*mission);
        // A bool counts as 0 or 1 here, so this adds up the wishes that are ready to hand in.
        ready += MissionGiver::IsClearReady(*mission);
    }
    Write(*others->Find("Info"),
          TextHelper::GetFormatText("ranking_reset_info", Race().ResetsLeft(), RankingManager::resetsPerDay));
    // None and one have texts of their own: 0 gives race_others_lose_0, 1 gives
    // race_others_lose_1, and 3 gives plain race_others_lose with the number put in.
    const std::string key = ready > 1 ? "race_others_lose" : "race_others_lose_" + std::to_string(ready);
    Write(*others->Find("Lose/Text"), TextHelper::GetFormatText(key, ready));
    others->Find("Film")->SetActive(Race().NeedsFilm());
    Write(*others->Find("Left"), Race().NeedsFilm() ? RewardVideo::Note() : "");
}

void UIPopupRankingAsk::OnClickYes() {
    said.Give(true);
    Close();
}

void UIPopupRankingAsk::Destroyed() {
    said.Give(false); // if he hasn't said so already
    UIPopupBase::Destroyed();
}
