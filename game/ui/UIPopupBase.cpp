#include "game/ui/UIPopupBase.h"

void UIPopupBase::SetTitle(const std::string& text) {
    if (auto& title = Controller().title) title->text = text;
}
