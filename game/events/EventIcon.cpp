/*
 * Draws the icon of a live event from the event's present state and opens the event at a tap. The
 * event is looked up by name each time and not kept. UIEventIconActiver writes the player's choice
 * to EventIconActiveStore, where IsVisible reads it, and marks the layout dirty so that the icon
 * follows.
 */
#include "game/events/EventIcon.h"

#include "game/core/GameManager.h"
#include "game/core/SaveDataManager.h"
#include "game/core/TextHelper.h"
#include "game/ui/EventIconActiveStore.h"
#include "game/ui/UIManager.h"

REGISTER(EventIcon, event, word, picture, timer, badge, badgeText, savings, moves)
REGISTER(UIEventIconActiver, eventName, picture)

Vec2 EventIcon::PlaceOf(const std::string& event) {
    for (auto icon : UIManager::Instance()->object->AllBelow<EventIcon>(true))
        if (icon->event == event) return icon->layoutControl->PlaceOf(*icon);
    return {};
}

bool EventIcon::IsVisible() {
    const LiveEvent* its = LiveEvent::Find(event);
    if (!its || !its->IsShown()) return false;
    // At home the event being shown is enough; elsewhere the player must have switched its icon
    // on.
    return GameManager::GetManager()->IsHome() || EventIconActiveStore::Instance().IsActive(event);
}

void EventIcon::AfterVisible() {
    // Relies on the event being found, which IsVisible has checked.
    const LiveEvent& its = *LiveEvent::Find(event);
    if (auto other = its.Picture(); !other.empty()) picture->SetPicture(other);
    savings->text = its.Savings();
    const int news = its.News();
    badge->SetActive(news > 0 || its.IsNew());
    // One waiting thing, or an event that is merely new, gives an exclamation mark; from 2 on the
    // number shows.
    badgeText->text = news > 1 ? std::to_string(news) : "!";
    if (news == 0) moves->Rewind();
    // Started only if it stands still, so that a redraw doesn't begin the movement anew.
    if (news > 0 && !moves->IsPlaying()) moves->Play();
    timer->CountTo(its.End(), [] { UILayoutControl::SetDirtyLayout(); });
    // Words replace the clock in two cases: the event is over but still shown, or it is on without
    // an end. End() is empty for an event that is off, too, hence the second test of IsOn.
    if (!its.IsOn()) timer->Say(TextHelper::GetText("season_end_icon"));
    if (its.IsOn() && its.End() == DateTime()) timer->Say(TextHelper::GetText(word));
}

void EventIcon::OnClickLayoutChild() {
    auto its = LiveEvent::Find(event);
    if (its && its->IsShown()) its->Open();
    UILayoutControl::SetDirtyLayout();
}

void UIEventIconActiver::Created() {
    const LiveEvent* its = LiveEvent::Find(eventName);
    object->SetActive(its && its->IsShown());
    if (!object->Active()) return;
    if (auto other = its->Picture(); !other.empty()) picture->SetPicture(other);
    auto toggle = object->Get<Toggle>();
    // Set quietly and before the listener is added, so that showing the choice doesn't save it
    // again.
    toggle->SetOnQuietly(EventIconActiveStore::Instance().IsActive(eventName));
    toggle->changed.Add(this, [this](bool on) {
        SaveDataManager::Instance().SaveTogether([&] { EventIconActiveStore::Instance().SetActive(eventName, on); });
        UILayoutControl::SetDirtyLayout();
    });
}
