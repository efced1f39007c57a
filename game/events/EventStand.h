#pragma once

#include "game/events/LiveEvent.h"
#include "game/town/InteractionObject.h"

// A live event that stands in the town instead of among the icons: there while the event is, and a tap opens it.
class EventStand : public InteractionObject {
    COMPONENT(EventStand, InteractionObject)

private:
    void Started() override;
    void Refresh();
    Routine React() override;

    EventClass event;
    Ref<SceneObject> things; // all that can be seen of it
    std::string mark;        // a layout that floats above its "UI Root" and leads there, too
    Ref<SceneObject> shownMark;
};
