/*
 * Two widgets of the washing line that redraw themselves on LiveEvent::changed from what
 * RankingManager says: the icon that leads to the race, and the button that swaps the open wishes.
 * The button's tap runs as a routine through question, film, payment and reset.
 */
#include "game/events/race/RaceOnLine.h"

#include "engine/animation/Tween.h"
#include "game/core/TextHelper.h"
#include "game/events/race/RankingManager.h"
#include "game/events/race/UIPopupRankingAsk.h"
#include "game/platform/RewardVideo.h"
#include "game/town/quests/QuestManager.h"

REGISTER(UIRankingIcon, runner, asleep, notes, place, time, OnClick)
REGISTER(UIButtonRankingReset, button, sack, film, rest, OnClick)

static RankingManager& Race() { return RankingManager::Instance(); }

void UIRankingIcon::Started() {
    LiveEvent::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void UIRankingIcon::Refresh() {
    const bool isOn = Race().IsOn();
    const auto next = Race().NextStart();
    object->SetActive(isOn || (next && QuestManager::Instance().IsAllQuestCleared()));
    runner->Show(Race().RankingInfo().iconId, std::to_string(Race().TotalPoint()));
    asleep->SetActive(!isOn);
    notes->SetActive(Race().IsPlaying());
    // The list knows his place best; until it has him the last known one stands in, and 0 means
    // none.
    const int now = Race().Mine() ? Race().Mine()->No : Race().RankingInfo().preRankingNo;
    place->text = !isOn                 ? TextHelper::GetText("race_next")
                  : !Race().IsPlaying() ? TextHelper::GetText("race_open")
                  : now                 ? TextHelper::GetFormatText("end_ranking_{0}", now)
                                        : "…"; // the list hasn't come yet
    // If there is no next race either, the icon is hidden and the empty date goes unseen.
    time->CountTo(isOn ? Race().End() : next.value_or(DateTime()));
}

void UIRankingIcon::OnClick() {
    if (Race().IsOn()) Race().Open();
}

void UIButtonRankingReset::Started() {
    LiveEvent::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void UIButtonRankingReset::Refresh() {
    object->SetActive(Race().IsPlaying());
    film->SetActive(Race().NeedsFilm());
    button->SetButtonEnabled(Race().CanReset());
    if (Race().CanReset())
        rest->object->SetActive(false);
    else
        rest->CountTo(Race().NextReset(), {this, [this] { Refresh(); }});
}

void UIButtonRankingReset::OnClick() { StartRoutine(Shake()); }

Routine UIButtonRankingReset::Shake() {
    const auto wants = UIPopupRankingAsk::WantsOtherWishes();
    // The race may end while he thinks, so it is asked again.
    if (!*co_await wants || !Race().IsPlaying()) co_return;
    if (Race().NeedsFilm()) {
        if (!*co_await RewardVideo::show("RANKING_MISSION_RESET")) co_return;
        // Saved before the sack shakes: if the game stops there, the film needn't be watched
        // again.
        Race().PayReset();
    }
    co_await Tween::Turn(*sack, 6, 0.12f).Yoyo(6);
    Race().ResetMission();
    Refresh();
}
