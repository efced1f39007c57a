#pragma once

#include "engine/base/Random.h"
#include "game/core/Hook.h"
#include "game/town/homes/ChoiceObject.h"
#include "game/town/homes/HouseInfoManager.h"

// A plot in the town, and the house that the player has chosen for it: a layout of content/layouts/town/Houses.
class HouseObject : public ChoiceObject {
    COMPONENT(HouseObject, ChoiceObject)

public:
    HouseKind houseKind = HouseKind::CAT;

    static std::vector<HouseObject*> All();
    static HouseObject* Find(HouseKind kind);

    // One as it stands in the town. None if it has no layout.
    static SceneObject* Build(const std::string& houseId, SceneObject* parent);

    bool Shows(const std::string& houseId) const { return house && house->name == houseId; }
    // An empty id clears the plot.
    void SetStep(const std::string& houseId);
    // The player decides, also where a tap leads elsewhere.
    Routine Choose() { return ChoiceObject::React(); }
    // The old one sinks away, and the one chosen pops up in a cloud of dust. The cat tries hers at once.
    Routine Change() override;
    // Where an animal may sit: an object below "Pos" in the house's layout. None if it has no such places.
    SceneObject* RandomPos(Random& random) const;

    // The polar bear opens his own door. His event answers.
    inline static Hook<void()> openPolarBear;

private:
    void Enabled() override {
        if (houseKind == HouseKind::CAT) StartRoutine(KeepCushion());
    }
    void Started() override;
    // The eighth one lies on the cat's roof for as long as it's hers.
    Routine KeepCushion();
    Routine React() override;
    UIPopupBase* OpenPopup() override;

    Ref<SceneObject> house;
};

// The player's houses of one plot.
class UIPopupHouseChange : public UIPopupChange {
    COMPONENT(UIPopupHouseChange, UIPopupChange)

public:
    void Init(HouseKind kind);
    void ShowInfo(const std::string& houseId) override;

private:
    void SetCurrent(const std::string& houseId) override;

    HouseKind kind = HouseKind::CAT;
};
