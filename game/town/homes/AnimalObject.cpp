/*
 * Lets an animal live in the town and change its look. Live is an endless routine that starts when
 * the object is enabled; Out and Arrive stop it, and In starts it again, so whoever calls Out has
 * to call In later. Change compares the skin with the chosen look, and so does nothing if both are
 * the same. The popup only stores the choice; the animal takes it on in Change.
 */
#include "game/town/homes/AnimalObject.h"

#include "engine/ui/Image.h"
#include "game/core/TextHelper.h"
#include "game/core/VisitSteps.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/platform/SoundManager.h"
#include "game/town/CameraController.h"
#include "game/town/TownLand.h"
#include "game/town/homes/HouseObject.h"
#include "game/ui/Effect.h"
#include "game/ui/OutGameObjectUIRoot.h"
#include "game/ui/UIManager.h"

REGISTER(AnimalObject, animalKind, thoughts, aside, skeleton)
REGISTER(UIPopupAnimalChange)

// Another look that came by post shows itself.
VISIT_STEP(TownAnimals) {
    for (Ref<AnimalObject> animal : TownLand::Instance()->object->AllBelow<AnimalObject>()) co_await animal->Change();
}

AnimalObject* AnimalObject::Find(AnimalKind kind) {
    for (AnimalObject* animal : TownLand::Instance()->object->AllBelow<AnimalObject>())
        if (animal->animalKind == kind) return animal;
    return nullptr;
}

void AnimalObject::Started() {
    // Has to be kept before SetRandomPos moves the object, as that falls back on it.
    home = object->position;
    skeleton->SetSkin(AnimalInfoManager::Instance().GetCurrentAnimalID(animalKind));
    SetRandomPos();
}

void AnimalObject::SetRandomPos() {
    auto house = HouseObject::Find(HouseKind::CAT);
    SceneObject* place = house ? house->RandomPos(random) : nullptr;
    if (place)
        object->SetWorldPosition(place->WorldPosition());
    else
        object->position = home;
    // A place with a negative scale turns her round; without a place she looks as her picture
    // does.
    skeleton->object->scale.x = place && place->scale.x < 0 ? -1 : 1;
}

Routine AnimalObject::Live() {
    if (thought) thought->Destroy(); // from before a film
    for (;;) {
        const PassCatStatus status = passStatus();
        const bool isFull = status == PassCatStatus::COMPLETE_50; // then she sleeps on them
        skeleton->Play(isFull ? "sleep" : "idle", Skeleton::Loop);
        co_await Seconds(random.Range(8.f, 16.f));
        // When she is full, this is 0 each time, so she just sleeps on. Otherwise 0 is a nap, 1 is
        // joy, and the rest is a thought, or sometimes the toy mouse if the pass isn't IDLE.
        const int what = isFull ? 0 : random.Range(0, 4);
        if (what > 1 && status != PassCatStatus::IDLE && random.Range(0, 2)) {
            co_await skeleton->Play("happy");
            co_await Think("ToyMouse", 3);
        } else if (what == 0) {
            skeleton->Play("sleep", Skeleton::Loop);
            co_await Think("Zzz", 9);
        } else if (what == 1) {
            co_await skeleton->Play("happy");
        } else {
            co_await Think(random.Pick(thoughts), 3);
        }
    }
}

Routine AnimalObject::Think(std::string picture, double seconds) {
    auto marks = OutGameObjectUIRoot::Instance();
    if (thought) thought->Destroy();
    thought = marks ? marks->MakeUIObject(*skeleton->object->Find("Thoughts"), "Thought") : nullptr;
    // The member may belong to a newer thought after each wait, and this one may have been
    // destroyed. So the routine holds its own, and asks for it again before it shrinks and
    // destroys it.
    const Ref its = thought; // another one may come meanwhile
    if (!its) co_return;
    its->GetBelow<Image>()->SetPicture(picture);
    its->scale = {0, 0};
    co_await Tween::Scale(*its, 1, 0.25f).With(Ease::OutBack);
    co_await Seconds(seconds);
    if (its) co_await Tween::Scale(*its, 0, 0.15f);
    if (its) its->Destroy();
}

void AnimalObject::ThinkOfHouses() {
    SoundManager::PlayEffect(random.Range(0, 2) ? SoundId::EFFECT_catpass_start : SoundId::EFFECT_catpass_ready);
    auto& houses = HouseInfoManager::Instance();
    auto owned = houses.GetOwnedHouses(HouseKind::CAT);
    // The house that stands there is no wish. If no other is owned, only the sound is left.
    std::erase(owned, houses.GetCurrentHouseID(HouseKind::CAT));
    if (!owned.empty()) StartRoutine(Think(owned[0], 6));
}

Routine AnimalObject::Out() {
    // Otherwise Live would go on choosing animations and thoughts while she walks.
    living.Stop();
    if (thought) thought->Destroy();
    constexpr float speed = 90;                                        // units a second
    skeleton->object->scale.x = aside.x > object->position.x ? -1 : 1; // its picture looks to the left
    skeleton->Play("walk", Skeleton::Loop);
    // The time comes from the distance, so she is equally fast from everywhere: 180 units take 2
    // seconds.
    co_await Tween::Move(*object, aside, (aside - object->position).Length() / speed).With(Ease::Linear);
    skeleton->Play("idle", Skeleton::Loop);
}

Routine AnimalObject::In() {
    const Vec2 from = object->position;
    // Puts her at her goal at once, just to learn where that is; leap(0) takes her back before the
    // tween begins.
    SetRandomPos();
    auto leap = [this, from, to = object->position](float share) {
        // A straight way with an arc on top: at share 0.5 the sine is about 1, so she is 90 units
        // above the middle, and at both ends about 0.
        object->position = Mix(from, to, share) + Vec2{0, 90 * std::sin(share * 3.14f)};
    };
    leap(0);
    SoundManager::PlayEffect(SoundId::EFFECT_catpass_start);
    co_await Tween::Value(*this, 0, 1, 0.55f, leap).With(Ease::Linear);
    ShowEffect("fx_Hearts", object->WorldPosition() + Vec2{0, 0.6f});
    co_await skeleton->Play("happy");
    living = StartRoutine(Live());
}

Routine AnimalObject::Arrive() {
    InputBan ban;
    living.Stop();
    if (thought) thought->Destroy();
    skeleton->Play("idle", Skeleton::Loop);
    auto& camera = *CameraController::Instance();
    const float playersZoom = camera.CurrentZoom();
    // She waits aside while the camera goes to the place she has left. That place is in her
    // parent's space, so it is turned into a world place for the camera.
    const Vec2 at = std::exchange(object->position, aside);
    co_await camera.LookAt(object->Parent()->WorldPlace() * at, 2);
    co_await In();
    // Only the zoom goes back to what the player had; the camera stays where it is.
    co_await camera.LookAt(camera.Position(), playersZoom);
}

Routine AnimalObject::Change() {
    const std::string look = AnimalInfoManager::Instance().GetCurrentAnimalID(animalKind);
    if (skeleton->skin == look) co_return;
    InputBan ban;
    HiddenHud hidden; // he watches
    // After a tap React still has the vcam on, and the camera needn't be sent there.
    if (!vcam->Active()) co_await CameraController::Instance()->LookAt(object->WorldPosition());
    co_await Out();
    ShowEffect("fx_TownDust", object->WorldPosition());
    // Changed while she stands aside in the dust, before she leaps back.
    skeleton->SetSkin(look);
    co_await Seconds(0.4);
    co_await In();
}

UIPopupBase* AnimalObject::OpenPopup() {
    return UIManager::Instance()->OpenPopup<UIPopupAnimalChange>([this](auto& popup) { popup.Init(animalKind); });
}

void UIPopupAnimalChange::Init(AnimalKind shown) {
    kind = shown;
    SetTitle(TextHelper::GetText("animal_cat"));
    auto& animals = AnimalInfoManager::Instance();
    Show(animals.GetOwnedAnimals(kind), animals.GetCurrentAnimalID(kind));
}

// UIPopupChange::Choose calls this and saves right after it, so nothing is saved here.
void UIPopupAnimalChange::SetCurrent(const std::string& animalID) {
    AnimalInfoManager::Instance().SetCurrentAnimal(kind, animalID);
}

void UIPopupAnimalChange::ShowInfo(const std::string& animalID) {
    UIManager::Instance()->OpenPopup<UIPopupAnimalInfo>([&](auto& popup) { popup.SetAnimalID(animalID); });
}
