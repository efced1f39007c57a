#pragma once

#include "engine/animation/CameraRig.h"
#include "game/town/HouseInfoManager.h"
#include "game/town/InteractionObject.h"
#include "game/ui/UIPopupBase.h"

// A plot in the town. Below it stand all its houses, named by their ids, of which one is there. A tap lets the player
// choose.
class HouseObject : public InteractionObject {
    COMPONENT(HouseObject, InteractionObject)

public:
    HouseKind houseKind = HouseKind::CAT;

    void SetStep(const std::string& houseId);
    // The old one sinks away, and the one chosen pops up in a cloud of dust.
    Routine Change();

private:
    void Started() override;
    Routine React() override;

    Ref<SceneObject> vcam; // looks at it from near by
};

// The player's houses of one plot.
class UIPopupHouseChange : public UIPopupBase {
    COMPONENT(UIPopupHouseChange, UIPopupBase)

public:
    void Show(HouseKind kind);
    void Choose(const std::string& houseId);

private:
    Ref<SceneObject> itemRoot;
    HouseKind kind = HouseKind::CAT;
};

// One of them, small but whole.
class ChangeItem : public Component {
    COMPONENT(ChangeItem, Component)

public:
    void SetHouse(const std::string& houseId, bool isCurrent);

private:
    void OnClickChange();
    void OnClickIcon();

    Ref<SceneObject> house, btnApplying, btnChange;
    std::string id;
};
