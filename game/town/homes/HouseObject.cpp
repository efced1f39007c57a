/*
 * Keeps the plots in the town in line with what HouseInfoManager says stands there. On a visit one
 * step sets up the houses and leaves a plot empty if its house hasn't been seen, and the other
 * then lets those houses appear. The popup only writes the player's choice to the manager; Change
 * reads it back from there and swaps the houses before his eyes.
 */
#include "game/town/homes/HouseObject.h"

#include "engine/scene/Layout.h"
#include "engine/text/Characters.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/core/Variation.h"
#include "game/core/VisitSteps.h"
#include "game/economy/RewardHelpPopups.h"
#include "game/platform/SoundManager.h"
#include "game/town/CameraController.h"
#include "game/town/TownLand.h"
#include "game/town/films/TimelinePlayer.h"
#include "game/town/homes/AnimalObject.h"
#include "game/ui/Effect.h"
#include "game/ui/UIManager.h"

REGISTER(HouseObject, houseKind)
REGISTER(UIPopupHouseChange)

// Behind the cover: what the player hasn't seen yet isn't there yet.
VISIT_STEP(Houses) {
    auto& houses = HouseInfoManager::Instance();
    houses.Unlock();
    for (HouseObject* plot : HouseObject::All()) {
        const std::string id = houses.GetCurrentHouseID(plot->houseKind);
        plot->SetStep(houses.IsAppearDirectionShown(id) ? id : "");
    }
    co_return;
}

// What he has been given or has won shows itself, once.
VISIT_STEP(BaseHouses) {
    auto& houses = HouseInfoManager::Instance();
    houses.Unlock();
    for (Ref<HouseObject> plot : HouseObject::All()) {
        const std::string id = houses.GetCurrentHouseID(plot->houseKind);
        if (houses.IsAppearDirectionShown(id)) continue;
        // Noted and saved before it shows: if the game ends in the middle, the house simply stands
        // there on the next visit. The note also lets other houses take the base one's place.
        houses.SetAppearDirectionShown(id);
        SaveDataManager::Instance().SaveAll();
        InputBan ban;
        HiddenHud hidden; // he watches
        // The row exists, as GetCurrentHouseID gives only ids that the table knows, and an empty
        // one counts as shown and was skipped above.
        const HouseInfo& house = *houses.GetHouseInfo(id);
        if (!plot->Shows(id)) {
            co_await CameraController::Instance()->LookAt(plot->object->WorldPosition());
            co_await plot->Change();
        } else if (house.appeardirection) { // it has grown with the plot
            co_await TimelinePlayer::Instance()->Play(house.timeline, false);
        }
    }
}

std::vector<HouseObject*> HouseObject::All() { return TownLand::Instance()->object->AllBelow<HouseObject>(); }

HouseObject* HouseObject::Find(HouseKind kind) {
    const auto plots = All();
    auto plot = std::ranges::find(plots, kind, &HouseObject::houseKind);
    return plot == plots.end() ? nullptr : *plot;
}

// This doesn't ask whether he has seen the house; the visit step Houses does.
void HouseObject::Started() { SetStep(HouseInfoManager::Instance().GetCurrentHouseID(houseKind)); }

SceneObject* HouseObject::Build(const std::string& houseId, SceneObject* parent) {
    const std::string base = Variation::BaseOf(houseId), layout = "town/Houses/" + base;
    if (!Layouts::Exists(layout)) return nullptr;
    if (houseId == base) return &Layouts::Create(layout, parent);
    // A variation has no layout of its own: it borrows that of its base and puts in the picture
    // that bears its full id.
    SceneObject& house = Layouts::Create(layout, parent, {{"picture", houseId}});
    if (SceneObject* sign = house.Find("Sign")) sign->SetActive(false); // what this year has more hangs there
    return &house;
}

void HouseObject::SetStep(const std::string& houseId) {
    // Goes by the name given below, so a house that already stands is kept with everything in it.
    // An id without a layout still removes the old house and leaves the plot empty.
    if (Shows(houseId)) return;
    if (house) house->Destroy();
    house = Build(houseId, object);
    if (house) house->name = houseId;
}

Routine HouseObject::Change() {
    const std::string id = HouseInfoManager::Instance().GetCurrentHouseID(houseKind);
    if (Shows(id)) co_return;
    auto cat = houseKind == HouseKind::CAT ? AnimalObject::Find(AnimalKind::CAT) : nullptr;
    // She leaves before the house shrinks, and goes in again once the new one has its full size.
    if (cat) co_await cat->Out();
    if (house) co_await Tween::Scale(*house, 0, 0.2f);
    SetStep(id);
    if (!house) co_return;
    ShowEffect("fx_TownDust", object->WorldPosition());
    SoundManager::PlayEffect(SoundId::EFFECT_object_pop);
    // Set before the tween starts, or the house could flash up in full size first.
    house->scale = {0, 0};
    co_await Tween::Scale(*house, 1, 0.35f).With(Ease::OutBack);
    ShowEffect("fx_TownStars", object->WorldPosition() + Vec2{0, 0.8f});
    if (cat) co_await cat->In();
    co_await Seconds(0.8);
    co_await TimelinePlayer::Instance()->Play(HouseInfoManager::Instance().GetHouseInfo(id)->timeline, false);
}

SceneObject* HouseObject::RandomPos(Random& random) const {
    SceneObject* places = house ? house->Find("Pos") : nullptr;
    return places && places->ChildCount() ? places->Child(random.Range(0, places->ChildCount())) : nullptr;
}

Routine HouseObject::KeepCushion() {
    co_await NextFrame(); // at first there is no house yet
    // The wait is in the loop's head so that continue passes through it too. Otherwise a plot
    // without a house would turn here for ever and never give control back.
    for (;; co_await Seconds(1)) {
        SceneObject* places = house ? house->Find("Pos") : nullptr;
        if (!places) continue;
        SceneObject& seat = *places->Child(0);
        const bool isHers = AnimalObject::passStatus() >= PassCatStatus::PURCHASE_PASS;
        if (!isHers) seat.DestroyChildren();
        // Looked at each second, so it also returns after a change of house, and the count keeps a
        // second one from being added.
        if (isHers && !seat.ChildCount()) Layouts::Create("pass/Cushion", &seat).scale = {0.26f, 0.14f};
    }
}

Routine HouseObject::React() {
    if (houseKind == HouseKind::POLARBEAR)
        openPolarBear();
    else if (!HouseInfoManager::Instance().GetOwnedHouses(houseKind).empty())
        co_await ChoiceObject::React();
}

UIPopupBase* HouseObject::OpenPopup() {
    if (houseKind == HouseKind::CAT)
        if (auto cat = AnimalObject::Find(AnimalKind::CAT)) cat->ThinkOfHouses();
    return UIManager::Instance()->OpenPopup<UIPopupHouseChange>([this](auto& popup) { popup.Init(houseKind); });
}

void UIPopupHouseChange::Init(HouseKind shown) {
    kind = shown;
    const std::string name = InSmallLetters(NameOf(kind));
    // Relies on the order in HouseKind: SEASON_1, SEASON_2 and ANNIVERSARY lie side by side. So
    // CAT asks for the text cat_house, and SEASON_1 for season_1_deco.
    const bool isDecoration = kind >= HouseKind::SEASON_1 && kind <= HouseKind::ANNIVERSARY;
    SetTitle(TextHelper::GetText(name + (isDecoration ? "_deco" : "_house")));
    auto& houses = HouseInfoManager::Instance();
    Show(houses.GetOwnedHouses(kind), houses.GetCurrentHouseID(kind));
}

void UIPopupHouseChange::SetCurrent(const std::string& houseId) {
    HouseInfoManager::Instance().SetCurrentHouse(kind, houseId);
    // Without this note the next visit would clear the plot and let the house appear once more.
    HouseInfoManager::Instance().SetAppearDirectionShown(houseId); // he is about to see it
}

void UIPopupHouseChange::ShowInfo(const std::string& houseId) {
    UIManager::Instance()->OpenPopup<UIPopupHouseInfo>([&](auto& popup) { popup.SetHouseID(houseId); });
}
