#pragma once

#include "engine/ui/Label.h"
#include "game/platform/SoundId.h"

// What all popups have in common, whatever they do: a title, who bans their closing, and how they go. It stands in the
// layout "Popup", from which they start.
class UIPopupController : public Component {
    COMPONENT(UIPopupController, Component)

public:
    Ref<Label> title;
    SoundId closeSoundEffect = SoundId::EFFECT_popup_close;

    // Each ban needs a lift of its own.
    bool CloseBan() const { return closeBans > 0; }
    void SetCloseBan(bool ban) { closeBans += ban ? 1 : -1; }
    bool IsClosing() const { return isClosing; }

    // With an animator, by its "CloseTrigger": the clip then ends in `DestroyPopup`. Otherwise at once.
    void Close();
    void DestroyPopup() { object->DestroyNow(); }

private:
    int closeBans = 0;
    bool isClosing = false;
};
