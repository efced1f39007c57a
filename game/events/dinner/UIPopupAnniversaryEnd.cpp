/*
 * Shows the farewell and the last prizes, and hides the prize row when it is empty.
 */
#include "game/events/dinner/UIPopupAnniversaryEnd.h"

#include "game/core/TextHelper.h"

REGISTER(UIPopupAnniversaryEnd, words, prizes)

void UIPopupAnniversaryEnd::Init(bool allHaveEaten, const Earned& its) {
    won = its;
    words->text = TextHelper::GetText(allHaveEaten ? "dinner_bye" : "dinner_bye_early");
    prizes->Show(won.rewards);
    prizes->object->SetActive(!prizes->Views().empty());
}

void UIPopupAnniversaryEnd::Close() {
    // Before the base closes, and not again if Close is called a second time.
    if (!IsClosing()) won.Fly(prizes->Views());
    UIPopupBase::Close();
}
