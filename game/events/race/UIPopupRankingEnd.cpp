/*
 * Shows how the race ended and pays out the prize. Init fills the picture from the stored result
 * and starts Celebrate, which brings in the parts one after another. A ban on closing holds from
 * Init until Take has booked the reward and its flight is over, so the popup can't go away with
 * the prize still unclaimed. The full list can be opened on top without taking anything.
 */
#include "game/events/race/UIPopupRankingEnd.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "game/core/TextHelper.h"
#include "game/core/TextsInTurn.h"
#include "game/events/race/RankingManager.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupRankingEnd, photo, podium, others, take, list, flash, me, prize, shelf, OnClickOK, OnClickCheckRank)

static RankingManager& Race() { return RankingManager::Instance(); }

void UIPopupRankingEnd::Init() {
    ban.emplace(*this); // the prize is taken before it closes
    const RaceResult& result = *Race().Result();
    SetTitle(TextHelper::GetFormatText("end_ranking_{0}", result.place));
    for (auto& player : result.list) {
        // The player himself is left out, as he has his own figure in the picture, and so is
        // whoever has no place.
        if (player.No == result.place || player.No < 1) continue;
        // Places 1 to 3 go to podium children 0 to 2, and place 4 starts the others at child 0.
        // Whoever comes after the last child isn't drawn.
        if (player.No <= 3)
            podium->Child(player.No - 1)->Get<UIRaceRunner>()->Show(player.Kind, std::to_string(player.Total));
        else if (player.No - 4 < others->ChildCount())
            others->Child(player.No - 4)->Get<Image>()->SetPicture(Race().CharacterPicture(player.Kind));
    }
    // His own step on the podium had no runner put on it above, so it is hidden: place 2 hides
    // child 1.
    if (result.place >= 1 && result.place <= 3) podium->Child(result.place - 1)->SetActive(false);
    prize->Show(Race().ResultPrize());
    shelf->SetActive(!result.shelf.empty());
    for (auto& thing : result.shelf)
        Layouts::Create("race/Given", shelf->Find("Things")).Get<UIRewardRow>()->Show(thing);
    photo->Find("Under/Text")->Get<Label>()->text = GetTextInTurn("race_bye", result.round);
    StartRoutine(Celebrate());
}

// The notes count up, a flash, the picture drops in, and then the prize.
Routine UIPopupRankingEnd::Celebrate() {
    const RaceResult result = *Race().Result();
    std::vector<Ref<SceneObject>> parts{shelf, prize->object, take, list};
    // Hidden parts, such as an empty shelf, must go first, or each would cost a pause and a pop
    // with nothing to see.
    std::erase_if(parts, [](auto& part) { return !part->Active(); });
    for (auto& part : parts) part->scale = {};
    Tween::Value(*me, 0, float(result.total), 0.5f,
                 [me = me, who = result.iconId](float notes) { me->Show(who, std::to_string(int(notes))); });
    // The count takes 0.5 seconds, so the final number stands for 0.3 before the flash.
    co_await Seconds(0.8);
    flash->SetActive(true);
    SoundManager::PlayEffect(SoundId::EFFECT_quest_clear);
    Tween::Fade(*flash, 0, 0.25f);
    for (auto& part : parts) {
        co_await Seconds(0.3);
        Tween::Scale(*part, 1, 0.3f).With(Ease::OutBack);
        SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    }
}

void UIPopupRankingEnd::OnClickOK() { StartRoutine(Take()); }

Routine UIPopupRankingEnd::Take() {
    // The reward is booked before anything moves, and both buttons go before the first wait, so a
    // second tap can't start this again during the flight.
    const Earned won = Race().RecieveReward();
    take->SetActive(false);
    list->SetActive(false);
    if (won) co_await won.Fly(prize->Views());
    // The ban has to be lifted before Close. After that just the town and the quests are used,
    // nothing of the popup.
    ban.reset();
    Close();
    // An update has brought more of the story while he ran.
    auto town = GameManager::GetManager<OutGameManager>();
    if (town && !QuestManager::Instance().GetReceivableQuests().empty()) town->SceneStartScheduleCheck();
}

void UIPopupRankingEnd::OnClickCheckRank() {
    if (auto result = Race().Result())
        UIManager::Instance()->OpenPopup<UIPopupRanking>(
            [=](auto& popup) { popup.ShowOther(result->list, result->place); });
}
