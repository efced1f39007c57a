/*
 * Asks the `underWay` hooks what is going on and starts a waiting routine for each notice that
 * still lies ahead. At its time an item is made from the layout named in the data, and from then
 * on runs by itself. The item's `routine` is the sequence it is in, sliding in or unfolding, which
 * Hide stops before it moves the item out. From Hide on an item counts as gone, although its
 * object lives until it has shrunk.
 */
#include "game/board/InGameNotice.h"

#include "game/platform/SoundManager.h"
#include "game/ui/AddressableInstantiator.h"

REGISTER(InGameNotice, sign)
REGISTER(InGameNoticeItem, panel, icon, message, tabSize, OnClick)

static const int maxShownItems = 7;
static const float underSign = 60; // so far a tab goes on there, to its round end

void InGameNotice::Started() {
    behindSign = object->position;
    for (auto& notice : underWay())
        if (notice.time > Instant::Now()) StartRoutine(ShowInTime(notice));
}

void InGameNotice::LateUpdate() {
    const bool isThere = sign->Active();
    object->anchorMin.x = object->anchorMax.x = isThere ? 0.5f : 1;
    object->position.x = isThere ? behindSign.x : 0;
}

// Takes a copy, as the routine outlives the list it was started from.
Routine InGameNotice::ShowInTime(InGameNoticeData notice) {
    co_await Until([time = notice.time] { return Instant::Now() >= time; });
    ShowNoticeItem(notice);
}

void InGameNotice::ShowNoticeItem(const InGameNoticeData& notice) {
    auto items = object->AllBelow<InGameNoticeItem>();
    // Items on their way out still hang here; counted, they would push out another one too soon.
    std::erase_if(items, &InGameNoticeItem::IsHiding);
    if (items.size() >= maxShownItems) items.front()->Hide();
    if (auto item = AddressableInstantiator::Instantiate<InGameNoticeItem>(notice.itemKey, object)) item->Show(notice);
}

void InGameNoticeItem::Show(const InGameNoticeData& notice) {
    icon->SetPicture(notice.iconKey);
    message->text = notice.message;
    onShortcut = notice.onShortcut;
    panel->position.x = object->size.x;
    SoundManager::PlayEffect(SoundId::EFFECT_help);
    routine = StartRoutine(SlideIn());
}

// Gives how much is hidden: 0 is fully out, the object's width fully in. With a width of 300 and a
// tab of 80, folding moves it to 220.
Tween InGameNoticeItem::Slide(float hiddenWidth) { return Tween::Move(*panel, {hiddenWidth, panel->position.y}, 0.3f); }

Tween InGameNoticeItem::TakeRoom(float height) {
    return Tween::To(*object, object->size, {object->size.x, height}, 0.3f);
}

Routine InGameNoticeItem::SlideIn() {
    co_await Slide(0);
    co_await Seconds(3);
    // Not waited for, so that the height shrinks while the panel slides.
    TakeRoom(tabSize.y);
    co_await Slide(object->size.x - tabSize.x);
    isFolded = true;
    panel->size.x = tabSize.x + underSign;
    message->object->SetActive(false); // or its first letter would look out, too
}

Routine InGameNoticeItem::Unfold() {
    icon->SetPicture("House"); // that's where a tap leads
    message->object->SetActive(true);
    panel->size.x = object->size.x;
    TakeRoom(panel->RectSize().y);
    co_await Slide(0);
    co_await Seconds(4);
    co_await Slide(object->size.x);
    Hide();
}

void InGameNoticeItem::OnClick() {
    // The first tap on a tab only unfolds it and clears the flag, so a second one, even during the
    // unfolding, goes on to the shortcut.
    if (std::exchange(isFolded, false)) {
        routine = StartRoutine(Unfold());
    } else if (!isHiding) {
        Hide();
        if (onShortcut) onShortcut();
    }
}

// The others close up.
void InGameNoticeItem::Hide() {
    // A tap and a crowded list may both hide the same item; only the first call counts.
    if (std::exchange(isHiding, true)) return;
    routine.Stop();
    Slide(object->size.x);
    TakeRoom(0).Then([this] { object->Destroy(); });
}
