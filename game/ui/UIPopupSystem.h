#pragma once

#include "engine/ui/Image.h"
#include "game/ui/Question.h"
#include "game/ui/UIButtonController.h"
#include "game/ui/UIPopupBase.h"

// The message box. UIManager has short ways to the usual ones.
class UIPopupSystem : public UIPopupBase {
    COMPONENT(UIPopupSystem, UIPopupBase)

public:
    // Closes by itself if nobody is there any more who wants the answer.
    PlayersAnswer Ask(const Question& question, Callback<> onYes);
    PlayersAnswer Tell(const std::string& text, Callback<> onClose);

    UIPopupSystem& SetTitle(const std::string& text);
    UIPopupSystem& SetInfo(const std::string& text);
    UIPopupSystem& SetPicture(const std::string& name);
    // Smaller, below it.
    UIPopupSystem& SetExtraDescText(const std::string& text);
    UIPopupSystem& SetActiveExtraDescText(bool active);

    // With the text of a key.
    UIPopupSystem& SetCloseButton(bool show, const std::string& key = "");
    UIPopupSystem& SetOKButton(bool show, const std::string& key = "");
    UIPopupSystem& SetOKButtonText(const std::string& text);
    // The OK button doesn't close the box by itself.
    UIPopupSystem& SetOnClickOkButton(Callback<> action);
    UIPopupSystem& SetOnClickCloseButton(Callback<> action);
    // More buttons, in their order.
    UIPopupSystem& SetButton(const std::vector<SceneObject*>& buttons);
    SceneObject* ButtonRoot() const { return buttonRoot; }

    // Whether a touch beside the box closes it.
    UIPopupSystem& SetEnableBGTouch(bool enable);

private:
    void Initialization() override;
    void Update() override;

    Ref<Image> picture;
    Ref<Label> info, extraDescText;
    Ref<UIButtonController> closeButton, okButton;
    Ref<SceneObject> buttonRoot;
    Ref<Button> bgButton;
    std::function<bool()> isWanted; // of a question
};
