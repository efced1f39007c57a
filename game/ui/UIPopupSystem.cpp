#include "game/ui/UIPopupSystem.h"

#include "game/core/LocalizationManager.h"

REGISTER(UIPopupSystem, info, extraDescText, closeButton, okButton, buttonRoot, bgButton)

static void Show(UIButtonController& button, bool show, const std::string& key) {
    button.object->SetActive(show);
    if (show) button.SetText(key.empty() ? "" : LocalizationManager::Instance().GetText(key));
}

void UIPopupSystem::Initialization() {
    SetActiveExtraDescText(false);
    SetOKButton(false);
    SetOnClickCloseButton([this] { Close(); });
}

UIPopupSystem& UIPopupSystem::SetTitle(const std::string& text) {
    UIPopupBase::SetTitle(text);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetInfo(const std::string& text) {
    info->text = text;
    return *this;
}

UIPopupSystem& UIPopupSystem::SetExtraDescText(const std::string& text) {
    extraDescText->text = text;
    return *this;
}

UIPopupSystem& UIPopupSystem::SetActiveExtraDescText(bool active) {
    extraDescText->object->SetActive(active);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetCloseButton(bool show, const std::string& key) {
    Show(*closeButton, show, key);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOKButton(bool show, const std::string& key) {
    Show(*okButton, show, key);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOKButtonText(const std::string& text) {
    okButton->SetText(text);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOnClickOkButton(std::function<void()> action) {
    okButton->SetOnClickAction(std::move(action));
    return *this;
}

UIPopupSystem& UIPopupSystem::SetOnClickCloseButton(std::function<void()> action) {
    closeButton->SetOnClickAction(std::move(action));
    return *this;
}

UIPopupSystem& UIPopupSystem::SetButton(const std::vector<SceneObject*>& buttons) {
    for (SceneObject* button : buttons) button->SetParent(buttonRoot);
    return *this;
}

UIPopupSystem& UIPopupSystem::SetEnableBGTouch(bool enable) {
    bgButton->SetEnabled(enable);
    return *this;
}
