#include "game/events/dinner/UIPopupAnniversaryEnd.h"

#include "game/core/TextHelper.h"

REGISTER(UIPopupAnniversaryEnd, words)

void UIPopupAnniversaryEnd::Init(bool allHaveEaten, const Earned& won) {
    words->text = TextHelper::GetText(allHaveEaten ? "dinner_bye" : "dinner_bye_early");
    Show(won);
}
