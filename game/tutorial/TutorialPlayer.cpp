#include "game/tutorial/TutorialPlayer.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Time.h"
#include "engine/ui/Groups.h"
#include "game/core/Features.h"
#include "game/core/TextHelper.h"
#include "game/tutorial/TutorialManager.h"
#include "game/ui/AddressableInstantiator.h"
#include "game/ui/UIManager.h"

REGISTER(TutorialDataBase)
REGISTER(TutorialPlayer, hole, speech, sill, bubble, pointer, hand, frame, goal, arrow, speaker, text, Skip)

static const bool connected = Features::isTutorialPlaying.Set([] { return TutorialPlayer::IsPlaying(); });

bool TutorialPlayer::Launch(const ComponentType& type) {
    const std::string id(type.name);
    if (IsPlaying() || !TutorialManager::Instance().CanPlay(id)) return false;
    auto stage = AddressableInstantiator::Instantiate<TutorialPlayer>("TutorialPlayer", UIManager::Instance()->object);
    if (!stage) return false;
    TutorialManager::Instance().MarkPlayed(id);
    auto& lesson = static_cast<TutorialDataBase&>(stage->object->Add(type));
    stage->running = stage->StartRoutine(stage->Run(&lesson));
    return true;
}

Routine TutorialPlayer::Run(Ref<TutorialDataBase> lesson) {
    HandOff();
    standsAt = speaker->object->position;
    auto& group = *object->Get<CanvasGroup>();
    group.alpha = 0;
    Tween::To(group, group.alpha, 1, 0.3f);
    co_await Contain("The lesson", lesson->Play());
    End();
}

void TutorialPlayer::End() {
    running.Stop();
    object->Get<CanvasGroup>()->touchable = false;
    Tween::Fade(*object, 0, 0.2f).Then([this] { object->Destroy(); });
}

void TutorialPlayer::Open(const SceneObject& area, float margin) {
    const Matrix place = object->WorldPlace().Inverse() * area.WorldPlace();
    const Rect rect = area.LocalRect().Grown(margin); // some phones show the board smaller
    const bool isFirst = opening == Rect::None();
    opening = {place * rect.min, place * rect.max};
    if (!isFirst) return;
    hole->position = opening.Centre();
    hole->size = opening.Size();
}

void TutorialPlayer::Say(const std::string& key) {
    if (std::exchange(said, key) == key) return;
    text->text = TextHelper::GetText(key);
    bubble->scale = {};
    Tween::Scale(*bubble, 1, 0.25f).With(Ease::OutBack);
    // Above what is shown, or below if that is high up itself.
    const bool isAbove = opening.Centre().y < 0;
    speech->position.y = isAbove ? opening.max.y + 4 : opening.min.y - 370;
    sill->SetActive(!isAbove || opening.min.x > -325); // otherwise the speaker leans on the hole
    SceneObject& figure = *speaker->object;
    figure.position = standsAt - Vec2{0, 300};
    Tween::Move(figure, standsAt, 0.25f).With(Ease::OutCubic);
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
    const bool isShort = way.Length() < 100;
    frame->SetActive(true);
    goal->SetActive(!isShort);
    arrow->SetActive(isShort);
    frame->position = place * start + (isShort ? way / 2 : Vec2());
    frame->size = goal->size + (isShort ? Vec2{std::abs(way.x), std::abs(way.y)} : Vec2());
    goal->position = place * end;
    arrow->position = place * start;
    arrow->turn = std::atan2(way.y, way.x) * 57.29578f;
    arrow->scale.y = way.x < -1 ? -1 : 1; // it never hangs upside down
    Point(start, end);
}

void TutorialPlayer::Point(Vec2 start, Vec2 end) {
    if (pointer->Active() && start == from && end == to) return;
    from = start;
    to = end;
    pointsSince = Time::now;
    pointer->SetActive(true);
}

void TutorialPlayer::LateUpdate() {
    const float share = 1 - std::exp(-14 * Time::delta);
    hole->position = Mix(hole->position, opening.Centre(), share);
    hole->size = Mix(hole->size, opening.Size(), share);

    constexpr double way = 1, pause = 0.35;
    const double time = Time::now - pointsSince;
    const double along = std::min(1., std::fmod(time, way + pause) / way);
    hand->SetWorldPosition(Mix(from, to, float(along * along * (3 - 2 * along))));
    pointer->Get<CanvasGroup>()->alpha = std::min(1.f, float(time) * 4);
}
