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
    // As soon as no `CloseBan` is there any more.
    virtual void Close();

    void SetTitle(const std::string& text);
    bool IsCloseBanned() const { return closeBans > 0; }
    void SetCloseSoundEffect(SoundId sound) { controller->closeSoundEffect = sound; }
    bool IsClosing() const { return controller->IsClosing(); }

protected:
    void Created() override { controller = &object->GetOrAdd<UIPopupController>(); }
    void Destroyed() override { destroyEvent(*this); }

private:
    friend class CloseBan;
    Routine CloseOnceFree();

    UIPopupController* controller = nullptr;
    int closeBans = 0;
    bool isToClose = false;
};

// Keeps a popup open while it lives, for instance in a routine that must not be cut short.
class CloseBan {
public:
    explicit CloseBan(UIPopupBase& popup) : popup(&popup) { ++popup.closeBans; }
    CloseBan(const CloseBan&) = delete;
    CloseBan& operator=(const CloseBan&) = delete;
    ~CloseBan() {
        if (popup) --popup->closeBans;
    }

private:
    Ref<UIPopupBase> popup;
};

// co_await WaitForPopupClose(popup);
inline Wait WaitForPopupClose(Ref<UIPopupBase> popup) {
    return Until([popup] { return !popup; });
}
