/*
 * Shows an event's things in the town while the event is shown, and opens it at a touch. Refresh
 * runs once at the start and then whenever LiveEvent::changed fires.
 */
#include "game/events/EventStand.h"

#include "engine/ui/Button.h"
#include "game/events/LiveEvent.h"
#include "game/ui/OutGameObjectUIRoot.h"

REGISTER(EventStand, event, things, mark)

void EventStand::Started() {
    LiveEvent::changed.Add(this, &EventStand::Refresh);
    Refresh();
}

void EventStand::Refresh() {
    auto its = LiveEvent::Find(event);
    things->SetActive(its && its->IsShown());
    // The mark is made once, when first needed; afterwards it is just switched on and off.
    if (things->Active() && !shownMark && !mark.empty()) {
        shownMark = OutGameObjectUIRoot::Instance()->MakeUIObject(*object->Find("UI Root"), mark);
        if (shownMark) shownMark->Get<Button>()->click.Add(this, [this] { OnClick(); });
    }
    if (shownMark) shownMark->SetActive(things->Active());
}

Routine EventStand::React() {
    if (auto its = LiveEvent::Find(event); its && its->IsShown()) its->Open();
    co_return;
}
