/*
 * Shows a text or a countdown on a plate that an empty text hides. CountTo goes through Say, which
 * stops an earlier countdown, and leaves the counting to a UITimeText_LeftSeconds on the same
 * object.
 */
#include "game/ui/UIChip.h"

#include "game/core/TextHelper.h"
#include "game/core/TimeFormatter.h"
#include "game/core/UITimeText.h"

REGISTER(UIChip, label, clock, largestUnit, before)

void UIChip::Say(const std::string& text) {
    if (auto counting = object->Get<UITimeText_LeftSeconds>()) counting->Stop();
    label->text = text;
    object->SetActive(!text.empty());
}

void UIChip::CountTo(DateTime end, Callback<> over) {
    const bool isAhead = end > TimeManager::Instance().GetNow();
    // The blank makes the plate active; the time is written over it below.
    Say(isAhead ? " " : "");
    if (!isAhead) return;
    const std::string words = before.empty() ? "" : TextHelper::GetText(before);
    auto show = [this, words](double left) {
        label->text = words + (clock         ? TimeFormatter::ToClockText(left)
                               : largestUnit ? TimeFormatter::ToLargestUnitText(left)
                                             : TimeFormatter::ToShortText(left));
    };
    show((end - TimeManager::Instance().GetNow()).TotalSeconds());
    const DateTime after = end + TimeSpan{1}; // most offers still hold in their last moment
    object->GetOrAdd<UITimeText_LeftSeconds>().Initialization(after, show, [this, over] {
        // Hidden before `over` is called, so that a new text or countdown set there stays.
        Say("");
        over();
    });
}
