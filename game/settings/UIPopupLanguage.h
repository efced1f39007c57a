#pragma once

#include "game/core/LanguageManager.h"
#include "game/ui/UIPopupBase.h"

// The languages that the game speaks, each in its own letters.
class UIPopupLanguage : public UIPopupBase {
    COMPONENT(UIPopupLanguage, UIPopupBase)

    void Initialization() override;
    void Pick(LanguageType language);
    void OnClickOk();

    Ref<SceneObject> list; // an item for each
    LanguageType picked = LanguageType::English;
};
