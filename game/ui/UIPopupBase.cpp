/*
 * While a CloseBan lives, closing is put off: the first request starts one routine, later ones
 * join it, and it closes once the count is zero.
 */
#include "game/ui/UIPopupBase.h"

REGISTER(UIPopupBase, Close)

void UIPopupBase::Close() {
    if (!IsCloseBanned())
        controller->Close();
    else if (!std::exchange(isToClose, true))
        StartRoutine(CloseOnceFree());
}

Routine UIPopupBase::CloseOnceFree() {
    co_await Until([this] { return !IsCloseBanned(); });
    isToClose = false;
    if (!IsClosing()) Close();
}

void UIPopupBase::SetTitle(const std::string& text) {
    if (auto& title = controller->title) title->text = text;
}
