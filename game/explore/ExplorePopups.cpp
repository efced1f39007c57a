/*
 * Fills the popups around a trip: the gate before it, the one about a neighbour, and those that
 * show what came home. The gate starts the trip through ExploreInfoManager, while the two for
 * coming home only show a Homecoming that they are handed. Each must be filled by its own method
 * before the player can use it. Places are drawn and described by the same few helpers here, so
 * they look alike in each popup.
 */
#include "game/explore/ExplorePopups.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/scene/Layout.h"
#include "engine/scene/Steps.h"
#include "engine/ui/Button.h"
#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/explore/UIPopupExplore.h"
#include "game/platform/SoundManager.h"
#include "game/ui/UIManager.h"

REGISTER(UIPopupExploreGo, gate, send, time, back, OnClickSend)
REGISTER(UIPopupExploreCharacterInfo, figure, says, places)
REGISTER(UIPopupExploreBack, place)
REGISTER(UIPopupFindNewArea, scenery, card)

static auto& Explore() { return ExploreInfoManager::Instance(); }

// A path that the card lacks is passed over, so that one set of facts serves cards with different
// lines.
static void Write(SceneObject& card, const char* path, const std::string& text) {
    if (auto object = card.Find(path)) object->Get<Label>()->text = text;
}

// From near, so its kettle steams.
static void ShowPlace(const CAreaInfo& area, SceneObject* parent) {
    SceneObject& place = Layouts::Create("explore/places/" + area.id, parent);
    for (auto steam : place.AllBelow<AnimationPlayer>()) steam->Play();
}

void ExploreFacts::Show(SceneObject& card, const CAreaInfo& area) {
    Write(card, "Title/Text", area.Name());
    Write(card, "Text", TextHelper::GetText(area.id + "_info"));
    if (auto things = card.Find("Things")) things->Get<UIRewardRow>()->Show(area.GetAllRewards());
    // The list needs at least one number; with just one, it is both the least and the most.
    Write(card, "Facts/Count/Text",
          TextHelper::GetFormatText("explore_count", area.jsonReward_count.front(), area.jsonReward_count.back()));
    Write(card, "Facts/Time/Text", TimeFormatter::ToNonZeroText(area.time));
    Write(card, "Facts/Free/Text", TextHelper::GetText("fee_free"));
}

void ExploreFacts::ShowTries(SceneObject& card) {
    int tries = 0;
    // Counts from 0: after 3 failed searches the places 0, 1 and 2 are at step 1 and the others at
    // step 0.
    for (SceneObject* place : card.Find("Tries/Places")->Children())
        Steps::Set(*place, tries++ < Explore().GetFailedSearches());
}

// Keeps pointers to both rows, which OnClickSend and SeeOff follow without a check, so this must
// come first.
void UIPopupExploreGo::InitExploreInfo(const CAreaInfo& where, const CCharacterInfo& who) {
    area = &where;
    character = &who;
    SetTitle(area->Name());
    if (!area->IsFindNew()) ShowPlace(*area, gate->Find("Place"));
    gate->Find("Mist")->SetActive(area->IsFindNew());
    UIExploreCharacter::CreateFigure("explore/Packed", *character, *gate->Find("Who"));
    time->text = TimeFormatter::ToNonZeroText(area->time);
    // Added up in UTC and only then turned into local time, so a change of the clocks during the
    // trip is reckoned in.
    const DateTime then = (TimeManager::Instance().GetUtcNow() + TimeSpan::FromSeconds(area->time)).ToLocal();
    back->text = TextHelper::GetFormatText("explore_go_back", Culture::ShortTime(then));
}

void UIPopupExploreGo::OnClickSend() {
    // SeeOff holds a ban on closing, so a second click while she walks ends here.
    if (IsCloseBanned() || IsClosing()) return;
    // The trip has begun before she is seen off; the walk is only for the eye. If it can't begin,
    // the popup just closes.
    if (Explore().StartExplore(*area, *character))
        StartRoutine(SeeOff());
    else
        Close();
}

// She turns round and walks up the way, as long as the player watches.
Routine UIPopupExploreGo::SeeOff() {
    constexpr float seconds = 1.2f;
    // Optional, so that it can be lifted before the routine ends.
    std::optional<CloseBan> ban(*this);
    send->SetActive(false);
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    SceneObject& who = *gate->Find("Who");
    who.DestroyChildren();
    SceneObject& walker = UIExploreCharacter::CreateFigure("explore/GoingOut", *character, who);
    walker.scale = {0.62f, 0.62f};
    auto& path = *gate->Find("Way");
    // Flies from where she stands past the middle stone to the first child, the far end. With 7
    // stones these are the children 3 and 0.
    Tween::Fly(
        walker,
        {walker.WorldPosition(), path.Child(path.ChildCount() / 2)->WorldPosition(), path.Child(0)->WorldPosition()},
        seconds)
        .With(Ease::InOutSine);
    // Shrinks for as long as the flight lasts, as if she went far away; waiting for this one is
    // enough for both.
    co_await Tween::Scale(walker, 0.12f, seconds).With(Ease::OutQuad);
    // Must come before Close, which would otherwise meet our own ban.
    ban.reset();
    Close();
}

void UIPopupExploreCharacterInfo::Show(const CCharacterInfo& character) {
    SetTitle(character.Name());
    figure->SetFigure(character.characterID);
    says->text = TextHelper::GetText(character.characterID + "_info");
    // Lists only places that are open and have him among their explorers; the search isn't a
    // place, so it's left out.
    for (auto& area : Explore().GetAreaInfos()) {
        if (area.IsFindNew() || !Explore().IsOpen(area)) continue;
        if (!std::ranges::count(area.jsonExplore_char, character.characterID)) continue;
        SceneObject& goal = Layouts::Create("explore/Goal", places, {{"place", area.id}});
        // The reference is to a row of the manager's table, not to something of this loop, so it
        // still holds when the click comes.
        goal.Get<Button>()->click.Add(this, [this, &area] {
            if (IsClosing()) return;
            Close();
            auto map = UIManager::Instance()->FindPopup<UIPopupExplore>();
            if (map && map->CurrentSelectArea() != &area) map->OnClickAreaItem(&area);
        });
    }
}

// Needs a Homecoming with character and area set; both are null if nobody was back.
void UIPopupExploreBack::Show(const ExploreInfoManager::Homecoming& home) {
    character->SetFigure(home.character->characterID);
    ShowPlace(*home.area, place);
    CompleteDirection(ExploreDirectionType::REWARD_BLOCK, home.won, home.area->id + "_title");
    SetTitle(TextHelper::GetFormatText("explore_back", home.character->Name()));
}

// Null in `found` means a search that met only mist. It chooses the step, the texts and whether
// the card tells of the new place or counts the tries so far.
void UIPopupFindNewArea::SetResult(const ExploreInfoManager::Homecoming& home) {
    character->SetFigure(home.character->characterID);
    Steps::Set(*object, home.found != nullptr);
    CompleteDirection(ExploreDirectionType::REWARD_BLOCK, home.won,
                      home.found ? home.found->id + "_info" : "explore_mist_info");
    SetTitle(TextHelper::GetText(home.found ? "explore_found" : "explore_mist"));
    if (home.found) {
        ShowPlace(*home.found, scenery->Find("Place"));
        ExploreFacts::Show(*card, *home.found);
    } else {
        character->Play("think", Skeleton::Loop);
        Write(*card, "Title/Text", TextHelper::GetText("explore_mist_title"));
        ExploreFacts::ShowTries(*card);
    }
}
