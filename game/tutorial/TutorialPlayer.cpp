/*
 * Plays one lesson at a time on a stage laid over the UI. Launch creates the stage and starts Run,
 * which awaits the lesson's routine; that end, or a tap on skip, leads to End, which remembers the
 * lesson and lets the stage fade before it is destroyed. While it runs, the lesson only sets
 * goals: what is open to view, what is said, and the way of the hand. LateUpdate moves the picture
 * towards them each frame. Lessons repeat the same calls every frame, so Say and Point must do
 * nothing when nothing has changed.
 */
#include "game/tutorial/TutorialPlayer.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"
#include "game/core/AppEventName.h"
#include "game/core/Features.h"
#include "game/core/GameManager.h"
#include "game/core/TextHelper.h"
#include "game/town/quests/QuestManager.h"
#include "game/tutorial/TutorialManager.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/UIDialog.h"
#include "game/ui/UIManager.h"
#include "game/ui/Unasked.h"

REGISTER(TutorialPlayer, hole, speech, sill, bubble, pointer, hand, finger, touch, frame, goal, arrow, skip, scenery,
         veil, speaker, text, Skip)

static const bool connected = Features::isTutorialPlaying.Set([] { return TutorialPlayer::IsPlaying(); });

bool TutorialPlayer::Launch(const Lesson& lesson) {
    const bool isLeaving = GameManager::GetManager()->IsSceneChanging();
    // One stage at a time, and none during a scene change, which would take it away at once.
    if (isLeaving || IsPlaying() || !TutorialManager::Instance().CanPlay(lesson.id)) return false;
    auto stage = AddressableInstantiator::Instantiate<TutorialPlayer>("TutorialPlayer", UIManager::Instance()->object);
    if (!stage) return false;
    stage->running = stage->StartRoutine(stage->Run(lesson));
    return true;
}

Routine TutorialPlayer::Play(Lesson lesson) {
    if (Launch(lesson)) co_await Until([] { return !IsPlaying(); });
}

Routine TutorialPlayer::Run(Lesson lesson) {
    // The lesson is held by value, because its play function must outlive the caller's copy for as
    // long as the routine runs.
    id = lesson.id;
    CanSkip(lesson.canSkip);
    // Noted before the first Say, which moves the figure and brings it back to this place.
    standsAt = speaker->object->position;
    LetWisherSpeak();
    HandOff();
    co_await NextFrame(); // whoever launches it may still be busy with what it shows
    co_await Contain("The lesson " + id, lesson.play(*this));
    End();
}

void TutorialPlayer::End() {
    Remember();
    Unasked::Rest(); // nobody wants to be asked anything right after a lesson
    running.Stop();
    if (UIDialog::IsTalking()) UIDialog::Current()->object->Destroy();
    Rest();
    // A routine of its own, since the lesson's has just been stopped. It waits fadeSeconds, just
    // what LateUpdate needs to fade from 1 to 0.
    StartRoutine(Leave());
}

Routine TutorialPlayer::Leave() {
    co_await Seconds(fadeSeconds);
    object->Destroy();
}

void TutorialPlayer::Destroyed() {
    if (!Run::Ending() && steps > 0) Remember(); // it went with its scene
}

// Whoever is cut off earlier has it again.
void TutorialPlayer::CountStep() {
    // A Talk and two different hints make three. Saving at the third step, not at the end, keeps
    // the lesson from returning after a killed game.
    if (++steps == 3) Remember();
}

void TutorialPlayer::Remember() {
    // Lessons without an id, such as the reminder of merging, may come again.
    if (!id.empty()) TutorialManager::Instance().MarkPlayed(id);
}

Routine TutorialPlayer::Guide(std::function<bool()> show, double patience) {
    // Gaps shorter than patience are bridged with the hand put away: at a patience of 2, a show
    // that fails for 1.5 seconds and then succeeds starts the count anew. A show that never
    // succeeds ends it as well.
    for (double idleSince = Time::now;; co_await NextFrame()) {
        if (show())
            idleSince = Time::now;
        else if (Time::now - idleSince > patience)
            co_return;
        else
            HandOff();
    }
}

Routine TutorialPlayer::Talk(std::string sheet) {
    CountStep();
    HandOff();
    speech->SetActive(false);
    // The next hint is then spoken even if it has the same key as the last, and without the pause
    // between two hints.
    said.reset();
    isBright = false;
    co_await Until([] { return !UIDialog::Current(); }); // the last one may still be leaving
    const auto lines = UIDialog::Read("DialogExcel.Tutorial_Normal, " + sheet);
    // The last speaker named in the sheet stays for the hints that follow.
    for (auto& line : lines)
        if (!line.spineName.empty()) SetSpeaker(line.spineName);
    UIDialog::Play(lines);
    if (isShown && object->LocalRect().Overlaps(opening)) PlaceDialogue();
    co_await Until([] { return !UIDialog::IsTalking(); });
}

// Where it covers nothing of what it is about: above it, if that is low and small.
void TutorialPlayer::PlaceDialogue() {
    constexpr float lower = 28, box = 220, speakers = 400;
    const Rect screen = object->LocalRect();
    const float top = screen.min.y + lower + box + speakers;
    // Measured from the screen's lower edge, with y growing upwards. On a screen from -800 to 800,
    // something reaching up to -400 gives 396, which puts the box at -376, 24 above it.
    const float up = opening.max.y + 24 - screen.min.y - lower;
    const bool fits = top + up < screen.max.y;
    if (auto dialogue = UIDialog::Current()) dialogue->StandBack(opening.min.y < top && fits ? up : 0);
}

void TutorialPlayer::CanSkip(bool can) { skip->object->SetActive(can); }

void TutorialPlayer::Skip() {
    // The lesson is over and the stage is fading; a second tap must not end it twice.
    if (running.Done()) return;
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_ALL_SKIP_ON, id);
    UIManager::Instance()->ClosePopupAll();
    End();
}

void TutorialPlayer::Open(const SceneObject& area, float margin, const SceneObject* andThis) {
    isShown = true;
    leadsInto = area.GetAbove<UIPopupBase>();
    auto placeOf = [this](const SceneObject& thing, float around) {
        // From the thing's own coordinates to the stage's, whatever the scale of either.
        const Matrix place = object->WorldPlace().Inverse() * thing.WorldPlace();
        const Rect rect = thing.LocalRect().Grown(around); // some phones show the board smaller
        return Rect{place * rect.min, place * rect.max};
    };
    // The first opening appears in place; later ones are glided to by LateUpdate.
    const bool isFirst = opening == Rect::None();
    opening = placeOf(area, margin);
    if (andThis) {
        const Rect more = placeOf(*andThis, 8);
        opening = opening.With(more.min).With(more.max);
    }
    if (!isFirst) return;
    hole->position = opening.Centre();
    hole->size = opening.Size();
}

void TutorialPlayer::OpenPanel(const UIPopupBase& popup) {
    Open(*popup.object->Find("Panel"), 30, popup.object->Find("Panel/Title"));
}

void TutorialPlayer::Dim() {
    isShown = true;
    leadsInto = UIManager::Instance()->GetTopPopup();
    hole->position = {0, 1800}; // above every screen
    // An opening without size, out of sight, leaves the whole screen dimmed. As it counts as the
    // first, the next Open glides in from there.
    opening = Rect::Around(hole->position, {});
}

void TutorialPlayer::LetWisherSpeak() {
    if (auto quest = QuestManager::Instance().GetCurrentQuest()) SetSpeaker(quest->characterID);
}

void TutorialPlayer::Say(const std::string& key, bool speakerShown) {
    if (said == key) return;
    isSpeakerShown = speakerShown;
    static PerRun<std::map<std::string, int>> timesSaid;
    const float pause = said ? 1 : 0;
    showsFrom = Time::now + pause;
    said = key;
    CountStep();
    // A hint is spoken the first two times; from the third, or once its key is marked as played,
    // the hand alone shows it and the veil lifts. An empty key isn't counted.
    isBright = key.empty() || ++(*timesSaid)[key] > 2 || !TutorialManager::Instance().CanPlay(key);
    speech->SetActive(!isBright);
    if (isBright) return;
    if (!speaks.empty()) speaker->SetFigure(speaks);
    speaker->Play("idle", Skeleton::Loop);
    text->text = TextHelper::GetText(key);
    bubble->scale = {};
    Tween::Scale(*bubble, 1, 0.25f).Delay(pause).With(Ease::OutBack);
    SceneObject& figure = *speaker->object;
    figure.position = standsAt - Vec2{0, 300};
    Tween::Move(figure, standsAt, 0.25f).Delay(pause).With(Ease::OutCubic);
}

// Below what is shown if there is room, for the player has read what stands above it, or else above. Behind something
// wide the speaker leans on it. On a desk there is room to stand beside things in the corners.
void TutorialPlayer::PlaceSpeech() {
    // With the screen's lower edge at -800, an opening whose lower edge is at -300 has the speech
    // at -670. At -500 it would be at -870, under the limit of -790, so it goes above if the
    // opening's centre is in the lower half.
    const float lowest = object->LocalRect().min.y + 10, below = opening.min.y - 370;
    const bool isAbove = opening.Centre().y < 0 && below < lowest;
    const float share = std::min(1.f, opening.Size().x / 690);
    const bool leans = isAbove && share > 0.8f;
    speech->position.y = isAbove ? opening.max.y + (leans ? 4 : 20) : std::max(lowest, below);
    // Up to a width of 720 the speech stays centred; at 1200 it may move 240 to either side.
    const float room = std::max(0.f, object->LocalRect().Size().x / 2 - 360);
    speech->position.x = std::clamp(opening.Centre().x, -room, room);
    speech->scale = leans ? Vec2{share, share} : Vec2{1, 1};
    sill->SetActive(!leans && !isSpeakerShown);
    speaker->object->Parent()->SetActive(!isSpeakerShown);
    // Last, as it overrides the height chosen above: the bubble itself is level with the opening's
    // centre.
    if (isSpeakerShown) speech->position.y = opening.Centre().y - bubble->position.y;
}

bool TutorialPlayer::ShowButton(const SceneObject* button, const std::string& key, float margin) {
    if (!button || !button->ActiveInTree()) return false;
    Open(*button, margin);
    Say(key);
    ShowTap(*button);
    return true;
}

void TutorialPlayer::ShowTap(Vec2 at) {
    frame->SetActive(false);
    goal->SetActive(false);
    arrow->SetActive(false);
    Point(at, at);
}

// Two that stand side by side have one frame around them, and an arrow from one to the other.
void TutorialPlayer::ShowPull(Vec2 start, Vec2 end) {
    const Matrix place = object->WorldPlace().Inverse();
    const Vec2 way = place * end - place * start;
    // At 80 apart, the one frame sits halfway and is 80 longer; at 200, frame and goal each
    // surround one end.
    const bool isShort = way.Length() < 100;
    frame->SetActive(true);
    goal->SetActive(!isShort);
    arrow->SetActive(isShort);
    frame->position = place * start + (isShort ? way / 2 : Vec2());
    frame->size = goal->size + (isShort ? Vec2{std::abs(way.x), std::abs(way.y)} : Vec2());
    goal->position = place * end;
    arrow->position = place * start;
    arrow->turn = std::atan2(way.y, way.x) * 57.29578f;
    // Pointing left turns the arrow by about 180 degrees, so it is mirrored to stay upright.
    arrow->scale.y = way.x < -1 ? -1 : 1; // it never hangs upside down
    Point(start, end);
}

std::optional<std::pair<Vec2, Vec2>> TutorialPlayer::HandsWay() const {
    const bool isCovered = scenery->object->Get<SortingGroup>()->order < 0;
    if (!IsSeen() || isCovered || !pointer->Active()) return {};
    return std::pair{from, to};
}

// First the player sees what he has just done.
bool TutorialPlayer::IsSeen() const { return isShown && Time::now >= showsFrom; }

void TutorialPlayer::Point(Vec2 start, Vec2 end) {
    // Starting anew each frame would hold the hand at the beginning of its movement.
    if (pointer->Active() && start == from && end == to) return;
    from = start;
    to = end;
    pointsSince = Time::now;
    // The left one, or from beside it, where the other would be outside the screen.
    const Vec2 target = object->WorldPlace().Inverse() * to;
    // Near the lower edge the hand is turned by 120 degrees towards the side with more room;
    // higher up it is only mirrored, beyond 250 to the right.
    const bool isLow = target.y < object->LocalRect().min.y + 140, isLeft = isLow ? target.x < 0 : target.x > 250;
    hand->scale.x = isLeft ? -1 : 1;
    turnThere = isLow ? -120 * hand->scale.x : 0;
    pointer->SetActive(true);
}

void TutorialPlayer::LateUpdate() {
    scenery->object->Get<SortingGroup>()->order = leadsInto == UIManager::Instance()->GetTopPopup() ? 0 : -1;
    auto fade = [step = Time::delta / fadeSeconds](CanvasGroup& what, bool in) {
        // Clamping the goal to one step around the present value moves it evenly: from 0.5 with a
        // step of 0.1, it goes to 0.6 or 0.4.
        what.alpha = std::clamp(float(in), what.alpha - step, what.alpha + step);
        what.touchable = in;
    };
    fade(*scenery, IsSeen());
    fade(*veil, !isBright);
    // From the screen's edge: if it faded in, the number beneath would shine through.
    const bool canSkip = IsSeen() || UIDialog::IsTalking();
    float& inside = skip->object->pivot.x;
    inside = std::clamp(float(canSkip), inside - Time::delta / fadeSeconds, inside + Time::delta / fadeSeconds);
    skip->alpha = inside > 0;
    skip->touchable = canSkip || running.Done(); // a second tap isn't meant for what lies beneath

    // The exponential makes the glide independent of the frame rate: one frame at 30 a second
    // covers 37%, as do two at 60 with 21% of the rest each.
    const float share = 1 - std::exp(-14 * Time::delta);
    hole->position = Mix(hole->position, opening.Centre(), share);
    hole->size = Mix(hole->size, opening.Size(), share);
    PlaceSpeech();

    MoveHand();
}

// It comes down, touches, and lets go, again and again; to pull something it takes its way in between.
void TutorialPlayer::MoveHand() {
    constexpr float down = 0.25f, up = 0.15f, pause = 0.3f;
    const bool pulls = from != to;
    // A tap takes 0.82 seconds a round, a pull 1.7.
    const float held = pulls ? 1 : 0.12f, round = down + held + up + pause;
    const float time = float(Time::now - pointsSince), moment = std::fmod(time, round);
    // Rises over down, stays at 1 while held, falls over up; in the pause the second term is
    // negative and the clamp gives 0.
    const float pressed = std::clamp(std::min(moment / down, (down + held + up - moment) / up), 0.f, 1.f);
    const float along = std::clamp((moment - down) / held, 0.f, 1.f);
    hand->SetWorldPosition(Mix(from, to, along * along * (3 - 2 * along)));
    hand->turn = turnThere * (pulls ? along : 1);
    // A pull fades out at the end of its round and in again at the next, which hides the jump back
    // to the start.
    hand->Get<CanvasGroup>()->alpha = pulls ? std::min({1.f, moment * 6, (round - moment) * 6}) : 1;
    finger->position = Vec2{12, -30} * (1 - pressed);
    touch->Get<CanvasGroup>()->alpha = pressed;
    touch->scale = Vec2{1, 1} * (1.8f - 0.8f * pressed);
    pointer->Get<CanvasGroup>()->alpha = std::min(1.f, time * 4);
}
