#pragma once

#include "engine/ui/Label.h"

// Fades its object in and out, with all below it:
//
//   mark->GetOrAdd<SmoothActiver>().SetSmoothActive(false);
//
// As a rule it counts, so that several can ask for the same object: it starts shown with a count of 1.
class SmoothActiver : public Component {
    COMPONENT(SmoothActiver, Component)

public:
    bool isActiveCountMode = true;

    bool IsActive() const { return count > 0; }
    void SetSmoothActive(bool active);
    void SetForcedActive(bool active); // without a fade

    // How opaque it is when shown.
    void SetActiveAlpha(float alpha);

protected:
    void Update() override;

private:
    // Whether that makes a difference.
    bool Change(bool active);
    float& Alpha();

    int count = 1;
    float activeAlpha = 1;
};

// Something on a block of the board, such as its timer, that shows while somebody wants it.
class BlockUI : public SmoothActiver {
    COMPONENT(BlockUI, SmoothActiver)

public:
    int priority = 0; // higher ones lie on top, those below 0 under the block

    void On() { SetSmoothActive(true); }
    void Off() { SetSmoothActive(false); }

private:
    void Created() override { SetForcedActive(false); }
};

class BlockUIText : public BlockUI {
    COMPONENT(BlockUIText, BlockUI)

public:
    void SetText(const std::string& text) { label->text = text; }

private:
    Ref<Label> label;
};
