#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/ui/Image.h"
#include "game/events/LiveEvent.h"
#include "game/ui/UIChip.h"
#include "game/ui/UILayoutControl.h"

// The icon of a live event, in the town as on the board: there while the event is, with a clock or a word, a mark and a
// movement while something waits. A tap opens the event.
//
//   <object use="EventIcon" event="WeekendEventManager" picture="Bee"/>
class EventIcon : public UILayoutChildBase {
    COMPONENT(EventIcon, UILayoutChildBase)

public:
    // Where what belongs to that event flies to: its icon, or behind what it waits.
    static Vec2 PlaceOf(const std::string& event);

    bool IsVisible() override;
    void AfterVisible() override;
    void OnClickLayoutChild() override;

private:
    EventClass event;
    std::string word; // the key of what it says if the event has no end
    Ref<Image> picture;
    Ref<UIChip> timer;
    Ref<SceneObject> badge;
    Ref<Label> badgeText, savings;
    Ref<AnimationPlayer> moves;
};

// Beside a `Toggle`, while the event is on: whether its icon shows on the board.
class UIEventIconActiver : public Component {
    COMPONENT(UIEventIconActiver, Component)

private:
    void Created() override;

    EventClass eventName;
    Ref<Image> picture;
};
