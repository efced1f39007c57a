#pragma once

#include "engine/ui/Image.h"
#include "game/town/InteractionObject.h"
#include "game/ui/UIPopupBase.h"

// Something in the town of which the player decides how it looks. A tap brings the camera near and lets him choose.
class ChoiceObject : public InteractionObject {
    COMPONENT(ChoiceObject, InteractionObject)

public:
    // What he has chosen takes the place of what is there, if that is something else.
    virtual Routine Change() { co_return; }

protected:
    Routine React() override;
    // None if there is nothing to choose.
    virtual UIPopupBase* OpenPopup() { return nullptr; }

    Ref<SceneObject> vcam; // looks at it from near by
};

// His choice: a card for each thing that he owns.
class UIPopupChange : public UIPopupBase {
    COMPONENT(UIPopupChange, UIPopupBase)

public:
    void Choose(const std::string& id);
    virtual void ShowInfo(const std::string&) {}

protected:
    void Show(const std::vector<std::string>& ids, const std::string& current);
    virtual void SetCurrent(const std::string&) {}

private:
    Ref<SceneObject> itemRoot;
};

// One of them, small but whole.
class ChangeItem : public Component {
    COMPONENT(ChangeItem, Component)

public:
    void Show(const std::string& id, bool isCurrent);

private:
    void OnClickChange();
    void OnClickIcon();

    Ref<SceneObject> house, btnApplying, btnChange;
    Ref<Image> icon; // of what has no layout in town/Houses
    std::string id;
};
