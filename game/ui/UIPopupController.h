#pragma once

#include "engine/ui/Groups.h"
#include "engine/ui/Label.h"

enum class SoundId; // stands apart, as it grows and every popup includes this file

// What all popups have in common, whatever they do: a title, and how they come and go. It stands in the layout "Popup",
// from which they start.
class UIPopupController : public Component {
    COMPONENT(UIPopupController, Component)

public:
    static const SoundId openSound, closeSound; // unless somebody asks for others

    Ref<Label> title;
    Ref<CanvasGroup> dim; // what darkens the screen behind it, unless another popup above does so
    SoundId closeSoundEffect = closeSound;

    bool IsClosing() const { return isClosing; }

    // With an animator, by its "CloseTrigger": the clip then ends in `DestroyPopup`. Otherwise at once.
    void Close();
    void DestroyPopup() { object->DestroyNow(); }

private:
    void Created() override;
    void Update() override;
    bool IsUnderAnother() const;

    // Holds back taps while it moves: nobody has read yet what is just opening, and the second tap on what has closed
    // it would do its work again.
    Ref<SceneObject> cover;
    bool isClosing = false;
};
