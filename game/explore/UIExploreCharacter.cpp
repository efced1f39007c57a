/*
 * Keeps a character's figure, texts and button in step with his exploring status. Ask works out
 * look, order and seconds from the manager and Show puts them on screen, so Ask has to run first;
 * between the two the popup sorts its slots by Order. StandAt and Duck move the figure and share
 * isStanding and moving. A click on the button either fetches him home or hands him to the popup
 * above, which sends him out.
 */
#include "game/explore/UIExploreCharacter.h"

#include "engine/animation/Skeleton.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/explore/ExplorePopups.h"
#include "game/explore/UIPopupExplore.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIExploreCharacter, OnClickButton, OnClickBG)

namespace {

// How he stands there, as the steps of his layout.
enum Look { AtHome, Asked, GoingOut, ComingHome, Back, Asleep, Busy };

constexpr float standing = 112; // behind the pickets

auto& Explore() { return ExploreInfoManager::Instance(); }

} // namespace

UIExploreCharacter& UIExploreCharacter::Create(const CCharacterInfo& character, SceneObject& parent) {
    auto& slot = *CreateFigure("explore/Slot", character, parent).Get<UIExploreCharacter>();
    // Just the address is kept, so the info has to outlive the slot.
    slot.character = &character;
    return slot;
}

SceneObject& UIExploreCharacter::CreateFigure(const std::string& layout, const CCharacterInfo& character,
                                              SceneObject& parent) {
    // Whoever is no neighbour on two legs looks the same from all sides.
    const bool hasLegs = Figure::Find(character.characterID).layout == "figures/Neighbour";
    return Layouts::Create(layout, &parent,
                           {{"who", character.characterID},
                            {"leaving", hasLegs ? "figures/Leaving" : ""},
                            {"walking", hasLegs ? "figures/Townsfolk" : ""},
                            {"rise", hasLegs ? "0" : "92"}}); // or one wouldn't see her behind the fence
}

void UIExploreCharacter::Ask(const CAreaInfo* area) {
    chosen = area;
    const ExploreStatus status = Explore().GetStatus(*character);
    auto out = Explore().IsExploreingCharacter(*character);
    look = AtHome;
    switch (status) {
        case ExploreStatus::COMPLETE:
            look = Back;
            break;
        case ExploreStatus::EXPLORING:
            // With more than half of the time left he still walks away: of 600 seconds, 400 left
            // is GoingOut, 300 is ComingHome. EXPLORING counts on out not being null.
            look = Explore().GetSecondsLeft(*out) > out->time / 2 ? GoingOut : ComingHome;
            break;
        case ExploreStatus::REST:
            look = Asleep;
            break;
        case ExploreStatus::EMPTY_SEAT:
            look = Busy;
            break;
        default:
            if (chosen) look = Asked;
    }
    // One number for each Look, in the sequence of the enum: Back gets 0 and stands first, those
    // on their way 1, those at home 2, Asleep 3, Busy 4. Whoever changes the enum has to change
    // this row too.
    constexpr int orders[]{2, 2, 1, 1, 0, 3, 4};
    order = orders[look];
    // Breaks ties in Order: of those on their way, the next to return comes first, and of the
    // sleepers the next to wake.
    seconds = out ? Explore().GetSecondsLeft(*out) : Explore().GetRestSeconds(*character);
}

void UIExploreCharacter::Show() {
    Steps::Set(*object, look);
    SceneObject& what = *object->Find("Board/What");
    if (look == GoingOut || look == ComingHome) {
        SceneObject& now = *what.Find("Now");
        const Price price = Explore().GetNowCompleteCost(*Explore().IsExploreingCharacter(*character));
        now.Find("Text")->Get<Label>()->text = price.amount == 0
                                                   ? TextHelper::GetText("fee_free")
                                                   : TextHelper::GetFormatText("workshop_now", price.ToText());
        now.Find("Left/Text")->Get<Label>()->text = TimeFormatter::ToShortText(seconds);
    } else if (look == Asleep) {
        what.Find("Rest/Text")->Get<Label>()->text = TimeFormatter::ToShortText(seconds);
    }
    // Holds for Asleep and Busy because they are the last two of Look. One added behind them would
    // get the text for Busy.
    if (look >= Asleep)
        what.Find("Mood")->Get<Label>()->text = TextHelper::GetText(look == Asleep ? "explore_sleeps" : "explore_busy");
    // Of what his wish in town asks for.
    if (auto quest = QuestManager::Instance().GetCurrentQuest(); look == Busy && quest && !quest->missionInfos.empty())
        object->Find("Who/Busy/Thought/Cloud/Picture")
            ->Get<Image>()
            ->SetPicture(BlockResourceResolver::GetResourceID(quest->missionInfos[0].conditionFirstBlockID));
}

void UIExploreCharacter::StandAt(float x, bool glides) {
    // The popup calls this with each of its refreshes. Whoever stands at x already is left alone,
    // or his tweens would begin anew each time.
    const bool wasDown = !std::exchange(isStanding, true);
    if (!wasDown && x == standsAt) return;
    standsAt = x;
    for (auto& tween : moving) tween.Stop();
    moving.clear();
    // Whoever was down gets his x at once, so he rises in his new place and doesn't slide there
    // behind the fence.
    if (glides && !wasDown)
        moving.push_back(Tween::To(*object, object->position.x, x, 0.25f).With(Ease::OutQuad));
    else
        object->position.x = x;
    SceneObject& who = *object->Find("Who");
    // A Duck cut short leaves him somewhere between 112 and -128, and he rises from there.
    if (who.position.y != standing)
        moving.push_back(Tween::To(*object, who.position.y, standing, 0.25f).With(Ease::OutBack));
    object->Find("Board")->SetActive(true);
    object->SetActive(true);
}

void UIExploreCharacter::Duck(float delay) {
    // Once he is down, further calls do nothing, so a repeated refresh can't restart the delay.
    if (!std::exchange(isStanding, false)) return;
    for (auto& tween : moving) tween.Stop();
    SceneObject& who = *object->Find("Who");
    object->Find("Board")->SetActive(false);
    moving = {Tween::To(*object, who.position.y, standing - 240, 0.15f).With(Ease::InQuad).Delay(delay)};
    // The board goes at once, but the whole object waits until the figure has sunk, or he would
    // vanish in mid-air.
    moving.back().Then([this] { object->SetActive(false); });
}

// A trip under way comes before the chosen place. At home with no place chosen, a click does
// nothing.
void UIExploreCharacter::OnClickButton() {
    if (auto out = Explore().IsExploreingCharacter(*character))
        StartRoutine(FetchHome(*out));
    else if (chosen)
        object->GetAbove<UIPopupExplore>()->Send(*character);
}

// Whoever comes back by himself meanwhile costs nothing.
Routine UIExploreCharacter::FetchHome(const CAreaInfo& area) {
    // Both ask the manager anew at each use, since he may come home while the question is open.
    auto isBack = [&area] { return Explore().GetStatus(area) == ExploreStatus::COMPLETE; };
    auto price = [&area] { return Explore().GetNowCompleteCost(area); };
    // A price of 0 skips the question but still goes through NowComplete below.
    if (!isBack() && price().amount > 0) {
        Question question(TextHelper::GetFormatText("explore_now_ask", character->Name()), "workshop_film_now");
        question.no = "not_now";
        question.title = character->characterID + "_title";
        question.picture = "Map";
        question.priceNow = [=] { return isBack() ? "" : price().ToText(); };
        if (!co_await UIManager::Instance()->Ask(question)) co_return;
    }
    // isBack is asked first, so nothing is paid for someone who has returned by now.
    if (isBack() || Explore().NowComplete(area, price())) object->GetAbove<UIPopupExplore>()->Unpack(area);
}

void UIExploreCharacter::OnClickBG() {
    UIManager::Instance()->OpenPopup<UIPopupExploreCharacterInfo>([&](auto& popup) { popup.Show(*character); });
}
