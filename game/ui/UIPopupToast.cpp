/*
 * On places the text and starts a routine that fades it in, waits, fades it out and closes;
 * ForceClose cuts that short.
 */
#include "game/ui/UIPopupToast.h"

#include "engine/animation/Tween.h"

REGISTER(UIPopupToast, root, message, group, maximalWidth, alphaDuration, waitTime)

void UIPopupToast::On(const std::string& text, ToastPosition position, float offsetY) {
    message->text = text;
    // As wide as its text, which breaks only when it must.
    message->object->SetRectSize({std::min(message->PreferredSize().x + 1, maximalWidth), 0});
    const float heights[]{0.8f, 0.5f, 0.2f};
    root->anchorMin.y = root->anchorMax.y = heights[int(position)];
    root->position.y = offsetY;
    showing = StartRoutine(Show());
}

Routine UIPopupToast::Show() {
    {
        // With the default times it lives for 0.25 + 2 + 0.25 = 2.5 seconds. The block ends it
        // before Close, which would otherwise be put off.
        CloseBan ban(*this);
        group->alpha = 0;
        co_await Tween::To(*group, group->alpha, 1, alphaDuration).With(Ease::Linear);
        co_await Seconds(waitTime);
        co_await Tween::To(*group, group->alpha, 0, alphaDuration).With(Ease::Linear);
    }
    Close();
}

void UIPopupToast::ForceClose() {
    showing.Stop();
    Close();
}
