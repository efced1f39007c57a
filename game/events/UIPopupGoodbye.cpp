/*
 * Show lays out what an event has brought, and Close lets it fly from its icons once, before the
 * popup itself closes.
 */
#include "game/events/UIPopupGoodbye.h"

#include "game/core/TextHelper.h"

REGISTER(UIPopupGoodbye, gains, prizes, take)

void UIPopupGoodbye::Show(const Earned& its) {
    won = its;
    prizes->Show(won.rewards);
    gains->SetActive(!won.rewards.IsEmpty());
    take->SetText(TextHelper::GetText(won.rewards.IsEmpty() ? "confirm" : "goods_get"));
}

void UIPopupGoodbye::Close() {
    if (!IsClosing()) won.Fly(prizes->Views());
    UIPopupBase::Close();
}
