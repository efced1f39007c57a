/*
 * Shows a mission with its two wished blocks and its rewards, and hands it in. Show ties the item
 * to a mission and its giver, both kept as pointers that must outlive it. Refresh derives the
 * states of the slots and of the whole item from what the giver says, and Clear ends by telling
 * the listeners of clearEvent.
 */
#include "game/town/quests/UIMissionItem.h"

#include "engine/animation/Tween.h"
#include "game/core/TextHelper.h"
#include "game/economy/GoodsIconFlight.h"
#include "game/economy/UIRewardRow.h"
#include "game/ui/UIManager.h"

REGISTER(UIMissionTargetBlock, uiBlock, looks, check)
REGISTER(UIMissionItem, title, firstTarget, secondTarget, looks, things, points, Clear)

void UIMissionTargetBlock::SetBlock(const std::string& id) {
    blockID = id;
    object->SetActive(!id.empty());
    uiBlock->SetBlock(id);
    // Needed here because SetState does nothing while the state stays the same, as with Missing at
    // the start.
    looks->SetActive(int(state));
}

void UIMissionTargetBlock::SetState(WishState to) {
    // Refresh comes often; without this the check would pop up again each time.
    if (std::exchange(state, to) == to) return;
    looks->SetActive(int(state));
    uiBlock->SetButtonEnabled(state != WishState::Ready); // a tap is for the whole note then
    if (state != WishState::Ready) return;
    check->scale = {};
    Tween::Scale(*check, 1, 0.3f).With(Ease::OutBack);
}

void UIMissionItem::Show(const MissionInfo& its, MissionGiver& whose) {
    mission = &its;
    giver = &whose;
    title->text = TextHelper::GetText(mission->TitleKey());
    firstTarget->SetBlock(mission->conditionFirstBlockID);
    secondTarget->SetBlock(mission->conditionSecondBlockID);
    for (auto row : object->AllBelow<UIRewardRow>(true)) row->Show(mission->jsonRewards);
    looks->SetActive(int(state));
    Refresh();
}

// An event may begin or end meanwhile.
void UIMissionItem::ShowPoints() {
    const auto extra = MissionGiver::points(*mission);
    for (int i = 0; i < points->ChildCount(); ++i) {
        SceneObject& slip = *points->Child(i);
        // The slips are fixed children: those without points are hidden, and points beyond the
        // last slip aren't shown.
        slip.SetActive(i < int(extra.size()));
        if (!slip.Active()) continue;
        slip.GetBelow<Image>(true)->SetPicture(extra[size_t(i)].picture);
        slip.GetBelow<Label>(true)->text = std::to_string(extra[size_t(i)].count);
    }
}

void UIMissionItem::Refresh() {
    const bool isCleared = !giver->IsOpen(*mission);
    if (!isCleared) ShowPoints();
    const auto [first, second] = MissionGiver::HasBlocks(*mission);
    // With the first block there and the second not, the first slot is Ready, the second
    // LastMissing, and the whole item LastMissing too.
    auto stateOf = [&](bool isThere, bool isOtherThere) {
        return isCleared      ? WishState::Cleared
               : isThere      ? WishState::Ready
               : isOtherThere ? WishState::LastMissing
                              : WishState::Missing;
    };
    firstTarget->SetState(stateOf(first, second));
    secondTarget->SetState(stateOf(second, first));
    const WishState now = stateOf(first && second, first || second);
    if (std::exchange(state, now) != now) looks->SetActive(int(state));
    if (things) things->grey = isCleared;
}

// They have been counted already.
void UIMissionItem::Fly(const MissionPoints& extra, Vec2 from) const {
    GoodsIconFlight flight;
    flight.picture = extra.picture;
    // Twelve points fly as five icons.
    flight.count = std::min(extra.count, 5);
    flight.from = from;
    flight.to = extra.place();
    GoodsIconFlight::PlayUI(*UIManager::Instance(), std::move(flight));
}

void UIMissionItem::Clear() {
    // Asked before the mission is cleared, so that what flies is what was on offer until then.
    const auto extra = MissionGiver::points(*mission);
    const Earned won = giver->ClearMission(mission->missionID);
    if (!won) return Refresh();
    won.Fly(object->AllBelow<UIRewardRow>().front()->Views());
    for (int i = 0; i < int(extra.size()) && i < points->ChildCount(); ++i)
        Fly(extra[size_t(i)], points->Child(i)->WorldCentre());
    // Before the event, so that listeners already find the item Cleared.
    Refresh();
    clearEvent(*this);
}
