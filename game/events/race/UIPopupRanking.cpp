/*
 * Shows a race as a podium and a scrolling list of lanes, beside a shelf of prizes and the open
 * wishes, with RankingManager as the source of the state. Init builds the shelf and the wishes,
 * and Refresh, which runs at its end and again on LiveEvent::changed, has Show rebuild the lanes.
 * Two numbers carry the movement: goal is the player's place in the list shown last, and place is
 * the fractional one at which he is drawn. Show sets goal, Overtake lets place run towards it, and
 * LateUpdate lays out the lanes from both.
 */
#include "game/events/race/UIPopupRanking.h"

#include "engine/scene/Layout.h"
#include "engine/text/RichText.h"
#include "engine/ui/ProgressBar.h"
#include "game/core/TextHelper.h"
#include "game/events/race/RankingManager.h"
#include "game/events/race/UIPopupRankingAsk.h"
#include "game/platform/SoundManager.h"
#include "game/server/NetworkManager.h"
#include "game/town/OutGameManager.h"

#include <numbers>

REGISTER(UIRaceRunner, picture, notes, hearts, OnClick)
REGISTER(UIRaceLane, place, who, runner, prize, team, own)
REGISTER(UIRaceStep, things, prizes, score, taken, take, OnClickRecieve)
REGISTER(UIRaceWish, first, second, ready, notes)
REGISTER(UIPopupRanking, time, best, podium, lanes, view, waiting, mine, shelf, wishes, leave, merge, tabs,
         OnClickGiveUP)

static RankingManager& Race() { return RankingManager::Instance(); }

static constexpr int onPodium = 3;
static constexpr float laneHeight = 92;

void UIRaceRunner::Show(int character, const std::string& text) {
    picture->SetPicture(Race().CharacterPicture(character));
    notes->text = text;
}

// Half a sine wave, so the picture ends at height 0 again, where it began.
void UIRaceRunner::Hop(float height) {
    Tween::Value(*this, 0, std::numbers::pi_v<float>, 0.3f,
                 [=, this](float way) { picture->object->position.y = height * std::sin(way); });
}

void UIRaceRunner::OnClick() {
    Hop(24);
    hearts->Play();
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
}

// The server has the neighbours run along where players are missing, and names the key of their name.
static std::string NameOf(const RankBoardData& player) {
    return player.GameID.starts_with("neighbour_") ? TextHelper::GetText(player.Name) : AsWritten(player.Name);
}

void UIRaceLane::Show(const RankBoardData& player, int most, bool isMe) {
    who->text = NameOf(player);
    runner->Show(player.Kind, std::to_string(player.Total));
    // The leader stands at 490 and somebody with half as many notes at 390. While nobody has a
    // note, the 1 keeps this from dividing by zero.
    if (place) runner->object->position.x = 290 + 200 * float(player.Total) / float(std::max(most, 1));
    SetPlace(player.No);
    if (own) own->SetActive(isMe);
}

void UIRaceLane::SetPlace(int to) {
    // LateUpdate comes here frame after frame, so text and prize are set anew only when the place
    // has changed.
    if (std::exchange(no, to) == to) return;
    if (place) place->text = std::to_string(no);
    const auto prizes = Race().PersonalRewards(Race().RankingInfo().round);
    // Prizes are found by position, the first place at index 0. A place of 0 wraps round to a huge
    // index and so gets no prize, like those beyond the end of the list.
    const size_t index = size_t(no) - 1;
    prize->Show(index < prizes.size() ? prizes[index]->jsonRewards : Rewards());
}

void UIRaceLane::SetEmpty(bool isEmpty) {
    team->SetActive(!isEmpty);
    who->object->SetActive(!isEmpty);
}

void UIRaceStep::Init(int its) {
    step = its;
    score->text = std::to_string(Race().Shelf().at(step)->score);
    prizes->Show(Race().Shelf().at(step)->jsonRewards);
    Refresh();
}

void UIRaceStep::Refresh() {
    const bool isTaken = Race().IsTaken(step);
    taken->SetActive(isTaken);
    take->SetActive(!isTaken && Race().IsReached(step));
    things->alpha = isTaken ? 0.5f : 1;
}

void UIRaceStep::OnClickRecieve() {
    const Earned won = Race().ReceiveStep(step);
    if (!won) return;
    won.Fly(prizes->Views());
    SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
    Refresh();
    // Reaches UIPopupRanking::Refresh too, which brings the other steps and the mark on the tab up
    // to date.
    LiveEvent::changed();
}

void UIRaceWish::Show(const MissionInfo& mission) {
    const auto [hasFirst, hasSecond] = MissionGiver::HasBlocks(mission);
    first->Show(mission.conditionFirstBlockID, hasFirst);
    second->Show(mission.conditionSecondBlockID, hasSecond);
    ready->SetActive(hasFirst && hasSecond);
    if (notes) notes->text = std::to_string(Race().NotesFor(mission));
}

void UIPopupRanking::Init() {
    const int boards = 4;
    for (int step = 0; step < int(Race().Shelf().size()); ++step) {
        steps.push_back(Layouts::Create("race/Reward", shelf->Find("Steps")).Get<UIRaceStep>());
        // Four to a row: step 0 goes to x -79 in the upper row, step 2 to 237, and step 3 begins
        // the lower row at -237.
        const int at = step + 1; // the first place is the runner's
        steps.back()->object->position = {-237 + 158.f * float(at % boards), 118 - 236.f * float(at / boards)};
        steps.back()->Init(step);
    }
    for (auto mission : Race().GetOpenMissions())
        Layouts::Create("race/OwnWish", wishes).Get<UIRaceWish>()->Show(*mission);
    StartRoutine(Bob());
    // Has to be read before Refresh, since CountNotes overwrites the saved number with the new
    // total.
    notes = float(Race().RankingInfo().preGroupTotalPoint);
    FillShelf(int(notes));
    tabs->onFocus = {this, [this](int) { CountNotes(); }};
    leave->SetActive(Race().CanLeave());
    LiveEvent::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void UIPopupRanking::ShowOther(const std::vector<RankBoardData>& players, int its) {
    // Must come before the tabs are hidden: their being active is what keeps a second call from
    // making the view taller again.
    if (tabs->object->Active()) view->size.y += 130; // where they were
    for (auto part : {tabs->object, tabs->pages->Child(1), time->object, leave.Get(), merge.Get()})
        part->SetActive(false);
    auto me = std::ranges::find(players, its, &RankBoardData::No);
    Show(players, me == players.end() ? nullptr : &*me);
}

void UIPopupRanking::Refresh() {
    time->CountTo(Race().End()); // another time on the wall after a flight
    // Show needs the place seen last as its start, so the new one is saved only afterwards. With a
    // goal of 0, when he is not in the list, the old one is kept.
    Show(Race().RankList(), Race().Mine(), Race().RankingInfo().preRankingNo);
    if (goal) Race().SetPreRankingNo(goal);
    best->Say(Race().BestPoint() > 0 ? std::to_string(Race().BestPoint()) : "");
    for (auto step : steps) step->Refresh();
    tabs->object->Find("Mine")->Get<UITabButton>()->SetNoti(Race().News() > 0);
    CountNotes();
}

// They arrive one by one while he looks on, after those that he has seen last.
void UIPopupRanking::CountNotes() {
    const int total = Race().TotalPoint();
    const bool isInSight = tabs->CurrentTabButtonIndex() > 0;
    // With the first tab open nothing is marked as seen, so the notes wait until he turns to
    // another one.
    if (!isInSight || total == Race().RankingInfo().preGroupTotalPoint) return;
    Race().SetPreGroupTotalPoint(total);
    SoundManager::PlayEffect(SoundId::EFFECT_pass_gauge);
    Tween::Value(*this, notes, float(total), 1, [this](float now) { FillShelf(int(std::ceil(notes = now))); });
}

void UIPopupRanking::FillShelf(int total) {
    shelf->Find("Me")->Get<UIRaceRunner>()->Show(Race().RankingInfo().iconId, std::to_string(total));
    // How many numbers have been reached, and how far it is to the next one.
    float reached = 0;
    // With prizes at 10, 30 and 60 notes, a total of 20 gives 1 + 10/20 = 1.5. The scores have to
    // rise from prize to prize, as the gap between them is the divisor.
    int before = 0;
    for (auto prize : Race().Shelf()) {
        reached += std::clamp(float(total - before) / float(prize->score - before), 0.f, 1.f);
        before = prize->score;
    }
    // The way to the first number on a board has its own length, the others are 0.252 apart. At
    // 1.5 the upper bar stands at 0.374 + 0.126 = 0.5. It is full from the third number on, and
    // what exceeds 3 goes to the lower bar.
    auto fill = [&](const char* board, float numbers, float toTheFirst) {
        const float length = numbers < 1 ? toTheFirst * numbers : toTheFirst + 0.252f * (numbers - 1);
        shelf->Find(board)->GetBelow<ProgressBar>()->SetValue(numbers >= 4 ? 1 : length);
    };
    fill("Upper", reached < 3 ? reached : 4, 0.374f);
    fill("Lower", std::max(reached - 3, 0.f), 0.121f);
}

// He sets out from where he saw himself last.
void UIPopupRanking::Show(const std::vector<RankBoardData>& players, const RankBoardData* me, int before) {
    waiting->SetActive(players.empty());
    podium->SetActive(players.size() >= onPodium);
    const int goalBefore = std::exchange(goal, me ? std::max(me->No, 1) : 0);
    // Only the first known place is set at once. Later lists leave it alone, so that a run goes on
    // from where he is drawn.
    if (!place) place = float(before ? before : goal);
    mine->SetActive(me && !IsOnPodium());
    lanes->DestroyChildren();
    if (players.empty()) return;
    const int most = players.front().Total;
    near.clear();
    for (int no = 0; auto& player : players) {
        const bool isMe = me && player.No == me->No;
        UIRaceLane& lane = ++no <= onPodium ? PodiumOf(no) : *Layouts::Create("race/Lane", lanes).Get<UIRaceLane>();
        lane.Show(player, most, isMe);
        // While his own moving lane is shown, his slot in the list stays as a gap, or he would be
        // seen twice.
        lane.SetEmpty(isMe && mine->Active());
        if (me && std::abs(player.No - goal) <= 1) near.push_back(&lane.Runner());
    }
    if (!me) return;
    auto& his = *mine->GetBelow<UIRaceLane>(true);
    his.Show(*me, most);
    near.push_back(&his.Runner());
    if (goalBefore != goal) Overtake();
}

// Both have to hold: with a goal of 2 he still counts as below the podium at 3.6, and as on it
// from just under 3.5.
bool UIPopupRanking::IsOnPodium() const { return goal <= onPodium && place < onPodium + 0.5f; }

// The first place is child 2, the second child 0 and the third child 1.
UIRaceLane& UIPopupRanking::PodiumOf(int no) const { return *podium->Child(no == 1 ? 2 : no - 2)->Get<UIRaceLane>(); }

void UIPopupRanking::Overtake() {
    ScrollTo(place);
    const float lanesToGo = std::abs(place - float(goal));
    // An earlier run would go on writing to place against the new one.
    if (run) run->Stop();
    if (lanesToGo == 0) return;
    SoundManager::PlayEffect(SoundId::EFFECT_gauge_reward);
    // Five lanes take 2 seconds, and from eight on it stays at 3.
    run = Tween::Value(*this, place, float(goal), std::min(0.4f * lanesToGo, 3.f),
                       [this](float now) { ScrollTo(place = now); })
              .With(Ease::InOutQuad)
              .Delay(0.4f);
}

void UIPopupRanking::ScrollTo(float lane) {
    constexpr int visible = 8, above = 2;
    // With 27 lanes 19 are hidden, so place 15 scrolls to 1 - 10/19, about 0.47. Up to place 5 the
    // list stays at 1. The lower bound of 1 avoids a division by zero when all lanes fit.
    const float hidden = float(std::max(lanes->ChildCount() - visible, 1));
    view->Get<ScrollView>()->SetPosition(Axis::Vertical, 1 - std::clamp((lane - onPodium - above) / hidden, 0.f, 1.f));
}

void UIPopupRanking::Started() {
    if (Race().AsksToLeave()) OnClickGiveUP();
}

// One after the other.
Routine UIPopupRanking::Bob() {
    for (size_t next = 0;; ++next) {
        co_await Seconds(0.9);
        // The index is taken after the wait, with the size of that moment, because Show may have
        // refilled the list meanwhile.
        if (!near.empty() && near[next % near.size()]) near[next % near.size()]->Hop(7);
    }
}

// His own lane sticks to the edge behind which it would vanish. Whom he has passed steps back into the next one, and
// from the first he hops onto the podium.
void UIPopupRanking::LateUpdate() {
    if (goal == 0) return;
    for (int i = 0; i < lanes->ChildCount(); ++i) {
        const int no = i + onPodium + 1;
        // On the way from 10 to 6, lanes 7 to 10 start one lane off, where those players stood
        // before. At 8.4 lane 10 is back in its slot, lane 9 is still 0.4 off and lane 8 a whole
        // one. When he falls behind, the same happens with the opposite sign.
        const float step = no > goal   ? 1 - std::clamp(float(no) - place, 0.f, 1.f)
                           : no < goal ? -std::clamp(float(no) + 1 - place, 0.f, 1.f)
                                       : 0;
        lanes->Child(i)->Get<UIRaceLane>()->SetWay(step * laneHeight);
    }
    if (!mine->Active()) return;
    const float top = view->position.y, height = view->size.y - mine->size.y;
    // How far his lane lies below the top of the view, with the scrolling taken off; place 4 is
    // the first in the list. The clamp below keeps the whole lane in sight.
    const float lane = (place - onPodium - 1) * laneHeight - lanes->Parent()->position.y - 6;
    mine->position.y = top - std::clamp(lane, 0.f, height);
    mine->GetBelow<UIRaceLane>()->SetPlace(int(std::lround(place)));
    if (!IsOnPodium()) return;
    // This also makes the next frame return early, so the hop and the sound come once. The gap
    // that Show left on the podium is filled in the same moment.
    mine->SetActive(false);
    PodiumOf(goal).SetEmpty(false);
    PodiumOf(goal).Runner().Hop(90);
    SoundManager::PlayEffect(SoundId::EFFECT_mission_clear);
}

void UIPopupRanking::OnClickGiveUP() { StartRoutine(GiveUp()); }

// For those whose story goes on.
Routine UIPopupRanking::GiveUp() {
    CloseBan ban(*this);
    const auto wants = UIPopupRankingAsk::WantsToLeave();
    if (!*co_await wants) co_return;
    // The server has to agree first. If it does not, he stays in the race and the popup stays
    // open.
    if (!*co_await NetworkManager::Instance()->SetRankLeave(Race().RankingInfo().round)) co_return;
    Race().Leave();
    Close();                                                              // what comes now is to be seen in the town
    GameManager::GetManager<OutGameManager>()->SceneStartScheduleCheck(); // whoever has waited for that may ask now
}
