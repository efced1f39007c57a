/*
 * Lets the banks of each part that goes drift outwards and fade, then removes that part.
 */
#include "game/town/TownMist.h"

#include "engine/animation/Tween.h"
#include "engine/scene/Steps.h"

REGISTER(TownMist)

Routine TownMist::Grow(int step) {
    Steps::Change change;
    Steps::Set(*object, step, &change);
    for (SceneObject* row : change.going)
        for (SceneObject* bank : row->Children()) {
            // Outwards from the middle: a bank at (1, 0) in a row at (2, 0) drifts by (1.8, 0).
            const Vec2 out = row->position + bank->position;
            Tween::Move(*bank, bank->position + out * 0.6f, 2).With(Ease::InOutSine);
            Tween::Fade(*bank, 0, 1.8f).With(Ease::InQuad);
        }
    co_await Seconds(2);
    // Only now, as the longer of the two tweens takes these two seconds.
    for (SceneObject* row : change.going) row->Destroy();
}
