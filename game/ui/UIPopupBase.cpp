#include "game/ui/UIPopupBase.h"

REGISTER(UIPopupBase, Close)

void UIPopupBase::SetTitle(const std::string& text) {
    if (auto& title = controller->title) title->text = text;
}
