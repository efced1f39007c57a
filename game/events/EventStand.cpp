#include "game/events/EventStand.h"

REGISTER(EventStand, event, things)

void EventStand::Started() {
    LiveEvent::changed.Add(this, &EventStand::Refresh);
    Refresh();
}

void EventStand::Refresh() {
    auto its = LiveEvent::Find(event);
    things->SetActive(its && its->IsShown());
}

Routine EventStand::React() {
    if (auto its = LiveEvent::Find(event); its && its->IsShown()) its->Open();
    co_return;
}
