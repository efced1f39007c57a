/*
 * Polls the discount once a second, so a tag follows its start and end within a second.
 */
#include "game/economy/Discount.h"

#include "engine/ui/Label.h"

Routine Discount::ShowOn(Ref<SceneObject> tag, const Hook<Discount()>& discount) {
    for (;; co_await Seconds(1)) {
        const Discount now = discount();
        tag->SetActive(now.IsValid());
        tag->Find("Text")->Get<Label>()->text = fmt::format("-{}%", now.percent);
    }
}
