#pragma once

#include "engine/ui/Image.h"
#include "game/ui/Watcher.h"
#include "game/ui/Widgets.h"

// The bubble over the neighbour who waits for something: what he wants next, and whether it's there. One at a time.
class UIOutGameObjectQuestMark : public Watcher {
    COMPONENT(UIOutGameObjectQuestMark, Watcher)

private:
    void Created() override;
    void Started() override;
    void Refresh() override; // workshops take things, too

    Ref<Image> icon;
    Ref<ObjectGroupActivate> badge; // something is missing, or something can be handed over
};

// On a button that leads home: there while a quest waits to be handed in.
class UIQuestBadge : public Component {
    COMPONENT(UIQuestBadge, Component)

private:
    void Started() override;
    void Refresh();

    Ref<SceneObject> badge;
};
