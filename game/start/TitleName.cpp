/*
 * Paints the children of the name in their order, each when its turn has been granted. The owner
 * raises `letters`, and Paint() waits until it exceeds `painted`, which goes up only after a
 * letter is finished.
 */
#include "game/start/TitleName.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/Tween.h"
#include "engine/ui/Groups.h"
#include "game/platform/SoundManager.h"

REGISTER(TitleName, name, sun, cat, brush)

void TitleName::Started() {
    count = name->ChildCount();
    StartRoutine(Paint());
}

Routine TitleName::Paint() {
    for (; painted < count; ++painted) {
        co_await Until([this] { return letters > painted; });
        co_await Paint(*name->Child(painted));
    }
}

Routine TitleName::Paint(SceneObject& letter) {
    // Chosen anew for each letter: once all are granted, a stroke of 0.4 seconds takes 0.14.
    const float pace = letters < count ? 1 : 0.35f;
    // It stands on the letter before, or on the first one itself.
    const Vec2 place{std::max(letter.position.x - 104, -262.f), cat->position.y};
    if (place != cat->position) {
        Tween::To(*cat, cat->position.x, place.x, 0.25f * pace);
        // Up by 44 and down again, two halves of 0.125 seconds that fill the 0.25 of the way
        // across.
        co_await Tween::To(*cat, cat->position.y, place.y + 44, 0.125f * pace).With(Ease::OutQuad).Yoyo(2);
    }
    Tween::To(*sun, sun->position.y, sun->position.y + 7, 0.4f * pace);
    brush->Get<AnimationPlayer>()->Play("Brush");
    SoundManager::PlayEffect(SoundId::EFFECT_paper_draw);
    Padding& bare = letter.Find("Paint")->Get<Mask>()->padding;
    co_await Tween::To(letter, bare.bottom, 0, 0.4f * pace).With(Ease::Linear);
}
