#pragma once

#include "engine/ui/Box.h"
#include "game/ui/UIPopupBase.h"

// Covers everything while the game waits for something. Only UIManager opens and closes it.
class UIPopupProgress : public UIPopupBase {
    COMPONENT(UIPopupProgress, UIPopupBase)

public:
    float Alpha() const { return bg->color.a; }
    void SetAlpha(float alpha) { bg->color.a = alpha; }
    void End() {
        ban.reset();
        Close();
    }

private:
    void Initialization() override;

    Ref<Box> bg;
    std::optional<CloseBan> ban;
};
