/*
 * Shows three neighbouring children of one scene object and hides the others; the first moves on
 * by three each week, wrapping past the end.
 */
#include "game/events/hotel/UIPopupWeekendReviews.h"

#include "game/core/TimeManager.h"

REGISTER(UIPopupWeekendReviews, reviews)

void UIPopupWeekendReviews::Initialization() {
    constexpr int shown = 3;
    const int64_t week = TimeManager::Instance().GetNow().ticks / (7 * TimeSpan::day);
    const int count = reviews->ChildCount(), first = int(week * shown % count);
    for (int i = 0; i < count; ++i) reviews->Child(i)->SetActive((i - first + count) % count < shown);
}
