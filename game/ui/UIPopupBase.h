#pragma once

#include "game/ui/UIPopupController.h"

// Base of all popups. UIManager opens them from layouts in content/layouts/popups that are named like their classes.
class UIPopupBase : public Component {
    COMPONENT(UIPopupBase, Component)

public:
    // It goes, whatever the reason.
    Event<UIPopupBase&> destroyEvent;

    // Once it is among the open popups, before whoever opens it fills it.
    virtual void Initialization() {}
    // Does nothing while it is banned.
    virtual void Close() { Controller().Close(); }

    void SetTitle(const std::string& text);
    bool CloseBan() const { return Controller().CloseBan(); }
    void SetCloseBan(bool ban) { Controller().SetCloseBan(ban); }
    void SetCloseSoundEffect(SoundId sound) { Controller().closeSoundEffect = sound; }
    bool IsClosing() const { return Controller().IsClosing(); }

protected:
    void Destroyed() override { destroyEvent(*this); }

private:
    UIPopupController& Controller() const { return object->GetOrAdd<UIPopupController>(); }
};

// co_await WaitForPopupClose(popup);
inline Wait WaitForPopupClose(Ref<UIPopupBase> popup) {
    return Until([popup] { return !popup; });
}
