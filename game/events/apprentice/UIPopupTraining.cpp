/*
 * The popup of the lesson: a teacher with a counter, his lists and a letter at the end. A tap on a
 * thing goes through Hand to the manager, which takes and pays it at once; Bring then only plays
 * the flight, and Refresh shows the next state when the last flight has landed. A reward goes the
 * same way through OnClickReward and Celebrate, which opens the next list. The items keep pointers
 * to the manager's own lists and are told apart by address, so they need those lists to stay where
 * they are.
 */
#include "game/events/apprentice/UIPopupTraining.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Layout.h"
#include "engine/text/Characters.h"
#include "game/blocks/BlockInfoManager.h"
#include "game/board/BlockCountHelper.h"
#include "game/core/TextHelper.h"
#include "game/economy/UIPopupExploreDirection.h"
#include "game/events/apprentice/TrainingEventManager.h"
#include "game/platform/SoundManager.h"

REGISTER(UITrainingTeacher, counter, things)
REGISTER(UITrainingBlock, states, OnClick)
REGISTER(UITrainingItem, strip, check, lock, title, prizes, sheet, heading, things, OnClickTitle)
REGISTER(UIPopupTraining, stage, lists, gift, present, giftPrizes, letter, letterPrizes, says, signedBy, take, takeAll,
         goBoard, time, OnClickReward)

static TrainingEventManager& Training() { return TrainingEventManager::Instance(); }

// "WREN"
static std::string TeacherName() {
    const std::string& id = Training().TrainingEventInfo().teacher;
    return id.substr(id.find('_') + 1);
}

// As he says it. The captain never whispers.
static std::string Spoken(const std::string& key) {
    const std::string text = TextHelper::GetText(key);
    return TeacherName() == "KELP" ? InCapitals(text) : text;
}

static void SetPicture(SceneObject& thing, const std::string& blockID) {
    thing.Get<Image>()->SetPicture(BlockResourceResolver::GetResourceID(blockID));
}

void UITrainingTeacher::Show(const TrainingRoundData& list) {
    object->Find("Scene/Words/Text")->Get<Label>()->text = Spoken("training_desc_" + list.mid);
    for (auto place : places) place->Destroy();
    places.clear();
    // The counter fills from the left in the order of the list's map, which needn't be the order
    // in which the things were brought.
    std::vector<std::string> brought;
    for (auto& [blockID, isBrought] : list.missionBlocks)
        if (isBrought) brought.push_back(blockID);
    const int count = int(list.missionBlocks.size());
    for (int i = 0; i < count; ++i) {
        SceneObject& place = Layouts::Create(
            "apprentice/Place", counter,
            {{"coins", std::to_string(list.stepCoinReward.at(i))}, {"things", std::to_string(int(things))}});
        // Spreads the places over 580 units from -290 on: four stand at -290, -145, 0 and 145.
        place.position = {-290 + 580.f * float(i) / float(count), 2};
        places.push_back(&place);
        if (i < int(brought.size())) SetPicture(*place.Find("Thing"), brought[i]);
    }
    LightUp(int(brought.size()));
}

void UITrainingTeacher::LightUp(int step) {
    // Places before step are paid and dimmed, the one at step is marked as next. When step equals
    // their number, none is marked.
    for (int i = 0; i < int(places.size()); ++i) {
        places[i]->Find("Next")->SetActive(i == step);
        places[i]->Find("Pay")->Get<CanvasGroup>()->alpha = i < step ? 0.45f : 1;
    }
}

Routine UITrainingTeacher::Bring(std::string blockID, Vec2 from, Earned pay) {
    // Counts the pictures on the counter, not the list's marks, because the manager has already
    // marked this thing and others may still be flying. The picture is set before the first wait,
    // so a second thing brought meanwhile finds this place taken and goes to the one after it.
    const int step = int(
        std::ranges::count_if(places, [](auto place) { return place->Find("Thing")->template Get<Image>()->picture; }));
    SceneObject& thing = *places.at(step)->Find("Thing");
    // Must be read before the thing is moved to where its flight begins.
    const Vec2 to = thing.WorldPosition();
    SetPicture(thing, blockID);
    thing.SetWorldPosition(from);
    // The middle point lies halfway across and one unit above the higher end, which bends the
    // flight into an arc.
    const std::vector<Vec2> arc{from, {(from.x + to.x) / 2, std::max(from.y, to.y) + 1}, to};
    co_await Tween::Fly(thing, arc, 0.4f);
    SoundManager::PlayEffect(SoundId::EFFECT_training_block);
    Tween::Scale(thing, 0.86f, 0.07f).Yoyo(2);
    Cheer();
    LightUp(step + 1);
    // The coins have long been earned; only their flight waits until the thing has landed.
    pay.Fly(places[step]->Find("Pay")->WorldCentre());
}

void UITrainingTeacher::Cheer() {
    auto skeleton = object->FindActive("Teacher")->Get<Skeleton>();
    skeleton->Play("happy");
    // Goes back to the skeleton's own animation once the cheer is over.
    skeleton->Queue(skeleton->animation, Skeleton::Loop);
}

void UITrainingBlock::Init(const std::string& id) {
    blockID = id;
    for (auto image : object->AllBelow<Image>(true)) image->SetPicture(BlockResourceResolver::GetResourceID(id));
    for (auto label : object->AllBelow<Label>(true)) label->text = Spoken("block_name_" + id);
}

void UITrainingBlock::CheckComplete(const TrainingRoundData& list) {
    // Compares addresses, so list must be the manager's own and not a copy.
    const bool isCurrent = Training().CurrentRoundData() == &list;
    isHere = isCurrent && list.IsRemainMissionBlock(blockID) && BlockCountHelper::CountUsableBlocks(blockID) > 0;
    // State 1 can be brought now, 0 is still lacking or belongs to a list that isn't open, 2 has
    // been brought.
    states->SetActive(isHere ? 1 : list.IsRemainMissionBlock(blockID) ? 0 : 2);
}

void UITrainingBlock::OnClick() {
    // What can't be handed over explains itself instead.
    if (isHere)
        object->GetAbove<UIPopupTraining>()->Hand(blockID, object->WorldCentre());
    else
        UIRewardIcon::tellAboutBlock(blockID);
}

void UITrainingItem::Init(const TrainingRoundData& its) {
    list = &its;
    title->text = heading->text = Spoken("training_" + list->mid);
    prizes->Show(list->reward);
    // Two in a row; more than three rows stand closer.
    const int rows = (int(list->missionBlocks.size()) + 1) / 2;
    const float pitch = rows > 3 ? 92 : 104;
    for (auto& [blockID, isBrought] : list->missionBlocks) {
        SceneObject& line = Layouts::Create("apprentice/Thing", things);
        // The number of lines so far is this one's index, so it must be read before the push.
        // Index 2 stands on the left of the second row, at -1.5 * pitch.
        line.position = {lines.size() % 2 ? 160.f : -160.f, -pitch * (float(lines.size() / 2) + 0.5f)};
        lines.push_back(line.Get<UITrainingBlock>());
        lines.back()->Init(blockID);
    }
    openHeight = float(rows) * pitch + 84;
    Refresh();
}

void UITrainingItem::Refresh() {
    auto current = Training().CurrentRoundData();
    check->SetActive(list->isRewarded);
    // Lists after the open one are locked. When all are paid there is no open one, and nothing is
    // locked.
    lock->SetActive(current && current->round < list->round);
    prizes->object->Get<CanvasGroup>()->alpha = list->isRewarded ? 0.45f : 1;
    for (auto line : lines) line->CheckComplete(*list);
}

void UITrainingItem::SetEnable(bool open, bool animated) {
    strip->SetActive(!open);
    sheet->SetActive(open);
    const float height = open ? openHeight : 70;
    // Only the height glides; strip and sheet change places at once.
    if (animated)
        Tween::To(*object, object->size.y, height, 0.3f).With(Ease::OutCubic);
    else
        object->size.y = height;
}

void UITrainingItem::OnClickTitle() { object->GetAbove<UIPopupTraining>()->OnClickRound(*this); }

void UIPopupTraining::Init() {
    const TrainingEventData& week = Training().TrainingEventInfo();
    SetTitle(TextHelper::GetText(week.teacher + "_title"));
    time->CountTo(Training().End());
    teacher = Layouts::Create("apprentice/" + week.teacher, stage).Get<UITrainingTeacher>();
    // The gift comes from the popup's layout but has to stand on the counter of whichever teacher
    // is there.
    gift->SetParent(teacher->object->Find("Counter"));
    for (auto& list : week.rounds) {
        items.push_back(Layouts::Create("apprentice/List", lists).Get<UITrainingItem>());
        items.back()->Init(list);
    }
    says->text = TextHelper::GetText("apprentice_bye_" + TeacherName());
    signedBy->text = TextHelper::GetText("character_name_CHAR_" + TeacherName());
    // Needs the teacher and all items in place, as it goes through both.
    Refresh();
    // Unfolds the open list without a glide; when all are paid every list stays folded.
    for (auto item : items) item->SetEnable(&item->Round() == Training().CurrentRoundData(), false);
    StartRoutine(Watch());
}

Routine UIPopupTraining::Watch() {
    // What lies on the board can change while the popup is open, so the items look again every
    // half second.
    for (;; co_await Seconds(0.5))
        for (auto item : items) item->Refresh();
}

// The open list's things stand on the counter, and what it brings at its end. The last one's are in the letter.
void UIPopupTraining::Refresh() {
    auto& rounds = Training().TrainingEventInfo().rounds;
    auto current = Training().CurrentRoundData();
    // When all are paid the last list stays on show. This needs at least one list.
    const TrainingRoundData& shown = current ? *current : rounds.back();
    // True from the last thing brought, also after the reward: the letter first offers takeAll,
    // and once it's paid has no prizes and shows goBoard instead.
    const bool isLast = &shown == &rounds.back() && shown.IsComplete();
    teacher->Show(shown);
    gift->SetActive(!isLast);
    present->SetActive(!shown.IsComplete());
    giftPrizes->Show(shown.reward);
    take->SetActive(shown.IsComplete());
    letter->SetActive(isLast);
    lists->SetActive(!isLast);
    letterPrizes->Show(current ? shown.reward : Rewards());
    takeAll->SetActive(isLast && current);
    goBoard->SetActive(!takeAll->Active());
    for (auto item : items) item->Refresh();
}

void UIPopupTraining::OnClickRound(UITrainingItem& tapped) {
    auto current = Training().CurrentRoundData();
    // Locked lists stay shut, while paid ones may be looked at again.
    if (current && tapped.Round().round > current->round) return;
    SoundManager::PlayEffect(SoundId::EFFECT_popup_explore_open);
    // Touches only items whose state differs, so the tapped one opens, the one that was open
    // folds, and the rest don't start a tween.
    for (auto item : items)
        if (item->RoundEnable() != (item == &tapped)) item->SetEnable(item == &tapped, true);
}

void UIPopupTraining::Hand(const std::string& blockID, Vec2 from) {
    // Nothing flies if the manager refuses, for instance when the block has gone from the board
    // since the last look.
    if (const Earned won = Training().SetMissionBlock(blockID)) StartRoutine(Bring(blockID, from, won));
}

Routine UIPopupTraining::Bring(std::string blockID, Vec2 from, Earned won) {
    // Shows the thing as brought before the flight, so that it doesn't invite a second tap.
    for (auto item : items) item->Refresh();
    ++onTheWay;
    co_await teacher->Bring(blockID, from, won);
    // Only the last flight to land may go on to Refresh, because that rebuilds the counter and
    // would destroy places to which things are still flying.
    if (--onTheWay > 0 || !Training().CurrentRoundData()->IsComplete()) co_return;
    SoundManager::PlayEffect(SoundId::EFFECT_training_roundclear);
    Refresh();
}

void UIPopupTraining::OnClickReward() {
    if (const Earned won = Training().ReceiveReward()) StartRoutine(Celebrate(won));
}

Routine UIPopupTraining::Celebrate(Earned won) {
    // The reward is already booked; the popup behind changes only after this one has closed.
    co_await WaitForPopupClose(UIPopupExploreDirection::Open(ExploreDirectionType::REWARD_TRAINING_ROUND_ALLCLEAR, won,
                                                             "", "CHAR_" + TeacherName()));
    SoundManager::PlayEffect(SoundId::EFFECT_training_check);
    Refresh();
    for (auto item : items)
        if (&item->Round() == Training().CurrentRoundData()) OnClickRound(*item);
}
