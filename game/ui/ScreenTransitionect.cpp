/*
 * Covers the screen, shows a tip and opens again. Make creates an object that outlives the scene,
 * In must run to cover the screen, and Out plays the opening and destroys the object. Out may
 * begin while In is still under way, since it waits for isCovered. The version label is separate
 * from all that.
 */
#include "game/ui/ScreenTransitionect.h"

#include "engine/animation/Tween.h"
#include "engine/base/Device.h"
#include "engine/base/Random.h"
#include "engine/scene/Layout.h"
#include "game/core/GameManager.h"
#include "game/core/LocalizationManager.h"
#include "game/core/Run.h"
#include "game/core/ShuffleBag.h"
#include "game/ui/UIManager.h"
#include "game/ui/Widgets.h"

REGISTER(ScreenTransitionect, circle, tip, infoText, characters)
REGISTER(UIVersion, versionText)

// Of each character's tips, so that all come before one comes again.
static PerRun<std::map<std::string, ShuffleBag>> bags;

ScreenTransitionect& ScreenTransitionect::Make() {
    SceneObject& object = Layouts::Create("ScreenTransitionect");
    Run::KeepAcrossScenes(object);
    return *object.Get<ScreenTransitionect>();
}

void ScreenTransitionect::ChooseTip() {
    int count = characters->ChildCount();
    SceneObject* chosen = characters->Child(Random(uint64_t(Time::realNow * 1000)).Range(0, count));
    std::vector<std::string> tips;
    // Tips are numbered from 001 without gaps, as the first missing key ends the search: with 001,
    // 002 and 004 there are two.
    for (;;) {
        auto [found, tip] =
            LocalizationManager::Instance().TryGetText(fmt::format("{}_text_{:03}", chosen->name, tips.size() + 1));
        if (!found) break;
        tips.push_back(tip);
    }
    infoText->text = tips.empty() ? "" : (*bags)[chosen->name].Next(tips);
    for (SceneObject* character : characters->Children()) character->SetActive(character == chosen);
}

Routine ScreenTransitionect::In() {
    ChooseTip();
    // A circle as wide as the screen's diagonal reaches the corners: 1080 by 1920 gives about
    // 2203, and 2313 with the margin.
    circle->SetRectSize(Vec2{1, 1} * (object->RectSize().Length() * 1.05f)); // its edge stays out of sight
    co_await object->Get<AnimationPlayer>()->Play("TransitionIn");
    isCovered = true;
    // Runs on its own, so that whoever awaits In can go on as soon as the screen is covered.
    StartRoutine(ShowTip());
}

Routine ScreenTransitionect::ShowTip() {
    co_await Seconds(0.5); // as a rule the scene is there by then
    Tween::Scale(*tip, 1, 0.2f).With(Ease::OutBack);
}

Routine ScreenTransitionect::Out() {
    co_await Until([this] { return isCovered; });
    // If the tip's half second isn't over yet, it must not pop up while the screen opens.
    StopRoutines();
    Tween::Scale(*tip, 0, 0.12f);
    // Awaited only further down, so that the touch area is set while the clip plays.
    const Playing lifting = object->Get<AnimationPlayer>()->Play("TransitionOut");
    // What can be seen can be touched.
    const auto scene = GameManager::GetManager();
    // At home the cover goes on catching touches until it is destroyed; elsewhere they pass
    // through while it still opens.
    object->Get<TouchArea>()->SetEnabled(scene && scene->IsHome());
    co_await lifting;
    object->Destroy();
}

void UIVersion::Started() { versionText->text = fmt::format("v{}", Device::Version()); }
