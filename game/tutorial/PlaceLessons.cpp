/*
 * Runs the town's lessons on the shop, on signing in, on changing a house and on the workshops
 * that make or change blocks. A visit step at the bottom checks that its subject is there and
 * awaits Teach; once launched, a lesson holds up the visit until it and all popups are gone, so
 * lessons follow one another. The lesson bodies point at buttons of the HUD themselves, or hand a
 * thing of the town to GuideTo. A body that returns early still counts as a lesson the player has
 * had.
 */
#include "engine/base/Finally.h"
#include "engine/text/Characters.h"
#include "engine/ui/ScrollView.h"
#include "game/core/AppEventName.h"
#include "game/core/SystemUserSetting.h"
#include "game/core/VisitSteps.h"
#include "game/economy/ShopShortcuts.h"
#include "game/town/CameraController.h"
#include "game/town/homes/HouseObject.h"
#include "game/town/quests/QuestManager.h"
#include "game/town/workshops/UIPopupBlockChanger.h"
#include "game/town/workshops/WorkshopMark.h"
#include "game/tutorial/TutorialManager.h"
#include "game/tutorial/VisitLessons.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/UIManager.h"

// What else can be done in the town. Each lesson is a step of a visit, and comes as soon as there is what it is about.

Routine Teach(Lesson lesson) {
    // Asked before the wait, so that a lesson already had doesn't hold up the visit behind an open
    // popup.
    if (!TutorialManager::Instance().CanPlay(lesson.id)) co_return;
    auto isFree = [] { return !TutorialPlayer::IsPlaying() && !UIManager::Instance()->IsOpenPopup(); };
    co_await Until(isFree);
    // Launch checks again, since things may have changed during the wait; if it refuses, there is
    // nothing to wait for.
    if (TutorialPlayer::Launch(lesson)) co_await Until(isFree);
}

namespace {

SceneObject* FindInHud(const char* name) { return UIManager::Instance()->GetSafeArea()->FindActive(name); }

// Shows something in the town until it has been tapped. Whatever else the player opens, he comes back to it.
Routine GuideTo(TutorialPlayer& stage, Ref<SceneObject> thing, std::string sheet, std::function<bool()> isWaiting,
                float zoom = CameraController::Instance()->CurrentZoom()) {
    auto& camera = *CameraController::Instance();
    co_await camera.LookAt(thing->WorldCentre(), zoom);
    co_await stage.Talk(sheet);
    const float margin = thing->RectSize() == Vec2() ? 110 : 8; // things of the town have no size
    auto show = [&] {
        // This comes before the popup check: a popup that isWaiting looks for has to end the
        // guiding, while any other only makes it rest. A thing that has been destroyed ends it
        // too.
        if (!thing || !isWaiting()) return false;
        if (UIManager::Instance()->IsOpenPopup()) {
            stage.Rest();
            return true;
        }
        camera.Move(thing->WorldCentre()); // no finger takes it out of sight
        return stage.ShowButton(thing, "lesson_tap", margin);
    };
    co_await stage.Guide(show);
}

template <class Mark, class Info>
SceneObject* FindMark(const Info& workshop) {
    // Addresses are compared, so the info must be the manager's own entry; a copy with the same
    // contents would find no mark.
    for (Mark* mark : OutGameObjectUIRoot::Instance()->object->AllBelow<Mark>())
        if (mark->Info() == &workshop) return mark->object;
    return nullptr;
}

Routine TeachCreater(TutorialPlayer& stage, const BlockCreaterInfo& creater) {
    AppEventLog::SendEventName("TUTORIAL_PLAY_CREATER_" + InCapitals(creater.blockCreaterID));
    auto isReady = [&] { return BlockCreaterManager::Instance().IsReady(creater); };
    if (auto mark = FindMark<BlockCreater>(creater)) co_await GuideTo(stage, mark, creater.tutorialDialogKey, isReady);
}

Routine TeachChanger(TutorialPlayer& stage, const BlockChangerInfo& changer, const BlockChangerRecipeInfo& recipe) {
    auto mark = FindMark<BlockChanger>(changer);
    if (!mark) co_return;
    AppEventLog::SendEventName("TUTORIAL_PLAY_CHANGER_" + InCapitals(changer.blockChangerID));
    auto popup = [] { return UIManager::Instance()->FindPopup<UIPopupBlockChanger>(); };
    // With the changer's popup open, Guide ends once its patience runs out; if the popup is closed
    // sooner, the mark is shown again.
    co_await GuideTo(stage, mark, recipe.tutorialDialogKey, [&] { return !popup(); });
    // There is no popup here if the guiding ended because the mark went away.
    if (popup()) popup()->SetPopup(changer, recipe.changeBlockID);
}

} // namespace

LESSON(TutorialDataShop) {
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_SHOP);
    auto popup = [] { return dynamic_cast<UIPopupBase*>(UIManager::Instance()->FindPopup<IPopupShop>()); };
    auto button = [] {
        SceneObject* place = FindInHud("Shop_Button"); // it may be about to appear there
        return place ? place->FindActive("Root") : nullptr;
    };
    stage.SetSpeaker("CHAR_THISTLE"); // it's his
    auto open = [&] { return !popup() && stage.ShowButton(button(), "lesson_shop"); };
    co_await stage.Guide(open);
    // Guide also gives up when the button stays away, and then there is no shop to talk about.
    if (!popup()) co_return;
    ShopShortcuts::ShowPopupShop(ShopType::DAILY);
    stage.Rest();
    co_await stage.Talk("Shop_02");
}

// Whoever has signed in already needs no reason.
LESSON(TutorialDataIDLink) {
    if (SystemUserSetting::Instance().GetPlatform() != LoginPlatform::NONE) co_return;
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_ID_LINK);
    stage.CanSkip(false); // before he knows where it is
    co_await stage.Talk("IDLink_01");
    auto popup = [] { return UIManager::Instance()->FindPopup<UIPopupBase>("UIPopupSetting"); };
    auto open = [&] { return !popup() && stage.ShowButton(FindInHud("Setting Button"), "lesson_settings"); };
    co_await stage.GuideWhile(open);
    stage.CanSkip(true);
    co_await Seconds(0.4); // it is still coming up
    SceneObject* signIn = popup() ? popup()->object->FindActive("SigninGroup") : nullptr;
    if (!signIn) co_return;
    SceneObject& card = *signIn->Parent();
    // Open measures the card once, when called, so the list has to be scrolled and the frame
    // finished before it.
    if (auto list = card.GetAbove<ScrollView>()) list->SetPosition(list->PositionOf(card));
    co_await EndOfFrame();
    stage.Open(card);
    co_await stage.Talk("IDLink_02");
}

LESSON(TutorialHouseChangeData) {
    HouseObject* house = HouseObject::Find(HouseKind::CAT);
    if (!house) co_return;
    AppEventLog::SendEventAction(AppEventName::TUTORIAL_PLAY_HOUSE_CHANGE);
    Ref camera = CameraController::Instance();
    // Set up before GuideTo zooms to 2, and run when this routine's frame is destroyed. From a
    // zoom of 1.3 the camera returns to 1.3, over whatever place it shows by then. The camera runs
    // the routine itself, because the stage is already leaving.
    const Finally end([=, zoom = camera->CurrentZoom()] { // the player's own, also if he skips the lesson
        if (camera) camera->StartRoutine(camera->LookAt(camera->Position(), zoom));
    });
    auto isWaiting = [] { return !UIManager::Instance()->FindPopup<UIPopupHouseChange>(); };
    co_await GuideTo(stage, house->object, "House", isWaiting, 2);
}

VISIT_STEP(ShopLesson) {
    if (QuestManager::Instance().IsQuestCleared("Q_001_04") && FindInHud("Shop_Button"))
        co_await Teach(TutorialDataShop);
}

VISIT_STEP(AccountLesson) {
    if (QuestManager::Instance().IsQuestCleared("Q_002_06") && FindInHud("Setting Button"))
        co_await Teach(TutorialDataIDLink);
}

// Once there is something to choose from.
VISIT_STEP(HouseLesson) {
    if (HouseInfoManager::Instance().GetOwnedHouses(HouseKind::CAT).size() > 1) co_await Teach(TutorialHouseChangeData);
}

VISIT_STEP(ProducerLessons) {
    for (auto& creater : BlockCreaterManager::Instance().GetBlockCreaterInfos()) {
        // A lesson with an empty id is never remembered, so it would come again on each visit.
        if (!creater.IsOpen() || creater.tutorialID.empty()) continue;
        // The reference keeps the manager's own entry, which FindMark needs, and Teach is awaited
        // before the loop moves on.
        const Lesson lesson{creater.tutorialID, [&](TutorialPlayer& stage) { return TeachCreater(stage, creater); }};
        co_await Teach(lesson);
    }
    auto& changers = BlockChangerManager::Instance();
    for (auto changer : changers.GetOpenChangers())
        for (auto recipe : changers.GetRecipeInfos(*changer)) {
            // Recipes that share a tutorialID teach once: after the first, CanPlay refuses the
            // others.
            if (!recipe->IsUnlocked() || recipe->tutorialID.empty()) continue;
            auto teach = [=](TutorialPlayer& stage) { return TeachChanger(stage, *changer, *recipe); };
            const Lesson lesson{recipe->tutorialID, teach};
            co_await Teach(lesson);
        }
}
