/*
 * Lets the things of the town answer taps. TownTaps looks for the foremost thing under the
 * pointer, squashes it and calls OnClick on the InteractionObject that belongs to it, if there is
 * one. That starts React, which each kind of thing fills in its own way. Further taps are dropped
 * until React has ended, so the waits at its end are what keeps a thing quiet afterwards.
 */
#include "game/town/InteractionObject.h"

#include "engine/animation/Skeleton.h"
#include "engine/animation/TimeLine.h"
#include "engine/base/Finally.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"
#include "game/core/LocalizationManager.h"
#include "game/core/SceneManager.h"
#include "game/platform/SoundManager.h"
#include "game/town/OutGameManager.h"
#include "game/town/OutGameObject.h"
#include "game/town/quests/QuestManager.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/ShortMessage.h"

REGISTER(InteractionObject)
REGISTER(InteractionObjectSkeleton, animations, cooldown)
REGISTER(InteractionObjectTimeline, cooldown)
REGISTER(InteractionObjectTalk, who)
REGISTER(SignsObject)
REGISTER(TownTaps)

Routine InteractionObjectSkeleton::React() {
    auto skeleton = object->GetBelow<Skeleton>();
    if (!skeleton || animations.empty()) co_return;
    // The counter only grows and the remainder picks: three animations play as 0, 1, 2, 0.
    co_await skeleton->Play(animations[next++ % animations.size()]);
    co_await Seconds(cooldown);
}

Routine InteractionObjectTimeline::React() {
    const auto lines = object->AllBelow<TimeLine>();
    if (lines.empty()) co_return;
    Ref<TimeLine> line = lines[next++ % lines.size()];
    line->Play();
    // The timeline may be destroyed during the wait. The Ref is then empty, which ends the wait as
    // well.
    co_await Until([&] { return !line || !line->IsPlaying(); });
    co_await Seconds(cooldown);
}

// The fourth line is for who has stayed after the end of the story, and comes first.
std::string InteractionObjectTalk::NextLine() {
    auto line = [this](int number) {
        return LocalizationManager::Instance().TryGetText(fmt::format("{}_says_{}", who, number));
    };
    // A neighbour without a fourth text stays with his first three.
    const bool hasStayed = QuestManager::Instance().IsAllQuestCleared() && line(4).first;
    // Counting from 0, one who has stayed says 4, 1, 2, 3 and then 4 again; the others say 1, 2, 3
    // and then 1.
    return line(hasStayed ? (next++ + 3) % 4 + 1 : next++ % 3 + 1).second;
}

Routine InteractionObjectTalk::React() {
    auto quest = QuestManager::Instance().GetCurrentQuest();
    // If the current quest is his, the tap opens its popup instead of a speech, and he can be
    // tapped again at once.
    if (quest && quest->characterID == who) {
        if (auto town = GameManager::GetManager<OutGameManager>()) town->OpenPopupQuestInfo();
        co_return;
    }
    auto marks = OutGameObjectUIRoot::Instance();
    auto self = object->Get<OutGameObject>();
    Ref<SceneObject> speech = marks && self ? marks->MakeUIObject(self->UIRoot(), "Speech") : nullptr;
    if (!speech) co_return;
    const Finally end([speech] { // also if a film takes him away meanwhile
        if (speech) speech->Destroy();
    });
    speech->GetBelow<Label>()->text = NextLine();
    SoundManager::PlayEffect(SoundId::EFFECT_dialog);
    if (auto skeleton = object->GetBelow<Skeleton>()) skeleton->Play("happy");
    // Its words stay between the HUD's columns, wherever he stands.
    SceneObject& panel = *speech->Find("Panel");
    constexpr float column = 116;
    // How far the panel's middle may be from the middle of the screen's root. With a root 1000
    // wide and a panel of 300 it is 500 - 150 - 116 = 234.
    const float room = marks->object->size.x / 2 - panel.size.x / 2 - column;
    const float x = (marks->object->WorldPlace().Inverse() * self->UIRoot().WorldPosition()).x;
    // The inner clamp finds the nearest x allowed, and less x it is the shift. With a room of 234,
    // an x of 300 gives -66. The outer clamp keeps the shift within half the panel less 40, here
    // 110, so that the panel still hangs over the speaker: an x of 400 would need -166 and gets
    // -110. Room mustn't be negative nor the panel narrower than 80, or the bounds of a clamp
    // would be reversed.
    panel.position.x = std::clamp(std::clamp(x, -room, room) - x, -panel.size.x / 2 + 40, panel.size.x / 2 - 40);

    speech->scale = {0, 0};
    co_await Tween::Scale(*speech, 1, 0.2f).With(Ease::OutBack);
    co_await Seconds(2.8);
    if (speech) co_await Tween::Scale(*speech, 0, 0.12f);
}

Routine SignsObject::React() {
    constexpr double seconds = 2;
    const Vec2 at = Camera::Main()->ToWorld(Input::Pointer()) + Vec2{0, 0.6f};
    const std::string text = LocalizationManager::Instance().GetText("unexplored_areas_info");
    ShortMessage::Show(text, 26, seconds).SetWorldPosition(at);
    // As long as the message lasts, so a second tap doesn't lay another one over it.
    co_await Seconds(seconds);
}

void TownTaps::Created() { controls.inGame.tap.performed.Add(this, &TownTaps::OnTap); }

static InteractionObject* AnswerOf(const SceneObject& thing) {
    // What is below the thing goes first; failing that, a tap on a part reaches the object it is
    // part of.
    auto answers = thing.GetBelow<InteractionObject>();
    return answers ? answers : thing.GetAbove<InteractionObject>();
}

void TownTaps::OnTap(Vec2 screen) {
    if (Input::LeaderMoved() || UiEvents::IsPointerOverUi(screen) || !UiEvents::IsMeant(screen)) return;
    if (SceneManager::Instance()->IsSceneLoading()) return;
    SceneObject* thing = Find(*object, Camera::Main()->ToWorld(screen));
    if (!thing) return;
    Squash(*thing);
    if (auto answers = AnswerOf(*thing)) answers->OnClick();
}

static bool Covers(const SceneObject& thing, Vec2 world) {
    return std::ranges::any_of(thing.AllBelow<Graphic>(), [&](Graphic* graphic) {
        // A matrix shrunk to nothing has no inverse, so its length is tested before it is
        // inverted.
        const Matrix place = graphic->object->WorldPlace();
        return place.right.Length() > 0 && graphic->Covers(place.Inverse() * world); // some are shrunk to nothing
    });
}

SceneObject* TownTaps::Find(const SceneObject& group, Vec2 world) {
    constexpr float highest = 4;  // things aren't taller than that
    constexpr float weeds = 0.3f; // at somebody's feet don't take his taps
    SceneObject* found = nullptr;
    float foot = 0;
    for (SceneObject* child : group.Children()) {
        if (!child->Active()) continue;
        SceneObject* thing = child;
        // The members of such a group are compared among themselves first, and only the winner
        // competes here with its own foot. The limit of height isn't put to the group itself, only
        // to the things in it.
        if (child->Get<ByFoot>())
            thing = Find(*child, world);
        else if (std::abs(child->WorldPosition().y - world.y) > highest || !Covers(*child, world))
            continue;
        if (!thing) continue;
        // The lowest foot is the foremost. A neighbour whose foot is at 1.0 counts as 0.7, so a
        // weed at 0.8 doesn't get his tap but one at 0.6 does.
        const float thingsFoot = thing->WorldPosition().y - (AnswerOf(*thing) ? weeds : 0);
        // With equal feet the later child wins.
        if (found && thingsFoot > foot) continue;
        found = thing;
        foot = thingsFoot;
    }
    return found;
}

void TownTaps::Squash(SceneObject& thing) {
    // A squash still under way is stopped and its thing gets its own size back. Otherwise a quick
    // second tap would take the half squashed size for its own, and the thing would stay
    // misshapen.
    if (squash && !squash->Done()) {
        squash->Stop();
        if (squashed) squashed->scale = squashedScale;
    }
    squashed = &thing;
    squashedScale = thing.scale;
    auto show = [&thing, size = thing.scale](float share) {
        // The swing fades to nothing at share 1, which brings back the exact size. At a share of
        // 1/6 the sine is about 1 and give about 0.05, so the thing is 5% lower and 2.5% wider.
        const float give = 0.06f * std::sin(share * 9.42f) * (1 - share); // down, up, and home
        thing.scale = size * Vec2{1 + give / 2, 1 - give};
    };
    squash = Tween::Value(thing, 0, 1, 0.35f, show).With(Ease::Linear);
}
